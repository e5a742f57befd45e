-- A switch that empties the open depot boxes, and then the inbox, into the open shopping bag.

local BAG_NAME, BAG_ID, BAG_SLOTS = "shopping bag", 21411, 20
local LEAST_FREE_CAPACITY = 200

setDefaultTab("Tools")

function reopenLootContainer()
  for _, container in ipairs(CaveBot.Containers()) do
    if container:getName():lower() == BAG_NAME then g_session.closeContainer(container) end
  end
  local bag = findItem(BAG_ID)
  if bag then schedule(500, function() g_session.openContainer(bag) end) end
end

-- The boxes in the depot chest cannot be taken, and are passed over.
local function firstItemIn(containers, namePart)
  for _, container in ipairs(containers) do
    local item = container:getName():find(namePart, 1, true) and container:getItems()[1]
    if item and not item:isNotMoveable() then return item end
  end
end

macro(50, "Depot Withdraw", function()
  local open, bag = CaveBot.Containers(), nil
  for _, container in ipairs(open) do
    if container:getName() == BAG_NAME then bag = container end
  end
  if not bag then return end

  local nextBag = bag:getItemsCount() == BAG_SLOTS and CaveBot.FindItemIn(bag, BAG_ID)
  if nextBag then return g_session.openContainer(nextBag, bag) end
  if freecap() < LEAST_FREE_CAPACITY then return end
  local item = firstItemIn(open, "Depot") or firstItemIn(open, "your inbox")
  if item then CaveBot.MoveInto(item, bag) end
end)
