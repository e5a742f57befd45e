-- The kinds of waypoints, and the built-in ones.
--
-- An action is a function(value, retries, prev) that answers true (done), false (failed) or "retry" (call me again).
-- `retries` counts its own "retry" answers in a row, `prev` is the answer of the waypoint before it.

local FARTHEST_USE = 7  -- squares
local STAIR_COLORS = {first = 210, last = 213}  -- on the minimap
local DARKEST_TEXT = 100  -- of 255; darker colours cannot be read in the list
local NAMED_COLORS = {red = "#FF0000", green = "#00A000", blue = "#0000FF"}

CaveBot.Actions = {}

-- How problems are told, and the word with which some of the texts begin.
CaveBot.report, CaveBot.reportWord = error, "Error"
CaveBot.ROW_IS_GONE = "The waypoint is no longer in its route."

function CaveBot.positionText(position) return position.x .. "," .. position.y .. "," .. position.z end

-- The registry

function CaveBot.registerAction(action, color, callback)
  action = action:lower()
  if CaveBot.Actions[action] then return CaveBot.report("Duplicated acction: " .. action) end
  CaveBot.Actions[action] = {color = color, callback = callback}
end

local shownColors = {}

-- The colour of a kind's rows and button: its own, made lighter where it would vanish on the dark ground.
function CaveBot.colorOf(action)
  local kind = CaveBot.Actions[action]
  local color = kind and kind.color or "white"
  if shownColors[color] then return shownColors[color] end
  local r, g, b = (NAMED_COLORS[color] or color):match("^#(%x%x)(%x%x)(%x%x)$")
  if not r then return color end
  r, g, b = tonumber(r, 16), tonumber(g, 16), tonumber(b, 16)
  local function lighter(part) return math.floor(part + (255 - part) * 0.45) end
  local isDark = 0.3 * r + 0.59 * g + 0.11 * b < DARKEST_TEXT
  shownColors[color] = isDark and string.format("#%02X%02X%02X", lighter(r), lighter(g), lighter(b)) or color
  return shownColors[color]
end

local function fillRow(row, action, value)
  value = tostring(value)
  row.action, row.value = action, value
  row.opensOnly = action == "use" and value:find("door", 1, true) ~= nil  -- it leaves an open door alone
  row:setText(action .. ":" .. value:match("^[^\n]*"))
  row:setColor(CaveBot.colorOf(action))
  return row
end

local function openEditDialog(row)
  -- Deferred until the click has moved the focus, so that the dialog keeps it.
  schedule(20, function()
    if not CaveBot.Editor or row:isDestroyed() then return end
    local route, place = CaveBot.routeInList(), CaveBot.actionList:childPosition(row)
    local oldAction, oldValue = row.action, row.value
    CaveBot.Editor.edit(oldAction, oldValue, function(action, value)
      if CaveBot.routeInList() ~= route then
        return CaveBot.changeOtherRoute(route, function(records)
          local record = records[place]
          if not record or record[1] ~= oldAction or record[2] ~= oldValue then return false end
          records[place] = {action, value}
          return true
        end)
      end
      if row:isDestroyed() then row = CaveBot.actionList:childAt(place) end  -- it was built anew
      if not row or row.action ~= oldAction or row.value ~= oldValue then return info(CaveBot.ROW_IS_GONE) end
      CaveBot.editAction(row, action, value)
      CaveBot.save()
    end)
  end)
end

local function isInSight(row)
  local place, around = row:getRect(), CaveBot.actionList:getRect()
  return place.y + place.height > around.y and place.y < around.y + around.height
end

-- The action may be a script's that runs later: the walker tells when there is none at the row's turn.
function CaveBot.addAction(action, value, focus)
  local row = fillRow(UI.createWidget("CaveBotAction", CaveBot.actionList), action:lower(), value or "")
  -- The press sends the walker there. When the button comes up, the list may have followed him on.
  row.onMousePress, row.onDoubleClick = CaveBot.Editor and CaveBot.Editor.choose, openEditDialog
  if focus then CaveBot.focusRow(row) end
  return row
