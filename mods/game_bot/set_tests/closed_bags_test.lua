-- What lies in closed bags is found and used, while the player's windows stay as he has left them.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local BACKPACK, BAG, POTION = 2854, 2853, 266
local world, player = hunter.world, nil
local function asked(request) return #drive.requests(request) end

local function isShown(id)
  local window = drive.find(id)
  return window and window:isVisible()
end

local function sight()
  local texts = {}
  for _, id in ipairs({"botWindow", "vipWindow", "skillWindow"}) do
    table.insert(texts, id .. (isShown(id) and drive.find(id):getHeight() or "-"))
  end
  for number, container in pairs(g_session.getOpenContainers()) do
    if isShown("container" .. number) then table.insert(texts, container:getName() .. container:getItemsCount()) end
  end
  return table.concat(texts, " ")
end

local function drink()
  local before = asked("useInventoryItemWith")
  world:setMana("Rowan", 0)
  world:setHealth("Rowan", math.floor(player:getMaxHealth() / 5))
  hunter.await(function()
    assert(not isShown("container1"), "a bag opens by itself")
    return asked("useInventoryItemWith") > before
  end, 10000)
  drive.pause(10000)
end

world:setConditions({delay = 200})  -- so that a window which comes and goes can be seen
for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  player = hunter.enter("Rowan")
  world:setLevel("Rowan", 60)
  -- The potions lie in a backpack in a bag, and he looks into another backpack, in the window of the worn one.
  local contents = {{id = BACKPACK}, {id = BAG, contents = {{id = BACKPACK, contents = {{id = POTION, count = 20}}}}}}
  for i = 3, 9 do contents[i] = {id = BAG} end
  world:give("Rowan", {id = BACKPACK, contents = contents}, 3)
  drive.pause(500)
  for _, container in pairs(g_session.getOpenContainers()) do g_session.closeContainer(container) end
  drive.pause(500)
  g_session.openContainer(player:getInventoryItem(3))
  drive.pause(500)
  local _, worn = next(g_session.getOpenContainers())
  g_session.openContainer(worn:getItems()[1], worn)
  hunter.open(set)
  if not isShown("vipWindow") then drive.press("Ctrl+P") end
  drive.pause(500)

  local before = sight()
  drink()
  assert(sight() == before, set .. ": " .. before .. " has become " .. sight())
  local openings = asked("openContainer")
  drink()
  assert(asked("openContainer") == openings and hunter.run("return Carried.count(266, 0)") < 20)

  -- Who has none left asks for none.
  world:give("Rowan", {id = BACKPACK}, 3)
  drive.pause(30000)
  local uses = asked("useInventoryItemWith") + asked("useInventoryItem")
  world:setHealth("Rowan", math.floor(player:getMaxHealth() / 5))
  drive.pause(60000)
  assert(asked("useInventoryItemWith") + asked("useInventoryItem") == uses, set)
  drive.logOut()
end
