-- Knights and monks challenge monsters that are about to flee, or that another player might take.

if not Ulvane.isMelee() then return end

local CHALLENGE = "exeta res"
local SUPPORT_GROUP = 3
local LOW_HEALTH = 15 -- percent
local PAUSE = 6000
local PLAYER_RANGE = 6

setDefaultTab("Cave")
UI.Separator()

local atLowHealth = macro(100000, "Exeta when low hp", function() end)
local lastCast = now

onCreatureHealthPercentChange(function(creature, percent)
  if atLowHealth.isOff() or percent == 0 or percent > LOW_HEALTH or CaveBot.isOff() or TargetBot.isOff() then return end
  if modules.game_cooldown.isGroupCooldownIconActive(SUPPORT_GROUP) then return end
  local position = creature:getPosition()
  if position and distanceFromPlayer(position) > 1 then return end
  if canCast(CHALLENGE) and now - lastCast > PAUSE then
    say(CHALLENGE)
    lastCast = now
  end
end)

macro(500, "ExetaIfPlayer", function()
  if CaveBot.isOff() or getMonsters(1) == 0 or getPlayers(PLAYER_RANGE) == 0 then return end
  if not Turns.isReady(CHALLENGE) then return end
  say(CHALLENGE)
  delay(PAUSE)
end)

UI.Separator()
