-- What a tool keeps is each character's own. The rest of a set's storage is shared, and a hunt ends with his death.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
drive.world():keepPeace()

local FILES = {["main.lua"] = [[
  tool = toolSettings("storage.tool", {on = false, item = 1})
  keepByCharacter("storage.task")
  fight = Config.setup("targetbot_configs", UI.Config(), "json", function() end)
  control = Config.setup("cavebot_configs", UI.Config(), "json", function(name, on) isOn, chosen = on, name end)
  route = Panels.Waypoints()
  Panels.Looting()
  shield = macro(1000, "Shield", function() end)
]], ["cavebot_configs/attic.json"] = "{}", ["cavebot_configs/cave.json"] = "{}", ["storage/profile_1.json"] = json.encode({
  food = 3, task = 7, tool = {on = true, item = 5}, _macros = {Shield = true},
  _configs = {cavebot_configs = {selected = "cave", enabled = true}},
})}
local STORAGE = "/bot/mine/storage/profile_1.json"
local run

local function enter(character)
  if g_session.isOnline() then drive.logOut() end
  drive.enterGame(character)
  local told = sets.messages()[1]
  run = sets.open("mine", FILES)
  FILES = nil
  return told
end

local function check(character, task, on, item, shield, config)
  enter(character)
  drive.equal(run("return {tostring(storage.task), tool.on, tool.item, shield.isOn(), chosen, isOn, storage.food}"),
              {tostring(task), on, item, shield, config, false, 3})
end

-- Rowan and Mira have used the bot with a client that shared all this. Each has a copy, but for the hunt, which may be the
-- other one's. Joss is new.
g_settings.setNode("bot", {["Rowan_860"] = {enabled = false, config = "mine"}, ["Mira_1525"] = {isNew = true}})
check("Joss", nil, false, 1, false, "attic")
run("storage.task, tool.on, tool.item = 1, true, 2 shield.setOn()")

-- Of Rowan's record, that client had kept the switch for himself.
drive.logOut()
local storage, server = json.decode(g_files.read(STORAGE)), nil
for character in pairs(storage._byCharacter["storage.task"]) do server = server or character:match("^Joss(.+)") end
storage._byCharacter["storage.tool.on"] = {["Rowan" .. server] = false}
g_files.write(STORAGE, json.encode(storage))

check("Mira", 7, true, 5, true, "cave")
run("storage.task, tool.item = 8, 6 shield.setOff()")
check("Rowan", 7, false, 5, true, "cave")
check("Joss", 1, true, 2, true, "attic")
check("Mira", 8, true, 6, false, "cave")
check("Tam", nil, false, 1, false, "attic")

-- What a tool begins to keep later was there for all of them, new ones too.
run("storage.late = {depth = 3}")
g_files.write("/bot/mine/late.lua", 'late = toolSettings("storage.late", {depth = 1})')
enter("Mira")
run("late.depth = 4")
for character, depth in pairs({Rowan = 3, Mira = 4, Aldric = 3}) do
  enter(character)
  drive.equal(run("return late.depth"), depth)
end

-- Each hunts by his own choice.
local function choose(config, position)
  run("control.setOff() storage._configs.cavebot_configs.selected = '" .. config .. "' control.setOn()")
  run("storage.cavebot.activeConfig = " .. position .. " route.enable()")
end
local function state()
  return run([[
    local waypoints = storage.cavebot
    return table.concat({tostring(isOn), chosen, tostring(waypoints.enabled == true), waypoints.activeConfig}, " ")
  ]])
end
enter("Rowan")
run("storage.cavebot.configs = {'name:attic', 'name:cave', 'name:well'}")
choose("cave", 3)
run("storage.looting.enabled = true")
assert(state() == "true cave true 3")
enter("Mira")
assert(state():find("^false cave false"), state())
choose("attic", 2)
drive.expectLog('The hunt has ended: the config chosen in "Waypoints editor" is gone.')
drive.click(drive.find("waypoints").remove)
drive.pause(500)  -- a question does not take the click that was meant for what it covers
drive.clickText("Yes")
enter("Rowan")
assert(state() == "true cave true 2")

-- What he has chosen is gone: nothing else takes its place in his hunt.
enter("Mira")
run("Config.remove('cavebot_configs', 'cave') storage.cavebot.activeConfig = 2")
drive.click(drive.find("waypoints").remove)
drive.pause(500)
drive.clickText("Yes")
local gone = "The hunt has ended: cave is gone from cavebot_configs."
drive.expectLog(gone)
assert(enter("Rowan") == gone and state() == "false attic false 1")

choose("attic", 1)
local place = g_session.getLocalPlayer():getPosition()
local words = ("The hunt has ended: you died at %d, %d, %d."):format(place.x, place.y, place.z)
drive.expectLog(words)
drive.send("onDeath", {kind = 0, penalty = 100})
assert(state() == "false attic false 1" and table.find(sets.messages(), words))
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

-- One of the same name on another server is somebody else.
local host = G.host
G.host = "two.example"
enter("Rowan")
assert(not run("return isOn"))
G.host = host
enter("Rowan")
assert(run("return isOn"))