end

local leftAt = 0  -- where the list stood when it last followed him

-- The list follows the walker, unless the player has turned it elsewhere.
function CaveBot.focusRow(row)
  local before, bar = CaveBot.actionList:getFocusedChild(), CaveBot.actionList:getParent().listScrollbar
  local follows = not before or isInSight(before) or bar:getValue() == leftAt
  CaveBot.actionList:focusChild(row)
  if not row or not follows then return end
  CaveBot.actionList:ensureChildVisible(row)
  leftAt = bar:getValue()
end

function CaveBot.editAction(row, action, value)
  action = action:lower()
  if not CaveBot.Actions[action] then return CaveBot.report("Invalid cavebot action: " .. action) end
  if not row.action or not row.value then
    return CaveBot.report("Invalid cavebot action widget, has missing action or value")
  end
  return fillRow(row, action, value or "")
end

-- Labels, pauses and words

CaveBot.registerAction("label", "yellow", function() return true end)

CaveBot.registerAction("gotolabel", "#FFFF55", function(value) return CaveBot.gotoLabel(value) end)

CaveBot.registerAction("delay", "#AAAAAA", function(value, retries)
  if retries > 0 then return true end
  CaveBot.delay(tonumber(value))
  return "retry"
end)

CaveBot.registerAction("say", "#FF55FF", function(value)
  g_session.talk(value)  -- `say` holds back what a macro repeats, and an NPC may want two answers
  return true
end)

-- Functions

-- The code that is put before a function waypoint's text. It is one line, so that errors have the right line numbers.
local function functionPrefix(retries, prev)
  local statements = {
    "local retries, prev = " .. retries .. ", " .. tostring(prev),
    "local delay, gotoLabel = CaveBot.delay, CaveBot.gotoLabel",
    "local function macro() CaveBot.report('Macros inside cavebot functions are not allowed') end",
  }
  for name in pairs(CaveBot.Extensions) do
    if name:match("^[%a_][%w_]*$") then
      table.insert(statements, "local " .. name .. " = CaveBot.Extensions." .. name)
    end
  end
  return table.concat(statements, "; ") .. "; "
end

CaveBot.registerAction("function", "red", function(value, retries, prev)
  local works, result = pcall(function() return load(functionPrefix(retries, prev) .. value)() end)
  if works then return result end
  CaveBot.report(CaveBot.reportWord .. " in cavebot function:\n" .. tostring(result))
  return false
end)

-- Using things

local NUMBER, COMMA = "(%d+)", "%s*,%s*"
local POSITION = NUMBER .. COMMA .. NUMBER .. COMMA .. NUMBER

local function toPosition(x, y, z) return {x = tonumber(x), y = tonumber(y), z = tonumber(z)} end

local function useCarried(value, complaint)
  if not tonumber(value) then
    CaveBot.report(complaint .. value)
    return false
  end
  use(tonumber(value))
  return true
end

-- None for a square that is not in sight.
local function isOpen(position)
  local tile = position.z == posz() and g_world.getTile(position) or nil
  return tile and tile:isWalkable(true)
end

local function useThingAt(position, act)
  if position.z ~= posz() or getDistanceBetween(position, pos()) > FARTHEST_USE then return false end
  if isOpen(position) and CaveBot.currentRow().opensOnly then return true end
  local tile = g_world.getTile(position)
  local thing = tile and tile:getTopUseThing()
  if not thing then return false end
  act(thing)
  CaveBot.delay(CaveBot.Config.get("useDelay") + CaveBot.Config.get("ping"))
  return true
end

local function nextGoto()
  local row = CaveBot.currentRow()
  repeat row = row:nextSibling() until not row or row.action == "goto"
  return row
end

