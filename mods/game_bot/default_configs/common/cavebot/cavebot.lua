-- The route engine: runs the waypoints of the list one after another, and keeps the list in the route's file.

local FOLDER = "cavebot_configs"

local selectorWidget = UI.Config()
local ui = UI.createWidget("CaveBotPanel")
local list = ui.listPanel.list
CaveBot.actionList = list

local selector, waypointMacro
local actionRetries, prevActionResult = 0, true
local retriedRow = nil
local lastConfig = ""  -- the route in the list
local isLoading = false
local loads = 0  -- of a route: each switch loads it anew
local hasSkipped = false  -- the next save may lose something that the file holds
local extensionData = {}  -- what the route's file holds for each extension
local missingLabels = {}  -- those that were told since the route was loaded

local function extensionNames()
  local names = {}
  for name in pairs(CaveBot.Extensions) do table.insert(names, name) end
  table.sort(names)
  return names
end

-- Running

function CaveBot.currentRow() return list:getFocusedChild() or list:firstChild() end

-- Gives true when the row is to run again.
local function runAction(row)
  local name = row.action
  local action = CaveBot.Actions[name]
  if not action then return CaveBot.report("Invalid cavebot action: " .. tostring(name)) end
  CaveBot.resetWalking()
  local works, result = pcall(action.callback, row.value, actionRetries, prevActionResult)
  if not works then
    CaveBot.report(CaveBot.reportWord .. " while executing cavebot action (" .. name .. "):\n" .. tostring(result))
  elseif result == "retry" then
    return true
  elseif type(result) == "boolean" then
    prevActionResult = result
  else
    CaveBot.report("Invalid return from cavebot action (" .. name .. '), should be "retry", false or true, is: ' ..
                   tostring(result))
  end
end

-- A step would close a trader's window, a locker or a chest that the player has opened himself. The route waits until it
-- is closed, or until he switches the route on again. A retreat does not wait.

local WAITS = "The route waits while the window that you have opened is open. To go on at once, switch it off and on."
local passedWindow = nil  -- the one that stood open when he did so

local function waitsForWindow()
  local window = playersWindow()
  if window ~= passedWindow then passedWindow = nil end
  local waits = window ~= nil and window ~= passedWindow and not CaveBot.isRetreating()
  tellLack(WAITS, waits)
  return waits
end

-- One turn of the route.
function CaveBot.step()
  if leadBack(list) then return CaveBot.resetWalking() end
  if waitsForWindow() or isPlayerLeading(not CaveBot.isRetreating()) then return CaveBot.resetWalking() end
  if TargetBot and TargetBot.isActive() and not TargetBot.isCaveBotActionAllowed() and not CaveBot.isRetreating() then
    return CaveBot.resetWalking()
  end
  if CaveBot.doWalking() then return end
  local row, profile = CaveBot.currentRow(), lastConfig
  if not row then return end

  if row ~= retriedRow then actionRetries = 0 end
  local runsAgain = runAction(row)
  if profile ~= lastConfig then return end  -- the action has chosen another route, which begins at its first row
  if runsAgain then
    actionRetries, retriedRow = actionRetries + 1, row
    return
  end

  actionRetries = 0
  if list:getFocusedChild() ~= row then row, prevActionResult = CaveBot.currentRow(), true end
  if row then CaveBot.focusRow(row:nextSibling() or list:firstChild()) end
end

function CaveBot.isOn() return selector.isOn() end
function CaveBot.isOff() return selector.isOff() end
function CaveBot.setOn(value) selector.setOn(value ~= false) end
function CaveBot.setOff(value) selector.setOn(value == false) end

function CaveBot.delay(ms) waypointMacro.delay = math.max(waypointMacro.delay or 0, math.floor(now + ms)) end

-- As `schedule`, for what a waypoint has begun: it is not done once the route has been switched off or changed.
function CaveBot.schedule(ms, work)
  local load = CaveBot.isOn() and loads
  schedule(ms, function()
    if not load or load == loads then work() end
  end)
end

-- The label's row, or nil.
function CaveBot.findLabel(label)
  label = label:lower()
  for _, row in ipairs(list:getChildren()) do
    if row.action == "label" and row.value:lower() == label then return row end
  end
end

function CaveBot.gotoLabel(label)
  local row = CaveBot.findLabel(label)
  if row then
    CaveBot.focusRow(row)
  elseif not missingLabels[label] then
    missingLabels[label] = true
    warn('The route has no label "' .. label .. '".')
  end
  return row ~= nil
end

-- The route's file

function CaveBot.profilePath(name) return configDir .. "/" .. FOLDER .. "/" .. name .. ".cfg" end

local function copyAside(name)
  local path = CaveBot.profilePath(name)
  local text, copy = g_files.read(path), path .. "." .. os.time() .. ".broken"
  if text and not g_files.write(copy, text) then return false end
  info("The route as it was is kept as " .. copy)
  return true
end

-- A mistake in a player's own extension costs him nothing of the route. Tells whether it worked, and its answer.
local function callExtension(name, event, ...)
  local handler = CaveBot.Extensions[name][event]
  if not handler then return true end
  local works, answer = pcall(handler, ...)
  if not works then CaveBot.report(name .. "." .. event .. ": " .. tostring(answer)) end
  return works, answer
end

