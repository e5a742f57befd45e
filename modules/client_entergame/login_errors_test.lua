-- What can go wrong on the way into the game, and how the player goes on. How he loses it stands in tour.lua.
local world = drive.world()
local field = function(id) return drive.find(id) end

-- The box with this text, closed by its one button.
local function answer(title, part)
  local box
  assert(drive.waitFor(function()
    for _, widget in ipairs(rootWidget:getChildren()) do
      local content = widget.content
      if content and content:getText():find(part, 1, true) then box = widget return true end
    end
  end), "nobody says: " .. part)
  assert(box.title:getText() == title, box.title:getText())
  drive.shot("login-" .. part:lower():gsub("%W+", "-"):sub(1, 30) .. ".png")
  drive.press("Enter")
end

-- A wrong password
drive.openLogin()
field("accountPasswordTextEdit"):setText("wrong")
drive.press("Enter")
answer("Login Error", "password is wrong")
assert(drive.waitFor("enterGame"))

-- Nobody answers: what is remembered stays
field("serverPortTextEdit"):setText("1")
drive.click("rememberEmailBox")
field("accountNameTextEdit"):setText("practice")
field("accountPasswordTextEdit"):setText("practice")
drive.press("Enter")
answer("Login Error", "Connection refused")
assert(drive.waitFor("enterGame"))
assert(field("accountNameTextEdit"):getText() == "practice")

-- A message of the day comes once, before the characters
field("serverPortTextEdit"):setText(tostring(world:getPort()))
world:setConditions({motd = "7\nThe bridge is open again." .. ("\nline"):rep(100)})
drive.press("Enter")
assert(drive.waitFor(function() return drive.findText("Message of the day") end))
local ok, bar = drive.findText("Ok"):getRect(), drive.find("textScrollBar")
assert(ok.y + ok.height < rootWidget:getHeight() and bar:getMaximum() > 0, "the end of a long message is out of reach")
drive.press("Ctrl+G")
assert(not drive.find("enterGame"):isVisible())
answer("Message of the day", "bridge")
assert(drive.waitFor("charactersWindow"))
local server = g_settings.getNode("ServerList")[field("serverHostTextEdit"):getText()]
assert(tonumber(server.port) == world:getPort(), "the list leads to the server's old port")
drive.press("Escape")
assert(drive.waitFor("enterGame"))
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))

-- Another server counts its own messages.
for _, each in ipairs({{"localhost", "7\nNo shouting here.", true}, {"127.0.0.1", "", false}}) do
  local host, message, isShown = unpack(each)
  drive.press("Escape")
  world:setConditions({motd = message})
  field("serverHostTextEdit"):setText(host)
  field("accountNameTextEdit"):setText(" practice ")
  field("accountPasswordTextEdit"):setText("practice")
  drive.press("Enter")
  if isShown then answer("Message of the day", "shouting") end
  assert(drive.waitFor("charactersWindow"))
end

-- Another language
for _, language in ipairs({"de", "en"}) do
  modules.client_locales.selectFirstLocale(language)
  drive.pause(100)
  assert(drive.find("charactersWindow"):isVisible() and not drive.find("enterGame"):isVisible())
end

-- The world refuses, then it is full
world:setConditions({worldError = "The world is being cleaned."})
drive.press("Enter")
answer("Login Error", "cleaned")
assert(drive.waitFor("charactersWindow"))
world:setConditions({places = 0, waitSeconds = 20})
g_settings.set("autoReconnect", true)
drive.press("Enter")
assert(drive.waitFor("waitingWindow"))
drive.press("Escape")
drive.pause(4000)
assert(not drive.find("waitingWindow"), "whoever has cancelled is in line again")
g_settings.set("autoReconnect", false)
world:setConditions({places = 0, waitSeconds = 2})
drive.press("Enter")
assert(drive.waitFor("waitingWindow"))
drive.press("Ctrl+G")
assert(not drive.find("enterGame"):isVisible())
drive.pause(700)
drive.shots("login-waiting")
g_settings.set("autoReconnect", true)
world:setConditions({worldError = "The world is being cleaned."})
assert(drive.waitFor(function() return drive.findText("Login Error") end))
world:setConditions({})
assert(drive.waitFor(function() return g_session.isOnline() end, 10000), "a refusal has cost him his turn")
assert(not drive.find("waitingWindow"))

-- Somebody plays the same character elsewhere: he comes back once, and then leaves it to them
local name = g_session.getCharacterName()
local function isOut() return not g_session.isOnline() end
drive.join(name)
assert(drive.waitFor(isOut))
assert(drive.findText("This character has logged in elsewhere."))
assert(drive.waitFor(g_session.isOnline, 5000))
drive.join(name)
assert(drive.waitFor(isOut))
drive.pause(10000)
assert(isOut(), "two clients throw each other out for ever")
answer("Information", "played elsewhere")
drive.press("Enter")
assert(drive.waitFor(g_session.isOnline))