local function canReachNextGoto()
  local row = nextGoto()
  local x, y, z = (row and row.value or ""):match(POSITION)
  if tonumber(z) ~= posz() then return true end  -- the use has nothing to do with it
  local options = {ignoreNonPathable = true, ignoreCreatures = true}
  return findPath(pos(), toPosition(x, y, z), CaveBot.Goto.range(), options) ~= nil
end

local function leadsToOtherFloor(row)
  local _, _, z = row.value:match(POSITION)
  return row.action == "goto" and z and tonumber(z) ~= posz()
end

-- Whether the route goes on upstairs or downstairs, and he still stands where he has used something for that.
local function awaitsStairs(used)
  local row = CaveBot.currentRow():nextSibling()
  return posz() == used.z and row and leadsToOtherFloor(row)
end

-- In an older route, the use that has opened a door for the player shuts it in the next round. When that bars the way,
-- the door is opened again, and this use leaves it open from then on.
local function useOnMap(position, retries, act)
  if retries == 0 then
    local wasOpen = isOpen(position)
    return useThingAt(position, act) and (not wasOpen and not awaitsStairs(position) or "retry")
  end
  if retries < 15 and awaitsStairs(position) then
    CaveBot.delay(200)
    return "retry"
  end
  if isOpen(position) == false and not canReachNextGoto() then
    CaveBot.currentRow().opensOnly = true
    useThingAt(position, act)
  end
  return true
end

CaveBot.registerAction("use", "#FFB272", function(value, retries)
  local x, y, z = value:match(POSITION)
  local position = x and toPosition(x, y, z)
  if position then return useOnMap(position, retries, use) end
  return useCarried(value, "Invalid cavebot use action value. It should be (x,y,z) or item id, is: ")
end)

-- Games may refuse a tool within a second of a potion or rune.
local PAUSE_BETWEEN_USES = 1000
local usedAt = 0
onUseWith(function() usedAt = now end)

local function useTool(id, thing)
  local pause = usedAt + PAUSE_BETWEEN_USES - now
  if pause <= 0 then return useWith(id, thing) end
  Turns.toolTill = now + pause
  -- Then the route waits for the answer, as after any use.
  CaveBot.delay(pause + CaveBot.Config.get("useDelay") + CaveBot.Config.get("ping"))
  CaveBot.schedule(pause, function() useWith(id, thing) end)
end

CaveBot.registerAction("usewith", "#EEB292", function(value, retries)
  local id, x, y, z = value:match(NUMBER .. COMMA .. POSITION)
  if id then return useOnMap(toPosition(x, y, z), retries, function(thing) useTool(tonumber(id), thing) end) end
  return useCarried(value, "Invalid cavebot usewith action value. It should be (itemid,x,y,z) or item id, is: ")
end)

-- Going somewhere

-- What `goto` asks on its way. Put your own functions here to make it cleverer.
local Goto = {
  range = function() return 40 end,
  searchOptions = {},                                -- added to those of its path searches
  arrived = function() end,
  gaveUp = function() end,
  breakThrough = function(target) end,               -- no way at all: true when it has done something about that
  fightThrough = function(target, path, range) end,  -- true: it deals with a creature in the way; false: it cannot
}
CaveBot.Goto = Goto

local function acrossFields(options)
  options.ignoreNonPathable = true
  for name, value in pairs(Goto.searchOptions) do options[name] = value end
  return options
end

-- A round over several floors begins anew at its first position only, and so does a route from which he has been taken
-- away. The way there may be long. On one floor, players rely on what is far being passed over.
local LONGEST_WAY_BACK, LONGEST_DETOUR = 127, 10
local beginsAnew = false
local function endsRound()
  if nextGoto() then return false end
  local first, passesOtherFloor
  for _, row in ipairs(CaveBot.actionList:getChildren()) do
    if row.action == "goto" then first = first or row end
    passesOtherFloor = passesOtherFloor or leadsToOtherFloor(row)
  end
  return passesOtherFloor and not leadsToOtherFloor(first)
end

local lastReached  -- the position to which the route has led him last since it was switched on
function CaveBot.forgetPlace() lastReached, beginsAnew = nil, false end

