-- The larger set's errands, when he is laden with loot and somebody stands in his way.
local version = drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local at, play = routes.at, routes.play
local BACKPACK, BAG, MANA_POTION, STRONG_POTION, STEEL_BOOTS = 2854, 2853, 268, 236, 3554
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")

-- Armour of many kinds, boots that he puts on by a rule, and potions in a bag, all closed as after each login
local contents = {{id = BAG, contents = {{id = MANA_POTION, count = 5}}}, {id = STEEL_BOOTS}}
for _, id in ipairs({3357, 3359, 3363, 3364, 3367, 3368, 3372, 3373, 3374, 3375, 3376}) do
  table.insert(contents, {id = id})
end
world:give("Rowan", {id = BACKPACK, contents = contents}, InventorySlotBack)
local run = routes.open("Ulvane_4.8")
run([[
  storage.EquipperPanel.rules = {{name = "boots", mainCondition = 1, data = {0, 0, 0, 3554, 0, 0, 0, 0, 0}}}
  Supplies.addSupplyItem(268, 10, 100)
]])

local function standAt(place)
  world:moveTo("Rowan", place)
  drive.pause(1000)
end

local function leaveSomeCapacity()
  for level = 10, 500, 5 do
    if player:getFreeCapacity() >= 110 then return end
    world:setLevel("Rowan", level)
    drive.pause(100)
  end
end

-- Potions are bought and withdrawn as far as he can carry them.
leaveSomeCapacity()
standAt(at(133, 91))
world:setMoney("Rowan", 100000)
drive.expectLog("no capacity is left for item 268, proceeding")
assert(play("buysupplies:Sela") and player:getInventoryCount(MANA_POTION) > 25 and player:getFreeCapacity() < 2)
assert(#drive.requests("openContainer") == 0, "a bag is opened to be counted")
if version == 1525 then
  leaveSomeCapacity()
  standAt(at(80, 93))
  assert(play("withdraw:1,236,100") and player:getInventoryCount(STRONG_POTION) > 30 and player:getFreeCapacity() < 2)
end

-- A slow sale takes as long as it needs, and leaves him what he wears.
standAt(at(120, 89))
assert(play("sellall:Hild,yes"))
routes.openBackpack()
assert(player:getItemsCount(3376) == 0 and player:getItemsCount(STEEL_BOOTS) == 1)

-- He goes round Mira, who stands still on the straight way.
world:addCreature({name = "Ada", type = CreatureTypeNpc, healthPercent = 100, outfit = {type = 130}}, at(66, 132))
drive.join("Mira")
world:moveTo("Mira", at(71, 132))
standAt(at(72, 132))
assert(play("bank:deposit,Ada", 20000) and player:getPosition().x <= 1069)
