-- Writes a route from what the player does himself: his steps, and the things that he uses on the map.

local WAYPOINT_SPACING = 5  -- squares that may lie between two recorded points
local NOT_ON_MAP = 65535    -- the x of what is worn or lies in a container
local SAVED_AFTER = 5000    -- ms

local Recorder = {}
CaveBot.Recorder = Recorder

local isRecording = nil  -- until the first start
local lastPos, isExact = nil, false  -- the last recorded point, and whether the route leads right there
local isSaving = false

-- A crash costs the last seconds only.
local function saveSoon()
  if isSaving then return end
  isSaving = true
  schedule(SAVED_AFTER, function()
    isSaving = false
    if isRecording and CaveBot.routeInList() ~= "" then CaveBot.save() end
  end)
end

local function record(action, position, before, after)
  CaveBot.addAction(action, (before or "") .. CaveBot.positionText(position) .. (after or ""), true)
  saveSoon()
end

-- Without the suffix, a goto ends up to one square short.
local function recordGoto(position, exactly)
  record("goto", position, "", exactly and ",0")
  lastPos, isExact = position, exactly
end

-- Before a waypoint of the player's own: it belongs where he stands.
function Recorder.recordPlace()
  if isRecording and not (isExact and table.equals(lastPos, pos())) then recordGoto(pos(), true) end
end

local function isOnMap(position) return position and position.x ~= NOT_ON_MAP end

local function isUsedInPlace(item) return item:isNotMoveable() and (item:isForceUse() or item:isUsable()) end

-- In the game's files an open door follows the shut one, which bars the way.
local function isOpenDoor(item)
  local shut = isUsedInPlace(item) and Item.create(item:getId() - 1)
  return shut and isUsedInPlace(shut) and shut:isNotWalkable()
end

local function isDoorway(position)
  for _, item in ipairs(g_world.getTile(position):getItems()) do
    if isOpenDoor(item) then return true end
  end
  return false
end

-- As if he had used it. If he has, that row gets the same value.
local function recordDoor(position, before)
  local last, value = CaveBot.actionList:lastChild(), CaveBot.positionText(position)
  local hasUsedIt = last and last.action == "use" and last.value == value
  if hasUsedIt then return CaveBot.editAction(last, "use", value .. ",door") end
  recordGoto(before, true)
  record("use", position, "", ",door")
end

local function recordStep(new, old)
  if not new or not old then return end
  if not lastPos then recordGoto(old) end
  if new.z ~= old.z or getDistanceBetween(new, old) > 1 then
    recordGoto(_passageBeside(old), true)
    lastPos, isExact = new, false
  elseif isDoorway(new) then
    recordDoor(new, old)
  elseif getDistanceBetween(new, lastPos) > WAYPOINT_SPACING then
    recordGoto(new)
  end
end

-- Things are used from where the player stood.
local function recordUseOf(action, position, before)
  if not isOnMap(position) then return end
  recordGoto(pos(), true)
  record(action, position, before)
end

local function recordUse(position) recordUseOf("use", position) end

-- Tools, and not the runes that he throws in a fight.
local function recordUseWith(_, itemId, target)
  if target and target:isItem() and not Item.create(itemId):isStackable() then recordUseOf("usewith", target:getPosition(), itemId .. ",") end
end

local function whileRecording(handler)
  return function(...)
    if isRecording and CaveBot.isOff() then handler(...) end
  end
end

function Recorder.isOn() return isRecording end

function Recorder.enable()
  CaveBot.setOff()
  if isRecording == nil then
    onPlayerPositionChange(whileRecording(recordStep))
    onUse(whileRecording(recordUse))
    onUseWith(whileRecording(recordUseWith))
  end
  CaveBot.Editor.ui.autoRecording:setOn(true)
  isRecording, lastPos = true, nil
end

function Recorder.disable()
  if lastPos and not table.equals(lastPos, pos()) then Recorder.recordPlace() end
  if isRecording then isRecording = false end
  CaveBot.Editor.ui.autoRecording:setOn(false)
  CaveBot.save()
end

onSetEnd(function()
  if isRecording then Recorder.disable() end
end)
