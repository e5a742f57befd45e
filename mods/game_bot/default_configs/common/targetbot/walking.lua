-- The steps of a fight and of looting: each pass of the target engine names a destination afresh, and takes one step
-- towards it.
--
-- The player goes first: `isPlayerLeading()` is true while he is on a way that he has clicked, for a second after his last
-- step or click on the map, and while he trades with a player. Whatever takes a step asks it: here the fight and the
-- looting, in cavebot/cavebot.lua the route with its retreat, and ComboBot. For a route, `isPlayerLeading(true)`, he also
-- leads for ten seconds after each line that he has typed.

local dest, maxDist, params

-- The options are those of findPath. Without a square, the destination is forgotten.
function TargetBot.walkTo(square, limit, options)
  dest, maxDist, params = square, limit, options or {}
end

local function isCloseEnough(distance)
  if params.precision and distance <= params.precision then return true end
  return params.marginMin and params.marginMax and distance >= params.marginMin and distance <= params.marginMax
end

function TargetBot.walk()
  if not dest or isPlayerLeading() or isSpent() or not player:canWalk() then return end
  local here = pos()
  if here.z ~= dest.z or isCloseEnough(getDistanceBetween(here, dest)) then return end
  local aroundFields = table.copy(params)
  aroundFields.ignoreNonPathable = false
  local path = getPath(here, dest, maxDist, aroundFields) or getPath(here, dest, maxDist, params)
  if path and path[1] then walk(path[1]) end
end

-- The game's own chase mode would lead him elsewhere: it is off while the bot leads him, and comes back afterwards.

local STAND, CHASE = 0, 1
local hasEndedChase = false

function TargetBot.setLeading(isLeading)
  if isLeading and g_session.getChaseMode() == CHASE then
    g_session.setChaseMode(STAND)
    hasEndedChase = true
  elseif not isLeading and hasEndedChase then
    g_session.setChaseMode(CHASE)
    hasEndedChase = false
  end
end
onSetEnd(function() TargetBot.setLeading(false) end)
