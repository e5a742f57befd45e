-- The attacking panel chooses its target by the rules, and stands where they want it. The monsters here never move.
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Tam")
local function at(x, y) return {x = 1000 + x, y = 1000 + y, z = 7} end
world:moveTo("Tam", at(100, 116))
local near, far = world:addMonster("Slime", at(100, 115)), world:addMonster("Ogre", at(100, 120))

local run = sets.open("fight", {["main.lua"] = "Panels.Attacking()"})
local stored, panel = run("return storage.attacking"), drive.find("attacking")
local function follow(rules)
  local text = "name:Test"
  for name, changes in pairs(rules) do
    local rule = {priority = 1, danger = 1, minHealth = 0, maxHealth = 100, attack = true, maxDistance = 8}
    for field, value in pairs(changes) do rule[field] = value end
    text = text .. "\n" .. name .. ":" .. json.encode(rule)
  end
  stored.configs[1], stored.activeConfig, stored.enabled = text, 1, false
  drive.click(panel.enableButton)
  drive.pause(5000)
end
local function distanceTo(id)
  local a, b = player:getPosition(), g_world.getCreature(id):getPosition()
  return math.abs(a.x - b.x), math.abs(a.y - b.y)
end

follow {["*"] = {avoidAttacks = true}}
local dx, dy = distanceTo(near)
assert(g_session.getAttackedCreature():getId() == near and dx == 1 and dy == 1)

follow {slime = {}, ogre = {priority = 10, dontWalk = true, attackSpell = "hit"}}
assert(g_session.getAttackedCreature():getId() == far and g_world.getCreature(far).ignoreByWaypoints)
assert(math.max(distanceTo(near)) == 1 and #drive.requests("talk") == 3)

follow {ogre = {}}
assert(math.max(distanceTo(far)) == 1)
follow {ogre = {keepDistance = true, distance = 3}}
assert(math.max(distanceTo(far)) == 3)

-- A rule that cannot be read is reported and outlasts a change; the editor goes with the set.
drive.expectLog("Invalid monster config: bat, error: ")
stored.configs[1] = stored.configs[1] .. "\nbat:{oops"
drive.click(panel.enableButton)
drive.click(panel.mRemove)
assert(stored.configs[1] == "name:Test\n\nbat:{oops\n")
drive.click(panel.mAdd)
drive.click(sets.part("enableButton"))
assert(not drive.find("monsterEditor"))
