-- What the walker does when its way is barred: by furniture, by a heap of items, or for good.

local DISINTEGRATE_RUNE = 3197
local WILD_GROWTH = 2130
local furnitureIgnore = {2986}
local FALLBACK_PROFILE = "#Unibase"

local GIVE_UPS_UNTIL_STUCK = 10
local MOST_ITEMS_UNDER_FOOT = 9

local Goto = CaveBot.Goto
Goto.searchOptions = {allowUnseen = true, allowOnlyVisibleTiles = false}

function Goto.range() return math.max(storage.extras.gotoMaxDistance or 40, 1) end

local function besideOptions() return {ignoreNonPathable = true, precision = 1} end
local function canGetBeside(position) return findPath(pos(), position, 7, besideOptions()) ~= nil end

-- A route that has lost its way

local noPath = 0

-- A script of your own may define getConfigFromName(), which names the route for this character.
local function pathfinder()
  if not storage.extras.pathfinding or noPath < GIVE_UPS_UNTIL_STUCK then return end
  noPath = 0
  if CaveBot.gotoNextWaypointInRange() then return end
  local ownProfile = getConfigFromName and getConfigFromName()
  if not ownProfile then return end
  CaveBot.setCurrentProfile(CaveBot.getCurrentProfile() == FALLBACK_PROFILE and ownProfile or FALLBACK_PROFILE)
end

function Goto.arrived() noPath = 0 end

function Goto.gaveUp()
  noPath = noPath + 1
  pathfinder()
end

-- Furniture

local function isBreakable(thing, tile)
  if not thing or not thing:isItem() then return false end
  if thing:getId() == WILD_GROWTH then return true end
  return not thing:isNotMoveable() and not tile:isWalkable() and not table.find(furnitureIgnore, thing:getId())
end

local function breakFurniture(target)
  if isInPz() or not Carried.has(DISINTEGRATE_RUNE) then return false end
  local best, bestDistance = nil, 100
  for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
    local thing = tile:getTopThing()
    local distance = isBreakable(thing, tile) and getDistanceBetween(target, tile:getPosition())
    if distance and distance < bestDistance and canGetBeside(tile:getPosition()) then
      best, bestDistance = thing, distance
    end
  end
  if best then useWith(DISINTEGRATE_RUNE, best) end
  return best ~= nil
end

function Goto.breakThrough(target)
  if not breakFurniture(target) then return false end
  CaveBot.delay(1000)
  return true
end

-- Heaps

local lastMove = now - 200

local function isCrowded(tile)
  return #tile:getCreatures() == 0 and tile:isWalkable() and #tile:getItems() > MOST_ITEMS_UNDER_FOOT
end

local function moveAside(thing, tile)
  for _, neighbour in ipairs(getNearTiles(tile:getPosition())) do
    local place = neighbour:getPosition()
    if neighbour:isWalkable() and distanceFromPlayer(place) > 0 and g_world.isSightClear(pos(), place) then
      lastMove = now
      g_session.move(thing, place, thing:getCount())
      return true
    end
  end
end

onTextMessage(function(_, text)
  if text ~= "There is not enough room." or CaveBot.isOff() then return end
  for _, tile in ipairs(getNearTiles(pos())) do
    if isCrowded(tile) then
      if not isInPz() and Carried.has(DISINTEGRATE_RUNE) then return useWith(DISINTEGRATE_RUNE, tile:getTopThing()) end
      if now - lastMove < 200 or moveAside(tile:getTopThing(), tile) then return end
    end
  end
end)
