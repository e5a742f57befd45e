-- A player writes a rule and says what to loot; either set then kills, loots and eats.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world, await = hunter.world, hunter.await
local GOLD, MEAT, BAG, BACKPACK, APPLE, RAT_CORPSE = 3031, 3577, 2853, 2854, 3585, 4011
local MISSILE_RUNE = 3174
local TEMPLE, OUTSIDE = {x = 1100, y = 1082, z = 7}, {x = 1100, y = 1094, z = 7}
local player = hunter.enter("Rowan")
g_window.resize({width = 1020, height = 1000})  -- room for the bag beside the bot
world:setLevel("Rowan", 60)

drive.allowLog("He can carry no more loot.")  -- with full bags
local function gold() return player:getItemsCount(GOLD) end
local function saved() return json.decode(g_files.read(hunter.profilePath("mine"))) end
local function isDone() return hunter.run("return not TargetBot.isActive() and not TargetBot.Looting.list[1]") end

local function wearBackpack(contents)
  world:give("Rowan", {id = BACKPACK, contents = contents}, InventorySlotBack)
  drive.pause(100)
  for _, container in pairs(g_session.getOpenContainers()) do g_session.closeContainer(container) end
  drive.pause(100)
end

-- These things, and apples in all other slots.
local function filled(size, ...)
  local contents = {...}
  for i = #contents + 1, size do contents[i] = {id = APPLE} end
  return contents
end

local function killChief(x, y)
  world:place(hunter.at(x, y), {id = BAG}) -- it lies on top of the body
  local chief = hunter.monster("Goblin Chief", x, y)
  await(function() return g_session.getAttackedCreature() == chief end)
  world:setHealth(chief:getId(), 1)
  await(function() return hunter.run("return TargetBot.Looting.list[1]") end)
end

