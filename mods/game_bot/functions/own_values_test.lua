-- All characters of a profile share a set's storage. What one has chosen, switched on or reached is his own, and a hunt
-- ends with his death.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
drive.world():keepPeace()

local FILES = {["main.lua"] = [[
  keepByCharacter("storage.task", true)
  keepByCharacter("storage.hint", true)
  heals = Config.setup("heal_lists", UI.Config(), "json", function() end)
  fight = Config.setup("targetbot_configs", UI.Config(), "json", function() end)
  control = Config.setup("cavebot_configs", UI.Config(), "json", function(name, on) isOn, chosen = on, name end)
  route = Panels.Waypoints()
  Panels.Looting()
  shield = macro(1000, "Shield", function() end)
]], ["cavebot_configs/cave.json"] = "{}", ["storage/profile_1.json"] = json.encode({
  task = 7, _macros = {Shield = true}, _configs = {cavebot_configs = {selected = "cave", enabled = true}},
  _byCharacter = {["storage.hint"] = {Rowan = 5}, ["storage._configs.heal_lists.enabled"] = {Rowan = true}},
})}
local run

-- Rowan and Mira have used the bot with an older client, which kept one storage for both, and later the names alone.
-- They go on with that, but nobody walks off on what may be another one's hunt. A new character has none of it.
local characters = {}
for _, name in ipairs {"Rowan", "Mira"} do characters[name .. "_" .. drive.version] = {enabled = false, config = "mine"} end
g_settings.setNode("bot", characters)
for i, case in ipairs {{"Joss", "nil false nil"}, {"Mira", "7 true nil"}, {"Rowan", "7 true 5"}} do
  drive.enterGame(case[1])
  run = sets.open("mine", i == 1 and FILES or nil)
  local found = run("return tostring(storage.task) .. ' ' .. tostring(shield.isOn()) .. ' ' .. tostring(storage.hint)")
  assert(found == case[2] and not run("return isOn"), case[1] .. ": " .. found)
  if case[1] == "Mira" then run("shield.setOff()") end
  if case[1] ~= "Rowan" then drive.logOut() end
end
assert(run("return heals.isOn()"))
run("Config.save('cavebot_configs', 'attic', {}) control.refresh()")
local function choose(config, position)
  run("control.setOff() storage._configs.cavebot_configs.selected = '" .. config .. "' control.setOn()")
  run("storage.cavebot.activeConfig = " .. position .. " route.enable()")
end
run("storage.cavebot.configs = {'name:attic', 'name:cave', 'name:well'}")
choose("cave", 3)
run("heals.setOn() storage.looting.enabled, storage.task = true, 480")
local function state()
  return run([[
    local waypoints = storage.cavebot
    return table.concat({tostring(isOn), chosen, tostring(waypoints.enabled == true), waypoints.activeConfig}, " ")
  ]])
end
assert(state() == "true cave true 3")

local function enter(character)
  drive.logOut()
  drive.enterGame(character)
  local told = sets.messages()[1]
  run = sets.open("mine")
  return told
end

enter("Tam")
assert(state() == "false cave false 3" and run("return heals.isOff() and shield.isOff()"), "a new one has the choices")
enter("Mira")
assert(state() == "false cave false 1" and run("return heals.isOff() and shield.isOff()"))
run("storage.task, storage.hint = 1, true")
choose("attic", 2)
drive.expectLog('The hunt has ended: the config chosen in "Waypoints editor" is gone.')
drive.click(drive.find("waypoints").remove)
drive.clickText("Yes")
enter("Rowan")
assert(state() == "true cave true 2" and run("return storage.hint") == 5)
assert(run("return shield.isOn() and storage.task") == 480)

-- What he has chosen is gone: nothing else takes its place in his hunt.
enter("Mira")
run("Config.remove('cavebot_configs', 'cave') storage.cavebot.activeConfig = 2")
drive.click(drive.find("waypoints").remove)
drive.clickText("Yes")
local gone = "The hunt has ended: cave is gone from cavebot_configs."
drive.expectLog(gone)
assert(enter("Rowan") == gone and state() == "false attic false 1")

