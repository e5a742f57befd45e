-- Keeps an item in a slot. An entry has two ids, since some items change theirs while they are worn.

local Bags = Ulvane.Bags

local PAUSE = 1000
local DEFAULTS = {
  {title = "Auto Equip", item1 = 3052, item2 = 3089, slot = InventorySlotFinger},
  {title = "Auto Equip", item1 = 0, item2 = 0, slot = 0},
}

local entries = toolSettings("storage.autoEquip", {})

setDefaultTab("HP")
UI.Label("Auto equip")
for i, default in ipairs(DEFAULTS) do
  UI.TwoItemsAndSlotPanel(toolSettings("storage.autoEquip." .. i, {on = false}, {}, default))
end

-- Whether a rule of the EQ Manager decides now what that slot holds.
local function isClaimed(slot)
  local manager, equipment = storage.EquipperPanel, Ulvane.Equipment
  local function has(id) return Carried.has(id) or Carried.has(getActiveItemId(id)) end
  for _, rule in ipairs(manager.enabled and manager.rules or {}) do
    for i, position in ipairs(equipment.positions) do
      local wanted = position.slot == slot and rule.enabled and rule.data[i]
      local isAtHand = wanted == true or Ulvane.isItemId(wanted) and has(wanted)
      if isAtHand and equipment.holds(rule) then return true end
    end
  end
end

-- Of two entries for one slot, the later one is for when the first has nothing left.
local function refill(entry, isFilled)
  -- While no slot has been chosen, the box shows the first.
  local slot = math.max(entry.slot, InventorySlotFirst)
  local ids, worn = Bags.idSet({getInactiveItemId(entry.item1), getInactiveItemId(entry.item2)}), getSlot(slot)
  local isKept = worn and (ids[getInactiveItemId(worn:getId())] or Carried.isOwnChoice(slot, entry))
  if isKept or isClaimed(slot) then isFilled[slot] = true end
  if isFilled[slot] or isInPz() then return end -- there, rings would wear out for nothing
  local item = Bags.findItem(ids)
  if item then moveToSlot(item, slot) else Carried.bringToSight(ids) end
  return item
end

macro(250, function()
  local isFilled = {}
  for _, entry in ipairs(entries) do
    Carried.noteRow(entry, entry.on)
    if entry.on and refill(entry, isFilled) then return delay(PAUSE) end
  end
end)