local function isTakenAway()
  if not lastReached or lastReached.z ~= posz() then return true end
  return math.abs(posx() - lastReached.x) + math.abs(posy() - lastReached.y) > Goto.range()
end

local LEAST_GIVEN_UP = 10  -- before it is said; in a short route, somebody may only stand in the way for a moment
local givenUp = 0  -- positions since his last step
local LONGEST_WAIT = 20  -- tries of half a second, for somebody who stands in the only way
local hasWaited = false  -- since his last step
onPlayerPositionChange(function() givenUp, hasWaited = 0, false end)

local function countPositions()
  local count = 0
  for _, row in ipairs(CaveBot.actionList:getChildren()) do
    if row.action == "goto" then count = count + 1 end
  end
  return count
end

local function giveUp()
  givenUp = givenUp + 1
  local most = math.max(countPositions(), LEAST_GIVEN_UP)
  if givenUp == most then
    tellIdle("No position of the route can be reached from here. Walk to its first one.")
    -- The rows behind a label may lead back to it for ever.
    if isTakenAway() then
      beginsAnew = true
      CaveBot.focusRow(CaveBot.actionList:firstChild())
      return "retry"
    end
  end
  if givenUp >= most then CaveBot.delay(1000) end  -- or the words that it says would follow each other without end
  if not hasWaited then Goto.gaveUp() end
  return false
end

local function isStairs(position)
  local color = g_world.getMinimapColor(position)
  return color >= STAIR_COLORS.first and color <= STAIR_COLORS.last
end

-- The longer it has tried, the farther from the target it is willing to end.
local function startWalking(target, retries, range)
  if not CaveBot.Config.get("ignoreFields") and CaveBot.walkTo(target, math.max(40, range)) then return true end
  if CaveBot.walkTo(target, range, acrossFields({})) then return true end
  return retries >= 3 and CaveBot.walkTo(target, 50, acrossFields({precision = isStairs(target) and 0 or retries - 1}))
end

CaveBot.registerAction("goto", "green", function(value, retries)
  local x, y, z, precision = value:match(POSITION .. ",?%s*(%d?)")
  if not x then
    CaveBot.report("Invalid cavebot goto action value. It should be position (x,y,z), is: " .. value)
    return false
  end
  local target, here, range = toPosition(x, y, z), pos(), Goto.range()
  local byMapClick = CaveBot.Config.get("mapClick")
  local dx, dy = math.abs(target.x - here.x), math.abs(target.y - here.y)
  if retries >= (byMapClick and 5 or 100) or target.z ~= here.z then return giveUp() end

  -- The precision counts north and south only. Stored routes rely on that.
  if dx == 0 and dy <= (isStairs(target) and 0 or tonumber(precision) or 1) then
    lastReached, beginsAnew = here, endsRound()
    Goto.arrived()
    return true
  end

  local anyWay, isNear = acrossFields({ignoreCreatures = true, precision = 1}), dx + dy <= range
  local path = isNear and findPath(here, target, range, anyWay)
  if not path and beginsAnew then
    path = findPath(here, target, LONGEST_WAY_BACK, {ignoreNonPathable = true, ignoreCreatures = true, precision = 1})
    range = path and #path + LONGEST_DETOUR or range  -- somebody in the way is not worth more
  end
  if not path then return isNear and Goto.breakThrough(target) and "retry" or giveUp() end
  local fights = Goto.fightThrough(target, path, range)
  if fights == false and not hasWaited then
    hasWaited = retries >= LONGEST_WAIT
    CaveBot.delay(500)
    return "retry"
  end
  if fights == false then return giveUp() end
  if fights then retries = 0 end

  if startWalking(target, retries, range) then return "retry" end
  if not byMapClick and retries >= 5 or CaveBot.Config.get("skipBlocked") then return giveUp() end
  CaveBot.walkTo(target, range, anyWay)
  return "retry"
end)
