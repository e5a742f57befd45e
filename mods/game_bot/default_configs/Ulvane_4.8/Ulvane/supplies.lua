-- "Supply Settings": what a hunt needs, and what else sends the walker to refill. There may be several profiles of it.

local FIRST_ITEM_ID = 100
local MOST_PROFILES = 7
local SWITCHES = {"capSwitch", "staminaSwitch", "SoftBoots", "imbues"}
local THRESHOLDS = {"capValue", "staminaValue"}
local OLD_ITEM_SLOTS = 6

-- In the file the first names the current profile, and the second marks the oldest form, which is not read.
local RESERVED_NAMES = {currentProfile = true, item1 = true, [""] = true}

setDefaultTab("Cave")

-- The file

local function converted(old)
  local profile = {items = {}}
  for slot = 1, OLD_ITEM_SLOTS do
    local key = "item" .. slot
    if not old[key] then break end
    if (tonumber(old[key]) or 0) > FIRST_ITEM_ID then
      profile.items[tostring(old[key])] = {min = old[key .. "Min"], max = old[key .. "Max"], avg = 0}
    end
  end
  for _, key in ipairs(SWITCHES) do profile[key] = old[key] end
  for _, key in ipairs(THRESHOLDS) do profile[key] = old[key] end
  return profile
end

keepByCharacter("SuppliesConfig.supplies")
if type(SuppliesConfig.supplies) ~= "table" or SuppliesConfig.supplies.item1 then
  -- A new character buys what heals him, and what he shoots.
  local items, ammunition = {[tostring(FirstAid.potion)] = {min = 4, max = 30, avg = 0}}, getSlot(InventorySlotAmmo)
  if ammunition and ammunition:isStackable() then items[tostring(ammunition:getId())] = {min = 30, max = 200, avg = 0} end
  SuppliesConfig.supplies = {currentProfile = "Default", Default = {items = items}}
end
local profiles = SuppliesConfig.supplies

local function profileNames()
  local names = {}
  for name, profile in pairs(profiles) do
    if type(profile) == "table" then table.insert(names, name) end
  end
  table.sort(names)
  return names
end

if #profileNames() == 0 then profiles.Default = {} end
for _, name in ipairs(profileNames()) do
  if not profiles[name].items then profiles[name] = converted(profiles[name]) end
end
UlvaneConfigSave("supply")

-- For when the chosen profile is gone: another one may be for a hunt that costs a hundred times as much.
local function endRoute(nextProfile)
  endHunt('the chosen supply profile is gone. Choose another one, or it buys by "' .. nextProfile .. '".')
end

if type(profiles[profiles.currentProfile]) ~= "table" then
  local first = profileNames()[1]
  endRoute(first)
  profiles.currentProfile = first
end

local function current() return profiles[profiles.currentProfile] end

-- The rows of items

SuppliesWindow = Ulvane.Forms.window("SuppliesWindow")
local window = SuppliesWindow
local isFilling = false  -- the window is being changed by this script, not by the player

local function slotOf(row) return row:childById("id") end

-- The rows that hold an item, by its id as a text.
local function filledRows()
  local rows = {}
  for _, row in ipairs(window.items:getChildren()) do
    local id = slotOf(row):getItemId()
    if id > FIRST_ITEM_ID then rows[tostring(id)] = row end
  end
  return rows
end

function getEmptyItemPanels()
  local count = 0
  for _, row in ipairs(window.items:getChildren()) do
    if row:getId() == "blank" then count = count + 1 end
  end
  return count
end

function deleteFirstEmptyPanel()
  for _, row in ipairs(window.items:getChildren()) do
    if row:getId() == "blank" then return row:destroy() end
  end
end

function clearEmptyPanels()
  if getEmptyItemPanels() > 1 then deleteFirstEmptyPanel() end
end

local function isListed(key) return window.items:childById(key) ~= nil end

local function changeItem(row)
  if isFilling then return end
  local id, items = slotOf(row):getItemId(), current().items
  local key = tostring(id)
  if id < FIRST_ITEM_ID then
    items[row:getId()] = nil
    row:setId("blank")
    clearEmptyPanels()
  elseif key == row:getId() then
    return
  elseif isListed(key) then
    warn("Ulvane[Drop Tracker]: Item already added!")
    slotOf(row):setItemId(0)
  else
    items[key] = items[key] or {}
    row:setId(key)
    if getEmptyItemPanels() == 0 then addItemPanel() end
  end
end

function addItemPanel()
  local row = UI.createWidget("ItemPanel", window.items)
  row:setId("blank")
  slotOf(row).onItemChange = function() changeItem(row) end
  return row
end

local function addFilledRow(id, amounts)
  local row = addItemPanel()
  row:setId(tostring(id))
  isFilling = true
  slotOf(row):setItemId(tonumber(id) or 0)
  isFilling = false
  for _, field in ipairs({"min", "max", "avg"}) do row[field]:setValue(tonumber(amounts[field]) or 0) end
end

-- The average is what a round uses. A maximum is never lowered so far that it would not last for one.
local function addAverages(sign)
  for _, row in pairs(filledRows()) do
    local min, max, average = row.min:getValue(), row.max:getValue(), row.avg:getValue()
    row.max:setValue(math.max(max + sign * average, math.min(max, min + average)))
  end
end

-- For other scripts

Supplies = {}

function Supplies.show() Ulvane.Forms.show(window) end

function Supplies.getItemsData()
  local items = {}
  for key, row in pairs(filledRows()) do
    items[key] = {min = row.min:getValue(), max = row.max:getValue(), avg = row.avg:getValue()}
  end
  return items
end

function Supplies.isSupplyItem(id) return Supplies.getItemsData()[tostring(id)] or false end

