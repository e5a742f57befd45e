-- Talking aloud and to a citizen, typing and walking, and what the mouse does with lines.
drive.atVersions(860, 1525)
g_window.resize({width = 1280, height = 644})  -- room for each line beside the side columns
local player = drive.enterGame("Rowan")
local console = modules.game_console
local input = console.getConsole()

if drive.restarted then
  assert(not console.isChatEnabled(), "the mode is kept")
  assert(drive.find("readOnlyButton"):getText() == "Server Log", "and what he reads beside")
  drive.press("Enter")
  drive.press("Shift+Up")
  assert(input:getText() == "once", "and what was sent")
  assert(console.isIgnored("mira") and console.isWhitelisted("Tam") and console.isAllowingVIPs())
  return
end

local function buffer() return console.getCurrentTab().tabPanel.consoleBuffer end
local function lastLine() return buffer():lastChild():getText():sub(7) end
local function send(text)
  drive.write(text)
  drive.press("Enter")
end
local function steps(key)
  local before = #drive.requests("walk")
  drive.press(key)
  drive.pause(1000)
  return #drive.requests("walk") - before
end
local function pointOf(line, word) return buffer():pointOf(line, (buffer():getLines()[line]:getText():find(word, 1, true))) end

-- Aloud
local mira = drive.join("Mira")
send("Good morning")
assert(lastLine():match("^Rowan %[%d+%]: Good morning$") and input:getText() == "")
drive.click("sayModeButton")
send("wolves")
send("#w psst")
send("calm again")
local heard = mira.heard("onTalk")
assert(heard[2].text == "WOLVES" and heard[3].mode == MessageModes.Whisper and heard[4].mode == MessageModes.Say)
drive.press("Shift+Up")
drive.press("Shift+Up")
assert(input:getText() == "#w psst")
drive.pause(300)

-- The arrows and the number pad walk meanwhile, also after a click on a column.
drive.click({x = rootWidget:getWidth() - 40, y = rootWidget:getHeight() - 20})
assert(steps("Left") == 1 and steps("Numpad4") == 1 and steps("S") == 0)
assert(input:getText():lower():match("^#w pssts?$") and player:isTyping())
drive.press("Ctrl+A")

-- Selecting
drive.drag(pointOf(1, "morning"), pointOf(3, "Rowan"))
drive.press("Ctrl+C")
assert(g_window.clipboardText():match("^morning\n.*WOLVES\n%d%d:%d%d $"), g_window.clipboardText())
mira.send("talk", {text = "Hello, Rowan!"})
drive.click(pointOf(5, "Hello"), "right")
drive.shot("chat-line-menu.png")

-- Ignoring
drive.choose("Ignore Mira")
mira.send("talk", {text = "Do you hear me?"})
drive.pause()
assert(lastLine():match("Hello, Rowan!$"))
drive.click("ignoreButton")
local useList = drive.find("checkboxUseIgnoreList")
assert(useList:isChecked())
for _, act in ipairs({function() send("Joss") end, function() drive.click("checkboxIgnoreYelling") end}) do
  drive.click(useList)
  act()
  assert(useList:isChecked(), "he chooses whom he ignores, and ignores nobody")
end
drive.click("whitelistNameEdit")
drive.write("Tam")
drive.click("checkboxAllowVIPs")
drive.clickText("Joss", "ignoreList")
drive.shot("chat-lists.png")
drive.click("buttonIgnoreRemove")
assert(not console.isWhitelisted("Tam"))
console.addIgnoredPlayer("Wren")
drive.click("buttonSave")
assert(table.concat(console.getIgnoredPlayers(), ",") == "Mira,Wren" and console.isUsingWhiteList())

-- A citizen's keywords
local here = {x = 1100, y = 1080, z = player:getPosition().z} -- around which he strolls
drive.world():moveTo("Rowan", here)
drive.pause()
for _, creature in ipairs(g_world.getSpectators(here, false)) do
  if creature:getName() == "Brother Anselm" then here = creature:getPosition() end
end
drive.world():moveTo("Rowan", {x = here.x, y = here.y + 1, z = here.z})
drive.pause()
send("hi")
drive.equal(console.getCurrentTab():getText(), "NPCs")
local keyword = pointOf(1, "n or")
drive.drag({x = keyword.x - 10, y = keyword.y + 3}, keyword)  -- the hand may shake within the word
assert(lastLine():match("This is Alderbrook") and #buffer():getLines() == 3)
drive.shot("chat-citizen.png")
drive.click(pointOf(1, "trip"))
assert(drive.waitFor("modalDialog"))
drive.pause(600)
drive.clickText("Stay")
drive.press("Ctrl+E")
assert(#drive.requests("closeNpcChannel") == 1 and not console.getTab("NPCs"))
drive.world():moveTo("Rowan", {x = 1100, y = 1086, z = here.z})
drive.pause(1000)

-- Walking by letters
drive.press("Escape")
assert(console.isChatEnabled(), "he stops an attack, and writes on")
drive.click("toggleChat")
for _ = 1, 3 do
  drive.press("Escape")
  assert(not input:isVisible() and steps("A") == 1 and steps("D") == 1)
  drive.press("Enter")
  assert(drive.find("toggleChat"):getText() == "Chat On*" and drive.find("toggleChat"):getTooltip():find("Escape"))
end
drive.press("Escape")
modules.client_options.setOption("returnDisablesChat", true)
drive.press("Enter")
send("once")
assert(lastLine():match("once$") and not console.isChatEnabled())
drive.click(drive.findText("Server Log"), "right")
drive.choose("Open read-only")
drive.restart()
