-- Waypoint "cleartile": gets a monster, an item or a player off a square.
-- After x,y,z the word "stand" steps onto it too, and the word "doors" uses the door there.

local log, complain = CaveBot.Reporters("ClearTile")

local function push(other)
  local squares = {}
  for _, tile in ipairs(getNearTiles(other:getPosition())) do
    if tile:isWalkable() and distanceFromPlayer(tile:getPosition()) > 0 then table.insert(squares, tile) end
  end
  if #squares == 0 then return log("can't find tile to push, cannot clear way, skipping", false) end

  local square = squares[math.random(#squares)]
  square:setText("here")
  schedule(500, function() square:setText("") end)
  g_session.move(other, square:getPosition(), 1)
  return log("pushing player... " .. other:getName() .. " out of the way", "retry")
end

local function removeObstacle(tile, hasDoor)
  local creature, thing = tile:getCreatures()[1], tile:getTopMoveThing()
  if creature and CaveBot.isWildMonster(creature) then
    if g_session.getAttackedCreature() ~= creature then attack(creature) end
  elseif thing and thing:isItem() and not thing:isNotMoveable() then
    log("moving item... " .. thing:getId() .. " from tile")
    g_session.move(thing, pos(), thing:getCount())
  elseif creature and not creature:isNpc() then
    return push(creature)
  elseif hasDoor then
    use(tile:getTopUseThing())
  end
  return "retry"
end

local function isClear(tile)
  return tile:isWalkable() and tile:getTopUseThing():isNotMoveable() and #tile:getCreatures() == 0
end

local function clearTile(value, retries)
  local fields = CaveBot.Fields(value)
  local position, hasDoor = CaveBot.PositionIn(fields), CaveBot.HasWord(fields, "doors")
  if not position then return complain("invalid value. It should be position (x,y,z), is: " .. value, false) end
  if retries >= 20 then return log("too many tries, can't clear it", false) end
  if CaveBot.MatchPosition(position, 0) then return log("tile reached, proceeding", true) end
  local tile = g_world.getTile(position)
  if not tile then return log("can't find tile or tile is unreachable, skipping", false) end

  if isClear(tile) and not hasDoor then
    if not CaveBot.HasWord(fields, "stand") then return log("tile clear, proceeding", true) end
    CaveBot.GoTo(position, 0)
    return "retry"
  end
  if not CaveBot.MatchPosition(position, 1) then
    CaveBot.GoTo(position, 1)
    return "retry"
  end
  if retries > 0 then delay(1100) end
  return removeObstacle(tile, hasDoor)
end

CaveBot.Extensions.ClearTile = {
  setup = function()
    CaveBot.registerAction("ClearTile", "#00FFFF", clearTile)
    CaveBot.Editor.registerAction("cleartile", "clear tile", {
      value = CaveBot.Editor.here, title = "position of tile to clear",
      description = "tile position (x,y,z), doors/stand - optional",
    })
  end,
}
