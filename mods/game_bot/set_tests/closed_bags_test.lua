-- Potions are drunk from closed bags, which stay closed, and nobody asks for one that he has no more. For a ring that
-- lies in a bag within, the backpack is opened once.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local BACKPACK, BAG, POTION, RING = 2854, 2853, 266, 3048
local world = hunter.world
local function uses() return #drive.requests("useInventoryItemWith") end

for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  local player = hunter.enter("Rowan")
  local function hurt()
    world:setMana("Rowan", 0)
    world:setHealth("Rowan", math.floor(player:getMaxHealth() / 5))
  end
  local inner = {id = BACKPACK, contents = {{id = POTION, count = 2}, {id = RING}}}
  world:give("Rowan", {id = BACKPACK, contents = {{id = BAG, contents = {inner}}}}, 3)
  local run = hunter.open(set)
  local openings = #drive.requests("openContainer")
  for left = 1, 0, -1 do
    hurt()
    hunter.await(function() return player:getInventoryCount(POTION) <= left end)
  end
  drive.pause(2000)
  local before = uses()
  hurt()
  drive.pause(10000)
  assert(uses() == before and #drive.requests("openContainer") == openings, set)

  run("local ring = storage.autoEquip[1] ring.item1, ring.item2, ring.slot, ring.on = 3048, 3048, InventorySlotFinger, true")
  hunter.await(function() return table.size(g_session.getOpenContainers()) == 1 end)
  for _, container in pairs(g_session.getOpenContainers()) do g_session.closeContainer(container) end
  drive.pause(100000)
  assert(#drive.requests("openContainer") == openings + 1, set)
  drive.logOut()
end
