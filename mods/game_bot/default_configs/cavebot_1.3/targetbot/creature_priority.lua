-- How much a creature is worth attacking under one rule.

local Creature = TargetBot.Creature

local BONUS = {attacked = 1, adjacent = 3, near = 1}

function Creature.calculatePriority(creature, rule, path)
  local priority = g_session.getAttackedCreature() == creature and BONUS.attacked or 0
  local steps = #path
  if steps > Creature.number(rule, "maxDistance") then return priority end
  local nearness = steps == 1 and BONUS.adjacent or steps <= 3 and BONUS.near or 0
  return priority + Creature.number(rule, "priority") + nearness + Creature.healthBonus(creature, rule)
end
