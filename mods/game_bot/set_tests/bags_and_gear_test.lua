-- The larger set keeps bags, quiver, coins and equipment in order.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Wren")
local world, player = drive.world(), me.player
local isNew = g_session.getClientVersion() > 860
local RED_BACKPACK, QUIVER, LOOT_BAG, GROUND_BAG, POTION, FLASK = 2858, 2859, 23721, 2853, 266, 283
local ARROW, BOLT, LIFE_RING, MIGHT_RING, SWORD, AXE = 3447, 3446, 3052, 3048, 3264, 3276
local function opened(id) return me.run("return getContainerByItem(" .. id .. ")") end
local function amountIn(container, id)
  local amount = 0
  for _, item in ipairs(container:getItems()) do amount = amount + (item:getId() == id and item:getCount() or 0) end
  return amount
end
local function worn(slot) return player:getInventoryItem(slot) and player:getInventoryItem(slot):getId() end

-- A named container is reopened, retitled, minimised and sorted into.
world:give("Wren", RED_BACKPACK)
local ui = me.setUp("Tools", "renameContainers", "containersWindow")
drive.click(ui.addItem)
assert(ui.containerName:isOn() and #me.storage.renameContainers.list == 4)
me.type(ui.containerName, "Potions")
ui.containerId:setItemId(RED_BACKPACK)
drive.click(ui.addItem)
local row = ui.entryList:getFocusedChild()
drive.click(row)
assert(row:getText() == "Potions" and ui.containerId:getItemId() == RED_BACKPACK)
ui.sortList.items:firstChild():setItemId(POTION)
drive.click(row:childById("state"))
drive.click(ui.sort)
drive.click(ui.purse)
drive.shot("bot-containers.png")
drive.click(ui.closeButton)
g_window.resize({width = 1280, height = 1000})  -- room for the bags at their own height
drive.pause(100)
me.press("Tools", "Open Minimised")
me.press("Tools", "Reopen All")
me.await(function() return opened(RED_BACKPACK) and amountIn(opened(RED_BACKPACK), POTION) == 5 end)
local window = opened(RED_BACKPACK).window
assert(window.miniwindowTitle:getText() == "Potions" and window:isOn())
local height = opened(2854).window:getHeight()
me.press("Tools", "Minimise All")
assert(opened(2854).window:getHeight() < height)

me.storage.renameContainers.forceOpen = true
g_session.closeContainer(opened(RED_BACKPACK):getId())
me.await(function() return opened(RED_BACKPACK) and opened(RED_BACKPACK).window ~= window end)

-- The loot bag is kept open with a purse and without one.
me.storage.renameContainers.purse, me.storage.renameContainers.lootBag = true, true
world:give("Wren", LOOT_BAG)
me.await(function() return opened(LOOT_BAG) end)
me.storage.renameContainers.purse, me.storage.renameContainers.lootBag = false, false

-- Nothing of his is put into a bag on the ground.
me.storage.renameContainers.forceOpen = false
g_session.closeContainer(opened(RED_BACKPACK):getId())
world:place(me.at(-1, 0), {id = RED_BACKPACK, contents = {{id = FLASK}}})
drive.pause(100)
g_session.openContainer(g_world.getTile(me.at(-1, 0)):getTopUseThing())
me.await(function() return opened(RED_BACKPACK) end)
world:give("Wren", {id = POTION, count = 3})
drive.pause(6000)
assert(amountIn(opened(RED_BACKPACK), POTION) == 0)
g_session.closeContainer(opened(RED_BACKPACK):getId())

-- Trash and coins. What is in a bag on the ground stays there.
world:place(me.at(1, 0), {id = GROUND_BAG, contents = {{id = FLASK}}})
drive.pause(100)
g_session.openContainer(g_world.getTile(me.at(1, 0)):getTopUseThing())
me.await(function() return opened(GROUND_BAG) end)
world:give("Wren", FLASK)
me.press("Tools", "Dropper")
me.await(function() return me.run("return isOnTile(" .. FLASK .. ", pos())") end)
drive.pause(1000)
assert(amountIn(opened(GROUND_BAG), FLASK) == 1)
g_session.closeContainer(opened(GROUND_BAG):getId())
world:give("Wren", {id = 3031, count = 50})
me.await(function() return me.run("return itemAmount(3035) == 1 and itemAmount(3031) == 0") end)

-- The quiver
world:give("Wren", {id = QUIVER, contents = {{id = BOLT, count = 7}}}, InventorySlotRight)
world:give("Wren", {id = ARROW, count = 40})
drive.pause(100)
g_session.openContainer(player:getInventoryItem(InventorySlotRight))
drive.pause(100)
local slot = modules.game_inventory.getSlot5()
assert(slot:childById("count"):getText() == (isNew and "7" or ""))
me.press("Tools", "Quiver Manager")
me.await(function() return amountIn(opened(QUIVER), ARROW) == 40 and amountIn(opened(QUIVER), BOLT) == 0 end)
assert(slot:childById("count"):getText() == (isNew and "40" or ""))

-- The analyser counts what is shot from it.
local bear = me.addMonster("Polar Bear", 3, 0)
g_session.attack(bear)
me.await(function() return amountIn(opened(QUIVER), ARROW) == 39 end)
assert(me.run("return Analyzer.getTotalWaste() == SupplyPrices.arrow"))
world:slay(bear:getId(), "Wren")

-- A rule with two conditions, made from what is worn
world:give("Wren", MIGHT_RING)
ui = me.setUp("HP", "EquipperPanel", "equipWindow")
drive.click(ui.cloneEq)
assert(ui.body:getItemId() == worn(InventorySlotBody))
ui.finger:setItemId(MIGHT_RING)
drive.click(ui.feet, "right")
drive.click(ui.useSecondCondition)
drive.choose("and")
drive.click(ui.condition.nex)
drive.wheel(ui.condition.description, "up")
assert(ui.condition.description:getText() == "Health percent is below:", "the other's kind is skipped")
me.type(ui.condition.spinbox, "50")
drive.click(ui.optionalCondition.nex)
me.type(ui.optionalCondition.spinbox, "99")
drive.expectLog("Please fill profile name!")
drive.click(ui.add)
me.type(ui.profileName, "Hurt")
drive.click(ui.add)

me.type(ui.profileName, "hurt")
assert(ui.add:getText() == "Add Rule")
drive.move(ui.ruleRows:firstChild())
assert(ui.finger:getItemId() == MIGHT_RING and ui.feet:isChecked())
drive.doubleClick(ui.ruleRows:firstChild())
assert(ui.add:getText() == "Overwrite" and ui.condition.spinbox:getValue() == 50)
drive.shot("bot-equipment.png")
drive.click(ui.add)
drive.click(ui.bossList)
drive.expectLog("[Equipper] Boss already added!")
for _, name in ipairs({"Old Bear", "old bear"}) do
  me.type(ui.bossName, name)
  drive.click(ui.addBoss)
end
drive.click(ui.closeButton)
assert(#me.storage.EquipperPanel.rules == 1 and #me.storage.EquipperPanel.bosses == 1)

-- A record without bosses keeps its rules. An earlier one, which has nothing left to do, does not stop the others.
me.storage.EquipperPanel.bosses = nil
table.insert(me.storage.EquipperPanel.rules, 1, {name = "Armour", enabled = true, relation = "-",
  mainCondition = 1, data = {0, worn(InventorySlotBody), 0, 0, 0, 0, 0, 0, 0}})
me.load()
assert(#slot:descendantsById("count") == 1, "the former set's label is gone")
me.press("HP", "EQ Manager")
drive.pause(1000)
assert(not worn(InventorySlotFinger))
local boots = worn(InventorySlotFeet)
g_session.openContainer(g_world.getTile(me.at(1, 0)):getTopUseThing())
me.await(function() return opened(GROUND_BAG) end)
world:setHealth("Wren", 100)
me.await(function() return worn(InventorySlotFinger) == MIGHT_RING and not worn(InventorySlotFeet) end)
assert(amountIn(opened(GROUND_BAG), boots) == 0)
g_session.closeContainer(opened(GROUND_BAG):getId())

-- Each hand has its own rule. A ring that he has run out of holds nothing up.
local SHIELD, NO_RING = 3412, 3007
local function rule(id, place, condition, value)
  local made = {name = tostring(id), enabled = true, relation = "-", mainCondition = condition or 1,
                mainValue = value, data = {0, 0, 0, 0, 0, 0, 0, 0, 0}}
  made.data[place] = id
  return made
end
g_session.move(player:getInventoryItem(InventorySlotRight), player:getPosition(), 1)
world:give("Wren", SWORD, InventorySlotLeft)
world:give("Wren", SHIELD)
me.storage.EquipperPanel.rules = {rule(NO_RING, 8), rule(SWORD, 6), rule(SHIELD, 7)}
me.await(function() return worn(InventorySlotRight) == SHIELD end)
assert(worn(InventorySlotLeft) == SWORD)

-- A rule that always holds also replaces what he wears, and empties a slot that is marked for it.
local both = rule(AXE, 6)
both.data[8] = true
world:give("Wren", AXE)
assert(worn(InventorySlotFinger) == MIGHT_RING)
me.storage.EquipperPanel.rules = {both}
me.await(function() return worn(InventorySlotLeft) == AXE and not worn(InventorySlotFinger) end)

-- After a change of weapons he has his upgraded one back, though he has looted another of its kind.
if isNew then
  me.storage.EquipperPanel.rules = {rule(AXE, 6, 4, 50), rule(SWORD, 6, 5, 49)}
  world:give("Wren", AXE)
  world:give("Wren", SWORD)
  world:give("Wren", {id = SWORD, topics = {wear = {tier = 2}}}, InventorySlotLeft)
  me.await(function() return worn(InventorySlotLeft) == AXE end)
  world:setHealth("Wren", player:getMaxHealth())
  me.await(function() return worn(InventorySlotLeft) == SWORD end)
  assert(player:getInventoryItem(InventorySlotLeft):getTier() == 2)
end
me.press("HP", "EQ Manager")

-- The ring of "Auto Equip" takes another one's place, also out of the closed backpack. While he wears it, it stays.
world:give("Wren", LIFE_RING)
world:give("Wren", LIFE_RING)
world:give("Wren", MIGHT_RING, InventorySlotFinger)
g_session.closeContainer(opened(2854):getId())
me.press("HP", "Auto Equip")
local function spareRings() return amountIn(opened(2854), LIFE_RING) end
me.await(function() return opened(2854) and amountIn(opened(2854), MIGHT_RING) == 2 and spareRings() == 1 end)
drive.pause(3000)
assert(spareRings() == 1)
me.press("HP", "Auto Equip")
g_session.move(player:getInventoryItem(InventorySlotFinger), player:getPosition(), 1)
me.press("HP", "Auto Equip")
me.await(function() return spareRings() == 0 and worn(InventorySlotFinger) end)

-- The advert, and a trader
g_session.joinChannel(5)
me.press("Tools", "Send message on trade")
me.await(function()
  local talk = drive.requests("talkInChannel")[1]
  return talk and talk.text == me.storage.autoTradeMessage
end, 61000)
world:moveTo("Wren", {x = 1090, y = 1147, z = 7})
drive.pause(100)
me.run("attack(getCreatureByName('Fenna'))")
me.await(function() return me.run("return NPC.isTrading()") end)
assert(not me.sets.status(), me.sets.status())
