-- Places on the map: tables with x, y and z. No function changes what it is given.

Position = {}

local steps = {[0] = {0, -1}, {1, 0}, {0, 1}, {-1, 0}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}}

function Position.equals(a, b) return a.x == b.x and a.y == b.y and a.z == b.z end

-- One coordinate is enough: a place can be both greater and less than another.
function Position.greaterThan(a, b, orEqual)
  if orEqual then return a.x >= b.x or a.y >= b.y or a.z >= b.z end
  return a.x > b.x or a.y > b.y or a.z > b.z
end
function Position.lessThan(a, b, orEqual) return Position.greaterThan(b, a, orEqual) end

function Position.isInRange(a, b, xRange, yRange)
  return a.z == b.z and math.abs(a.x - b.x) <= xRange and math.abs(a.y - b.y) <= yRange
end
function Position.isValid(pos) return not (pos.x == 65535 and pos.y == 65535 and pos.z == 255) end

-- On one floor, whatever the floors are.
function Position.distance(a, b) return math.sqrt((a.x - b.x) ^ 2 + (a.y - b.y) ^ 2) end
function Position.manhattanDistance(a, b) return math.abs(a.x - b.x) + math.abs(a.y - b.y) end
function Position.offsetX(a, b) return math.abs(a.x - b.x) end
function Position.offsetY(a, b) return math.abs(a.y - b.y) end
function Position.offsetZ(a, b) return math.abs(a.z - b.z) end

function Position.translated(pos, dx, dy, dz) return {x = pos.x + dx, y = pos.y + dy, z = pos.z + (dz or 0)} end
function Position.translatedToDirection(pos, direction)
  local step = steps[direction] or {0, 0}
  return Position.translated(pos, step[1], step[2])
end
function Position.parse(pos) return pos and {x = pos.x, y = pos.y, z = pos.z} end

function postostring(pos) return pos.x .. " " .. pos.y .. " " .. pos.z end
function dirtostring(direction)
  for name, number in pairs(Directions) do
    if number == direction then return name end
  end
end

DirectionString = {[0] = "North", "East", "South", "West", "North East", "South East", "South West", "North West"}

-- Down to a whole number of steps.
function math.cround(value, step) return math.floor(value / step) * step end
