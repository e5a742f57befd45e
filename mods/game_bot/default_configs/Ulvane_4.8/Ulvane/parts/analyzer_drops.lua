-- Counts how often chosen items drop, over all sessions.

local Forms, Hunt = Ulvane.Forms, Ulvane.Hunt

local HIGHLIGHT = "#f0b400"
local BLINK_STEP, BLINKS = 250, 8
local ANNOUNCES_FOR = 3000
local EMPTY_SLOT = "/images/ui/item"

local page = Hunt.pages.DropTracker
local trackedLoot = storage.analyzers.trackedLoot -- drops, by the item's id as text
local rows = {} -- their parts, by the same keys

function hightlightText(label, color, steps)
  for step = 0, steps do
    local isWhite = step == steps or step > 0 and step % 2 == 0
    schedule(step * BLINK_STEP, function()
      if not label:isDestroyed() then label:setColor(isWhite and "#FFFFFF" or color) end
    end)
  end
end

local function showDrops(ui, drops) ui.drops:setText("Loot Drops: " .. drops) end

-- Without a key, a row that waits for its item.
local function addRow(key)
  local row = UI.createWidget("TrackerItem", page)
  local ui = Forms.parts(row)

  local function track(newKey)
    if key and key ~= newKey then trackedLoot[key], rows[key] = nil, nil end
    key = newKey
    if key then trackedLoot[key], rows[key] = tonumber(trackedLoot[key]) or 0, ui end
    row:setId(key or "blank")
    ui.item:setImageSource(key and "" or EMPTY_SLOT)
    ui.name:setText(key and Ulvane.itemName(tonumber(key)) or "Set Item to start track.")
    showDrops(ui, key and trackedLoot[key] or 0)
  end

  ui.item:setItemId(tonumber(key) or 0)
  track(key)
  for _, child in ipairs(row:getChildren()) do child:setTooltip("Double click to reset or clear item to remove.") end

  row.onDoubleClick = function()
    if key then trackedLoot[key] = 0 end
    showDrops(ui, 0)
    return true
  end

  ui.item.onItemChange = function()
    local id = ui.item:getItemId()
    if tostring(id) == key then return end
    if rows[tostring(id)] then
      warn("Ulvane[Drop Tracker]: Item already added!")
      return ui.item:setItemId(0)
    end
    if id > 0 then return track(tostring(id)) end
    local wasTracked = key
    track(nil)
    if wasTracked then row:destroy() end
  end
end

UI.Button("Add item to track drops", function() addRow() end, page)
UI.Separator(page)

local ids = {}
for key in pairs(trackedLoot) do ids[#ids + 1] = tonumber(key) end
table.sort(ids)
for _, id in ipairs(ids) do addRow(tostring(id)) end

-- For each entry of a loot message. A reward chest has no `victim`.
function Hunt.countDrop(entry, amount, victim, color)
  local singular, asWritten = Hunt.namesIn(entry)
  for key, ui in pairs(rows) do
    local itemName = ui.name:getText()
    if itemName:lower() == singular or itemName:lower() == asWritten then
      trackedLoot[key] = trackedLoot[key] + amount
      showDrops(ui, trackedLoot[key])
      hightlightText(ui.name, HIGHLIGHT, BLINKS)
      local source = victim and " dropped by " .. victim .. "!" or " in your reward chest!"
      Hunt.showOverMap(Hunt.mapLabel("statusLabel"), {"Valuable loot: ", HIGHLIGHT, itemName, color, source, HIGHLIGHT},
        ANNOUNCES_FOR)
    end
  end
end
