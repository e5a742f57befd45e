-- Where to stand in a fight. The attacks themselves are in attacks.lua.

dofile("/targetbot/attacks.lua")
dofile("/targetbot/moves.lua")

local Creature, Moves = TargetBot.Creature, TargetBot.Moves

local FINISH_BELOW = 30 -- per cent of health at which a chased monster is neither lured nor kept away

function Creature.walk(target, rule, targets)
  local isFinishing = rule.chase and not rule.keepDistance and target:getHealthPercent() < FINISH_BELOW
  local isOrdered = target == TargetBot.ordered -- whom the player has chosen is not left for others
  local byRoute = rule.lureCavebot and CaveBot.isOn()
  local wantsMore = isOrdered and (rule.lure or byRoute) and targets < Creature.number(rule, "lureCount")
  if wantsMore and TargetBot.canLure() and not isFinishing and not isTrapped() then
    if byRoute then return TargetBot.allowCaveBot(200) end
    if Moves.lure(target) then return end
  end

  local distance = Moves.distanceTo(target)
  if not distance then return end
  if isFinishing or rule.chase and not rule.keepDistance then
    if Moves.chase(target, distance) then return end
  elseif rule.keepDistance then
    if Moves.keepDistance(target, distance, rule) then return end
  end
  if rule.avoidAttacks then Moves.avoidWaves(target) end
end