for _, set in ipairs {"cavebot_1.3", "Ulvane_4.8"} do
  hunter.goHome()
  wearBackpack({{id = GOLD, count = 5}})
  local run = hunter.open(set)
  local page = hunter.tab("Target")

  -- With mouse and keys
  drive.click(page:descendantById("botConfig").add)
  drive.press("Ctrl+A")
  drive.write("mine")
  drive.press("Enter")
  drive.click(page:descendantById("editor").buttons.add)
  local editor = rootWidget:getFocusedChild()
  drive.click(editor.ok)
  assert(not editor:isDestroyed(), "a rule needs a name")
  drive.click(editor.name)
  drive.write("Rat, goblin*")
  drive.click(editor.content.left.priority.scroll.incrementButton)
  drive.click(editor.ok)
  local rule = saved().targeting[1]
  assert(rule.regex == "^rat$|^goblin.*$" and rule.priority == 2 and rule.chase and rule.dontLoot == false)

  g_session.openContainer(player:getInventoryItem(InventorySlotBack))
  local window = await(function() return g_session.getContainer(0) end)
  drive.look()
  local looting = page:descendantById("everyItem"):getParent()
  drive.drag(window.itemsPanel:getChildren()[1], looting.items.items:getChildren()[1])
  local column = modules.game_bot.botWindow:getParent()
  drive.drag(looting.items.items:getChildren()[1], drive.find("gameMapPanel"))
  assert(modules.game_bot.botWindow:getParent() == column)  -- a drag out of a list leaves the window there
  looting.containers.items:getChildren()[1]:setItemId(BACKPACK)
  looting.minCapacityPanel.value:setText("x")
  assert(saved().looting.items[1].id == GOLD and saved().looting.containers[1].id == BACKPACK)
  assert(saved().looting.minCapacity == 0 and saved().looting.maxDanger == 10)
  drive.click(page:descendantById("botConfig").switch)

  -- The chief's meat is eaten and his bag is searched for its gold, also over a slow line.
  world:setConditions({delay = 300})
  run("storage.foodItems = {{id = " .. MEAT .. ", count = 1}}")
  local uses = #drive.requests("use")
  killChief(4, 0)
  drive.shot("bot-looting-" .. set .. ".png")
  await(isDone)
  drive.pause(1000)
  world:setConditions({delay = 0})
  assert(gold() > 5 and player:getItemsCount(BAG) == 0 and not g_session.getContainer(1))
  assert(drive.requests("use")[uses + 1].thing.itemId == MEAT)

  -- A closed backpack is opened, and when it is full, those inside it, one after the other. It stays open itself.
  local function backpack(...) return {id = BACKPACK, contents = filled(20, ...)} end
  wearBackpack(filled(20, backpack(), backpack(backpack({id = BACKPACK}))))
  killChief(-2, 1)
  await(function() return gold() > 0 and isDone() end)
  assert(g_session.getContainer(0):getItemsCount() == 20 and not g_session.getContainer(0):hasParent())
  assert(table.size(g_session.getOpenContainers()) == 3)

  -- With a full bag inside, each is opened only once, and the route may go on.
  looting.containers.items:getChildren()[2]:setItemId(BAG)
  local full = filled(20, {id = BAG, contents = filled(8)})
  wearBackpack(full)
  killChief(2, 1)
  drive.pause(5000)
  assert(run("return TargetBot.Looting.getStatus() == 'No space' and not TargetBot.isActive()"))
  assert(not g_session.getContainer(2))
  -- In town, where he empties them, they are left to him.
  world:moveTo("Rowan", {x = 1080, y = 1093, z = 7})
  wearBackpack(full)
  drive.pause(5000)
  assert(table.size(g_session.getOpenContainers()) == 0)
  wearBackpack()

  -- A corpse two squares away, and no room for its window in the side column
  hunter.goHome()
  drive.click("vipListButton")
  local before = gold()
  hunter.hunt({{name = "goblin chief"}}, {items = {GOLD}, containers = {BACKPACK}, minCapacity = 0})
  local chief = hunter.monster("Goblin Chief", 0, -4)
  drive.pause(200)
  world:setHealth(chief:getId(), 0)
  await(function() return gold() > before and isDone() end)
  drive.click("vipListButton")

  -- Two that die on one square: both bodies are opened.
  local bodies = {}
  run("TargetBot.delay(1000)")
  for _ = 1, 2 do
    chief = hunter.monster("Goblin Chief", 2, 2)
    drive.pause(100)
    world:setHealth(chief:getId(), 0)
    drive.pause(100)
  end
  world:forgetRequests()
  await(isDone)
  for _, request in ipairs(drive.requests("openContainer")) do
    if request.item.pos.x < 0xffff then bodies[request.item.stackPos] = true end
  end
  assert(table.size(bodies) == 2, set .. ": the lower body is left")

  -- He is not led out of a protection zone, into which he may have fled.
  world:moveTo("Rowan", OUTSIDE)
  chief = world:addMonster("Goblin Chief", {x = OUTSIDE.x, y = OUTSIDE.y + 3, z = OUTSIDE.z})
  drive.pause(500)
  run("TargetBot.delay(1000)")
  world:setHealth(chief, 0)
  await(function() return run("return TargetBot.Looting.list[1]") end)
  world:moveTo("Rowan", TEMPLE)
  drive.pause(3000)
  assert(table.equals(player:getPosition(), TEMPLE), set .. ": he was led out")
  before = gold()
  world:moveTo("Rowan", OUTSIDE)
  await(function() return gold() > before and isDone() end)
  hunter.goHome()

  -- The game's own chase leads him on from a corpse to the next monster.
  g_session.setChaseMode(ChaseOpponent)
  hunter.hunt({{name = "troll", chase = false}}, {items = {GOLD}, containers = {BACKPACK}, minCapacity = 0})
  local first, second = hunter.monster("Troll", 4, 0), hunter.monster("Troll", 1, 5)
  await(function() return g_session.getAttackedCreature() end)
  if g_session.getAttackedCreature() == second then first, second = second, first end
  await(function() return hunter.distanceTo(first) <= 2 end)
  world:slay(first:getId(), "Rowan")
  await(function() return not g_world.getCreature(second:getId()) and isDone() end, 60000)
  g_session.setChaseMode(DontChase)

  -- What holds looting back
  for _, case in ipairs {
    {looting = {maxDanger = 0}, status = "Attack & High danger"},
    {looting = {minCapacity = 100000}, status = "Attack & No cap"},
  } do
    case.looting.items, case.looting.containers = {GOLD}, {BACKPACK}
    hunter.hunt({{name = "rat"}}, case.looting)
    local rat = hunter.monster("Rat", 5, 3)
    await(function() return run("return TargetBot.getStatus()") == case.status end)
    run("TargetBot.setOff()")
    world:setHealth(rat:getId(), 0)
    drive.pause(100)
  end

  -- A profile with a rule that cannot be read is kept before it is replaced.
  drive.expectLog("Invalid targetbot creature config (missing name)")
  hunter.hunt({{name = "rat"}, {priority = 7}}, {})
  local written = g_files.read(hunter.profilePath("test"))
  drive.click(looting.everyItem)
  local kept
  for _, path in ipairs(g_files.listFiles("/bot/" .. set .. "/targetbot_configs")) do
    if path:ends(".broken") then kept = g_files.read(path) end
  end
  assert(kept == written and json.decode(g_files.read(hunter.profilePath("test"))).looting.everyItem)
  assert(looting.labelToLoot:getText() == (set == "Ulvane_4.8" and "Items to ignore" or "Items to loot"))
end

-- The larger set gives up a corpse that is another's.
hunter.goHome()
hunter.hunt({{name = "rat"}}, {items = {GOLD}, containers = {BACKPACK}, minCapacity = 0})
hunter.run("TargetBot.delay(8000) onTextMessage(function(_, text) refused = refused or text == 'You are not the owner.' end)")
local mira = drive.join("Mira")
world:moveTo("Mira", hunter.at(2, 1))
local rat = hunter.monster("Rat", 1, 1)
world:setHealth(rat:getId(), 1)
world:give("Mira", MISSILE_RUNE)
mira.send("useInventoryItemWith", {itemId = MISSILE_RUNE, target = {creatureId = rat:getId()}})
await(function() return hunter.run("return TargetBot.Looting.list[1]") end)
assert(hunter.run("return TargetBot.Looting.list[1].container") == RAT_CORPSE)
hunter.run("TargetBot.delay(0)")
await(function() return hunter.run("return refused") and isDone() end, 2000)

-- Without a hunt, it opens the next loot container when one has been filled, not when he looks into a full one.
hunter.run("TargetBot.setOff()")
wearBackpack(filled(20, {id = BACKPACK}))
g_session.openContainer(player:getInventoryItem(InventorySlotBack))
drive.pause(1000)
local backpack = g_session.getContainer(0)
assert(backpack:getItemsCount() == 20 and not g_session.getContainer(1))
g_session.move(backpack:getItems()[20], player:getPosition(), 1)
drive.pause(100)
world:give("Rowan", BAG)
await(function() return g_session.getContainer(1) end)
assert(g_session.getContainer(0):getItemsCount() == 20)
