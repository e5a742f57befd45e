-- A player finds a set, switches it on, breaks and mends it, and finds all as he left it.

drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local bot, probe = modules.game_bot, sets.probe
bot.probe = probe

local SCRIPT = [[
local probe = modules.game_bot.probe
probe.runs, probe.presses, probe.heard, probe.storage = 0, 0, {}, storage
macro(100, "Count", "ctrl+f5", function() probe.runs = probe.runs + 1 end)
singlehotkey("f6", "Once", function() probe.presses = probe.presses + 1 end)
singlehotkey("home", function() probe.presses = probe.presses + 1 end)
setDefaultTab("Listening")
UI.Label("Hears talk")
listen("MIRA", function(text) table.insert(probe.heard, text) end)
onContainerOpen(function(container) table.insert(probe.heard, container:getName()) end)
onKeyPress(function(_, repeats) probe.repeats = repeats end)
]]

local function enter(character)
  local player = drive.enterGame(character)
  drive.pause(200)
  return player
end

local function isCounting()
  local before = probe.runs
  drive.pause(500)
  return probe.runs ~= before
end

if drive.restarted then
  enter("Rowan")
  assert(bot.botWindow:isVisible() and bot.botButton:isOn() and isCounting())
  return
end

sets.write("mine", {["main.lua"] = SCRIPT})
local player = enter("Rowan")
drive.click("botButton")
assert(bot.botWindow:getParent():getId() == "gameLeftPanel" and bot.botWindow:getWidth() == 190)
assert(sets.status() == 'Status: disabled\nPress the "Off" button to switch it on')
assert(g_settings.getNode("bot") == nil, "nothing is stored before the player acts")
drive.shot("bot-off.png")

drive.click(sets.part("config"))
drive.choose("mine")
drive.click(sets.part("enableButton"))
assert(not sets.status() and not isCounting())
drive.clickText("Count [Ctrl+F5]")
assert(isCounting())
drive.press("Ctrl+F5")
assert(not isCounting())
drive.press("Ctrl+F5")

drive.hold("F6", true)
drive.pause(1000)
assert(probe.presses == 1 and probe.repeats == 4 and drive.findText("Once [F6]"):isOn())
drive.hold("F6", false)
assert(not drive.findText("Once [F6]"):isOn())

-- A key with which he mends his line is no hotkey.
drive.click("consoleTextEdit")
drive.press("Home")
assert(probe.presses == 2)
drive.write("helo")
drive.press("Home")
assert(probe.presses == 2)
drive.press("Ctrl+A")
drive.press("Delete")

drive.send("onTalk", {name = "Ann", mode = 1, text = "not for it"})
drive.send("onTalk", {name = "Mira", mode = 1, text = "hello"})
g_session.use(player:getInventoryItem(InventorySlotBack))
assert(drive.waitFor(function() return #probe.heard == 2 end) and probe.heard[1] == "hello")
drive.clickText("Listening")
assert(drive.findText("Hears talk"))

-- A broken line is named; the storage outlives it.
sets.write("other", {["main.lua"] = ""})
g_files.write("/bot/mine/main.lua", SCRIPT .. "nothing.here()\n")
drive.expectLog("[BOT] /bot/mine/main.lua:11:")
bot.refresh()
assert(sets.status():find("^Error:\n/bot/mine/main.lua:11: [^\n]*$"), sets.status())
assert(not isCounting())
drive.shot("bot-error.png")
g_files.write("/bot/mine/main.lua", SCRIPT)
drive.click(sets.part("enableButton"))
drive.click(sets.part("enableButton"))
assert(not sets.status() and isCounting() and drive.findText("Hears talk"))

-- Another profile has its own storage.
modules.client_options.setOption("profile", 3)
drive.pause(200)
assert(not isCounting() and next(probe.storage._macros) == nil)
modules.client_options.setOption("profile", 1)
drive.pause(200)
assert(isCounting() and g_files.exists("/bot/mine/storage/profile_3.json"))

-- Another character has its own choice.
drive.logOut()
assert(not isCounting() and #bot.contentsPanel.botTabs.tabs == 0)
enter("Mira")
assert(not bot.contentsPanel.enableButton:isOn() and not isCounting())
drive.logOut()
enter("Rowan")
assert(isCounting() and drive.findText("Hears talk"))
drive.restart()
