-- "Stashing Settings": which depot box the depositor chooses for an item. Below it, what "sell all" never sells.

local DEFAULT_SELL_EXCEPTIONS = {23544, 3081}
local DEFAULT_HEIGHT = 380
local FIRST_ITEM_ID = 100
local NUMERALS = {
  "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII", "XIII", "XIV", "XV", "XVI", "XVII",
}

setDefaultTab("Cave")

storage.specialDeposit = storage.specialDeposit or {height = DEFAULT_HEIGHT}
local config = storage.specialDeposit
config.items = config.items or {}

function arabicToRoman(n) return NUMERALS[n] end

local function entryOf(id) return table.findbyfield(config.items, "id", id) end

-- The slot of the depot chest, counted from 0; nil when no box is chosen for the item.
function getStashingIndex(itemId)
  local entry = entryOf(itemId)
  return entry and entry.index > 0 and entry.index - 1 or nil
end

-- The window

local window = UI.createWidget("DepositerPanel", rootWidget)
window:setHeight(config.height or DEFAULT_HEIGHT)
window.onGeometryChange = function() config.height = window:getHeight() end
window.CloseButton.onClick = function() window:hide() end

local function showEntry(row, entry)
  row.item:setItemId(entry.id)
  if entry.id == 0 then return end
  row.item:setIconSource("")
  row.name:setText(Ulvane.itemName(entry.id))
  row.slot:setText("Stash to depot: " .. entry.index)
end

local function askForBox(row, entry)
  local dialog = UI.SinglelineEditorWindow(tostring(entry.index), {
    title = "Set depot for " .. row.name:getText(),
    description = "Select depot to which item should be stashed, choose between 3 and 17",
    validation = "^([3-9]|1[0-7])$",
  }, function(text)
    if not row:isDestroyed() then row.slot:setText(text) end
  end)
  Ulvane.Forms.showSoon(dialog)
end

local function removeEntry(row, entry)
  table.removevalue(config.items, entry)
  row:destroy()
end

local function changeItem(row, entry)
  local id = row.item:getItemId()
  if id == entry.id then return end
  if id < FIRST_ITEM_ID then return removeEntry(row, entry) end
  local isTaken = entryOf(id)
  if isTaken then warn("[Depositer Panel] Item already added!") else entry.id = id end
  showEntry(row, entry)
  if not isTaken and entry.index == 0 then askForBox(row, entry) end
end

local function addRow(entry)
  local row = UI.createWidget("StashItem", window.DepositerList)
  showEntry(row, entry)
  for _, child in ipairs(row:getChildren()) do
    if child ~= row.slot then
      child:setTooltip("Clear item or double click to remove entry.")
      child.onDoubleClick = function() removeEntry(row, entry) end
    end
  end
  row.item.onItemChange = function() changeItem(row, entry) end
  row.slot:setTooltip("Click to set stashing destination.")
  row.slot.onClick = function() askForBox(row, entry) end
  row.slot.onTextChange = function(slot, text)
    if not tonumber(text) then return end
    entry.index = tonumber(text)
    slot:setText("Stash to depot: " .. entry.index)
  end
  return row
end

local function addEntry()
  local entry = {id = 0, index = 0}
  table.insert(config.items, entry)
  window.DepositerList:ensureChildVisible(addRow(entry))
end

window.title.onDoubleClick = addEntry
window.addEntry.onClick = addEntry
for _, entry in ipairs(config.items) do addRow(entry) end

UI.Button("Stashing Settings", function() Ulvane.Forms.show(window) end)

-- Sell exceptions

if type(storage.cavebotSell) ~= "table" then storage.cavebotSell = table.copy(DEFAULT_SELL_EXCEPTIONS) end

UI.Separator()
UI.Label("Sell Exceptions")
local exceptions = UI.Container(function(_, items) storage.cavebotSell = items end, true)
exceptions:setId("sellExceptions")
exceptions:setItems(storage.cavebotSell)
