-- The library's creatures: who is friend or enemy, and how many stand near.

local DEFAULT_RANGE = 10
local SIGHT = {x = 7, y = 5} -- as far as getSpectators looks
local ALLY_EMBLEM, ENEMY_EMBLEM = 1, 2
local BLACK_LIST_FLOORS = 2

local NO_LISTS = {groupMembers = true}

local function lists() return storage.playerList or NO_LISTS end
local function isListed(list, creatureName) return Ulvane.placeOfName(lists()[list] or {}, creatureName) ~= nil end

-- Friends and enemies

-- Creature or name -> true. The player list empties both when it changes.
CachedFriends = {}
CachedEnemies = {}

-- Both take a creature or a name.

function isFriend(who)
  if not who then return false end
  if who == player or CachedFriends[who] then return true end
  if CachedEnemies[who] then return false end
  local isName = type(who) == "string"
  local creatureName = isName and who or who:getName()
  if isListed("friendList", creatureName) or Ulvane.BotServerMembers[creatureName] ~= nil then
    CachedFriends[who] = true
    return true
  end
  if lists().groupMembers == false then return false end

  local creature = who
  if isName then creature = getCreatureByName(who, true) end
  if not creature then return false end
  if creature == player then return true end
  return creature:isPlayer() and CaveBot.isInParty(creature) -- as long as he is one
end

function isEnemy(who)
  if not who or who == player then return false end
  local creature, creatureName = who, who
  if type(who) == "string" then creature = getCreatureByName(who, true) else creatureName = who:getName() end
  if not creature or creature == player then return end
  if creature:isPlayer() and isListed("enemyList", creatureName) then return true end
  if lists().marks and not isFriend(creatureName) then return true end
  return creature:getEmblem() == ENEMY_EMBLEM
end

local function isOtherPlayer(creature) return creature ~= player and creature:isPlayer() end

-- Three lists of the other players on this floor: friends, neutrals, enemies.
function getPlayerDistribution()
  local friends, neutrals, enemies = {}, {}, {}
  for _, creature in ipairs(getSpectators()) do
    if isOtherPlayer(creature) then
      table.insert(isFriend(creature) and friends or isEnemy(creature) and enemies or neutrals, creature)
    end
  end
  return friends, neutrals, enemies
end

function getFriends() return ({getPlayerDistribution()})[1] end
function getNeutrals() return ({getPlayerDistribution()})[2] end
function getEnemies() return ({getPlayerDistribution()})[3] end

-- Counts

function distanceFromPlayer(position)
  if not position then return false end
  return getDistanceBetween(pos(), position)
end

function Ulvane.isWildMonster(creature) return CaveBot.isWildMonster(creature) end -- the route is loaded later

-- Floors play no part in the distance.
local function within(range, multifloor)
  if range < 0 then return {} end
  range = math.floor(range)
  return g_world.getSpectatorsInRange(pos(), multifloor and true or false, math.min(range, SIGHT.x), math.min(range, SIGHT.y))
end

local function count(creatures, counts)
  local sum = 0
  for i = 1, #creatures do
    if counts(creatures[i]) then sum = sum + 1 end
  end
  return sum
end

local function counterOf(counts)
  return function(range, multifloor) return count(within(range or DEFAULT_RANGE, multifloor), counts) end
end

local function isOutsider(creature)
  if not isOtherPlayer(creature) or creature:getEmblem() == ALLY_EMBLEM then return false end
  return not CaveBot.isInParty(creature)
end

-- Each takes a range (10 without one) and whether all floors count.
getMonsters = counterOf(Ulvane.isWildMonster)
getPlayers = counterOf(isOutsider) -- not those of your party or guild
getAllPlayers = counterOf(isOtherPlayer)
getNpcs = counterOf(function(creature) return creature:isNpc() end)

-- Monsters of your floor that stand less than `range` from the position.
function getMonstersInRange(position, range)
  if not position or not range then return false end
  return count(getSpectators(), function(creature)
    return Ulvane.isWildMonster(creature) and getDistanceBetween(position, creature:getPosition()) < range
  end)
end

function isBlackListedPlayerInRange(range)
  if #(lists().blackList or {}) == 0 then return end
  for _, creature in ipairs(within(math.ceil(range or DEFAULT_RANGE) - 1, true)) do
    local isClose = creature:isPlayer() and math.abs(creature:getPosition().z - posz()) <= BLACK_LIST_FLOORS
    if isClose and isListed("blackList", creature:getName()) then return true end
  end
  return false
end

local function isStranger(creature) return isOtherPlayer(creature) and not isFriend(creature:getName()) end

-- No stranger within `range`; with `multifloor` and a `padding`, also none on other floors within both together.
function isSafe(range, multifloor, padding)
  for _, creature in ipairs(within(range)) do
    if isStranger(creature) then return false end
  end
  if not (multifloor and padding) then return true end
  local floor = posz()
  for _, creature in ipairs(within(range + padding, true)) do
    if isStranger(creature) and creature:getPosition().z ~= floor then return false end
  end
  return true
end