choose("attic", 1)
local place = g_session.getLocalPlayer():getPosition()
local words = ("The hunt has ended: you died at %d, %d, %d."):format(place.x, place.y, place.z)
drive.expectLog(words)
drive.send("onDeath", {kind = 0, penalty = 100})
assert(state() == "false attic false 1" and table.find(sets.messages(), words) and run("return heals.isOn()"))
local logged = 0
for _, line in ipairs(drive.log()) do logged = logged + (line:find(words, 1, true) and 1 or 0) end
assert(logged == 1, "both switches tell of one death")
drive.shot("bot-died.png")
assert(enter("Rowan") == words and state() == "false attic false 1" and run("return storage.looting.enabled"))
assert(enter("Rowan") == words, "he is told of his death until he hunts again")
run("Config.save('targetbot_configs', 'wolves', {}) fight.refresh() fight.setOn() control.setOn()")
assert(not enter("Rowan"))
assert(run("return isOn and fight.isOn()"))
drive.expectLog("The hunt has ended: wolves is gone from targetbot_configs.")
run("Config.remove('targetbot_configs', 'wolves')")
enter("Rowan")
assert(not run("return isOn"), "nobody is led on who cannot fight")

-- He dies while the set is off: it leads nobody back to what has killed him.
run("control.setOn()")
drive.click(sets.part("enableButton"))
drive.pause(1000)
drive.send("onDeath", {kind = 0, penalty = 100})
drive.expectLog(words)
run = sets.open("mine")
assert(not run("return isOn") and sets.messages()[1] == words)
run("control.setOn()")
run = sets.open("mine")
assert(run("return isOn"), "an old death ends no new hunt")

-- He has lost experience by a death, and hunts again. A client that is killed then leaves the storage as it is now.
local STORAGE = "/bot/mine/storage/profile_1.json"
run("control.setOff()")
drive.click(sets.part("enableButton"))
drive.world():setLevel("Rowan", 5)
run = sets.open("mine")
run("control.setOn() saveConfig()")
local left = g_files.read(STORAGE)
drive.logOut()
g_files.write(STORAGE, left)
drive.enterGame("Rowan")
run = sets.open("mine")
assert(run("return isOn"), "no death since then")

-- One of the same name on another server may be he, if his server has moved. He may be somebody else, too:
-- no hunt leads him on, and what he does from now on is his own.
run("control.setOn()")
local host = G.host
G.host = "two.example"
enter("Rowan")
assert(run("return not isOn and storage.task") == 480)
run("storage.task = 12")
G.host = host
enter("Rowan")
assert(run("return isOn and storage.task") == 480)

-- A new version of the set keeps one more value by character: all who have used the set go on with what was there.
run("storage.late = 3")
g_files.write("/bot/mine/main.lua", 'keepByCharacter("storage.late")\n' .. FILES["main.lua"])
enter("Rowan")
run("storage.late = 4")
for _, case in ipairs {{"Tam", 3}, {"Rowan", 4}} do
  enter(case[1])
  assert(run("return storage.late") == case[2], case[1])
end

-- And one that keeps a whole record: what was his own in it still is.
g_files.write("/bot/mine/main.lua", 'toolSettings("storage.tool", {on = false}, {item = 1})\n' .. FILES["main.lua"])
enter("Tam")
run("storage.tool.on = true")
enter("Rowan")
run("storage.tool.item = 2")
g_files.write("/bot/mine/main.lua", 'keepByCharacter("storage.tool", "rules")\n' .. FILES["main.lua"])
for _, case in ipairs {{"Tam", true}, {"Rowan", false}} do
  enter(case[1])
  assert(run("return storage.tool.on") == case[2] and run("return storage.tool.item") == 2, case[1])
end
