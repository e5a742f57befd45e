-- When the bot gives way to danger: what keeps a hunt from killing its character. The numbers below say when.
--
-- A route may have the label "retreat", behind which it leads to a safe place and ends with a function waypoint that
-- answers `CaveBot.rest()`. The walker goes there, without fighting, when the character is badly hurt.

dofile("/first_aid.lua")
dofile("/carried.lua")

local RETREATS_BELOW, DRINKS_BELOW, RESTED_AT = 40, 70, 90  -- per cent of health
local COST_OF_STEP = 2  -- the health that a step towards the exit takes, for each point of the danger around
local PATIENCE = 15000  -- ms: then he goes on if he need not drink
local NEW_REST_AFTER = 5000  -- ms since he was last asked

local isRetreating, waitsSince, stateThen, restedAt = false, 0, 0, 0

-- Whether he can heal himself at once.
local function hasReserve()
  local spell = FirstAid.findSpell()
  return spell and mana() >= spell.mana or FirstAid.potionFor("health")
end

local function isRested(least) return hppercent() >= (least or RESTED_AT) and hasReserve() end

-- The squares from here to the first one behind the label; 0 on other floors.
local function lengthOfWayOut()
  local row = CaveBot.findLabel("retreat")
  while row and row.action ~= "goto" do row = row:nextSibling() end
  local x, y, z = (row and row.value or ""):match("(%d+)%s*,%s*(%d+)%s*,%s*(%d+)")
  return tonumber(z) == posz() and getDistanceBetween(pos(), {x = tonumber(x), y = tonumber(y)}) or 0
end

-- Monsters may bar the way out, so he goes while he can still fight his way through.
local function isInDanger()
  local danger = TargetBot.isOn() and TargetBot.lastPass.danger or 0
  return hppercent() <= RETREATS_BELOW or
         hppercent() <= DRINKS_BELOW and hp() <= danger * lengthOfWayOut() * COST_OF_STEP
end

function CaveBot.isRetreating() return isRetreating or isSpent() end

macro(200, function()
  if isRetreating and (CaveBot.isOff() or isRested()) then isRetreating = false end
  if isRetreating then return TargetBot.delay(1000) end
  if CaveBot.isOff() or hp() == 0 or not isInDanger() or isInPz() then return end
  if not CaveBot.findLabel("retreat") then return end
  isRetreating = CaveBot.gotoLabel("retreat")
  TargetBot.hold("route")  -- it may have been luring
  CaveBot.resetWalking()
  cancelAttackAndFollow()
  TargetBot.delay(1000)
end)

-- Two switches make a hunt, and a new player finds the route's first.
local NOT_FIGHTING = 'The targeting is off: he strikes only what bars his way. Its switch is in the tab "Target".'
macro(500, function()
  if TargetBot.isOn() or CaveBot.isOff() then tellLack(NOT_FIGHTING, false) end
end)

-- A click on a rule or tool that heals switches it off.
local NOT_HEALING = 'He is badly hurt, and nothing heals him. Is his healing switched off? See the tab "HP".'
local HURT_BELOW, HEALS_WITHIN = 30, 3000  -- per cent, ms
local hurtSince
macro(500, function()
  local isHurt = CaveBot.isOn() and hp() > 0 and hppercent() <= HURT_BELOW and hasReserve()
  hurtSince = isHurt and (hurtSince or now) or nil
  if hurtSince and now - hurtSince > HEALS_WITHIN then
    tellLack(NOT_HEALING)
  elseif CaveBot.isOff() or hppercent() > DRINKS_BELOW then
    tellLack(NOT_HEALING, false)
  end
end)

local UNFIT = "the character knows no healing spell, and has no health potion."
local UNARMED = "the character has nothing left to shoot."
local function isFit() return FirstAid.findSpell() ~= nil or FirstAid.potionFor("health") ~= nil end

-- Whenever a route is switched on.
function CaveBot.warnUnfit()
  if not isFit() then warn("A hunt may kill him: " .. UNFIT) end
end

-- For a function waypoint before the hunt. It ends the route when the character has nothing to heal himself with, or
-- nothing to shoot.
function CaveBot.isFitToHunt()
  tellLack(NOT_FIGHTING, TargetBot.isOff())
  if isFit() and not TargetBot.lacksAmmunition() then return true end
  endHunt(isFit() and UNARMED or UNFIT)
  return "retry"  -- it asks again when the player switches the route on
end

local function waitAnew() waitsSince, stateThen = now, hp() + mana() end

-- The answer of a function waypoint: it waits until the character is well again. After a while it is enough that he need
-- not drink a potion, or that nothing heals him any more. When he has nothing to heal himself with either, the hunt ends.
-- Where the route has a label for buying supplies, it goes there first if he has used them up, and asks again behind it.
function CaveBot.rest(shoppingLabel)
  local lacks = not hasReserve() or CaveBot.NeedsRefill and CaveBot.NeedsRefill()
  if shoppingLabel and lacks and CaveBot.gotoLabel(shoppingLabel) then return true end
  local isNew = now - restedAt > NEW_REST_AFTER
  if isNew then waitAnew() end
  restedAt = now
  local hasWaited = now - waitsSince > PATIENCE
  if isRested(hasWaited and DRINKS_BELOW) then
    isRetreating = false
    return true
  end
  if isNew then tellIdle("The character rests until he is well.") end
  -- For the last scratches, a potion would be wasted.
  local potion = hppercent() < DRINKS_BELOW and Carried.firstOf(FirstAid.potions("health"))
  if potion then TargetBot.useItem(potion, 0, player) end
  if hasWaited and hp() + mana() > stateThen then
    waitAnew()
  elseif hasWaited then
    isRetreating = hppercent() < RESTED_AT and not hasReserve()
    if not isRetreating then return true end
    endHunt("the character is hurt, and has nothing that heals him.")
  end
  CaveBot.delay(1000)
  return "retry"
end
