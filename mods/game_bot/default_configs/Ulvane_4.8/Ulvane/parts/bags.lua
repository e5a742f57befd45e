-- `Ulvane.Bags`: what the tools that keep the open containers in order have in common.

dofile("/carried.lua")

local Bags = {}
Ulvane.Bags = Bags

local STORAGE_WORDS = {"backpack", "bag", "chess"}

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

-- Onto a stack of its kind, as far as there is room, or else the whole to the slot after the container's last item.
function Bags.moveInto(item, container)
  local stack, room = Carried.stackWithRoom(container, item:getId())
  g_session.move(item, stack or container:getSlotPosition(container:getItemsCount()),
    math.min(item:getCount(), room or math.huge))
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
    return not containerIsFull(container) and isStorageName(container:getName():lower()) and Carried.includes(container)
  end)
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
