-- Whom the bot may hit and whom not; and a monster that stands in the way and that the target engine leaves alone: the
-- walker hits it where no other way leads.

local FIRST_SUMMON_TYPE, INVITER_SHIELD = 3, 1
local REACH = 7  -- squares
local WEAPONS_REACH = {[4] = 3, [7] = 6, [8] = 4, [9] = 6} -- squares, by the type of weapon

-- The change of x and y for a step in each direction.
local modPos = {[0] = {0, -1}, {1, 0}, {0, 1}, {-1, 0}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}}

local Goto = CaveBot.Goto

local function besideOptions() return {ignoreNonPathable = true, precision = 1} end
local function canGetBeside(position) return findPath(pos(), position, REACH, besideOptions()) ~= nil end

local function isInReach(monster)
  local weapon = getSlot(InventorySlotLeft)
  return monster:canShoot(weapon and WEAPONS_REACH[weapon:getThingType():getWeaponType()] or 1)
end

-- One that a monster has called, and that keeps him from it.
local function shieldsMaster(summon)
  local master = g_world.getCreature(summon:getMasterId())
  return master and master:isMonster() and getDistanceBetween(pos(), summon:getPosition()) <= 1 and
    not canGetBeside(master:getPosition()) and not isInReach(master)
end

-- A monster that is nobody's summon.
function CaveBot.isWildMonster(creature)
  return creature:isMonster() and (creature:getType() < FIRST_SUMMON_TYPE or shieldsMaster(creature))
end

-- Who has only invited him is a stranger, though the game shows him as a leader.
function CaveBot.isInParty(creature) return creature:isPartyMember() and creature:getShield() ~= INVITER_SHIELD end

-- The first monster that stands on a path from the character, and that he can get at.
function CaveBot.findBlockingMonster(path)
  local here = pos()
  local position = {x = here.x, y = here.y, z = here.z}
  for _, direction in ipairs(path) do
    local step = modPos[direction] or {0, 0}
    position.x, position.y = position.x + step[1], position.y + step[2]
    local tile = g_world.getTile(position)
    local creature = tile and tile:getCreatures()[1]
    if creature and CaveBot.isWildMonster(creature) and creature:getHealthPercent() > 0 and canGetBeside(position) then return creature end
  end
end

function Goto.fightThrough(target, path, range)
  if findPath(pos(), target, range, besideOptions()) then return nil end
  local monster = CaveBot.findBlockingMonster(path)
  if not monster then return false end
  local distance = getDistanceBetween(pos(), monster:getPosition())
  if isInReach(monster) and g_session.getAttackedCreature() ~= monster then attack(monster) end
  if distance > 1 then CaveBot.walkTo(monster:getPosition(), REACH, besideOptions()) end
  CaveBot.delay(100)
  return true
end
