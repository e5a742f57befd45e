-- Names, minimises, reopens and sorts the character's containers, by a list of their kinds.

dofile("/Ulvane/parts/containers_window.lua")

local Forms, Bags = Ulvane.Forms, Ulvane.Bags

local PURSE, LOOT_BAG = 23396, 23721
local REOPENED_SLOTS = {InventorySlotRight, InventorySlotLeft, InventorySlotAmmo}
local KEPT_OPEN_SLOTS = {InventorySlotBack, InventorySlotAmmo, InventorySlotFinger, InventorySlotNeck, InventorySlotLeft,
                         InventorySlotRight}
local PURSE_AFTER, FIRST_OPENING_AFTER, BETWEEN_OPENINGS = 500, 700, 250

local config = toolSettings("storage.renameContainers", {
  enabled = false, purse = true, sort = false, forceOpen = false, lootBag = false, height = 170,
  list = {
    {value = "Main Backpack", enabled = true, item = 9601, min = false, items = {3081, 3048}},
    {value = "Runes", enabled = true, item = 2866, min = true, items = {3161, 3180}},
    {value = "Money", enabled = true, item = 2871, min = true, items = {3031, 3035, 3043}},
    {value = "Purse", enabled = true, item = PURSE, min = true, items = {}},
  },
})

-- With an id, the place of its entry. Without one, the ids of all enabled entries.
function findItemsInArray(list, id)
  local ids = {}
  for place, entry in ipairs(list) do
    if type(entry) == "table" and entry.item then
      if entry.item == id then return place end
      if entry.enabled then table.insert(ids, entry.item) end
    end
  end
  if not id then return ids end
end

local function idOf(container) return container:getContainerItem():getId() end

local function wornItem(id, slots)
  for _, slot in ipairs(slots) do
    local item = getSlot(slot)
    if item and item:getId() == id then return item end
  end
end

-- These two give true when they have asked for something.

local function open(item, inPlaceOf)
  if item then g_session.openContainer(item, inPlaceOf and inPlaceOf:getId()) end
  return item ~= nil
end

local function usePurse()
  if getPurse() then use(getPurse()) end
  return getPurse() ~= nil
end

-- The buttons

function reopenBackpacks()
  for _, container in ipairs(Ulvane.openContainers()) do g_session.closeContainer(container:getId()) end
  open(getBack())
  schedule(PURSE_AFTER, function()
    if config.purse then usePurse() end
  end)
  for i, id in ipairs(findItemsInArray(config.list)) do
    schedule(FIRST_OPENING_AFTER + (i - 1) * BETWEEN_OPENINGS, function()
      open(wornItem(id, REOPENED_SLOTS) or Bags.findItem({[id] = true}, nil, function(item) return item:isContainer() end))
    end)
  end
end

local function shrinkAll()
  for _, container in ipairs(Ulvane.openContainers()) do
    local window = container.window
    -- The least height is that of one row, with the buttons for pages if it has any. A minimised window is on.
    if window and not window:isOn() then window:setHeight(window:getMinimumHeight()) end
  end
end

-- A container that opens

local function entryOf(container)
  local entry = container.window and config.list[findItemsInArray(config.list, idOf(container))]
  return entry and entry.enabled and entry
end

local function retitle(container, entry)
  if config.enabled then container.window.miniwindowTitle:setText(entry.value) end
end

local function openInner(container, id)
  for _, item in ipairs(container:getItems()) do
    if item:getId() == id then open(item) end
  end
end

onContainerOpen(function(container)
  local entry = entryOf(container)
  if not entry then return end
  if entry.min and config.enabled then container.window:minimize() end
  retitle(container, entry)
  if not entry.openNext then return end
  schedule(#config.list * BETWEEN_OPENINGS, function()
    -- Its number may belong to another container by now.
    if getContainer(container:getId()) == container then openInner(container, entry.item) end
  end)
end)

for _, container in ipairs(Ulvane.openContainers()) do
  local entry = entryOf(container)
  if entry then retitle(container, entry) end
end

-- The upkeep. Each step gives true when it ends the pass.

local function sortInto(entry)
  local destination = Bags.findContainer(function(container)
    return idOf(container) == entry.item and not containerIsFull(container) and Carried.includes(container)
  end)
  local item = destination and Bags.findItem(Bags.idSet(entry.items), function(container)
    return idOf(container) ~= entry.item and Carried.includes(container) and not Carried.isQuiver(container)
  end)
  if item then Bags.moveInto(item, destination) end
  return item
end

local function keepOpen(entry)
  return not getContainerByItem(entry.item) and open(wornItem(entry.item, KEPT_OPEN_SLOTS) or findItem(entry.item))
end

local function keepPurseOpen()
  if config.purse and not getContainerByItem(PURSE) and usePurse() then return true end
  if not config.lootBag or getContainerByItem(LOOT_BAG) then return false end
  return open(findItem(LOOT_BAG), getContainerByItem(PURSE)) or usePurse()
end

local upkeep = macro(2500, function(self)
  if not config.sort and not config.purse and not config.forceOpen then return end
  for _, entry in ipairs(config.list) do
    if config.sort and sortInto(entry) or config.forceOpen and keepOpen(entry) then return end
  end
  if not (config.forceOpen and keepPurseOpen()) then self.setOff() end
end)

local function wake() upkeep.setOn() end
onContainerOpen(wake)
onAddItem(wake)
onPlayerInventoryChange(wake)
onPlayerPositionChange(wake) -- away from a container on the ground, beside which he leaves his bags alone
onContainerClose(function(container)
  if not container.lootContainer then wake() end
end)

-- The panel

local window = Ulvane.createContainersWindow(config, wake)

setDefaultTab("Tools")
UI.Separator()
local panel = Forms.parts(UI.createWidget("ContainerToolPanel"))
Forms.bindSwitch(panel.title, config, "enabled")
panel.settings.onClick = function() Forms.show(window) end
panel.reopen.onClick = function() reopenBackpacks() end
panel.minimise.onClick = shrinkAll
