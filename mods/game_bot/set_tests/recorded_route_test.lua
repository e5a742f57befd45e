-- A recorded route goes where the player went: down the stairs, and through the grate, and right to where he has
-- stopped. It is saved as it grows. A door on his way is opened when it is shut, and stays open.
drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local at, world = routes.at, drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
local run = routes.open(drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8")

-- What is recorded before there is a route for it goes into the first one.
drive.click(routes.selector().remove)
drive.pause(600)
drive.clickText("Yes")
run("CaveBot.Recorder.enable()")
g_session.walk(East)
drive.pause(1000)
local recorded = routes.rows()
assert(recorded:find("goto"))
drive.click(routes.selector().add)
routes.answer("first")
assert(routes.rows() == recorded and g_files.read(routes.path("first")):find(recorded, 1, true))
world:moveTo("Rowan", at(98, 100))
drive.pause(6000)
assert(g_files.read(routes.path("first")):find(routes.rows(), 1, true) and routes.rows() ~= recorded)

local function record(name, from, walk)
  drive.click(routes.selector().add)
  routes.answer(name)
  world:moveTo("Rowan", from)
  drive.pause(500)
  run("CaveBot.Recorder.enable()")
  walk()
  local goal = player:getPosition()
  assert(goal.z == 8)
  run("CaveBot.Recorder.disable()")
  world:moveTo("Rowan", from)
  drive.pause(500)
  drive.click(routes.selector().switch)
  assert(drive.waitFor(function() return routes.isAt(goal) end, 60000), name .. "\n" .. routes.rows())
  drive.click(routes.selector().switch)
end

record("stairs", at(101, 85), function()
  for _, direction in ipairs({East, East, East, East, East, West, West}) do
    g_session.walk(direction)
    drive.pause(700)
  end
end)
record("grate", at(98, 100), function()
  drive.click(at(94, 103))
  assert(drive.waitFor(function() return routes.isAt(at(94, 103)) end, 10000))
  g_session.walk(South)  -- one can stand on it
  drive.pause(700)
  g_session.use(g_world.getTile(at(94, 104)):getTopUseThing())
  drive.pause(1500)
end)

-- Out again he goes through the open door, which Mira shuts later.
local outside, door, inside = at(121, 98), at(121, 94), at(122, 88)
drive.click(routes.selector().add)
routes.answer("door")
world:moveTo("Rowan", outside)
drive.pause(500)
run("CaveBot.Recorder.enable()")
local function useDoor() g_session.use(g_world.getTile(door):getTopUseThing()) end
for _, walk in ipairs({{at(121, 95), useDoor}, {inside}, {outside}}) do
  player:autoWalkTo(walk[1])
  assert(drive.waitFor(function() return routes.isAt(walk[1]) end, 20000))
  if walk[2] then walk[2]() end
  drive.pause(500)
end
run("CaveBot.Recorder.disable()")
local mira = drive.join("Mira")
world:moveTo("Mira", at(122, 95))
local function usesInRounds(count)
  local uses = #drive.requests("use")
  for _ = 1, count do
    assert(drive.waitFor(function() return player:getPosition().y < door.y end, 60000), routes.rows())
    assert(drive.waitFor(function() return player:getPosition().y > door.y + 1 end, 60000))
  end
  return #drive.requests("use") - uses
end
drive.click(routes.selector().switch)
drive.equal(usesInRounds(2), 0)
mira.send("use", {thing = {pos = door, stackPos = 1, itemId = g_world.getTile(door):getTopUseThing():getId()}})
assert(drive.waitFor(function() return not g_world.getTile(door):isWalkable(true) end, 1000))
drive.equal(usesInRounds(2), 1)

-- An older recording uses it twice in each round: shut in the first one, it is opened again, and stays open.
local recording = g_files.read(routes.path("door"))
run = routes.open(routes.name)
routes.start((recording:gsub(",door", "")))
drive.equal(usesInRounds(4), 4)

-- When more than half of his health is lost and nothing heals him, he goes back to the first square, in town. From a loop
-- below it no way leads there.
local down = "goto:1098,1100,7\ngoto:1094,1103,7,0\nuse:1094,1104,7\nlabel:hunt\ngoto:1092,1112,8\ngoto:1098,1112,8\n"
local alarms = 0
getfenv(run("return CaveBot.step")).playAlarm = function() alarms = alarms + 1 end
local function setHealth(percent) world:setHealth("Rowan", math.floor(player:getMaxHealth() * percent / 100)) end
local function carry(things) world:give("Rowan", {id = 2854, contents = things}, InventorySlotBack) end
for count, route in ipairs({
  {rest = "gotolabel:hunt", ends = at(98, 112, 8)},
  {rest = "goto:1087,1112,8,0\nuse:1086,1112,8\ngoto:1086,1112,8,0\ngoto:1092,1102,7", ends = at(98, 100)},
}) do
  world:moveTo("Rowan", at(98, 100))
  setHealth(100)
  drive.pause(500)
  routes.start(down .. route.rest)
  assert(drive.waitFor(function() return player:getPosition().x > 1095 and player:getPosition().z == 8 end, 60000))
  carry({{id = 266, count = 5}})
  world:setMana("Rowan", 0)
  setHealth(45)
  drive.pause(4000)
  assert(run("return CaveBot.isOn()"), "he has potions")
  carry({})
  for _ = 1, 4 do
    setHealth(30)
    drive.pause(1000)
    setHealth(45)
    drive.pause(1000)
  end
  assert(run("return CaveBot.isOn()"), "something heals him")
  drive.expectLog("The hunt has ended: the character is hurt, and no healing tool that is on can heal him.")
  routes.waitForStop()
  local stands = player:getPosition()
  assert(stands.z == route.ends.z and math.abs(stands.x - route.ends.x) <= 1 and math.abs(stands.y - route.ends.y) <= 1,
         json.encode(stands))
  drive.equal(alarms, count)
end

-- There he stays, whomever he attacks and also when the player ends an attack, until he is led.
local stands = player:getPosition()
local function distance() return run("return getDistanceBetween(pos(), g_session.getAttackedCreature():getPosition())") end
run("TargetBot.setOn()")
world:addMonster("Rat", at(98, 96))
drive.pause(5000)
assert(routes.isAt(stands) and distance() > 1)
drive.press("Escape")
drive.pause(2000)
assert(routes.isAt(stands))
drive.press("Up")
assert(drive.waitFor(function() return distance() == 1 end, 5000))
