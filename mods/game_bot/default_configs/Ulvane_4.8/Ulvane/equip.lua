-- The rows of "Auto equip".

local ammunition = getSlot(InventorySlotAmmo)
local shot = ammunition and ammunition:isStackable() and ammunition:getId() or 0
local DEFAULTS = {
  {on = false, title = "Auto Equip", item1 = 3052, item2 = 3089, slot = InventorySlotFinger},
  {on = shot > 0, title = "Auto Equip", item1 = shot, item2 = shot, slot = shot > 0 and InventorySlotAmmo or 0},
}

local entries = toolSettings("storage.autoEquip")

setDefaultTab("HP")
UI.Label("Auto equip")
for i, default in ipairs(DEFAULTS) do
  UI.TwoItemsAndSlotPanel(toolSettings("storage.autoEquip." .. i, default))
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

keepWorn(entries, isClaimed)
