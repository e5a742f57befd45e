-- `Ulvane.Bags`: what the tools that keep the open containers in order have in common.

dofile("/carried.lua")

local Bags = {}
Ulvane.Bags = Bags

local STORAGE_WORDS = {"backpack", "bag", "chess"}
-- In ms, to which the line's delay is added. A bag whose window does not come is tried a few times, and again later.
local OPENING_TIME, MOST_OPENINGS, OPENING_PAUSE = 300, 3, 30000

-- Ids up to 100 mean an empty box.
function Ulvane.isItemId(id) return type(id) == "number" and id > 100 end

-- The ids of a list of ids or of records {id =, count =}, as keys.
function Bags.idSet(list)
  local ids = {}
  for _, entry in ipairs(list or {}) do ids[type(entry) == "table" and entry.id or entry] = true end
  return ids
end

-- The first open container that passes the test.
function Bags.findContainer(test)
  for _, container in ipairs(Ulvane.openContainers()) do
    if test(container) then return container end
  end
end

-- The first item in the open containers whose id is among `ids`. Both tests are optional.
function Bags.findItem(ids, containerTest, itemTest)
  for _, container in ipairs(Ulvane.openContainers()) do
    if not containerTest or containerTest(container) then
      for _, item in ipairs(container:getItems()) do
        if ids[item:getId()] and (not itemTest or itemTest(item)) then return item end
      end
    end
  end
end

Bags.isCarried = isCarried

-- The whole stack, to the slot after the container's last item.
function Bags.moveInto(item, container)
  g_session.move(item, container:getSlotPosition(container:getItemsCount()), item:getCount())
end

local function isStorageName(name)
  if name:find("loot", 1, true) then return false end
  for _, word in ipairs(STORAGE_WORDS) do
    if name:find(word, 1, true) then return true end
  end
  return false
end

-- A carried bag with room for things that are in the way.
function Bags.findStorage()
  return Bags.findContainer(function(container)
    return not containerIsFull(container) and isStorageName(container:getName():lower()) and Bags.isCarried(container)
  end)
end

-- Closed bags

local function canOpen(bag)
  if not bag.openedAt or now - bag.openedAt > OPENING_PAUSE then bag.openings = 0 end
  return bag.openings < MOST_OPENINGS
end

-- The first bag in this window that is not open. They are told apart by their ids only, since the game does not say
-- which bag an open container is.
local function closedBagIn(window)
  local open = {}
  for _, container in ipairs(Ulvane.openContainers()) do
    local id = container:getContainerItem():getId()
    if container ~= window then open[id] = (open[id] or 0) + 1 end
  end
  for _, item in ipairs(window:getItems()) do
    local id = item:getId()
    if item:isContainer() and (open[id] or 0) > 0 then
      open[id] = open[id] - 1
    elseif item:isContainer() and canOpen(item) then
      return item
    end
  end
end

local openingTill, openedBag = 0, nil

onContainerOpen(function(container)
  if container:getContainerItem():getId() ~= openedBag then return end
  container.isOpenForCounting, openedBag = true, nil
end)

-- What lies in a closed bag can neither be counted nor found. Opens the worn backpack and then the bags in it, one with
-- each call, and gives true when all are open. The latter are marked, so that nothing new is put there.
function Bags.openAll()
  if now < openingTill then return false end
  local backpack = getBack()
  if not backpack or not backpack:isContainer() then return true end
  local window = getContainerByItem(backpack:getId())
  local bag = not window and canOpen(backpack) and backpack or window and closedBagIn(window)
  if not bag then return true end
  bag.openings, bag.openedAt = bag.openings + 1, now
  openingTill, openedBag = now + OPENING_TIME + ping(), window and bag:getId()
  g_session.openContainer(bag)
  return false
end

-- The open container of what the right hand holds.
function Bags.quiver()
  local item = getRight()
  return item and item:isContainer() and getContainerByItem(item:getId()) or nil
end

function Bags.onAnyChange(callback)
  for _, event in ipairs({onContainerOpen, onContainerClose, onAddItem, onRemoveItem, onContainerUpdateItem}) do
    event(callback)
  end
end
