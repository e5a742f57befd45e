-- Drops or uses unwanted items of the open containers, one at a time.

local Forms, Bags = Ulvane.Forms, Ulvane.Bags

local LOW_CAPACITY = 150

local config = toolSettings("storage.dropper",
  {enabled = false, trashItems = {283, 284, 285}, useItems = {21203, 14758}, capItems = {21175}})

setDefaultTab("Tools")
local panel = Forms.toolPanel("dropper", "Dropper", config)
local lists = UI.createWidget("DropperLists")
for _, list in ipairs({{"Trash:", "trashItems"}, {"Use:", "useItems"}, {"Drop if below 150 cap:", "capItems"}}) do
  UI.Label(list[1], lists)
  Forms.itemList(config, list[2], lists)
end
panel.settings:setText("Edit")
panel.settings.onClick = function() lists:setVisible(not lists:isShown()) end

local function handle(list, action)
  local item = #list > 0 and Bags.findItem(Bags.idSet(list), Carried.includes)
  if item then action(item) end
  return item
end

macro(200, function()
  if not config.enabled then return end
  if freecap() < LOW_CAPACITY and handle(config.capItems, dropItem) then return end
  if not handle(config.useItems, use) then handle(config.trashItems, dropItem) end
end)
