-- The player chooses a bag for his gold and fills both lists; what he loots lands as chosen.
local player = drive.enterGame("Rowan", 1525)
local world, worn = drive.world(), drive.find("inventoryWindow").onPanel
local GOLD, HAM, ROPE, BAG, SWORD, AMMO_SLOT = 3031, 3582, 3003, 2853, 3264, 10
local function last(request) local all = drive.requests(request); return all[#all] end
local function shown(id) return drive.find("quicklootWindow"):descendantById(id) end

if drive.restarted then
  assert(QuickLoot.data.filter == 2 and QuickLoot.lootExists(SWORD, 1) and QuickLoot.lootExists(GOLD))
  assert(last("sendQuickLootList").kind == 1 and last("sendQuickLootList").itemIds[1] == GOLD)
  QuickLoot.toggle()
  assert(shown("30").item:getItemId() == BAG and not shown("checkbox"):isChecked())
  drive.click(shown("30").clearLoot)
  assert(#QuickLoot.lootContainers == 0)
  drive.logOut()
  drive.enterGame("Mira")
  assert(QuickLoot.data.filter == 1 and #last("sendQuickLootList").itemIds == 0)
  return
end

world:keepPeace()
world:give("Rowan", BAG, AMMO_SLOT)
drive.pause()
drive.click(worn.tools.item, "right")
drive.choose("Manage Loot Containers")
assert(shown("checkbox"):isChecked() and #drive.requests("sendLootContainer") == 0)

local here = player:getPosition()
local beside = {x = here.x + 1, y = here.y, z = here.z}
local behind = {x = here.x - 1, y = here.y, z = here.z}
world:place(behind, BAG)
drive.click(shown("30").chooseLoot)
drive.click(behind)
drive.clickText("Ok")
assert(shown("30").item:getItemId() == 0 and #drive.requests("sendLootContainer") == 0)
drive.click(shown("30").chooseLoot)
drive.click(worn.tools.item)
assert(shown("30").item:getItemId() == BAG and shown("30").item2:getItemId() == 0)
for _ = 1, 2 do drive.click(shown("30").item) end
assert(#drive.requests("sendLootContainer") == 3, "it is mistaken for another open bag")
local bag = assert(g_session.getContainer(0))

drive.click(shown("add"))
drive.click(worn.sword.item)
assert(shown(tostring(SWORD)).label:getText() == "sword")
QuickLoot.addLootList(ROPE)
QuickLoot.addLootList(HAM)
drive.pause()
drive.shot("quick-loot.png")
drive.click(shown(tostring(HAM)).remove)
assert(#last("sendQuickLootList").itemIds == 2)
drive.click(shown("search"))
drive.write("rop")
drive.click(shown("clear"))
assert(drive.findText("Do you want to take rope off this list?"))
drive.clickText("No")
drive.click(shown("search").clearButton)

-- A dead rat; on it come corpses whose loot is not left to chance.
world:setHealth(world:addMonster("Rat", beside), 0)
drive.pause(100)
local corpse = g_world.getTile(beside):getTopUseThing():getId()

-- Gives how many hams and ropes he has got.
local function loot()
  local hams, ropes = player:getInventoryCount(HAM), player:getInventoryCount(ROPE)
  world:place(beside, {id = corpse, contents = {{id = GOLD, count = 7}, {id = HAM}, {id = ROPE}}})
  drive.press("Alt+Q")
  return player:getInventoryCount(HAM) - hams, player:getInventoryCount(ROPE) - ropes
end
local hams, ropes = loot()
assert(hams >= 1 and ropes == 0 and #bag:getItems() == 1 and bag:getItems()[1]:getId() == GOLD)

QuickLoot.addLootList(GOLD, 2)
drive.pause()
assert(last("sendQuickLootList").kind == 0)
drive.click(shown("accepted"))
assert(shown("add"):getText() == "Add to Accepted Loot List" and not shown("skipped"):isChecked())
local coins = player:getInventoryCount(GOLD)
assert(loot() == 0 and player:getInventoryCount(GOLD) >= coins + 7)
drive.click(shown("checkbox"))
drive.logOut()
drive.restart()
