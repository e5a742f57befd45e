-- One step at a time: each pass of the target engine names a destination afresh, and takes one step towards it.

local CHASE = 1
local dest, maxDist, params
local hasEndedChase = false

-- The options are those of findPath. Without a square, the destination is forgotten.
function TargetBot.walkTo(square, limit, options)
  dest, maxDist, params = square, limit, options or {}
end

local function isCloseEnough(distance)
  if params.precision and distance <= params.precision then return true end
  return params.marginMin and params.marginMax and distance >= params.marginMin and distance <= params.marginMax
end

-- A step ends the game's own chase.
local function step(direction)
  local isChasing = g_session.getChaseMode() == CHASE
  walk(direction)
  hasEndedChase = hasEndedChase or isChasing and g_session.getChaseMode() ~= CHASE
end

-- For when the bot no longer leads him: the player has chosen it.
function TargetBot.restoreChase()
  if hasEndedChase then g_session.setChaseMode(CHASE) end
  hasEndedChase = false
end

function TargetBot.walk()
  if not dest or modules.game_playertrade.tradeWindow then return end -- a step would end the trade
  if not player:canWalk() then return end -- a step of the route may still be on its way
  local here = pos()
  if here.z ~= dest.z or isCloseEnough(getDistanceBetween(here, dest)) then return end
  local careful = table.copy(params)
  careful.ignoreNonPathable = false
  local path = getPath(here, dest, maxDist, careful) or getPath(here, dest, maxDist, params)
  if path and path[1] then step(path[1]) end
end
