-- How many monsters an attack would hit. An area rune is tried on 49 squares, so the creatures are looked at once, in a
-- survey, and counted from that. The two global functions take one as an optional last argument.

local Attacks = Ulvane.Attacks

local RUNE_REACH = 3
local FACINGS = {[North] = "N", [East] = "E", [South] = "S", [West] = "W"}

-- The monsters on the floor of a position, and the players outside the party.
function Attacks.survey(around)
  local monsters, strangers = {}, {}
  for _, creature in ipairs(getSpectators(around)) do
    if Ulvane.isWildMonster(creature) then
      local at = creature:getPosition()
      monsters[#monsters + 1] = {x = at.x, y = at.y, health = creature:getHealthPercent(), name = creature:getName():lower()}
    elseif creature:isPlayer() and not creature:isLocalPlayer() and not CaveBot.isInParty(creature) then
      strangers[#strangers + 1] = creature:getPosition()
    end
  end
  return {monsters = monsters, strangers = strangers}
end

-- cellsOf[pattern][dy][dx] is the character of a pattern at that distance from its centre.
local cellsOf = setmetatable({}, {__mode = "v", __index = function(known, pattern)
  local lines, cells = {}, {}
  for line in pattern:gmatch("%S+") do lines[#lines + 1] = line end
  for y, line in ipairs(lines) do
    local row = {}
    for x = 1, #line do row[x - (#line + 1) / 2] = line:sub(x, x) end
    cells[y - (#lines + 1) / 2] = row
  end
  known[pattern] = cells
  return cells
end})

local function countOn(pattern, centre, facing, places)
  local cells, count = cellsOf[pattern], 0
  for i = 1, #places do
    local row = cells[places[i].y - centre.y]
    local cell = row and row[places[i].x - centre.x]
    if cell == "1" or cell and cell == facing then count = count + 1 end
  end
  return count
end

-- Nothing when any name will do.
local function nameSet(names)
  if type(names) ~= "table" then return nil end
  local set = {}
  for _, name in ipairs(names) do set[name:trim():lower()] = true end
  return set
end

local function wantedOf(survey, minHp, maxHp, names)
  local wanted = {}
  for _, monster in ipairs(survey.monsters) do
    if monster.health >= minHp and monster.health <= maxHp and (not names or names[monster.name]) then
      wanted[#wanted + 1] = monster
    end
  end
  return wanted
end

-- Whether the attack could hit a player outside the party. Some safe patterns are narrower than their area, so both are
-- searched.
local function endangers(survey, centre, facing, pattern, safePattern)
  if not safePattern or #survey.strangers == 0 then return false end
  return countOn(safePattern, centre, facing, survey.strangers) > 0 or
    pattern ~= nil and countOn(pattern, centre, facing, survey.strangers) > 0
end

function getMonstersInArea(category, posOrCreature, pattern, minHp, maxHp, safePattern, monsterNamesTable, survey)
  local centre, facing = posOrCreature or pos(), nil
  if type(centre) ~= "table" then centre, facing = centre:getPosition(), FACINGS[centre:getDirection()] end
  survey = survey or Attacks.survey(centre)
  if endangers(survey, centre, facing, pattern, safePattern) then return 0 end

  local names = nameSet(monsterNamesTable)
  local isTargeted = category == Attacks.TARGETED_SPELL or category == Attacks.TARGETED_RUNE
  if isTargeted and names and not (target() and names[target():getName():lower()]) then return 0 end
  local wanted = wantedOf(survey, minHp, maxHp, names)
  if isTargeted or category == Attacks.EMPOWERMENT then return #wanted end
  return countOn(pattern, centre, facing, wanted)
end

local function takesRune(position)
  local tile = g_world.getTile(position)
  return tile and tile:isWalkable() and tile:canShoot(RUNE_REACH)
end

function getBestTileByPattern(pattern, minHp, maxHp, safePattern, monsterNamesTable, survey)
  local here, best = pos(), false
  survey = survey or Attacks.survey(here)
  local wanted = wantedOf(survey, minHp, maxHp, nameSet(monsterNamesTable))
  for y = here.y - RUNE_REACH, here.y + RUNE_REACH do
    for x = here.x - RUNE_REACH, here.x + RUNE_REACH do
      local centre = {x = x, y = y, z = here.z}
      local amount = countOn(pattern, centre, nil, wanted)
      if amount > (best and best.amount or 0) and not endangers(survey, centre, nil, pattern, safePattern) and
        takesRune(centre) then
        best = {amount = amount, pos = centre}
      end
    end
  end
  return best
end
