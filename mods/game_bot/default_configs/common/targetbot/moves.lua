-- The moves of a fight, from which creature_attack.lua chooses. Each gives true when it has named a destination.

local Moves = {}
TargetBot.Moves = Moves

local SEARCH_LIMIT = 10
local FARTHEST_AWAY = 10 -- squares

-- The steps between you and the target, as if nobody stood in the way. None when no way leads there.
function Moves.distanceTo(target)
  local way = {ignoreCreatures = true, ignoreNonPathable = true, ignoreCost = true}
  local path = findPath(pos(), target:getPosition(), SEARCH_LIMIT, way)
  return path and #path
end

local function headFor(square, options)
  options.ignoreNonPathable = true
  TargetBot.walkTo(square, SEARCH_LIMIT, options)
  return true
end

-- Where he began to lure or to keep his distance: neither leads him far away from there. Once he is farther, something else
-- has led him on, and he begins anew.
local beganAt

local function start()
  if not beganAt or getDistanceBetween(pos(), beganAt) > FARTHEST_AWAY then beganAt = pos() end
  return beganAt
end

-- Away from a target that is close, so that it follows.
function Moves.lure(target)
  if getDistanceBetween(pos(), start()) >= FARTHEST_AWAY then return false end
  local square = target:getPosition()
  if not findPath(pos(), square, 5, {ignoreNonPathable = true, precision = 2}) then return false end
  return headFor(square, {marginMin = 5, marginMax = 6})
end

function Moves.chase(target, distance)
  return distance > 1 and headFor(target:getPosition(), {precision = 1})
end

-- Whether nothing stands between you that spells and runes cannot pass.
function Moves.canHit(target) return target:canShoot(SEARCH_LIMIT) end

-- The square at this distance from which he sees the target; of several, the one nearest to him.
local function squareAt(range, there, options)
  local best, bestCost = nil, math.huge
  local ways = findAllPaths(pos(), SEARCH_LIMIT, options)
  for x = there.x - range, there.x + range do
    for y = there.y - range, there.y + range do
      local square = {x = x, y = y, z = there.z}
      local way = getDistanceBetween(square, there) == range and ways[x .. "," .. y .. "," .. there.z]
      if way and way[1] < bestCost and g_world.isSightClear(square, there) then best, bestCost = square, way[1] end
    end
  end
  return best
end

-- `tether` is a {square, range} that is not to be left.
function Moves.keepDistance(target, distance, rule, tether)
  local range = TargetBot.Creature.number(rule, "keepDistanceRange")
  local spell = rule.useSpellAttack and rule.attackSpell or ""
  tether = tether or {start(), FARTHEST_AWAY}
  local canHit, away = Moves.canHit(target), getDistanceBetween(pos(), target:getPosition())
  if canHit and (away == range or away == range + 1 and FirstAid.reaches(spell, away)) then return false end
  for _, throughFields in ipairs({false, true}) do
    local options = {maxDistanceFrom = tether, ignoreNonPathable = throughFields}
    local square = squareAt(range, target:getPosition(), options)
    if square then return headFor(square, options) end
  end
  if CaveBot.isOn() then beganAt = nil end  -- in a narrow passage he may go farther: the route leads him back
  return not canHit and Moves.chase(target, distance)
end

-- Onto the first free one of the squares at these offsets.
function Moves.sidestep(offsets)
  local here = pos()
  local ways = findAllPaths(here, 1, {ignoreNonPathable = true})  -- none onto stairs
  for _, offset in ipairs(offsets) do
    local square = {x = here.x + offset[1], y = here.y + offset[2], z = here.z}
    if ways[square.x .. "," .. square.y .. "," .. square.z] then
      TargetBot.walkTo(square, 2, {ignoreNonPathable = true})
      return true
    end
  end
  return false
end

function Moves.offsetOf(target)
  local here, there = pos(), target:getPosition()
  return there.x - here.x, there.y - here.y
end

-- Turns him to where it stands, or to the farther side of one that stands askew.
function Moves.face(target)
  local dx, dy = Moves.offsetOf(target)
  local way = math.abs(dx) > math.abs(dy) and (dx > 0 and East or West) or (dy > 0 and South or North)
  if way ~= direction() then turn(way) end
end

-- Out of the line of a target that stands right beside you.
function Moves.avoidWaves(target)
  local dx, dy = Moves.offsetOf(target)
  if math.abs(dx) + math.abs(dy) ~= 1 then return false end
  return Moves.sidestep(dx ~= 0 and {{0, -1}, {0, 1}} or {{-1, 0}, {1, 0}})
end
