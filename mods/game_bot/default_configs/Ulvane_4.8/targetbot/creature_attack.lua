-- Where to stand in a fight. The attacks themselves are in attacks.lua.

dofile("/targetbot/attacks.lua")
dofile("/targetbot/moves.lua")

local Creature, Moves = TargetBot.Creature, TargetBot.Moves
local number = Creature.number

local LURE_ALLOWANCE = 150 -- ms for which a pass lets the route go on
local BETWEEN_REPOSITIONS = 500

local targetBotLure = false -- on at `lureMin` targets or fewer, and off again only at `lureMax`
local targetCount, delayValue, lureMax, delayFrom, dynamicLureDelay = 0, 0, 0, nil, false
local anchorPosition
local lastCall = now

local function killUnder() return storage.extras.killUnder or 30 end

-- Luring

local function noteLure(rule, targets)
  local least, most = tonumber(rule.lureMin), tonumber(rule.lureMax)
  if rule.dynamicLure and least and most then
    if targets <= least then targetBotLure = true elseif targets >= most then targetBotLure = false end
  end
  targetCount, delayValue, lureMax = targets, tonumber(rule.lureDelay) or 0, most or lureMax
  delayFrom, dynamicLureDelay = tonumber(rule.delayFrom), rule.dynamicLureDelay
end

local function lureByRoute()
  anchorPosition = nil
  TargetBot.allowCaveBot(LURE_ALLOWANCE)
  return true
end

local function lure(target, rule, targets)
  if target ~= TargetBot.ordered then return false end -- the player has chosen it
  if not TargetBot.canLure() or target:getHealthPercent() < killUnder() or isTrapped() then return false end
  local hasRoute = CaveBot.isOn()
  if hasRoute and rule.dynamicLure and targetBotLure then return lureByRoute() end
  if targets >= number(rule, "lureCount") then return false end
  if hasRoute and rule.lureCavebot then return lureByRoute() end
  return rule.lure and Moves.lure(target)
end

-- With many monsters behind, the route slows down, so that none is lost.
onPlayerPositionChange(function()
  if not dynamicLureDelay or CaveBot.isOff() or TargetBot.isOff() then return end
  if targetCount >= (delayFrom or lureMax / 2) and target() then CaveBot.delay(delayValue) end
end)

-- A square with more room around it

function getWalkableTilesCount(square)
  local count = 0
  for _, tile in ipairs(getNearTiles(square)) do
    if tile:isWalkable() or tile:getCreatures()[1] then count = count + 1 end
  end
  return count
end

function rePosition(minTiles)
  if now - lastCall < BETWEEN_REPOSITIONS or isPlayerLeading() or isSpent() then return end
  local most, best = getWalkableTilesCount(pos()), nil
  if most > (minTiles or 8) then return end
  for _, tile in ipairs(getNearTiles(pos())) do
    local count = tile:isWalkable() and not tile:getCreatures()[1] and getWalkableTilesCount(tile:getPosition()) or 0
    if count > most then most, best = count, tile end
  end
  if not best then return end
  lastCall = now
  return CaveBot.GoTo(best:getPosition(), 0)
end

-- Other moves

local function keepDistance(target, rule, distance)
  local anchorRange = number(rule, "anchorRange")
  if not anchorPosition or distanceFromPlayer(anchorPosition) > anchorRange then anchorPosition = pos() end
  local tether = rule.anchor and {anchorPosition, anchorRange} or nil
  return Moves.keepDistance(target, distance, rule, tether)
end

local function face(target)
  local dx, dy = Moves.offsetOf(target)
  if math.abs(dx) == 1 and math.abs(dy) == 1 then
    return Moves.sidestep(dy == 1 and {{dx, 0}, {0, dy}} or {{0, dy}, {dx, 0}})
  end
  local attacks = AttackBotConfig.AttackBot[AttackBotConfig.currentBotProfile]
  if attacks.enabled and attacks.Rotate then return end  -- it turns him
  if math.abs(dx) == 1 or math.abs(dy) == 1 then Moves.face(target) end
end

function Creature.walk(target, rule, targets)
  noteLure(rule, targets)
  if rule.closeLure and CaveBot.isOn() and getMonsters(1) >= number(rule, "closeLureAmount") then
    return TargetBot.allowCaveBot(LURE_ALLOWANCE)
  end
  if lure(target, rule, targets) then return end

  local distance = Moves.distanceTo(target)
  if not distance then return end
  local isWeak = target:getHealthPercent() < killUnder()
  local isSettled = (not rule.chase or distance == 1) and not rule.avoidAttacks and not rule.keepDistance
  if rule.rePosition and isSettled and not isWeak then return rePosition(tonumber(rule.rePositionAmount) or 6) end

  if rule.keepDistance then
    if keepDistance(target, rule, distance) then return end
  elseif rule.chase or isWeak and killUnder() > 1 then
    if Moves.chase(target, distance) then return end
  end
  if rule.avoidAttacks then Moves.avoidWaves(target) elseif rule.faceMonster then face(target) end
end
