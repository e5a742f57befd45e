-- The bags that the loot goes into: those of the looting panel's list, or else the backpack.

local Looting = TargetBot.Looting
local habits, settings = Looting.habits, Looting.settings

local FULL_STACK = 100
local LAST_SLOT = 10
local OPENING = 500 -- ms

local awaited -- the item type whose window is awaited

-- Its window is closed again by whoever is done with the loot in it.
function Looting.openBag(item)
  awaited = item:getId()
  Looting.open(item, nil, OPENING)
end

onContainerOpen(function(container, before)
  if container:getContainerItem():getId() ~= awaited or not Looting.isWaiting() then return end
  awaited = nil
  container.isOpenForLoot = not before or before.isOpenForLoot -- else the player has opened it
end)

-- Counts the searches for a container with room. Each opens a container once: it may turn out to be full.
local search = 0

local function lootBagIn(container)
  for _, item in ipairs(container:getItems()) do
    if item:isContainer() and settings.containers[item:getId()] and item.lootSearch ~= search then return item end
  end
end

local function unopenedWornContainer(isOpen)
  for slot = 1, LAST_SLOT do
    local item = getInventoryItem(slot)
    local mayHoldLoot = item and item:isContainer() and (slot == InventorySlotBack or settings.containers[item:getId()])
    if mayHoldLoot and not isOpen[item:getId()] and item.lootSearch ~= search then return item end
  end
end

local function hasStackWithRoom(container)
  for _, item in ipairs(container:getItems()) do
    local isWanted = habits.isWanted(item, settings.items[item:getId()], settings.everyItem)
    if isWanted and item:isStackable() and item:getCount() < FULL_STACK then return true end
  end
end

-- Inner bags that were opened here are closed when they are done with. The outermost stays open, and so does what the
-- player has opened: what he uses may lie there.
local function openNextBag(full, others, isOpen)
  local nextBag, done = nil, {}
  for _, container in ipairs(full) do
    local inside = lootBagIn(container)
    nextBag = nextBag or inside
    if not inside and container.isOpenForLoot and container:hasParent() then table.insert(done, container) end
  end
  for _, container in ipairs(others) do nextBag = nextBag or lootBagIn(container) end
  nextBag = nextBag or unopenedWornContainer(isOpen)
  if not nextBag then return false end
  if isInPz() then return true end  -- in town, the bags are to be emptied
  nextBag.lootSearch = search
  for _, container in ipairs(done) do g_session.closeContainer(container) end
  Looting.openBag(nextBag)
  schedule(OPENING + ping(), function() Looting.getLootContainers(getContainers()) end)  -- it may be full, too
  return true
end

-- The open loot containers with room. When there is none, one more is opened; if that cannot be either, the full ones
-- on whose stacks loot still fits. Who has none of the listed bags wants the loot in his backpack.
function Looting.getLootContainers(containers)
  if Looting.isWaiting() then return {} end  -- the next one may be about to open
  local withRoom, full, others, withStacks = {}, {}, {}, {}
  local isOpen = {}  -- the types of the outermost
  for _, container in pairs(containers) do
    local id = container:getContainerItem():getId()
    if not container:hasParent() then isOpen[id] = true end
    if container.lootContainer then -- a corpse
    elseif not settings.containers[id] then
      table.insert(others, container)
    elseif habits.hasRoom(container) then
      table.insert(withRoom, container)
    else
      table.insert(full, container)
      if hasStackWithRoom(container) then table.insert(withStacks, container) end
    end
  end
  if withRoom[1] or not full[1] then search = search + 1 end
  if withRoom[1] then return withRoom end
  if openNextBag(full, others, isOpen) then return {} end
  local worn = not full[1] and getBack()
  for _, container in ipairs(worn and others or {}) do
    local hasRoom = habits.hasRoom(container) or hasStackWithRoom(container)
    if hasRoom and Carried.isWindowOf(worn, container) then return {container} end
  end
  return withStacks
end
