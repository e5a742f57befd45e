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

-- A position that cannot be reached is passed over. When that has happened to as many in a row as the route has, he is
-- told, and the route tries on once a second: the retreat goes on watching meanwhile.

local LOST = "No position of the route can be reached from here. Walk to its first one."
local passedOver = 0  -- since he has reached one

local function countPositions()
  local count = 0
  for _, row in ipairs(CaveBot.actionList:getChildren()) do
    if row.action == "goto" then count = count + 1 end
  end
  return count
end

local function passOver()
  passedOver = passedOver + 1
  local most = countPositions()
  if passedOver == most then tellIdle(LOST) end
  if passedOver >= most then CaveBot.delay(1000) end
  Goto.gaveUp()
  return false
end

local function isStairs(position)
  local color = g_world.getMinimapColor(position)
  return color >= STAIR_COLORS.first and color <= STAIR_COLORS.last
end

-- The longer it has tried, the farther from the target it is willing to end.
local function startWalking(target, retries)
  if not CaveBot.Config.get("ignoreFields") and CaveBot.walkTo(target, 40) then return true end
  if CaveBot.walkTo(target, Goto.range(), acrossFields({})) then return true end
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
  if retries >= (byMapClick and 5 or 100) or target.z ~= here.z or dx + dy > range then return passOver() end

  -- The precision counts north and south only. Stored routes rely on that.
  if dx == 0 and dy <= (isStairs(target) and 0 or tonumber(precision) or 1) then
    passedOver = 0
    Goto.arrived()
    return true
  end

  local anyWay = acrossFields({ignoreCreatures = true, precision = 1})
  local path = findPath(here, target, range, anyWay)
  if not path then return Goto.breakThrough(target) and "retry" or passOver() end
  local fights = Goto.fightThrough(target, path, range)
  if fights == false then return passOver() end
  if fights then retries = 0 end

  if startWalking(target, retries) then return "retry" end
  if not byMapClick and retries >= 5 or CaveBot.Config.get("skipBlocked") then return passOver() end
  CaveBot.walkTo(target, range, anyWay)
  return "retry"
end)
