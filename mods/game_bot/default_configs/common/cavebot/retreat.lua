-- What keeps a hunt from killing its character.
--
-- A route may have the label "retreat", behind which it leads to a safe place and ends with a function waypoint that
-- answers `CaveBot.rest()`. The walker goes there, without fighting, when the character is badly hurt.

dofile("/first_aid.lua")

local RETREATS_BELOW, RESTED_AT = 40, 90  -- per cent of health
local GIVES_UP_AFTER = 60000  -- ms in which no health has come back

local isRetreating, bestHealth, bestSince = false, 0, 0

macro(200, function()
  if CaveBot.isOff() or hppercent() >= RESTED_AT then isRetreating = false end
  if isRetreating then return TargetBot.delay(1000) end
  if CaveBot.isOff() or hp() == 0 or hppercent() > RETREATS_BELOW or isInPz() then return end
  isRetreating = CaveBot.gotoLabel("retreat")
  if not isRetreating then return end
  bestHealth = 0
  CaveBot.resetWalking()
  cancelAttackAndFollow()
  TargetBot.delay(1000)
end)

-- For a function waypoint before the hunt. It ends the route when the character has nothing to heal himself with.
function CaveBot.isFitToHunt()
  if FirstAid.findSpell() or findItem(FirstAid.potion) then return true end
  warn("The hunt has not begun: the character knows no healing spell, and no open bag holds a health potion.")
  CaveBot.setOff()
  return "retry"  -- it asks again when the player switches the route on
end

-- The answer of a function waypoint: it waits until the character is well again. When nothing heals him, the hunt ends.
function CaveBot.rest()
  if hppercent() >= RESTED_AT then return true end
  if hppercent() > bestHealth then bestHealth, bestSince = hppercent(), now end
  if now - bestSince > GIVES_UP_AFTER then
    warn("The hunt has ended: the character is hurt, and has nothing that heals him.")
    CaveBot.setOff()
  end
  CaveBot.delay(1000)
  return "retry"
end
