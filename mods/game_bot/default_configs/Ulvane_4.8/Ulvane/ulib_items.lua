-- The library's items: worn forms, things on the ground, open containers.

dofile("/auto_equip.lua")

local LOOT_BAG = {id = 23721, name = "loot bag"}
local STORE_INBOX_NAME = "store inbox"
local COINS = {[3031] = "gold coin", [3035] = "platinum coin", [3043] = "crystal coin"}

local NEIGHBOURS = {{1, -1}, {0, -1}, {-1, -1}, {1, 0}, {-1, 0}, {1, 1}, {0, 1}, {-1, 1}}
local SEARCH_DISTANCE = 20

function Ulvane.isCoin(id) return COINS[id] ~= nil end
-- Older games name few items, or none.
function Ulvane.itemName(id) return COINS[id] or g_types.getMarketName(id) or "item " .. id end

-- Carried items

function itemAmount(id) return player:getItemsCount(id) end

function useOnInvertoryItem(thing, carriedId)
  local item = carriedId and findItem(carriedId)
  if item then return useWith(thing, item) end
end

-- The ground

-- The tiles around a position, or around a thing that has one.
function getNearTiles(centre)
  if type(centre) ~= "table" then centre = centre:getPosition() end
  local tiles = {}
  for _, offset in ipairs(NEIGHBOURS) do
    tiles[#tiles + 1] = g_world.getTile({x = centre.x + offset[1], y = centre.y + offset[2], z = centre.z})
  end
  return tiles
end

local function itemOn(tile, id)
  for _, item in ipairs(tile:getItems()) do
    if item:getId() == id then return item end
  end
end

function findItemOnGround(id)
  for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
    local item = itemOn(tile, id)
    if item then return item end
  end
end

local function lastOnGround(id, isFit)
  local tiles = g_world.getTilesOfFloor(posz())
  for i = #tiles, 1, -1 do
    local item = itemOn(tiles[i], id)
    if item and (not isFit or isFit(item)) then return item end
  end
end

function useGroundItem(id)
  local item = id and lastOnGround(id)
  if not item then return false end
  return use(item)
end

-- Uses a carried thing (an item or its id) on an item that lies on this floor.
function useOnGroundItem(thing, groundId)
  if not thing or not groundId then return false end
  local carried = findItem(type(thing) == "number" and thing or thing:getId())
  local item = carried and lastOnGround(groundId)
  if not item then return false end
  return useWith(carried, item)
end

function reachGroundItem(id)
  local way = {ignoreNonPathable = true, precision = 1}
  local item = id and lastOnGround(id, function(each) return findPath(pos(), each:getPosition(), SEARCH_DISTANCE, way) end)
  if not item then return false end
  return autoWalk(item:getPosition(), SEARCH_DISTANCE, way)
end

-- Open containers

-- In the order of their numbers, which `pairs` would not keep.
function Ulvane.openContainers()
  local list = {}
  for _, container in pairs(getContainers()) do list[#list + 1] = container end
  table.sort(list, function(a, b) return a:getId() < b:getId() end)
  return list
end

local function firstContainer(notFull, isFit)
  for _, container in ipairs(Ulvane.openContainers()) do
    if isFit(container) and not (notFull and containerIsFull(container)) then return container end
  end
end

function getContainerByName(containerName, notFull)
  if type(containerName) ~= "string" then return end
  return firstContainer(notFull, function(container) return container:getName():lower() == containerName:lower() end)
end

function getContainerByItem(id, notFull)
  if type(id) ~= "number" then return end
  return firstContainer(notFull, function(container) return container:getContainerItem():getId() == id end)
end

local function openLootBags()
  for _, container in ipairs(Ulvane.openContainers()) do
    for _, item in ipairs(container:getName():lower() == STORE_INBOX_NAME and container:getItems() or {}) do
      if item:getId() == LOOT_BAG.id then g_session.openContainer(item, container) end
    end
  end
end

-- Closes the purse's containers and opens the loot bag anew. The route waits meanwhile.
function reopenPurse()
  for _, container in ipairs(Ulvane.openContainers()) do
    local containerName = container:getName():lower()
    if containerName == LOOT_BAG.name or containerName == STORE_INBOX_NAME then g_session.closeContainer(container) end
  end
  schedule(100, openPurse)
  schedule(1400, openLootBags)
  CaveBot.delay(1500)
end