-- Writes the route in the list, which may no longer be the selected one.
function CaveBot.save()
  if isLoading or not selector then return end
  if lastConfig == "" then return info("Add a CaveBot profile first: without one, nothing is saved.") end
  local isRemoved = lastConfig ~= selector.getActiveConfigName() and not g_files.exists(CaveBot.profilePath(lastConfig))
  if isRemoved then return end
  if hasSkipped and not copyAside(lastConfig) then
    return CaveBot.report("Can't save config " .. CaveBot.profilePath(lastConfig))
  end
  hasSkipped = false

  local records = {}
  for i, row in ipairs(list:getChildren()) do records[i] = {row.action, row.value} end
  if CaveBot.Config then table.insert(records, {"config", json.encode(CaveBot.Config.save())}) end
  local extensions = {}
  for extensionName in pairs(CaveBot.Extensions) do
    local works, data = callExtension(extensionName, "onSave")
    if not works then data = extensionData[extensionName] end
    if type(data) == "table" then extensions[extensionName] = data end
  end
  extensionData = extensions
  table.insert(records, {"extensions", json.encode(extensions, 2)})
  Config.save(FOLDER, lastConfig, records, "cfg")
end

-- For dialogs, which belong to the route for which they were opened, also when another one is in the list by then.

function CaveBot.routeInList() return lastConfig end

-- `change` gets the records of the route's file, and answers whether it has changed them.
function CaveBot.changeOtherRoute(name, change)
  local records = g_files.exists(CaveBot.profilePath(name)) and Config.load(FOLDER, name)
  if not records or not change(records) then return info(CaveBot.ROW_IS_GONE) end
  Config.save(FOLDER, name, records, "cfg")
end

local function decode(text, what)
  local works, data = pcall(json.decode, text)
  if works and type(data) == "table" then return data end
  hasSkipped = true
  CaveBot.report(CaveBot.reportWord .. " while parsing CaveBot " .. what .. " from config:\n" .. tostring(data))
end

local function tellExtensions(name, enabled, data)
  for extensionName in pairs(CaveBot.Extensions) do
    local own = data[extensionName]
    -- The extension may not have taken its data, and would save less than the file holds.
    if not callExtension(extensionName, "onConfigChange", name, enabled, own) and own then hasSkipped = true end
  end
end

-- Each toggle reads the file again. Rows that match the file are kept, which makes this fast.
local function fillList(waypoints)
  local rows, kept = list:getChildren(), 0
  for i, row in ipairs(rows) do
    local waypoint = waypoints[i]
    if not waypoint or waypoint[1] ~= row.action or waypoint[2] ~= row.value then break end
    kept = i
  end
  if kept == 0 then list:destroyChildren() end
  for i = list:childCount(), kept + 1, -1 do rows[i]:destroy() end
  for i = kept + 1, #waypoints do CaveBot.addAction(waypoints[i][1], waypoints[i][2]) end
end

local function takeRecords(name, enabled, records)
  local waypoints, settings, extensions = {}, nil, nil
  for _, record in ipairs(records) do
    if type(record) ~= "table" or #record ~= 2 then
      hasSkipped = true
    elseif record[1] == "config" then
      settings = decode(record[2], "settings")
    elseif record[1] == "extensions" then
      extensions = decode(record[2], "extensions")
    else
      -- A shared file may come from Windows.
      waypoints[#waypoints + 1] = {record[1], (tostring(record[2]):gsub("\r", ""))}
    end
  end
  fillList(waypoints)
  extensionData = extensions or {}
  if name then tellExtensions(name, enabled, extensionData) end
  if CaveBot.Config then CaveBot.Config.onConfigChange(name, enabled, settings) end
end

local function loadProfile(name, enabled, records)
  loads = loads + 1
  if name and lastConfig == "" and records and #records == 0 and list:firstChild() then
    -- The list was filled before there was a profile for it.
    lastConfig = name
    CaveBot.save()
    records = Config.load(FOLDER, name)
  end
  if CaveBot.Recorder.isOn() and (enabled or name ~= lastConfig) then
    CaveBot.Recorder.disable()  -- which saves what it has recorded
    if enabled then return CaveBot.setOff() end
  end

  local focusedPlace = name == lastConfig and list:childPosition(list:getFocusedChild())
  -- Filling a control raises its change signal, whose handler would save the route half loaded.
  isLoading, hasSkipped = true, name ~= nil and records == nil
  local works, failure = pcall(takeRecords, name, enabled, records or {})
  isLoading = false
  if not works then
    hasSkipped = true
    CaveBot.report(failure)
  end

  if CaveBot.Editor and (enabled or name ~= lastConfig) then CaveBot.Editor.forgetChoice() end
  actionRetries, prevActionResult = 0, true
  missingLabels = {}
  CaveBot.resetWalking()
  passedWindow = enabled and playersWindow() or nil
  tellLack(WAITS, false)
  if enabled then CaveBot.warnUnfit() end
  waypointMacro.setOn(enabled and records ~= nil)
  waypointMacro.delay = nil
  CaveBot.focusRow(focusedPlace and list:childAt(focusedPlace) or nil)
  lastConfig = name or ""
end

-- Setting up

local function bindToggle(toggle, panel)
  toggle.onClick = function()
    if not panel then return end
    toggle:setOn(not toggle:isOn())
    if toggle:isOn() then panel.show() else panel.hide() end
  end
end

if CaveBot.Editor then CaveBot.Editor.setup() end
if CaveBot.Config then CaveBot.Config.setup() end
for _, name in ipairs(extensionNames()) do
  if CaveBot.Extensions[name].setup then CaveBot.Extensions[name].setup() end
end

waypointMacro = macro(20, CaveBot.step)
selector = Config.setup(FOLDER, selectorWidget, "cfg", loadProfile)
-- The route's text is read from its file, which lacks what is being recorded.
local openText = selectorWidget.edit.onClick
selectorWidget.edit.onClick = function(...)
  if CaveBot.Recorder.isOn() then CaveBot.Recorder.disable() end
  openText(...)
end
bindToggle(ui.showEditor, CaveBot.Editor)
bindToggle(ui.showConfig, CaveBot.Config)
