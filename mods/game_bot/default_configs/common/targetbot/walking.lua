-- One step at a time: each pass of the target engine names a destination afresh, and takes one step towards it.

local OWN_WALK = 500 -- ms
local screen = modules.game_interface
local dest, maxDist, params
local steppedAt, stepEndsAt = 0, 0

-- The options are those of findPath. Without a square, the destination is forgotten.
function TargetBot.walkTo(square, limit, options)
  dest, maxDist, params = square, limit, options or {}
end

local function isCloseEnough(distance)
  if params.precision and distance <= params.precision then return true end
  return params.marginMin and params.marginMax and distance >= params.marginMin and distance <= params.marginMax
end

local function step(direction)
  walk(direction)
  stepEndsAt = now + player:stepDuration(false, direction)
  steppedAt = screen.lastManualWalk -- this step counts there, too
end

-- Whether the last step or click was the player's, and no older than these milliseconds.
function TargetBot.isOwnWay(within)
  return screen.lastManualWalk ~= steppedAt and now - screen.lastManualWalk < (within or math.huge)
end

-- Whether he takes a step of his own, and not one of the fight or the looting.
function TargetBot.isOwnStep() return player:isWalking() and now >= stepEndsAt and TargetBot.isLedByHand() end

-- A click on a thing leads him on, step by step.
local ownStepAt = 0
onPlayerPositionChange(function()
  if TargetBot.isOwnWay() then ownStepAt = now end
end)

-- Whether the player has just walked or clicked himself.
function TargetBot.isLedByHand()
  return player:isAutoWalking() or TargetBot.isOwnWay(OWN_WALK)
end

function TargetBot.walk()
  local answered = OWN_WALK + ping()
  if TargetBot.isOwnWay(answered) or TargetBot.isOwnWay() and now - ownStepAt < answered then return end
  if not dest or CaveBot.isTradingWithPlayer() then return end
  local here = pos()
  if here.z ~= dest.z then return end
  TargetBot.beforeStep() -- also where he is close enough, and is to stay
  if isCloseEnough(getDistanceBetween(here, dest)) then return end
  if not player:canWalk() then return end -- a step of the route may still be on its way
  local careful = table.copy(params)
  careful.ignoreNonPathable = false
  local path = getPath(here, dest, maxDist, careful) or getPath(here, dest, maxDist, params)
  if path and path[1] then step(path[1]) end
end
