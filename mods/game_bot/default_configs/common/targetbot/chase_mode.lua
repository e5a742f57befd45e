-- The game's own chase mode, which the player chooses. While the bot leads him, it would lead him elsewhere: it is off
-- then, and comes back afterwards.

local STAND, CHASE = 0, 1
local STILL_LED = 500 -- ms after a step

local hasEnded, ledAt = false, 0

function TargetBot.endChase()
  ledAt = now
  if g_session.getChaseMode() ~= CHASE then return end
  g_session.setChaseMode(STAND)
  hasEnded = true
end

-- Before each step of the fight, the looting or the route.
function TargetBot.beforeStep()
  if g_session.getAttackedCreature() then TargetBot.endChase() end
end

function TargetBot.restoreChase()
  if hasEnded then g_session.setChaseMode(CHASE) end
  hasEnded = false
end
onSetEnd(TargetBot.restoreChase)

-- Whether the fight or the looting leads him, and not the game.
function TargetBot.leadsHim(rule, isLooting) return isLooting or rule.chase or rule.keepDistance end

-- After each pass of the engine, with what it has chosen.
function TargetBot.settleChase(best, isLooting)
  local rule, attacked = best and best.config or {}, g_session.getAttackedCreature()
  -- His route lures it, or he has gone away from it himself.
  local isLeft = not best and attacked and attacked == TargetBot.ordered and (CaveBot.isOn() or TargetBot.isOwnWay())
  if not isLeft and not TargetBot.leadsHim(rule, isLooting) and now - ledAt >= STILL_LED then TargetBot.restoreChase() end
end
