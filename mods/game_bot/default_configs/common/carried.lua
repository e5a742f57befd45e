-- What the character carries. The game tells how many of each thing that is, closed bags included, but not where an
-- open container is.

if Carried then return end
Carried = {}

-- Onto his square. A heap would bar the way.
local MOST_THINGS_ON_SQUARE = 5
function Carried.drop(item)
  if #g_world.getTile(pos()):getItems() <= MOST_THINGS_ON_SQUARE then g_session.move(item, pos(), item:getCount()) end
end

-- Whether he carries an open container. What could be a depot or a bag that stands beside him, or lie in one, does not
-- count.

local function isWorn(id)
  for slot = InventorySlotFirst, InventorySlotLast do
    local item = getSlot(slot)
    if item and item:getId() == id then return true end
  end
end

local function isBeside(test)
  for x = -1, 1 do
    for y = -1, 1 do
      local tile = g_world.getTile({x = posx() + x, y = posy() + y, z = posz()})
      for _, item in ipairs(tile and tile:getItems() or {}) do
        if test(item) then return true end
      end
    end
  end
end

local function isCorpse(item) return item:getThingType():isLyingCorpse() end

-- A bag out of a corpse takes the place of the corpse's window, or stands beside it.
onContainerOpen(function(container, before)
  container.isOfCorpse = container:hasParent() and before and (before.isOfCorpse or isCorpse(before:getContainerItem()))
end)

local function mayBeOfCorpse(container)
  if container.isOfCorpse then return true end
  for _, other in pairs(getContainers()) do
    if isCorpse(other:getContainerItem()) then return true end
  end
end

function Carried.includes(container)
  local name = container:getName():lower()
  if container.lootContainer or name:find("depot", 1, true) or name:find("locker", 1, true) or name:find("inbox", 1, true) then
    return false
  end
  if container:hasParent() then
    return not mayBeOfCorpse(container) and not isBeside(function(item) return item:isContainer() and not isCorpse(item) end)
  end
  local id = container:getContainerItem():getId()
  return isWorn(id) and not isBeside(function(item) return item:getId() == id end)
end

-- Whether this is the window of what he wears, and not of a bag of its kind that stands beside him.
function Carried.isWindowOf(worn, container)
  return not container:hasParent() and container:getContainerItem():getId() == worn:getId() and Carried.includes(container)
end

local FULL_STACK = 100

-- Where more of this kind fits onto a stack, and how many; nil where it does not.
function Carried.stackWithRoom(container, id)
  for slot, item in ipairs(container:getItems()) do
    local room = item:getId() == id and item:isStackable() and FULL_STACK - item:getCount() or 0
    if room > 0 then return container:getSlotPosition(slot - 1), room end
  end
end

-- Opens what he wears. True when it was closed.
function Carried.open(worn)
  if not worn or not worn:isContainer() then return false end
  for _, container in pairs(getContainers()) do
    if Carried.isWindowOf(worn, container) then return false end
  end
  g_session.openContainer(worn)
  return true
end

function Carried.openBackpack() return Carried.open(getBack()) end

-- What he shoots lies there.
function Carried.isQuiver(container) return container:getName():lower():find("quiver", 1, true) ~= nil end

-- The game counts upgraded things by their tiers, and equips only what has the tier that it is told.

local HIGHEST_TIER = 10

-- The highest among those that he has; nil when he has none.
function Carried.highestTier(id)
  for tier = HIGHEST_TIER, 0, -1 do
    if player:getInventoryCount(id, tier) > 0 then return tier end
  end
end

function Carried.count(id)
  local count = 0
  for tier = 0, HIGHEST_TIER do count = count + player:getInventoryCount(id, tier) end
  return count
end

-- How many lie in his bags, open or closed: without those that he wears or has in the quiver.
local function countInBags(id)
  local count = Carried.count(id)
  local function leaveOut(item)
    if item and item:getId() == id then count = count - item:getCount() end
  end
  for slot = InventorySlotFirst, InventorySlotLast do leaveOut(getSlot(slot)) end
  for _, container in pairs(getContainers()) do
    if Carried.isQuiver(container) then
      for _, item in ipairs(container:getItems()) do leaveOut(item) end
    end
  end
  return count
end

local openedFor = {}  -- by their ids, how many things were in the bags when the backpack was opened for them

-- Opens the backpack when some of these lie out of sight, for tools that move them. `ids` are keys. The player may want
-- it closed, and they may lie in a bag within: it is opened again only when their number has changed.
function Carried.bringToSight(ids)
  local isNew = false
  for id in pairs(ids) do
    if not openedFor[id] and Carried.count(id) > player:getItemsCount(id) then
      openedFor[id], isNew = countInBags(id), true
    end
  end
  if isNew then Carried.openBackpack() end
end

macro(250, function()
  for id, count in pairs(openedFor) do
    if countInBags(id) ~= count then openedFor[id] = nil end
  end
end)

-- Things are used by their ids, wherever they lie. Older games want to be told where, and do not tell what is in a closed
-- bag: the backpack is opened when the set starts.

local USE_BY_ID_FROM = 780
local isToldWhere = g_session.getClientVersion() < USE_BY_ID_FROM

if isToldWhere then schedule(1000, Carried.openBackpack) end

function Carried.has(id)
  if isToldWhere then return findItem(id) ~= nil end
  return player:getInventoryCount(id) > 0 or Carried.highestTier(id) ~= nil
end

-- Of a list of ids or of records {id =, count =}, the first id that he has.
function Carried.firstOf(list)
  for _, entry in ipairs(list) do
    local id = type(entry) == "table" and entry.id or entry
    if Carried.has(id) then return id end
  end
end

-- Older games do not tell how long he is fed, only that he cannot eat more now.

local FULL_FOR = 300000 -- ms
local fullUntil = 0

onTextMessage(function(_, text)
  if text:lower() == "you are full." then fullUntil = now + FULL_FOR end
end)

-- The first of the eatable items that he has; nil while he is full.
function Carried.nextMeal()
  if now >= fullUntil then return Carried.firstOf(storage.foodItems) end
end
