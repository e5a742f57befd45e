-- What the character carries. The game tells neither where an open container is nor what lies in a closed one.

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

function isCarried(container)
  local name = container:getName():lower()
  if container.lootContainer or name:find("depot", 1, true) or name:find("locker", 1, true) or name:find("inbox", 1, true) then
    return false
  end
  if container:hasParent() then return not isBeside(function(item) return item:isContainer() end) end
  local id = container:getContainerItem():getId()
  return isWorn(id) and not isBeside(function(item) return item:getId() == id end)
end

-- Closed bags. Each is opened for a moment, without a window, and what lay in it is remembered. That happens when
-- something is first needed that is not in sight, and again when it has run out.

local PATIENCE, SHORT_PAUSE, PAUSE = 500, 1000, 60000  -- ms
local USE_BY_ID_FROM = 780

local closed, found = {}, {}  -- how many of each item, and so far in the present search
local lastSearch, lastCapacity = 0, nil  -- without a capacity, something else may lie in them by now
local search, isSearching = 0, false  -- a search is known by its time
local peeks = {}  -- the containers that are being looked into, each in the one before it
local awaited, awaitedTill  -- a bag that is to open, or a container that is to close

-- Other scripts do not see them.
local allContainers = getContainers
function getContainers()
  local open = allContainers()
  for number, container in pairs(open) do
    if container.isPeek then open[number] = nil end
  end
  return open
end

local function isOpen(worn)
  for _, container in pairs(getContainers()) do
    if not container:hasParent() and container:getContainerItem():getId() == worn:getId() and isCarried(container) then
      return true
    end
  end
end

-- The first bag in a container that this search has not come to. For each that the player has open, one of its kind is
-- passed over.
local openBags, passedOver
local function nextBagIn(container)
  for _, item in ipairs(container:getItems()) do
    local id = item:getId()
    if item:isContainer() and item.search ~= search then
      item.search = search
      if (openBags[id] or 0) == 0 then return item end
      openBags[id], passedOver[id] = openBags[id] - 1, item
    end
  end
end

local function nextBag()
  if peeks[1] then return nextBagIn(peeks[#peeks]) end
  local worn = getBack()
  if worn and worn:isContainer() and worn.search ~= search then
    worn.search = search
    if not isOpen(worn) then return worn end
  end
  for _, container in pairs(getContainers()) do
    local bag = isCarried(container) and nextBagIn(container)
    if bag then return bag end
  end
end

local function goOn()
  awaited = nextBag() or table.remove(peeks)
  awaitedTill = now + PATIENCE + 2 * ping()
  if not awaited then
    closed, found, isSearching, lastSearch = found, {}, false, now
  elseif not awaited.isPeek then
    g_session.openContainer(awaited)
  elseif getContainer(awaited:getId()) == awaited then
    g_session.closeContainer(awaited)
  end
end

local hasLostBag = false  -- what is known holds until the next search, which begins soon
local function start()
  hasLostBag = false
  found, openBags, passedOver = {}, {}, {}
  search, isSearching, lastCapacity = now, true, freecap()
  for _, container in pairs(getContainers()) do
    local id = container:getContainerItem():getId()
    if container:hasParent() then openBags[id] = (openBags[id] or 0) + 1 end
  end
  goOn()
end

macro(100, function()
  if isSearching and now > awaitedTill then goOn() end
end)

local function forget(id, count)
  for _, known in ipairs({closed, found}) do
    if known[id] then known[id] = math.max(known[id] - count, 0) end
  end
end

-- What has left an open container may lie in a closed one now, and with a bag goes what lay in it.
local function noteLoss(container, _, item)
  if container.isPeek or container.lootContainer then return end
  if not container:hasParent() and not isWorn(container:getContainerItem():getId()) then return end
  lastCapacity = nil
  if item and item:isContainer() then hasLostBag = true end
end
onRemoveItem(noteLoss)

local function peekInto(container)
  container.isPeek = true
  if container.window then container.window:hide() end
  table.insert(peeks, container)
  for _, item in ipairs(container:getItems()) do found[item:getId()] = (found[item:getId()] or 0) + item:getCount() end
end

onContainerOpen(function(container, previous)
  local id = container:getContainerItem():getId()
  local isAwaited = awaited and not awaited.isPeek and awaited:getId() == id
  if isAwaited and not previous then
    peekInto(container)
  elseif not previous or previous.isPeek or previous:getItems()[1] ~= container:getItems()[1] then
    -- Otherwise it is the same one again.
    for _, item in ipairs(container:getItems()) do forget(item:getId(), item:getCount()) end
    if previous then noteLoss(previous) end
  end
  if not isAwaited then return end
  -- The player has this one open, and not the one that was passed over.
  if previous and passedOver[id] then passedOver[id].search, passedOver[id] = nil, nil end
  goOn()
end)

onContainerClose(function(container)
  if container == awaited then goOn() else noteLoss(container) end
end)

for _, onUsed in ipairs({onUse, onUseWith}) do
  onUsed(function(_, id)
    if not closed[id] or findItem(id) then return end
    forget(id, 1)
    if closed[id] == 0 then lastCapacity = nil end
  end)
end

onSetEnd(function()
  for _, container in ipairs(peeks) do g_session.closeContainer(container) end
end)

-- For those who know that something has come.
function Carried.searchAnew() lastCapacity = nil end

-- How many he has. Nil while the closed bags are searched because fewer than `needed` are known.
function Carried.count(id, needed)
  if hasLostBag and not isSearching and now - lastSearch > SHORT_PAUSE then start() end
  local inSight, unseen = player:getItemsCount(id), closed[id] or 0
  local count = isSearching and math.max(inSight, unseen, found[id] or 0) or inSight + unseen
  if count >= needed then return count end
  if isSearching then return nil end
  if lastCapacity and (lastCapacity == freecap() or now - lastSearch < PAUSE) then return count end
  if now - lastSearch > SHORT_PAUSE then start() end
end

-- Whether he can use one, by its id. Nil while that is being found out.
function Carried.has(id)
  if g_session.getClientVersion() < USE_BY_ID_FROM then return findItem(id) ~= nil end
  local count = Carried.count(id, 1)
  return count and count > 0
end

-- Of a list of ids or of records {id =, count =}, the first id that he has. False when he has none, and nil while that
-- is being found out.
function Carried.firstOf(list)
  local none = false
  for _, entry in ipairs(list) do
    local id = type(entry) == "table" and entry.id or entry
    local has = Carried.has(id)
    if has then return id end
    if has == nil then none = nil end
  end
  return none
end

-- For errands that put things into the worn backpack or take them out. True when it was closed.
function Carried.openBackpack()
  local worn = getBack()
  if not worn or not worn:isContainer() or isOpen(worn) then return false end
  g_session.openContainer(worn)
  return true
end
