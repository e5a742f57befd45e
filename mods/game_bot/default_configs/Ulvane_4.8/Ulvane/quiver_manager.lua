-- Keeps a paladin's quiver filled with what his weapon shoots, and takes all else out.

local Bags = Ulvane.Bags

local BOWS = Bags.idSet({
  3350, 31581, 27455, 8027, 20082, 36664, 7438, 28718, 36665, 14246, 19362, 35518, 34150, 29417, 9378, 16164, 22866,
  12733, 8029, 20083, 20084, 8026, 8028, 34088, 3351, 3352, 3353, 3354, 3356,
})
local CROSSBOWS = Bags.idSet({
  30393, 3349, 27456, 20085, 16163, 5947, 8021, 14247, 22867, 8023, 22711, 19356, 20086, 20087, 34089, 3355,
})
local ARROWS = Bags.idSet({
  16143, 763, 761, 7365, 3448, 762, 21470, 7364, 14251, 3447, 3449, 15793, 25757, 774, 35901, 3451,
})
local BOLTS = Bags.idSet({6528, 7363, 3450, 16141, 25758, 14252, 3446, 16142, 35902})

local BOW, CROSSBOW = 7, 9 -- types of weapons, where the client's files name them

local function fittingAmmunition()
  local weapon = getLeft()
  if not weapon then return nil end
  local id, kind = weapon:getId(), weapon:getThingType():getWeaponType()
  return (kind == BOW or BOWS[id]) and ARROWS or (kind == CROSSBOW or CROSSBOWS[id]) and BOLTS
end

-- The ids of what he shoots or throws, as keys.
function Bags.ammunition()
  local ids = table.copy(fittingAmmunition() or {})
  for slot = InventorySlotFirst, InventorySlotLast do
    local item = getSlot(slot)
    if item and item:isStackable() then ids[item:getId()] = true end
  end
  return ids
end

if not Ulvane.isPaladin() then return end

local function clearOut(quiver, ammunition)
  local destination = Bags.findStorage()
  if not destination then return false end
  for _, item in ipairs(quiver:getItems()) do
    if not ammunition[item:getId()] then
      Bags.moveInto(item, destination)
      return true
    end
  end
  return false
end

local function fill(quiver, ammunition)
  if containerIsFull(quiver) then return false end
  local kinds = {}
  for _, item in ipairs(quiver:getItems()) do
    if ammunition[item:getId()] then table.insert(kinds, item:getId()) end
  end
  if #kinds > 0 then ammunition = Bags.idSet(kinds) end -- looted arrows of another kind stay in the bags
  local item = Bags.findItem(ammunition, function(container) return container ~= quiver end)
  if item then Bags.moveInto(item, quiver) else Carried.bringToSight(ammunition) end
  return item ~= nil
end

-- It is closed after each login. The player may want it closed too, so it is opened at most once a minute.
local REOPENS_AFTER = 60000
local openedAt
local function openQuiver()
  if openedAt and now - openedAt < REOPENS_AFTER then return end
  openedAt = now
  Carried.open(getRight())
end

-- After a pass with nothing to do, until something changes.
local isResting = false
local function wake() isResting = false end
Bags.onAnyChange(wake)
onPlayerInventoryChange(wake)

setDefaultTab("Tools")
UI.Separator()
macro(100, "Quiver Manager", function()
  if isResting or isInPz() then return end -- in town, the open box may be his depot
  local ammunition = fittingAmmunition()
  local quiver = ammunition and Bags.quiver()
  if ammunition and not quiver then openQuiver() end
  if quiver then isResting = not clearOut(quiver, ammunition) and not fill(quiver, ammunition) end
end)
