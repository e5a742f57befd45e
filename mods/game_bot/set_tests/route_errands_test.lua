-- The larger set's errands in town: the depot, the bank, a trader, a task and the shrine.
local version = drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local at, play, logged, countIn = routes.at, routes.play, routes.logged, routes.countIn
local GOLD, APPLE, SWORD, TORCH, ROPE, MEAT, BAG, BACKPACK = 3031, 3585, 3264, 2920, 3003, 3577, 21411, 2854
local PEAR, FISH, MANA_POTION, RING, DEATH_RUNE, SPEAR, FROST_BLADE = 3584, 3578, 268, 3050, 3155, 3288, 3277
local FIELD_RUNE, STRONG_POTION, RAT_CORPSE = 3148, 236, 4011
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
world:setLevel("Rowan", 100)
g_window.resize({width = 1020, height = 1000})  -- room for the bag beside the bot
routes.openBackpack()
local run = routes.open("Ulvane_4.8")
local function loot(container, items, everyItem)
  local looting = {items = items, containers = {container}, everyItem = everyItem}
  g_files.write("/bot/Ulvane_4.8/targetbot_configs/loot" .. container .. ".json", json.encode({looting = looting}))
  run("TargetBot.setCurrentProfile('loot" .. container .. "') TargetBot.setOff()")
end
loot(BACKPACK, {GOLD, TORCH, MANA_POTION, RING, DEATH_RUNE, FIELD_RUNE, SPEAR})
local function standAt(place)
  world:moveTo("Rowan", place)
  drive.pause(1000)
end

-- The bank: all but 1,000 gold go to Mira, however slowly he talks.
standAt(at(69, 105))
world:setMoney("Rowan", 1234567)
drive.expectLog("CaveBot[Bank] transferred 1233567 gold to: Mira")
run("storage.extras.talkDelay = 300")
drive.expectLog("CaveBot[Bank] no gold was transferred to: Nobody")
assert(play("bank:transfer,Gerold,Nobody,1000") and world:balanceOf("Rowan", 0) == 1234567)
assert(play("bank:transfer,Gerold,Mira,1000") and world:balanceOf("Rowan", 0) == 1000)
drive.expectLog("CaveBot[Bank] Not enough gold to transfer! proceeding")
assert(play("bank:transfer,Gerold,Mira,1000"))
-- Whoever switches the route off in the middle of it keeps his money.
world:setMoney("Rowan", 5000)
routes.start("function:return true\nbank:transfer,Gerold,Mira,1000")
drive.pause(1500)
run("CaveBot.setOff()")
drive.pause(10000)
assert(world:balanceOf("Rowan", 0) == 5000)
drive.expectLog("CaveBot[Bank]: incorrect value!")
drive.expectLog("incorrect action type! should be withdraw/deposit/transfer, is: rob")
local said = routes.said()
for _, value in ipairs({"withdraw,Gerold", "transfer,Gerold,Mira", "transfer,Gerold,Mira,all", "rob,Gerold"}) do
  assert(not play("bank:" .. value) and routes.said() == said, value)
end

