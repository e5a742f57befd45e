-- Counts down on the squares that hold a magic wall or a wild growth.

local LASTS = {[2129] = 20000, [2130] = 45000}

-- "x,y,z" -> when its wall ends. A wall that comes into view again keeps its time.
local endTimes = {}

local function keyOf(tile)
  local square = tile:getPosition()
  return square.x .. "," .. square.y .. "," .. square.z
end

local function lifeOf(thing) return thing:isItem() and LASTS[thing:getId()] end

onAddThing(function(tile, thing)
  local lasts = lifeOf(thing)
  if not lasts then return end
  local key = keyOf(tile)
  if not endTimes[key] or endTimes[key] < now then endTimes[key] = now + lasts end
  tile:setCountdown(endTimes[key] - now)
end)

onRemoveThing(function(tile, thing)
  -- A square without ground has only gone out of view.
  if not lifeOf(thing) or not tile:getGround() then return end
  endTimes[keyOf(tile)] = nil
  tile:setCountdown(0)
end)
