-- The looting panel, and its part of a targeting profile.

local Looting = TargetBot.Looting

local LIMITS = {maxDanger = 10, minCapacity = 100}

-- What the panel shows, as the looter asks for it: each grid as a set of item types and as a list of them.
local settings = {
  items = {}, itemIds = {}, containers = {}, containerIds = {},
  everyItem = false, maxDanger = LIMITS.maxDanger, minCapacity = LIMITS.minCapacity,
}
Looting.settings = settings

local panel
local isLoading = false
local otherItems = {} -- where "every item" has a list of its own, that of its other position

local function typesOf(grid)
  local types, ids = {}, {}
  for i, item in ipairs(grid:getItems()) do types[item.id], ids[i] = true, item.id end
  return types, ids
end

function Looting.updateItemsAndContainers()
  settings.items, settings.itemIds = typesOf(panel.items)
  settings.containers, settings.containerIds = typesOf(panel.containers)
end

local function save()
  if not isLoading then TargetBot.save() end
end

function Looting.onItemsUpdate()
  if isLoading then return end
  TargetBot.save()
  Looting.updateItemsAndContainers()
end
Looting.onContainersUpdate = Looting.onItemsUpdate

local function setEveryItem(on)
  settings.everyItem = on
  panel.everyItem:setOn(on)
  panel.labelToLoot:setText(Looting.habits.itemsTitle(on))
end

local function editOf(limit) return panel[limit .. "Panel"].value end

local function numberIn(text)
  local number = tonumber(text)
  return number and math.abs(number) < math.huge and number or nil -- a file cannot hold "inf" or "nan"
end

function Looting.setup()
  panel = UI.createWidget("TargetBotLootingPanel")
  UI.Container(Looting.onItemsUpdate, true, nil, panel.items)
  UI.Container(Looting.onContainersUpdate, true, nil, panel.containers)
  panel.everyItem.onClick = function()
    setEveryItem(not settings.everyItem)
    if Looting.habits.hasTwoLists then
      isLoading = true
      local shown = panel.items:getItems()
      panel.items:setItems(otherItems)
      isLoading, otherItems = false, shown
      Looting.updateItemsAndContainers()
    end
    save()
  end
  for limit, default in pairs(LIMITS) do
    editOf(limit):setText(tostring(default))
    editOf(limit).onTextChange = function(edit, text)
      if not numberIn(text) and text ~= "" then return edit:setText("0") end
      settings[limit] = numberIn(text) or 0
      save()
    end
  end
end

-- The entries that a grid can show, and whether these are all.
local function entriesOf(stored)
  if type(stored) ~= "table" then return {}, stored == nil end
  local entries = {}
  for _, entry in ipairs(stored) do
    if type(entry) == "number" then entry = {id = entry} end
    if type(entry) == "table" and tonumber(entry.id) then
      entries[#entries + 1] = {id = tonumber(entry.id), count = tonumber(entry.count) or 1}
    end
  end
  return entries, #entries == table.size(stored)
end

-- Shows a profile's `looting`. False when a part of it had to be skipped.
function Looting.update(stored)
  local isWhole = type(stored) == "table"
  if not isWhole then stored = {} end
  isLoading = true
  Looting.dropBeyond() -- after a short pause, what lies near is still looted
  for _, grid in ipairs({"items", "containers"}) do
    local entries, areAll = entriesOf(stored[grid])
    panel[grid]:setItems(entries)
    isWhole = isWhole and areAll
  end
  otherItems = entriesOf(stored.otherItems or stored.everyItem and stored.items or nil) -- older files have one list
  setEveryItem(stored.everyItem and true or false)
  for limit, default in pairs(LIMITS) do editOf(limit):setText(tostring(tonumber(stored[limit]) or default)) end
  Looting.updateItemsAndContainers()
  isLoading = false
  return isWhole
end

function Looting.save(stored)
  stored.items, stored.containers = panel.items:getItems(), panel.containers:getItems()
  stored.everyItem, stored.otherItems = panel.everyItem:isOn(), otherItems
  for limit in pairs(LIMITS) do stored[limit] = settings[limit] end
end
