-- The library's areas: who stands in the area of a spell or rune, and from where it catches the most.
-- In a pattern "1" belongs to the area, and "N", "E", "S" or "W" does while the creature in the middle faces that way.

local ALL, MONSTERS, STRANGERS = 1, 2, 3
local DEFAULT_DISTANCE = 4

local function isOfKind(creature, kind)
  if creature == player then return false end
  if kind == ALL then return true end
  if kind == MONSTERS then return Ulvane.isWildMonster(creature) end
  return creature:isPlayer() and not isFriend(creature:getName())
end

-- The centre is a position or a creature. Kind 1 counts all but you, 2 monsters, any other players who are no friends.
function getCreaturesInArea(centre, pattern, kind)
  local count = 0
  for _, creature in ipairs(getSpectators(centre, pattern)) do
    if isOfKind(creature, kind) then count = count + 1 end
  end
  return count
end

-- The best tile is sought by sums over numbered squares, so that the world is asked once and not for each tile.

local function squareNumber(x, y) return y * 65536 + x end

local function offsetsOf(pattern)
  local rows, width, offsets = {}, 0, {}
  for row in pattern:gmatch("%S+") do
    rows[#rows + 1] = row
    width = math.max(width, #row)
  end
  for y, row in ipairs(rows) do
    for x in row:gmatch("()1") do
      offsets[#offsets + 1] = squareNumber(x - 1 - math.floor(width / 2), y - 1 - math.floor(#rows / 2))
    end
  end
  return offsets
end

local function countsBySquare(kind)
  local counts = {}
  for _, creature in ipairs(getSpectators()) do
    if isOfKind(creature, kind) then
      local position = creature:getPosition()
      local square = squareNumber(position.x, position.y)
      counts[square] = (counts[square] or 0) + 1
    end
  end
  return counts
end

local function sumAround(counts, square, offsets)
  local sum = 0
  for i = 1, #offsets do sum = sum + (counts[square + offsets[i]] or 0) end
  return sum
end

-- {pos = the tile, count = the creatures of that kind in the area around it}, or false. With `safe`, no area that holds
-- a stranger will do.
function getBestTileByPatern(pattern, kind, maxDist, safe)
  if not pattern or not kind then return end
  maxDist = maxDist or DEFAULT_DISTANCE
  local offsets, wanted, strangers = offsetsOf(pattern), countsBySquare(kind), safe and countsBySquare(STRANGERS)
  local here, best = pos(), false
  for _, tile in ipairs(g_world.getTilesOfFloor(here.z)) do
    local position = tile:getPosition()
    if math.abs(position.x - here.x) <= maxDist and math.abs(position.y - here.y) <= maxDist then
      local square = squareNumber(position.x, position.y)
      local count = sumAround(wanted, square, offsets)
      if count >= (best and best.count or 1) and tile:isWalkable() and tile:canShoot(maxDist)
        and not (safe and sumAround(strangers, square, offsets) > 0) then
        best = {pos = tile, count = count}
      end
    end
  end
  return best
end

LargeUeArea = [[
  0000001000000
  0000011100000
  0000111110000
  0001111111000
  0011111111100
  0111111111110
  1111111111111
  0111111111110
  0011111111100
  0001111111000
  0000111110000
  0000011100000
  0000001000000
]]

NormalUeAreaEd = [[
  00000100000
  00001110000
  00011111000
  00111111100
  01111111110
  11111111111
  01111111110
  00111111100
  00011111000
  00001110000
  00000100000
]]

NormalUeAreaMs = [[
  00000100000
  00011111000
  00111111100
  01111111110
  01111111110
  11111111111
  01111111110
  01111111110
  00111111100
  00001110000
  00000100000
]]

smallUeArea = [[
  0011100
  0111110
  1111111
  1111111
  1111111
  0111110
  0011100
]]

largeRuneArea = smallUeArea

diamondArrowArea = [[
  01110
  11111
  11111
  11111
  01110
]]

adjacentArea = [[
  111
  101
  111
]]

longBeamArea = [[
  0000000N0000000
  0000000N0000000
  0000000N0000000
  0000000N0000000
  0000000N0000000
  0000000N0000000
  0000000N0000000
  WWWWWWW0EEEEEEE
  0000000S0000000
  0000000S0000000
  0000000S0000000
  0000000S0000000
  0000000S0000000
  0000000S0000000
  0000000S0000000
]]

shortBeamArea = [[
  00000N00000
  00000N00000
  00000N00000
  00000N00000
  00000N00000
  WWWWW0EEEEE
  00000S00000
  00000S00000
  00000S00000
  00000S00000
  00000S00000
]]

newWaveArea = [[
  000NNNNN000
  000NNNNN000
  0000NNN0000
  WW00NNN00EE
  WWWW0N0EEEE
  WWWWW0EEEEE
  WWWW0S0EEEE
  WW00SSS00EE
  0000SSS0000
  000SSSSS000
  000SSSSS000
]]

bigWaveArea = [[
  0000NNN0000
  0000NNN0000
  0000NNN0000
  00000N00000
  WWW00N00EEE
  WWWWW0EEEEE
  WWW00S00EEE
  00000S00000
  0000SSS0000
  0000SSS0000
  0000SSS0000
]]

smallWaveArea = [[
  00NNN00
  00NNN00
  WW0N0EE
  WWW0EEE
  WW0S0EE
  00SSS00
  00SSS00
]]
