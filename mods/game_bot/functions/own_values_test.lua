-- All characters of a profile share a set's storage, but a route leads only the one who was set on it, and not after death.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
drive.world():keepPeace()
drive.enterGame("Rowan")

local FILES = {["main.lua"] = [[
  control = Config.setup("cavebot_configs", UI.Config(), "json", function(_, on) isOn = on end)
  heals = Config.setup("heal_lists", UI.Config(), "json", function() end)
  route = Panels.Waypoints()
  Panels.Looting()
]]}
local run = sets.open("mine", FILES)
run("Config.save('cavebot_configs', 'cave', {}) control.refresh() control.setOn()")
run("storage.cavebot.configs = {'name:cave'} route.enable()")
run("heals.setOn() storage.looting.enabled = true")
local function state() return run("return tostring(isOn) .. ' ' .. tostring(storage.cavebot.enabled)") end
assert(state() == "true true")

local function enter(character)
  drive.logOut()
  drive.enterGame(character)
  local told = sets.messages()[1]
  run = sets.open("mine")
  return told
end
enter("Mira")
assert(state() == "false false" and run("return heals.isOn()"), "other lists are for all characters")
enter("Rowan")
assert(state() == "true true")

local place = g_session.getLocalPlayer():getPosition()
local words = ("The hunt has ended: you died at %d, %d, %d."):format(place.x, place.y, place.z)
drive.expectLog(words)
drive.send("onDeath", {kind = 0, penalty = 100})
assert(state() == "false false" and sets.messages()[1] == words and run("return heals.isOn()"))
local logged = 0
for _, line in ipairs(drive.log()) do logged = logged + (line:find(words, 1, true) and 1 or 0) end
assert(logged == 1, "both switches tell of one death")
drive.shot("bot-died.png")
assert(enter("Rowan") == words and state() == "false false" and run("return storage.looting.enabled"))
assert(not sets.messages()[1] and not enter("Rowan"), "he is told of his death once")
run("control.setOn()")
enter("Rowan")
assert(run("return isOn"))
