-- Sets go from player to player, and their bots talk over the team relay.

local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local bot = modules.game_bot
drive.enterGame("Rowan")
local SCRIPT = [[
  storage.mark = 1
  keepByCharacter("storage.heals")
]]
local run = sets.open("my set&co", {["main.lua"] = SCRIPT, ["a/b.txt"] = "\0\255", ["a/deep/c.txt"] = "c",
                                     ["rules/profile_1/heal.json"] = "{}"})

local function shown(pattern)
  local function find(widget)
    if not widget:isVisible() then return end
    if widget:getText():find(pattern) then return widget:getText() end
    for _, child in ipairs(widget:getChildren()) do
      local text = find(child)
      if text then return text end
    end
  end
  assert(drive.waitFor(function() return find(rootWidget) ~= nil end), pattern)
  drive.pause(500)  -- a question does not take the click that was meant for what it covers
  return find(rootWidget)
end

local function upload()
  drive.click(sets.part("editConfig"))
  bot.editWindow.manager.upload:descendantById("config"):setCurrentOption("my set&co")
  drive.clickText("Upload config")
end

if not drive.restarted then
  upload()
  shown("Sharing is off")
  drive.expectLog("BotServer is off")
  run("BotServer.init('Rowan', 'team')")
  drive.restartWithServices()
end

local function download(hash)
  local field = bot.editWindow.manager.download:descendantById("config")
  field:clearText()
  drive.click(field)
  drive.write(hash)
  drive.clickText("Download config")
end

-- The dialog opens by itself, and leaves the keys where they are.
local function name(text)
  drive.click(drive.findText("Enter name for downloaded config").text)
  drive.write(text)
end

run("storage.heals = 70")
run("storage.BotServerChannel, storage.playerList = 'key', {friendList = {'Joss'}, marks = true} saveConfig()")
upload()
shown("has been uploaded")
drive.clickText("Copy")
local hash = g_window.clipboardText()
assert(table.find(drive.world():webRequests(), "/configs.php?config=my_set%26co"))
drive.shot("bot-manager.png")
drive.clickText("Ok")

download("../../x&y")
shown("cannot be downloaded")
assert(table.find(drive.world():webRequests(), "/configs.php?hash=..%2F..%2Fx%26y"))
drive.clickText("Ok")

-- Also under the name of the set that runs, a stranger's set waits for the player.
download(hash)
shown("stranger's program")
drive.shot("bot-download.png")
name("my set&co")
drive.press("Enter")
assert(not sets.part("enableButton"):isOn() and sets.status():find("disabled"))
assert(g_files.read("/bot/my set&co/a/b.txt") == "\0\255" and not g_files.exists("/bot/my set&co/a/deep"))

-- The rules go with a set. The key and the friends of a team do not, and whoever had them keeps them.
local function storageOf(set) return json.decode(g_files.read("/bot/" .. set .. "/storage/profile_1.json")) end
download(hash)
shown("stranger's program")
name("copy")
drive.press("Enter")
local mine, copy = storageOf("my set&co"), storageOf("copy")
assert(mine.BotServerChannel == "key" and mine.playerList.friendList[1] == "Joss" and g_files.exists("/bot/copy/rules/profile_1/heal.json"))
assert(copy.mark == 1 and copy.playerList.marks and not copy.playerList.friendList and not copy.BotServerChannel)
assert(not g_files.read("/bot/copy/storage/profile_1.json"):find("Rowan"))
drive.clickText("Close")
sets.start("other", {["main.lua"] = ""})
drive.click(sets.part("config"))
drive.choose("my set&co")
assert(not sets.part("enableButton"):isOn(), "also when the bot is on with another set")
drive.click(sets.part("enableButton"))
assert(run("return storage.mark") == 1)

-- Each of his characters begins with what the sharer had.
for _, character in ipairs {"Rowan", "Joss"} do
  drive.logOut()
  drive.enterGame(character)
  run = sets.open("copy")
  assert(run("return storage.heals") == 70, character)
  run("storage.heals = 1")
end
drive.logOut()
drive.enterGame("Rowan")
run = sets.open("my set&co")
assert(run("return storage.heals") == 70)

-- The team: Mira is a bare client of the relay.
local miraHeard = {}
local function joinAsMira()
  local socket = HTTP.webSocketJSON(Services.botServer, {onMessage = function(frame)
    if frame.type == "message" then table.insert(miraHeard, frame) end
  end})
  socket.send({type = "init", name = "Mira", channel = "team", lastMessage = 0})
  return socket
end
local function waitForHeard(text)
  assert(drive.waitFor(function() return run("return table.concat(heard, ' ')") == text end, 20000),
         run("return table.concat(heard, ' ')"))
  run("heard = {}")
end

local mira = joinAsMira()
run([[
  heard = {}
  BotServer.init("Rowan", "team")
  BotServer.listen("*", function(_, _, topic) table.insert(heard, "*" .. topic) end)
  BotServer.listen("mana", function(name, message) table.insert(heard, name .. message.left) end)
  BotServer.listen("list", function(_, names) table.insert(heard, #names) end)
]])
drive.pause(100)
run("BotServer.send('list') BotServer.send('hello', {1, 2})")
waitForHeard("2 *list *hello")
assert(drive.waitFor(function() return #miraHeard == 1 end) and miraHeard[1].name == "Rowan" and miraHeard[1].message[2] == 2)
drive.world():sayToTeams('{"type": "message", "id": "7", "name": "x", "topic": "mana"}')
drive.world():sayToTeams('{"type": "message", "id": 7, "name": {}, "topic": "mana"}')
drive.world():sayToTeams("no JSON")
mira.send({type = "message", topic = "mana", message = {left = 40}})
waitForHeard("Mira40 *mana")

-- What is said while it is away comes afterwards.
drive.expectLog("BotServer disconnected")
drive.world():cutTeamRelay()
assert(drive.waitFor(function() return not run("return BotServer.isConnected()") end))
joinAsMira().send({type = "message", topic = "mana", message = {left = 30}})
waitForHeard("Mira30 *mana")
assert(run("return BotServer.isConnected() and BotServer.reconnectAttempts") == 1)

-- It tries less and less often and gives up; a stop ends the tries at once.
local function tries()
  local count = 0
  for _, path in ipairs(drive.world():webRequests()) do count = count + (path == "/team" and 1 or 0) end
  return count
end
drive.world():setConditions({web = {down = "/team"}})
run("BotServer.maxReconnectAttempts = 3")
local before = tries()
drive.world():cutTeamRelay()
drive.pause(11000)
assert(tries() == before + 1)
drive.pause(60000)
assert(tries() == before + 2 and run("return BotServer.reconnectAttempts") == 0)
run("BotServer.init('Rowan', 'team')")
drive.pause(500)
drive.click(sets.part("enableButton"))
drive.pause(10000)
assert(tries() == before + 3)
