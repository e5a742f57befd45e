-- A letter is written and read by another; a house's door follows its list.
drive.atVersions(860, 1525)
local world = drive.world()
local player = drive.enterGame("Rowan")
local unsent = {id = 1, itemId = 2814, maxLength = 500, text = "Dear Mira,", writer = "Rowan", time = ""}
if drive.restarted then
  drive.send("onGameEditText", unsent)
  drive.pause()
  drive.equal(drive.find("textWindow").text:getText(), "Dear Mira, come!")
  return
end
local mira = drive.join("Mira")

local function answer(text)
  drive.pause(600)  -- a question is deaf until he has seen it
  drive.clickText(text)
end

local desk = player:getPosition()
desk.x = desk.x + 1
world:moveTo("Mira", {x = desk.x, y = desk.y + 1, z = desk.z})
world:place(desk, 2814)
drive.pause()
g_session.use(g_world.getTile(desk):getTopUseThing())
assert(drive.waitFor("textWindow"))
drive.write("Dear Mira,")
drive.press("Enter")
drive.write("come!")
drive.click(drive.find("textWindow").okButton)

-- A letter that is refused is there again, and the next blank one is empty.
local other = {x = desk.x, y = desk.y - 1, z = desk.z}
world:place(other, 2814)
drive.pause()
local function open(square)
  g_session.use(g_world.getTile(square):getTopUseThing())
  assert(drive.waitFor("textWindow"))
  return drive.find("textWindow")
end
assert(open(other).text:getText() == "")
drive.write("Three pages")
world:moveTo("Rowan", {x = desk.x - 1, y = desk.y + 2, z = desk.z})
drive.pause(200)
drive.click(drive.find("textWindow").okButton)
world:moveTo("Rowan", {x = desk.x - 1, y = desk.y, z = desk.z})
drive.pause(200)
assert(open(other).text:getText() == "Three pages")
drive.press("Escape")
answer("No")
mira.send("use", drive.requests("use")[1])
local letter = mira.heard("onGameEditText")[1]
assert(letter.text == "Dear Mira,\ncome!" and letter.writer == "Rowan" and letter.time ~= "")

-- A long one is read from its beginning, and continued at its end.
drive.send("onGameEditText", {id = 1, itemId = 2814, maxLength = 500, text = ("line\n"):rep(40), writer = "Mira", time = ""})
drive.pause()
local long = drive.find("textWindow").text
assert(long:getTextScrollOffset().y == 0)
drive.write("P.S.")
assert(long:getText():find("line\nP.S.$") and long:getTextScrollOffset().y > 0)
drive.press("Escape")
answer("No")

-- One that is full can only be read.
letter.maxLength = #letter.text
drive.send("onGameEditText", letter)
drive.pause()
local window = drive.find("textWindow")
assert(window:getText() == "Show Text" and not window.cancelButton:isVisible())
drive.shot("text-window.png")
drive.press("Enter")
assert(window:isDestroyed() and #drive.requests("sendEditedText") == 2)

local inside, outside = {x = 1095, y = 1115, z = 7}, {x = 1097, y = 1115, z = 7}
world:moveTo("Rowan", inside)
world:moveTo("Mira", outside)
drive.pause()
g_session.use(g_world.getTile({x = 1096, y = 1115, z = 7}):getTopUseThing())
drive.pause()
local function letsMiraIn()
  mira.walk(3)
  drive.pause(1500)
  return #g_world.getTile({x = 1096, y = 1115, z = 7}):getCreatures() > 0
end
assert(not letsMiraIn())
g_session.talk("guests")
assert(drive.waitFor("textWindow"))
drive.write("mira")
drive.click(drive.find("textWindow").okButton)
assert(letsMiraIn())

-- Closing asks what becomes of changes. What goes with the game is there when the same text is opened again.
local list = {id = 7, doorId = 1, text = "Mira"}
local function write(text)
  drive.send("onGameEditList", list)
  drive.pause(200)
  drive.write(text)
  drive.press("Escape")
  drive.pause(200)
end
write("")
assert(not drive.find("textWindow"))

-- A second answer to the same click leaves him his window, and is the one that counts.
drive.send("onGameEditList", list)
drive.pause(200)
drive.write(" and Joss")
drive.send("onGameEditList", {id = 8, doorId = 1, text = "Mira"})
drive.pause(200)
drive.click(drive.find("textWindow").okButton)
local sent = drive.requests("sendEditedList")
assert(not drive.find("textWindow") and sent[#sent].text == "Mira and Joss" and sent[#sent].id == 8)

write("bel")
drive.press("Escape")
assert(drive.find("textWindow").text:getText() == "Mirabel")
drive.click(drive.find("textWindow").cancelButton)
answer("No")
assert(not drive.find("textWindow"))
write(" and Wren")
drive.send("onGameEditText", letter)
drive.logOut()
assert(not drive.find("textWindow") and not drive.findText("Save?"))

drive.enterGame("Rowan")
list.id = 8
write("")
answer("Yes")
local saved = drive.requests("sendEditedList")
assert(not drive.find("textWindow") and saved[#saved].text == "Mira and Wren" and saved[#saved].id == 8)

-- So is what he has begun in two letters that look alike, also when he has finished the first.
local begun = {"Dear Mira, at ten", "Dear Joss, at nine"}
for _, text in ipairs(begun) do
  drive.send("onGameEditText", unsent)
  drive.pause(200)
  rootWidget:lastChild().text:setText(text)
end
drive.logOut()
drive.enterGame("Rowan")
for _, text in ipairs(begun) do
  drive.send("onGameEditText", unsent)
  drive.pause(200)
  drive.equal(drive.find("textWindow").text:getText(), text)
  drive.click(drive.find("textWindow").okButton)
end

-- What he is writing when he closes the client is there the next time.
drive.send("onGameEditText", unsent)
drive.pause()
drive.write(" come!")
drive.restart()
