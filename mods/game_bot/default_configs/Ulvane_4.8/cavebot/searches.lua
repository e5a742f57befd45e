-- For scripts that steer the route: choosing a route by its name, and searching the list.

local MOST_ROWS_BACK = 100

function CaveBotList() return CaveBot.actionList end

-- As ipairs, from the last element to the first.
function rpairs(list)
  return function(_, index)
    if index > 1 then return index - 1, list[index - 1] end
  end, list, #list + 1
end

-- Routes

function CaveBot.getCurrentProfile() return storage._configs.cavebot_configs.selected end

function CaveBot.setCurrentProfile(name)
  if not CaveBot.IsPlainName(name) or not g_files.exists(CaveBot.profilePath(name)) then
    return warn("there is no cavebot profile with that name!")
  end
  CaveBot.setOff()
  storage._configs.cavebot_configs.selected = tostring(name)
  CaveBot.setOn()
end

-- Waypoints

-- All rows, and the place of the focused one: 0 without a focus.
local function rowsAndFocus()
  local list = CaveBotList()
  return list:getChildren(), list:childPosition(list:getFocusedChild()) or 0
end

-- Where a row leads, when it is a goto on this floor and no farther away than `range`.
local function gotoWithin(row, range)
  local position = row.action == "goto" and CaveBot.PositionIn(CaveBot.Fields(row.value))
  return position and position.z == posz() and distanceFromPlayer(position) <= range and position
end

-- Focuses the nearest such row from `from` back to `to`, within half the walker's range. Gives its place.
local function focusNearGoto(rows, from, to)
  for place = from, math.max(to, 1), -1 do
    if gotoWithin(rows[place], CaveBot.Goto.range() / 2) then
      CaveBotList():focusChild(rows[place])
      return place
    end
  end
end

function CaveBot.gotoNextWaypointInRange()
  local rows, focused = rowsAndFocus()
  local range = CaveBot.Goto.range()
  for ahead = 1, #rows do
    local place = (focused + ahead - 1) % #rows + 1
    local position = gotoWithin(rows[place], range)
    if position and findPath(pos(), position, range, {ignoreNonPathable = true}) then
      -- The engine goes on with the row after the focused one.
      CaveBotList():focusChild(rows[place - 1] or rows[#rows])
      return true
    end
  end
  return false
end

function CaveBot.gotoFirstPreviousReachableWaypoint()
  local rows, focused = rowsAndFocus()
  local place = focusNearGoto(rows, focused, focused - MOST_ROWS_BACK)
  print(place and "found pos, going back " .. focused - place .. " waypoints." or "previous pos not found, proceeding")
  return place ~= nil
end

function CaveBot.getFirstWaypointBeforeLabel(label)
  local rows = rowsAndFocus()
  for place, row in ipairs(rows) do
    if row.action == "label" and row.value:lower() == label:lower() then
      return focusNearGoto(rows, place - 1, 1) ~= nil
    end
  end
  return false
end

local function firstLabel(rows, from, to, step)
  for place = from, to, step do
    if rows[place].action == "label" then return rows[place].value end
  end
  return false
end

function CaveBot.getPreviousLabel()
  local rows, focused = rowsAndFocus()
  return firstLabel(rows, focused - 1, 1, -1)
end

function CaveBot.getNextLabel()
  local rows, focused = rowsAndFocus()
  return firstLabel(rows, math.max(focused, 1) + 1, #rows, 1)
end
