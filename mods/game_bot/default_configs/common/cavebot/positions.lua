-- The waypoints that name a position: something is used there, or the character goes there.

local FARTHEST_USE = 7  -- squares
local STAIR_COLORS = {first = 210, last = 213}  -- on the minimap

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

-- Not the body that has fallen onto a ladder, nor the body or blood on the stones that a shovel is for.
local function thingToUse(tile, isForTool)
  local function isRemains(thing)
    local kind = thing:isItem() and thing:getThingType()
    return kind and (kind:isLyingCorpse() or isForTool and kind:isSplash())
  end
  local thing = tile:getTopUseThing()
  if not thing or not isRemains(thing) then return thing end
  local items = tile:getItems()
  for i = #items, 1, -1 do
    if not isRemains(items[i]) and (isForTool or items[i]:getThingType():isForceUse()) then return items[i] end
  end
  return thing
end

local function useThingAt(position, act, isForTool)
  if position.z ~= posz() or getDistanceBetween(position, pos()) > FARTHEST_USE then return false end
  if isOpen(position) and CaveBot.currentRow().opensOnly then return true end
  local tile = g_world.getTile(position)
  local thing = tile and thingToUse(tile, isForTool)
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
local function useOnMap(position, retries, act, isForTool)
  if retries == 0 then
    local wasOpen = isOpen(position)
    return useThingAt(position, act, isForTool) and (not wasOpen and not awaitsStairs(position) or "retry")
  end
  if retries < 15 and awaitsStairs(position) then
    CaveBot.delay(200)
    return "retry"
  end
  if isOpen(position) == false and not canReachNextGoto() then
    CaveBot.currentRow().opensOnly = true
    useThingAt(position, act, isForTool)
  end
  return true
end

CaveBot.registerAction("use", "#FFB272", function(value, retries)
  local x, y, z = value:match(POSITION)
  local position = x and toPosition(x, y, z)
  if position then return useOnMap(position, retries, use) end
  return useCarried(value, "Invalid cavebot use action value. It should be (x,y,z) or item id, is: ")
end)

-- Games may refuse a tool within a second of a potion or rune, and no line is quite even.
local PAUSE_BETWEEN_USES = 1100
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
  if id then return useOnMap(toPosition(x, y, z), retries, function(thing) useTool(tonumber(id), thing) end, true) end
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
local LEAST_GIVEN_UP = 10  -- before it is said; in a short route, somebody may only stand in the way for a moment
local LONGEST_WAIT = 20  -- tries of half a second, for somebody who stands in the only way

-- Since his last step: the positions that were given up, whether one of them was on his floor, and whether he has waited.
local givenUp, wasOnFloor, hasWaited = 0, false, false
onPlayerPositionChange(function() givenUp, wasOnFloor, hasWaited = 0, false, false end)

function CaveBot.forgetPlace() lastReached, beginsAnew, givenUp, wasOnFloor = nil, false, 0, false end

local function isTakenAway()
  if not wasOnFloor or not lastReached or lastReached.z ~= posz() then return true end
  return math.abs(posx() - lastReached.x) + math.abs(posy() - lastReached.y) > Goto.range()
end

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

  wasOnFloor = true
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
