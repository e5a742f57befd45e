-- Whom either set attacks, with what, and where it stands meanwhile.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world, await, at = hunter.world, hunter.await, hunter.at
local RUNE, BLANK_RUNE, GROUP_SPELL = 3174, 3147, "harmless words"
local player = hunter.enter("Mira")
world:give("Mira", BLANK_RUNE, InventorySlotLeft) -- in place of her wand: the targets are to last
local run

local present = {}
local function dummy(...)
  present[#present + 1] = hunter.dummy(...)
  return present[#present]
end

local function clear()
  run("TargetBot.setOff()")
  g_session.cancelAttackAndFollow()
  for _, creature in ipairs(present) do world:setHealth(creature:getId(), 0) end
  present = {}
  hunter.goHome()
end

local function status() return run("return TargetBot.getStatus()") end
local function awaitTarget(creature) await(function() return g_session.getAttackedCreature() == creature end) end
local function awaitStatus(text) await(function() return status() == text end, 2000) end

local function settles(isRight)
  await(isRight)
  drive.pause(1500)
  assert(isRight())
end

-- All around her somebody stands, and one imp behind another. A mage may choose the farther one.
local function chooseBehindOthers()
  for _, square in ipairs {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}} do dummy("Stone", unpack(square)) end
  local near, far = dummy("Imp", 1, 0), dummy("Imp", 3, 0)
  hunter.hunt({{name = "imp", chase = true}})
  awaitTarget(near)
  g_session.attack(far)
  drive.pause(700)
  assert(g_session.getAttackedCreature() == far)
  clear()
end

local function playCommonRules(firstPriority)
  chooseBehindOthers()

  -- Priorities, and the toggle that shows them
  local near, far = dummy("Small Imp", 1, 0), dummy("Big Imp ", -3, 2)
  dummy("Imps", 0, 1)
  hunter.hunt({{name = "*imp"}, {name = "big*", priority = 20, danger = 4}, {name = "(", priority = 99}, {name = ","}})
  awaitTarget(far)
  local page = hunter.tab("Target")
  drive.click(page:descendantById("debug"))
  drive.pause(200)
  assert(near:getText() == "*imp\n" .. firstPriority, near:getText())
  assert(run("return TargetBot.Danger()") == 5 and run("return TargetBot.isActive()"))
  drive.shot("bot-targeting-" .. hunter.set .. ".png")
  drive.click(page:descendantById("debug"))
  assert(near:getText() == "")

  -- A rule is changed by a double click, and removed.
  local list = run("return TargetBot.targetList")
  drive.doubleClick(list:getChildren()[2])
  drive.pause(50)
  local editor = rootWidget:getFocusedChild()
  assert(editor.content.left.priority.text:getText() == "Priority: 10")
  editor.content.left.priority.scroll:setValue(0)
  editor.content.left.maxDistance.scroll:setValue(1)
  drive.click(editor.content.right.chase)
  if hunter.set == "cavebot_1.3" then drive.click(editor.ok) else drive.press("Enter") end
  await(function() return g_session.getAttackedCreature() == near end)
  drive.click(list:getChildren()[1])
  drive.click(page:descendantById("editor").buttons.remove)
  awaitStatus("Waiting")
  assert(#json.decode(g_files.read(hunter.profilePath("test"))).targeting == 3)
  clear()

  -- Places
  for _, case in ipairs {
    {rule = {chase = true}, from = {5, 2}, is = function(d) return d == 1 end},
    {rule = {keepDistance = true, keepDistanceRange = 3}, from = {1, 0}, is = function(d) return d == 3 or d == 4 end},
    {rule = {lure = true, lureCount = 2}, from = {1, 0}, is = function(d) return d >= 5 end, keepsMoving = true},
    {rule = {avoidAttacks = true}, from = {0, 1}, is = function() return table.equals(player:getPosition(), at(-1, 0)) end},
  } do
    local imp = dummy("Imp", case.from[1], case.from[2])
    case.rule.name = "imp"
    hunter.hunt({case.rule})
    local wait = case.keepsMoving and await or settles
    wait(function() return case.is(hunter.distanceTo(imp)) end)
    clear()
  end

  -- The route may go on until three are there. While it is off, he goes to the first.
  hunter.hunt({{name = "imp", chase = true, lureCavebot = true, lureCount = 3}})
  local first = dummy("Imp", 4, 0)
  await(function() return hunter.distanceTo(first) == 1 end)
  local here = player:getPosition()
  g_files.write("/bot/" .. hunter.set .. "/cavebot_configs/here.cfg", ("goto:%d,%d,%d\n"):format(here.x, here.y, here.z))
  run("storage._configs.cavebot_configs.selected = 'here' CaveBot.setOn()")
  dummy("Imp", 2, 1)
  awaitStatus("Luring using CaveBot")
  run("TargetBot.disableLuring()")
  awaitStatus("Attacking (luring off)")
  run("TargetBot.enableLuring()")
  dummy("Imp", 2, 2)
  awaitStatus("Attacking")
  assert(not run("return TargetBot.isCaveBotActionAllowed()"))
  run("CaveBot.setOff()")
  clear()
end

drive.expectLog('The search expression "^($" is not valid')

run = hunter.open("cavebot_1.3")
playCommonRules(4)

-- A rune for one, a spell for a group unless a player stands near.
dummy("Imp", 2, 0)
hunter.hunt({{
  name = "imp", useRuneAttack = true, attackRune = BLANK_RUNE, useGroupAttack = true, groupAttackSpell = GROUP_SPELL,
  minManaGroup = 0, groupAttackRadius = 2,
}})
drive.pause(4500)
assert(#drive.requests("useInventoryItemWith") == 3 and hunter.said(GROUP_SPELL) == 0)
dummy("Stranger", -2, 0, {type = CreatureTypePlayer})
dummy("Imp", 2, 1)
drive.pause(1000)
assert(hunter.said(GROUP_SPELL) == 0)
world:setHealth(table.remove(present, 2):getId(), 0)
await(function() return hunter.said(GROUP_SPELL) == 1 end, 1000)
clear()

run = hunter.open("Ulvane_4.8")
playCommonRules(11)

-- Dynamic luring: on at one, off only at three, and still off at two.
hunter.hunt({{name = "imp", dynamicLure = true, lureMin = 1, lureMax = 3}})
run("storage._configs.cavebot_configs.selected = 'here' CaveBot.setOn()")
for count, expected in ipairs {"Luring using CaveBot", "Luring using CaveBot", "Attacking"} do
  dummy("Imp", 2, count - 1)
  drive.pause(500)
  assert(status() == expected)
end
world:setHealth(table.remove(present):getId(), 0)
drive.pause(500)
assert(status() == "Attacking")
run("CaveBot.setOff()")
clear()

-- Beside the monster, facing it
dummy("Imp", 1, 1)
hunter.hunt({{name = "imp", faceMonster = true}})
settles(function() return table.equals(player:getPosition(), at(1, 0)) and player:getDirection() == South end)
clear()

-- The distance is kept within reach of the anchor.
local imp = dummy("Imp", 1, 0)
hunter.hunt({{name = "imp", keepDistance = true, keepDistanceRange = 3, anchor = true, anchorRange = 3}})
settles(function() return hunter.distanceTo(imp) >= 3 end)
clear()

-- Away from a tree, to where all eight neighbours are free
dummy("Imp", -1, 0)
hunter.hunt({{name = "imp", rePosition = true, rePositionAmount = 7}})
settles(function() return run("return getWalkableTilesCount(pos())") == 8 end)
clear()

-- No arrows where a stranger stands.
imp = dummy("Imp", 2, 0)
hunter.hunt({{name = "imp", diamondArrows = true, rpSafe = true}})
awaitTarget(imp)
dummy("Stranger", 4, 1, {type = CreatureTypePlayer})
awaitTarget(nil)
clear()

-- Nor is a monster followed that has got too far away.
imp = dummy("Imp", 2, 0)
hunter.hunt({{name = "imp", rpSafe = true, maxDistance = 3}})
awaitTarget(imp)
world:moveTo("Mira", at(-3, 0))
settles(function() return not g_session.getAttackedCreature() end)
clear()

-- One that he can neither reach nor hurt does not hold the route up for ever.
imp = dummy("Imp", 4, 0)
hunter.hunt({{name = "imp", chase = false}})
awaitTarget(imp)
g_files.write("/bot/Ulvane_4.8/cavebot_configs/on.cfg", "function:hasGoneOn = true return true\n")
run("storage._configs.cavebot_configs.selected = 'on' CaveBot.setOn()")
await(function() return run("return hasGoneOn") end)
assert(not g_session.getAttackedCreature())
run("CaveBot.setOff()")
clear()

-- A summon is no target.
world:give("Mira", RUNE)
local mage = hunter.monster("Skeleton Mage", 3, 3)
hunter.hunt({{name = "skeleton mage"}, {name = "skeleton", priority = 10}})
run("useWith(" .. RUNE .. ", getCreatureByName('Skeleton Mage'))")
await(function() return run("return getCreatureByName('Skeleton')") end)
drive.pause(500)
assert(g_session.getAttackedCreature() == mage and run("return getMonsters()") == 1)

-- Who keeps his distance walks to a doorway before he wastes his mana on the wall, and stays where he sees through it.
clear()
for y = -6, 6 do
  if y ~= 1 then world:place(at(2, y), 1185) end
end
imp = dummy("Imp", 3, 0)
hunter.hunt({{name = "imp", keepDistance = true, keepDistanceRange = 3, useSpellAttack = true, attackSpell = "see me", minMana = 0}})
await(function() return hunter.said("see me") > 0 end)
drive.pause(1000)
for _ = 1, 20 do
  drive.pause(100)
  assert(imp:canShoot(10))
end
clear()

-- Whom he attacks by hand stays the target.
hunter.hunt({{name = "imp"}, {name = "bear", priority = 10}})
imp = dummy("Imp", -2, 0)
awaitTarget(imp)
local bear = dummy("Bear", 0, 2)
awaitTarget(bear)
g_session.attack(imp)
drive.pause(600)
assert(g_session.getAttackedCreature() == imp)
clear()

-- A bow without arrows, after a login with the hunt still on: he is told so until he has some.
local NO_AMMUNITION = "The weapon has no ammunition."
drive.expectLog(NO_AMMUNITION)
drive.expectLog("busy")
local function isTold() return (hunter.sets.messages()[1] or ""):find(NO_AMMUNITION, 1, true) ~= nil end
hunter.hunt({{name = "imp", chase = false}})
drive.logOut()
hunter.enter("Mira")
world:give("Mira", 3350, InventorySlotLeft)
imp = dummy("Imp", 3, 0)
await(isTold)
run("tellIdle('busy')")
assert(not isTold())
world:moveTo("Mira", at(0, 1))
await(isTold)
world:give("Mira", {id = 3447, count = 50}, InventorySlotAmmo)
await(function() return not isTold() end)
world:give("Mira", BLANK_RUNE, InventorySlotLeft)
clear()

-- Profiles by name
drive.expectLog("there is no targetbot profile with that name!")
run("TargetBot.setCurrentProfile('../targetbot_configs/Town_rats')")
assert(run("return TargetBot.getCurrentProfile()") == "test")
run("TargetBot.setCurrentProfile('Town_rats')")
assert(run("return TargetBot.isOn() and TargetBot.targetList:getChildren()[1]:getText() == '*' and Ulvane.lootItems[1] == 3031"))

-- A new one keeps the loot that it begins with.
local selector = hunter.tab("Target"):descendantById("botConfig")
local function add(name)
  drive.click(selector.add)
  drive.press("Ctrl+A")
  drive.write(name)
  drive.press("Enter")
  drive.pause(100)
end
add("wolves")
assert(g_files.read(hunter.profilePath("wolves")):find("3031"))
run("TargetBot.setCurrentProfile('Town_rats') TargetBot.setOn()")

-- Rules that are written before there is a profile for them go into the first one.
local gone = "The hunt has ended: Town_rats is gone from targetbot_configs."
drive.expectLog(gone)
while selector.list:getCurrentOption() do
  drive.click(selector.remove)
  drive.pause(600)
  drive.clickText("Yes")
end
run("TargetBot.Creature.addConfig({name = 'Imp'}) TargetBot.save()")
add("first")
assert(run("return #TargetBot.targetList:getChildren()") == 1 and g_files.read(hunter.profilePath("first")):find("Imp"))

-- Routes and scripts switch it on and off, too: only his own press takes the reason away.
run("TargetBot.setOn() TargetBot.setOff()")
assert(table.find(hunter.sets.messages(), gone))
drive.click(selector.switch)
assert(run("return TargetBot.isOn()") and not table.find(hunter.sets.messages(), gone))