-- Up to how many are bought. Only a maximum above the minimum counts: else the first that he uses would send him back.
function Supplies.fullStock(supply) return supply.max > supply.min and supply.max or 2 * supply.min end

-- Those of which he has less than the minimum.
function Supplies.missing()
  local missing = {}
  for key, row in pairs(filledRows()) do
    local id = tonumber(key)
    local amount = Carried.count(id)
    if amount < row.min:getValue() then table.insert(missing, {id = id, amount = amount}) end
  end
  return missing
end

-- True, or {id, amount} of an item that is short.
function Supplies.hasEnough() return Supplies.missing()[1] or true end
hasSupplies = Supplies.hasEnough

function Supplies.setAverageValues(amounts)
  for key, row in pairs(filledRows()) do
    if amounts[key] then row.avg:setValue(amounts[key]) end
  end
end

function Supplies.addSupplyItem(id, min, max, avg)
  if not id then return end
  deleteFirstEmptyPanel()
  addFilledRow(id, {min = min, max = max, avg = avg})
  addItemPanel()
end

function Supplies.getAdditionalData()
  local profile = current()
  return {
    stamina = {enabled = profile.staminaSwitch or false, value = profile.staminaValue or 0},
    capacity = {enabled = profile.capSwitch or false, value = profile.capValue or 0},
    softBoots = {enabled = profile.SoftBoots or false},
    imbues = {enabled = profile.imbues or false},
  }
end

function Supplies.getFullData() return {items = Supplies.getItemsData(), additional = Supplies.getAdditionalData()} end

-- Profiles

local function takeRows() current().items = Supplies.getItemsData() end

local function save()
  takeRows()
  UlvaneConfigSave("supply")
end

local function showProfile()
  local profile, ids = current(), {}
  for key in pairs(profile.items) do table.insert(ids, key) end
  table.sort(ids, function(a, b) return (tonumber(a) or 0) < (tonumber(b) or 0) end)
  window.items:destroyChildren()
  for _, key in ipairs(ids) do addFilledRow(key, profile.items[key]) end
  addItemPanel()

  isFilling = true
  for _, key in ipairs(SWITCHES) do window[key]:setOn(profile[key] or false) end
  for _, key in ipairs(THRESHOLDS) do window[key]:setText(tostring(profile[key] or 0)) end
  isFilling = false
end

local function choose(name)
  if name == profiles.currentProfile then return end
  takeRows()
  profiles.currentProfile = name
  showProfile()
end

local function rename(row, name)
  local old = row.profileName
  if name == old then return end
  if RESERVED_NAMES[name:trim()] or profiles[name] ~= nil then
    warn('Ulvane[Supplies] A profile cannot be named "' .. name .. '"!')
    return row:setText(old)
  end
  choose(old)
  profiles[name], profiles[old] = profiles[old], nil
  profiles.currentProfile, row.profileName = name, name
  save()
end

local function askForName(row)
  local dialog = UI.SinglelineEditorWindow(row, {
    title = "Set Profile Name", description = "Enter a new name for selected profile",
  })
  Ulvane.Forms.showSoon(dialog)
end

local showProfileList

local function remove(name)
  local others = profileNames()
  table.removevalue(others, name)
  if #others == 0 then return info("Ulvane[Supplies] You need at least one profile!") end
  if name == profiles.currentProfile then
    endRoute(others[1])
    choose(others[1])
  end
  profiles[name] = nil
  showProfileList()
  save()
end

function showProfileList()
  window.profiles:destroyChildren()
  for _, name in ipairs(profileNames()) do
    local row = UI.createWidget("ProfileLabel", window.profiles)
    row.profileName = name
    row:setText(name)
    row:setTooltip("Click to load this profile. \nDouble click to change the name.")
    row.onClick = function()
      choose(row.profileName)
      save()
    end
    row.onDoubleClick = askForName
    row.onTextChange = rename
    row.remove.onClick = function() remove(row.profileName) end
    if name == profiles.currentProfile then window.profiles:focusChild(row) end
  end
end

local function addProfile()
  local number = #profileNames() + 1
  if number > MOST_PROFILES then return info("Ulvane[Supplies] - max profile count reached!") end
  if profiles["Profile #" .. number] then number = 2 end  -- a removal has left a gap
  while profiles["Profile #" .. number] do number = number + 1 end
  profiles["Profile #" .. number] = {items = {}}
  showProfileList()
  window.profiles:updateLayout()
  window.profiles:ensureChildVisible(window.profiles:getFocusedChild())
  save()
end

-- The window's other controls

for _, key in ipairs(SWITCHES) do
  window[key].onClick = function(switch)
    current()[key] = not current()[key]
    switch:setOn(current()[key])
  end
end

for _, key in ipairs(THRESHOLDS) do
  window[key].onTextChange = function(field, text)
    if isFilling then return end
    local digits = tonumber(text) and text:match("0*(%d+)")
    if not digits and text ~= "" then field:setText("0") end
    current()[key] = digits or 0
  end
end

for id, sign in pairs({increment = 1, decrement = -1}) do
  window[id].onClick = function() addAverages(sign) end
  window[id].onMouseWheel = function(_, _, direction)
    addAverages(direction == 1 and 1 or -1)
    return true
  end
end

window.newProfile.onClick = addProfile
window.onVisibilityChange = function(_, visible)
  if not visible then return save() end
  window.profiles:ensureChildVisible(window.profiles:getFocusedChild())
end
onSetEnd(function() window:hide() end)

showProfile()
showProfileList()

UI.Separator()
UI.Button("Supply Settings", function()
  if window:isVisible() then window:hide() else Supplies.show() end
end)
