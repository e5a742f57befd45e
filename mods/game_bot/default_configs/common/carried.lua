-- What the character carries. The game tells how many of each thing that is, closed bags included, but not where an
-- open container is.

if Carried then return end
Carried = {}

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

function Carried.includes(container)
  local name = container:getName():lower()
  if container.lootContainer or name:find("depot", 1, true) or name:find("locker", 1, true) or name:find("inbox", 1, true) then
    return false
  end
  if container:hasParent() then return not isBeside(function(item) return item:isContainer() end) end
  local id = container:getContainerItem():getId()
  return isWorn(id) and not isBeside(function(item) return item:getId() == id end)
end

local function openWorn(worn)
  if not worn or not worn:isContainer() then return false end
  for _, container in pairs(getContainers()) do
    local isSameKind = container:getContainerItem():getId() == worn:getId()
    if isSameKind and not container:hasParent() and Carried.includes(container) then return false end
  end
  g_session.openContainer(worn)
  return true
end

-- For errands that put things into the worn backpack or take them out. True when it was closed.
function Carried.openBackpack() return openWorn(getBack()) end

-- For tools that move things which nobody sees as long as the container worn in that slot is closed, as after each login.
-- At most once a minute: the player may want it closed, and they may lie in a bag within.
local REOPENS_AFTER = 60000
local triedAt = {}

function Carried.keepOpen(slot)
  if triedAt[slot] and now - triedAt[slot] < REOPENS_AFTER then return end
  triedAt[slot] = now
  openWorn(getSlot(slot))
end

-- Opens the backpack when some of these lie out of sight. `ids` are keys.
function Carried.bringToSight(ids)
  for id in pairs(ids) do
    if player:getInventoryCount(id) > player:getItemsCount(id) then return Carried.keepOpen(InventorySlotBack) end
  end
end

-- Things are used by their ids, wherever they lie. Older games want to be told where.

local USE_BY_ID_FROM = 780

function Carried.has(id)
  if g_session.getClientVersion() < USE_BY_ID_FROM then return findItem(id) ~= nil end
  return player:getInventoryCount(id) > 0
end

-- Of a list of ids or of records {id =, count =}, the first id that he has.
function Carried.firstOf(list)
  for _, entry in ipairs(list) do
    local id = type(entry) == "table" and entry.id or entry
    if Carried.has(id) then return id end
  end
end
