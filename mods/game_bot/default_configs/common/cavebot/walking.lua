-- Walks a path, by single steps or by one click on the map, and holds the route while the character is under way.

local MOST_UNCONFIRMED = 3  -- steps; then the server has fallen behind, and the way is planned anew
local AFTER_OTHER_MOVE = 150  -- milliseconds
local NO_DIRECTION = 8

-- By the change of y, then of x.
local DIRECTIONS = {
  [-1] = {[-1] = NorthWest, [0] = North, [1] = NorthEast},
  [0] = {[-1] = West, [1] = East},
  [1] = {[-1] = SouthWest, [0] = South, [1] = SouthEast},
}

local expectedDirs = {}  -- sent, and not yet confirmed
local isWalking, sentAt = false, 0
local LONGEST_ANSWER = 1000  -- ms beyond the ping
local walkPath, walkPathIter = {}, 0

local function setting(id) return CaveBot.Config.get(id) end
local function stepDuration(direction) return player:stepDuration(false, direction) end

function CaveBot.resetWalking()
  expectedDirs, walkPath, isWalking = {}, {}, false
end

-- The game does not send a step that comes too early, or while walking is locked: that one is asked for again.
local function sendNextStep()
  local direction = walkPath[walkPathIter]
  if not g_session.walk(direction) then return end
  sentAt = now
  table.insert(expectedDirs, direction)
  walkPathIter = walkPathIter + 1
  CaveBot.delay(setting("walkDelay") + stepDuration(direction))
end

-- True while a path is being walked, during which the route waits.
function CaveBot.doWalking()
  if setting("mapClick") then return false end
  local awaitsFirstStep = walkPathIter == 1
  if #expectedDirs == 0 and not awaitsFirstStep then return false end
  -- A way that is planned before the server has answered begins where he no longer is.
  if expectedDirs[1] and (#expectedDirs >= MOST_UNCONFIRMED or not walkPath[walkPathIter]) then
    if now - sentAt < ping() + LONGEST_ANSWER then return true end
    CaveBot.resetWalking()
  end
  if not walkPath[walkPathIter] then return false end
  sendNextStep()
  return true
end

function CaveBot.walkTo(dest, maxDist, params)
  local path = getPath(pos(), dest, maxDist, params)
  if not path or not path[1] then return false end

  if setting("mapClick") then
    if not autoWalk(path) then return false end
    local duration = stepDuration(path[1])
    isWalking, expectedDirs = true, path
    CaveBot.delay(setting("mapClickDelay") + math.max(setting("ping") + duration, 2 * duration))
  else
    isWalking, expectedDirs, walkPath, walkPathIter = true, {}, path, 1
    sendNextStep()
  end
  return true
end

modules.game_bot.connect(player, {onWalkCancel = CaveBot.resetWalking})  -- the rest would lead elsewhere

onPlayerPositionChange(function(new, old)
  if not new or not old then return end
  local direction = (DIRECTIONS[new.y - old.y] or {})[new.x - old.x] or NO_DIRECTION
  local duration, byMapClick = stepDuration(direction), setting("mapClick")

  if not isWalking or not expectedDirs[1] then
    -- A ladder, a push, or the player's own hand.
    walkPath = {}
    CaveBot.delay(setting("ping") + duration + AFTER_OTHER_MOVE)
  elseif direction ~= expectedDirs[1] then
    if not byMapClick then CaveBot.resetWalking() end
    CaveBot.delay(setting(byMapClick and "mapClickDelay" or "walkDelay") + duration)
  else
    table.remove(expectedDirs, 1)
    if byMapClick and expectedDirs[1] then CaveBot.delay(setting("mapClickDelay") + duration) end
  end
end)
