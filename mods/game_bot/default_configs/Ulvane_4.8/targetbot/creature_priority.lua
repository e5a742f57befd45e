-- How much a creature is worth attacking under one rule.

local Creature = TargetBot.Creature

local BONUS = {attacked = 1, adjacent = 10, near = 5, eachInArrowArea = 4}
local MONSTERS, STRANGERS = 2, 3 -- the kinds of getCreaturesInArea

local function drop(isAttacked)
  if isAttacked then g_session.cancelAttackAndFollow() end
  return 0
end

function Creature.calculatePriority(creature, rule, path)
  local isAttacked = g_session.getAttackedCreature() == creature
  local priority, steps = isAttacked and BONUS.attacked or 0, #path
  if steps > Creature.number(rule, "maxDistance") then return rule.rpSafe and drop(isAttacked) or priority end
  priority = priority + Creature.number(rule, "priority") + (steps == 1 and BONUS.adjacent or steps <= 3 and BONUS.near or 0)

  if rule.diamondArrows then
    local square = creature:getPosition()
    priority = priority + BONUS.eachInArrowArea * getCreaturesInArea(square, diamondArrowArea, MONSTERS)
    if rule.rpSafe and getCreaturesInArea(square, largeRuneArea, STRANGERS) > 0 then return drop(isAttacked) end
  end
  return priority + Creature.healthBonus(creature, rule)
end
