-- `Ulvane.Attacks`: the kinds of attack rules, and the ranges and areas among which each kind chooses.

local Attacks = {}
Ulvane.Attacks = Attacks

-- Rules store these numbers.
Attacks.TARGETED_SPELL, Attacks.AREA_RUNE, Attacks.TARGETED_RUNE, Attacks.EMPOWERMENT, Attacks.AREA_SPELL = 1, 2, 3, 4, 5

Attacks.categories = {
  {text = "Targeted Spell (exori hur, exori flam, etc)", list = 1},
  {text = "Area Rune (avalanche, great fireball, etc)", list = 2, isRune = true},
  {text = "Targeted Rune (sudden death, icycle, etc)", list = 3, isRune = true},
  {text = "Empowerment (utito tempo, etc)", list = 3},
  {text = "Absolute Spell (exori, hells core, etc)", list = 4},
}

-- Drawing area patterns

local function grid(width, height)
  local rows = {}
  for y = 1, height do
    rows[y] = {}
    for x = 1, width do rows[y][x] = "0" end
  end
  return rows
end

local function textOf(rows)
  local lines = {}
  for y, row in ipairs(rows) do lines[y] = table.concat(row) end
  return table.concat(lines, "\n")
end

-- An area around its centre, by the lengths of its rows from north to south.
local function centred(...)
  local width, lines = math.max(...), {}
  for y, length in ipairs({...}) do
    local rim = ("0"):rep((width - length) / 2)
    lines[y] = rim .. ("1"):rep(length) .. rim
  end
  return table.concat(lines, "\n")
end

-- An arm lists, for each step away from the caster, how far it reaches to both sides: a number, or {from, to}.
local function drawArm(rows, arm, side, letter)
  local middle = #arm + 1
  for step, reach in ipairs(arm) do
    if type(reach) == "number" then reach = {-reach, reach} end
    local along = middle + ((side == "N" or side == "W") and -step or step)
    for across = middle + reach[1], middle + reach[2] do
      if side == "N" or side == "S" then rows[along][across] = letter else rows[across][along] = letter end
    end
  end
end

-- A wave or beam. The arms to the east and west are like the others unless they are given.
local function directed(northArm, eastArm)
  local rows = grid(2 * #northArm + 1, 2 * #northArm + 1)
  for _, side in ipairs({"N", "S"}) do drawArm(rows, northArm, side, side) end
  for _, side in ipairs({"E", "W"}) do drawArm(rows, eastArm or northArm, side, side) end
  return textOf(rows)
end

-- The same arm as four patterns without a facing: north, east, south, west.
function Attacks.sidePatterns(arm)
  local patterns = {}
  for i, side in ipairs({"N", "E", "S", "W"}) do
    local rows = grid(2 * #arm + 1, 2 * #arm + 1)
    drawArm(rows, arm, side, "1")
    patterns[i] = textOf(rows)
  end
  return patterns
end

-- The lists. `area` is what an attack hits, `safe` where no stranger may stand.

local function ranges(examples)
  local list = {}
  for range = 1, 10 do
    list[range] = {text = range .. " Sqm Range" .. (examples[range] and " (" .. examples[range] .. ")" or "")}
  end
  return list
end

local SQUARE, SQUARE_SAFE = centred(3, 3, 3), centred(5, 5, 5, 5, 5)
local BALL, BALL_SAFE = centred(3, 5, 7, 7, 7, 5, 3), centred(3, 5, 7, 9, 9, 9, 7, 5, 3)
local LONG_BEAM_SAFE = directed({1, 1, 1, 1, 1, 1, 1, 1}, {0, 1, 1, 1, 1, 1, 1, 1})
local NORTH_HALF = {-1, 0}

Attacks.lists = {
  ranges({[1] = "exori ico", [3] = "strike spells", [4] = "exori san", [5] = "exori hur", [7] = "exori con"}),
  {
    {text = "Cross (explosion)", area = centred(1, 3, 1), safe = centred(3, 3, 5, 5, 5, 3, 3)},
    {text = "Bomb (fire bomb)", area = SQUARE, safe = SQUARE_SAFE},
    {text = "Ball (gfb, avalanche)", area = BALL, safe = BALL_SAFE},
  },
  ranges({}),
  {
    {text = "Adjacent (exori, exori gran)", area = SQUARE, safe = SQUARE_SAFE},
    {text = "3x3 Wave (vis hur, tera hur)", isDirected = true,
     area = directed({0, 0, 1, 1, 1}), safe = directed({1, 1, 2, 2, 2, 2}, {0, 1, 2, 2, 2, 2})},
    {text = "Small Area (mas san, exori mas)", area = BALL, safe = BALL_SAFE},
    {text = "Medium Area (mas flam, mas frigo)",
     area = centred(1, 5, 7, 9, 9, 11, 9, 9, 7, 3, 1), safe = centred(3, 5, 7, 9, 11, 11, 13, 11, 11, 9, 7, 5, 3)},
    {text = "Large Area (mas vis, mas tera)",
     area = centred(1, 3, 5, 7, 9, 11, 13, 11, 9, 7, 5, 3, 1),
     safe = centred(1, 3, 5, 7, 9, 11, 13, 15, 13, 11, 9, 7, 5, 3, 1)},
    {text = "Short Beam (vis lux)", isDirected = true, area = directed({0, 0, 0, 0, 0}),
     safe = directed({1, 1, 1, 1, 1, 1}, {0, NORTH_HALF, NORTH_HALF, NORTH_HALF, NORTH_HALF, NORTH_HALF})},
    {text = "Large Beam (gran vis lux)", isDirected = true, area = directed({0, 0, 0, 0, 0, 0, 0}), safe = LONG_BEAM_SAFE},
    {text = "Sweep (exori min)", isSweep = true},
    {text = "Small Wave (gran frigo hur)", isDirected = true,
     area = directed({0, 1, 1}), safe = directed({0, 2, 2, 2}, {1, 1, 2, 2})},
    {text = "Big Wave (flam hur, frigo hur)", isDirected = true,
     area = directed({0, 1, 1, 2, 2}), safe = directed({1, 2, 2, 3, 3, 3}, {0, 1, 3, 3, 3, 3})},
    {text = "Huge Wave (gran flam hur)", isDirected = true, area = directed({0, 0, 1, 1, 2, 2}), safe = LONG_BEAM_SAFE},
  },
}

function getPattern(category, pattern, safe)
  local entry = (Attacks.lists[category] or {})[pattern] or {}
  if safe then return entry.safe end
  return entry.area
end