-- A trader gets all but the exceptions, and the food for a hunt.
standAt(at(82, 105))
for _, id in ipairs({MEAT, PEAR, FISH}) do world:give("Rowan", {id = id, count = 3}) end
local exceptions = drive.find("sellExceptions")
assert(#exceptions:getItems() == 2)
exceptions.items:childAt(3):setItemId(PEAR)
assert(play("sellall:Marga") and countIn("backpack", FISH) == 0)
assert(countIn("backpack", PEAR) == 3 and countIn("backpack", MEAT) > 0)
world:give("Rowan", {id = MEAT, count = 70})
assert(play("sellall:Marga,yes") and countIn("backpack", PEAR) == 3)
local left = countIn("backpack", MEAT) + countIn("backpack", APPLE)
assert(left > 15 and left <= 20, left)

-- What is bought into a closed backpack is counted, and it stays closed.
standAt(at(133, 91))
g_session.closeContainer(routes.window("backpack"))
run("Supplies.addSupplyItem(268, 1, 20) Supplies.addSupplyItem(237, 2, 0)")
world:setMoney("Rowan", 1000000)
assert(play("buysupplies:Sela") and not routes.window("backpack"))
routes.openBackpack()
assert(countIn("backpack", 268) == 20 and countIn("backpack", 237) == 4)
-- She does not get the potions that would heal him in place of those in his rules.
world:give("Rowan", {id = STRONG_POTION, count = 3})
assert(play("sellall:Sela") and countIn("backpack", STRONG_POTION) == 3)
world:give("Rowan", {id = MANA_POTION, count = 7})
world:give("Rowan", {id = GOLD, count = 50})

-- "Back & Stop" needs a depositor.
drive.expectLog('The route has no "depositor", which would obey: it goes on after the refill.')
routes.start("delay:1000\nsupplycheck:hunt\nlabel:hunt")
routes.press("Back & Stop")
run("CaveBot.setOff()")

-- Without imbuements the game cannot lack them.
local example = table.findbyfield(run("return CaveBot.Editor.ExampleFunctions"), 1, "Check for stamina and imbues")
drive.equal(run(example[2]), version == 860)

if version == 860 then
  drive.expectLog("CaveBot[Depositor]: unsupported Quend version, will be added in near future")
  assert(not play("depositor:no"))
  return
end

-- Where the torch is to be stashed
routes.press("Stashing Settings")
local stashing = drive.find("depositerPanel")
drive.doubleClick(stashing.title)
local row = stashing.DepositerList:firstChild()
drive.drag(routes.slotOf(TORCH), row.item)
routes.answer("5")
assert(row.slot:getText() == "Stash to depot: 5" and run("return getStashingIndex(2920)") == 4)
drive.click(stashing.addEntry)
drive.expectLog("[Depositer Panel] Item already added!")
drive.drag(routes.slotOf(TORCH), stashing.DepositerList:lastChild().item)
assert(stashing.DepositerList:lastChild().item:getItemId() == 0)
drive.shot("bot-stashing.png")
drive.doubleClick(stashing.DepositerList:lastChild().name)
assert(#run("return storage.specialDeposit.items") == 1)
drive.click(stashing.CloseButton)

-- He wears the rings that he loots, one after the other, and no tool uses the runes.
run("local ring = storage.autoEquip[1] ring.item1, ring.item2, ring.slot, ring.on = 3050, 3050, InventorySlotFinger, true")
for _ = 1, 3 do world:give("Rowan", RING) end
for _, id in ipairs({DEATH_RUNE, FIELD_RUNE}) do world:give("Rowan", {id = id, count = 20}) end
-- And he throws spears.
world:give("Rowan", {id = SPEAR, count = 2}, InventorySlotLeft)
world:give("Rowan", {id = SPEAR, count = 20})

-- "Back & Stop": Mira stands at the nearest locker, and somebody has left an apple on each.
standAt(at(80, 93))
local mira = drive.join("Mira")
world:moveTo("Mira", at(83, 91))
for _, x in ipairs({75, 76, 77, 83, 84, 85}) do world:place(at(x, 92), APPLE) end
local checks = logged("User forced, going back to city and turning off CaveBot.")
routes.start("delay:1000\nlabel:hunt\nsupplycheck:hunt\ndepositor:no\nfunction:assert(false)")
routes.press("Back & Stop")
routes.waitForStop()
assert(logged("User forced, going back to city and turning off CaveBot.") == checks + 1)
assert(player:getPosition().x < 1080)
assert(countIn("backpack", TORCH) + countIn("backpack", GOLD) == 0 and not routes.window("Depot chest"))
assert(countIn("backpack", MANA_POTION) == 20, "supplies are kept up to their maximum")
assert(countIn("backpack", RING) >= 2, "the next rings stay at hand")
assert(countIn("backpack", DEATH_RUNE) + countIn("backpack", FIELD_RUNE) == 0)
assert(countIn("backpack", SPEAR) == 20)
world:give("Rowan", SWORD, InventorySlotLeft)
for _ = 1, 2 do
  g_session.move(routes.slotOf(RING):getItem(), player:getPosition(), 1)
  drive.pause(100)
end
assert(not run("return storage.caveBot.backStop"))
mira.leave()
assert(play("withdraw:5,2920,1\nwithdraw:2,3031,30") and countIn("backpack", TORCH) == 1 and countIn("backpack", GOLD) == 30)

-- A box is emptied into a shopping bag that has one slot left, and into the bag inside it.
local function giveBags()
  local contents = {{id = BAG}}
  for i = 2, 19 do contents[i] = {id = 2954} end
  world:give("Rowan", {id = BAG, contents = contents})
  drive.pause(100)
  for _, item in ipairs(routes.window("backpack"):getItems()) do
    if item:getId() == BAG then return g_session.openContainer(item), drive.pause(100) end
  end
end
giveBags()
assert(play("dpwithdraw:1, Shopping Bag, 21411") and routes.window("shopping bag"):getItemsCount() == 7)
assert(not play("dpwithdraw:2, shopping bag, 21411, 99999") and logged("cap limit reached") == 1)

-- The same by the switch of the tab "Tools", also while the chest is open.
g_session.closeContainer(routes.window("shopping bag"))
world:deliver("Rowan", {id = SWORD})
giveBags()
assert(play("function:return CaveBot.OpenDepotBox(2) and getContainerByName('Depot box II') and true or 'retry'"))
modules.game_bot.botWindow:setHeight(300)  -- the bags have made it low
drive.clickText("Tools", "botTabs")
routes.press("Depot Withdraw")
drive.pause(1000)
assert(routes.window("Depot box II"):getItemsCount() == 0 and countIn("shopping bag", GOLD) > 0)
run("CaveBot.CloseDepotContainers()")
assert(play("function:return CaveBot.OpenInbox() and getContainerByName('your inbox') and true or 'retry'"))
drive.pause(1000)
assert(countIn("your inbox", SWORD) == 0)
drive.clickText("Depot Withdraw")

-- With "yes" the depositor also goes through the bags inside the loot bags, which are full after a good hunt.
run("for _, container in pairs(getContainers()) do g_session.closeContainer(container) end")
local function bag(id, ...) return {id = id, contents = {...}} end
local torch, sword = {id = TORCH}, {id = SWORD}
local function nested(...) return bag(BACKPACK, bag(BACKPACK, bag(BACKPACK, ...))) end
local full = bag(BACKPACK, nested(torch), nested(torch))
for i = 3, 20 do full.contents[i] = torch end
world:give("Rowan", full, InventorySlotBack)
assert(play("depositor:Yes") and logged("all items stashed, no backpack to open next") == 1)
assert(player:getInventoryCount(TORCH) == 0 and not routes.window("backpack"))
assert(play("withdraw:5,2920,3") and countIn("backpack", TORCH) == 3)
-- An inner bag that he has opened himself stays open.
run("g_session.openContainer(CaveBot.FindItemIn(getContainerByName('backpack'), 2854))")
drive.pause(100)
assert(play("depositor:yes") and player:getInventoryCount(TORCH) == 0 and routes.window("backpack"):hasParent())

-- Only what lies in the loot bag is loot. What a full box does not take stays there.
loot(BAG, {TORCH, SWORD, GOLD})
run([[
  local stash = CaveBot.StashItem
  function CaveBot.StashItem(item, ...) return item:getId() ~= 2920 and stash(item, ...) end
]])
run("for _, container in pairs(getContainers()) do g_session.closeContainer(container) end")
world:give("Rowan", bag(BACKPACK, sword, bag(BAG, torch, sword, sword, {id = GOLD, count = 7})), InventorySlotBack)
drive.expectLog("depot 5 does not take item 2920. Is it full?")
assert(play("depositor:no") and countIn("backpack", SWORD) == 1)
for id, count in pairs({[SWORD] = 2, [GOLD] = 0, [TORCH] = 1}) do assert(player:getInventoryCount(id) == count) end

-- A tool waits until a potion's second is over.
world:give("Rowan", {id = MANA_POTION, count = 20})
run("uses = {} onUseWith(function(_, _, target) table.insert(uses, now) lastTarget = target end)")
local here = player:getPosition()
play(("function:useWith(268, player) return true\nusewith:3003,%d,%d,%d"):format(here.x, here.y, here.z))
assert(run("return #uses == 2 and uses[2] - uses[1] >= 1000"))
world:place(here, {id = RAT_CORPSE})
drive.pause(200)
play(("usewith:3003,%d,%d,%d"):format(here.x, here.y, here.z))
local target = run("return #uses == 3 and lastTarget:getId()")
assert(target and target ~= RAT_CORPSE, "the rope is for what lies below the body")

-- Whoever loots every item keeps what a hunt takes of his supplies and his food, and one rope.
loot(BAG, {}, true)
world:give("Rowan", bag(BACKPACK, bag(BAG, {id = ROPE}, {id = ROPE}, {id = MEAT, count = 60}, {id = APPLE, count = 50},
                                      {id = MANA_POTION, count = 33}, {id = GOLD, count = 7})), InventorySlotBack)
run("for _, container in pairs(getContainers()) do g_session.closeContainer(container) end")
assert(play("depositor:no"))
local food = player:getInventoryCount(MEAT) + player:getInventoryCount(APPLE)
assert(food <= 20 and food > 15, food)
for id, count in pairs({[GOLD] = 0, [MANA_POTION] = 20, [ROPE] = 1}) do assert(player:getInventoryCount(id) == count) end

-- A task is taken, its kills are counted, and it is reported.
standAt(at(107, 129))
local money = world:balanceOf("Rowan", 0)
assert(not play("tasker:1,rats,some,rat") and not run("return storage.caveBotTasker.inProgress"))
local CHECK = "tasker:2,hunt,done\nlabel:hunt\nfunction:CaveBot.gotoLabel('end') return true\nlabel:done\ntasker:3\nlabel:end"
assert(play("follow:Sergeant Holt\ntasker:1, Rats, 2, rat, giant rat"))
for killed, race in ipairs({"Rat", "Giant Rat"}) do
  play(CHECK)
  assert(logged("task in progress, left: " .. 3 - killed .. " rats") == 1)
  standAt(at(100, 135))
  local rat = world:addMonster(race, at(100, 136))
  drive.pause(100)
  g_session.attack(g_world.getCreature(rat))
  assert(drive.waitFor(function() return run("return storage.caveBotTasker.count") == killed end, 60000))
end
standAt(at(107, 129))
play("follow:Sergeant Holt\n" .. CHECK)
assert(logged("task completed: rats") == 1 and world:balanceOf("Rowan", 0) == money + 20)

-- The shrine. However it ends, the equipment manager is on again.
local function isManaged() return run("return EquipManager.isOn()") end
drive.expectLog("CaveBot[Imbuing] shrine not found! proceeding")
assert(not play("imbuing:3276") and isManaged())
drive.expectLog("warn while executing cavebot action (imbuing)")
play("imbuing:name")
assert(isManaged())
standAt(at(100, 84))
world:give("Rowan", {id = SWORD, topics = {wear = {tier = 2}}}, InventorySlotLeft)
world:give("Rowan", bag(BACKPACK, {id = SWORD}, {id = FROST_BLADE}, bag(BAG, {id = 3276})), InventorySlotBack)  -- closed
drive.expectLog("CaveBot[Imbuing] Using shrine on item: 3276")
drive.expectLog("CaveBot[Imbuing] Using shrine on item: 3277")
drive.expectLog("CaveBot[Imbuing] item not found! skipping: 3266")
drive.expectLog("CaveBot[Imbuing] used shrine on all items, proceeding")
routes.start("imbuing:3276,3266")
assert(drive.waitFor(function() return logged("Using shrine") == 1 end, 10000) and not isManaged())
drive.pause(500)
assert(drive.findText("Imbue Item"), "the shrine has not opened its window")
run("CaveBot.setOff()")
drive.pause(600)
assert(isManaged())
assert(play("imbuing:3276,3277,3266") and isManaged())
drive.pause(1000)
local weapon = player:getInventoryItem(InventorySlotLeft)
assert(weapon:getId() == SWORD and weapon:getTier() == 2, "he goes on with his own weapon")
