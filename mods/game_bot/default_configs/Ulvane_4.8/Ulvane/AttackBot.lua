-- While the character attacks, carries out the first attack rule whose conditions hold: a spell or a rune.

dofile("/Ulvane/parts/attack_patterns.lua")
dofile("/Ulvane/parts/attack_counts.lua")
dofile("/Ulvane/parts/attack_window.lua")

local Attacks = Ulvane.Attacks

local ATTACK_GROUP = 1
local BLIND_PAUSE = 500 -- without cooldowns, a run comes only so often
local SIGHT, SWEEP_SAFE_RANGE = 10, 2
local MONSTERS = 2 -- for getCreaturesInArea

-- Where monsters count when the sides are compared: close by for those who fight hand to hand.
local PROBES = Attacks.sidePatterns(Ulvane.isMelee() and {1} or {0, 2, 2, 2, 2})

setDefaultTab("Main")
local profiles = Ulvane.createProfiles({
  name = "AttackBot", panel = UI.createWidget("AttackBotBotPanel"),
  config = AttackBotConfig, configName = "AttackBotConfig", kind = "atk",
  listKey = "AttackBot", numberKey = "currentBotProfile",
  defaults = function()
    return {enabled = false, attackTable = {}, ignoreMana = true, Cooldown = true, Visible = true, Rotate = false,
            pvpMode = false, PvpSafe = true, BlackListSafe = false, AntiRsRange = 5, Kills = false, KillsAmount = 1}
  end,
})

local editor = Ulvane.createAttackWindow(profiles)
AttackBot = profiles.start(editor.window, editor.loadSettings)

function executeAttackBotAction(categoryOrPos, idOrFormula, cooldown)
  if categoryOrPos == Attacks.TARGETED_RUNE then
    useWith(idOrFormula, target())
  elseif categoryOrPos ~= Attacks.AREA_RUNE then
    cast(idOrFormula, cooldown)
  end
end

local function isRune(rule) return Ulvane.isItemId(rule.itemId) end

local runeUses = {}  -- by the rules: when, and how many runes he had

local function noteUse(rule) runeUses[rule] = {at = now, had = Carried.count(rule.itemId)} end

-- What the game has refused does not count.
local function isPausing(rule)
  local use = runeUses[rule]
  return use and now < use.at + rule.cooldown and Carried.count(rule.itemId) < use.had
end

local function carryOut(rule)
  if isRune(rule) then noteUse(rule) end
  executeAttackBotAction(rule.category, isRune(rule) and rule.itemId or rule.spell, rule.cooldown)
  return true
end

-- The most monsters that one side has, and the first such side.
local function bestSide()
  local most, facing = 0, North
  for i, probe in ipairs(PROBES) do
    local count = getCreaturesInArea(pos(), probe, MONSTERS)
    if count > most then most, facing = count, i - 1 end
  end
  return most, facing
end

local function isReady(rule, profile)
  if not rule.enabled or manapercent() < rule.mana then return false end
  if isRune(rule) then
    if isPausing(rule) or not Turns.isRuneReady() then return false end
    return not profile.Visible or Carried.has(rule.itemId)
  end
  -- Despite its name, `ignoreMana` switches the test of level and mana on.
  return canCast(rule.spell, not profile.ignoreMana, not profile.Cooldown)
end

local function isEnough(rule, count) return count == rule.count or rule.orMore and count > rule.count end

local function risksSkull(profile)
  return profile.BlackListSafe and isBlackListedPlayerInRange(profile.AntiRsRange) or
    profile.Kills and (Ulvane.killsLeft() or math.huge) <= profile.KillsAmount
end

local function suitsTarget(rule)
  local health = target():getHealthPercent()
  return health >= rule.minHp and health <= rule.maxHp and target():canShoot(SIGHT)
end

-- Each of these tries a rule of its category, and gives true when that ends the run.

local function tryTargeted(rule, _, survey)
  if distanceFromPlayer(target():getPosition()) > rule.pattern then return false end
  if rule.category ~= Attacks.EMPOWERMENT and not suitsTarget(rule) then return false end
  local count = getMonstersInArea(rule.category, nil, nil, rule.minHp, rule.maxHp, false, rule.monsters, survey)
  return isEnough(rule, count) and carryOut(rule)
end

local function tryEmpowerment(rule, profile, survey) return not isBuffed() and tryTargeted(rule, profile, survey) end

local function tryAreaSpell(rule, profile, survey)
  local shape = Attacks.lists[rule.patternCategory][rule.pattern]
  local isWorthIt
  if shape.isSweep then
    isWorthIt = bestSide() >= rule.count and not (profile.PvpSafe and getPlayers(SWEEP_SAFE_RANGE) > 0)
  else
    isWorthIt = isEnough(rule, getMonstersInArea(rule.category, shape.isDirected and player or pos(), shape.area,
      rule.minHp, rule.maxHp, profile.PvpSafe and shape.safe, rule.monsters, survey))
  end
  return isWorthIt and not risksSkull(profile) and carryOut(rule)
end

local function tryAreaRune(rule, profile, survey)
  local shape = Attacks.lists[rule.patternCategory][rule.pattern]
  local best = getBestTileByPattern(shape.area, rule.minHp, rule.maxHp, profile.PvpSafe and shape.safe, rule.monsters, survey)
  if not best or not isEnough(rule, best.amount) or risksSkull(profile) then return false end
  noteUse(rule)
  useWith(rule.itemId, g_world.getTile(best.pos):getTopUseThing())
  return true
end

local function tryOnPlayer(rule)
  if not suitsTarget(rule) then return false end
  if not FirstAid.reaches(rule.spell, distanceFromPlayer(target():getPosition())) then return false end
  if rule.category ~= Attacks.AREA_RUNE then return carryOut(rule) end
  warn("[AttackBot] Area Runes cannot be used in PVP situation!")
  return true
end

local TRIES = {
  [Attacks.TARGETED_SPELL] = tryTargeted, [Attacks.TARGETED_RUNE] = tryTargeted, [Attacks.EMPOWERMENT] = tryEmpowerment,
  [Attacks.AREA_SPELL] = tryAreaSpell, [Attacks.AREA_RUNE] = tryAreaRune,
}

local function mayAttack(profile)
  if not profile.enabled or #profile.attackTable == 0 or isInPz() then return false end
  local victim = target()
  if not victim or not victim:getPosition() then return false end
  if Turns.isGroupCoolingDown(ATTACK_GROUP) then return false end
  return not (profile.Training and victim:getName():lower():find("training", 1, true))
end

function Attacks.run()
  local profile = profiles.active
  if not mayAttack(profile) then return end
  if not Turns.areCooldownsTold or not profile.Cooldown then delay(BLIND_PAUSE) end
  if profile.Rotate then
    local most, facing = bestSide()
    if most > 0 and facing ~= direction() then return turn(facing) end
  end
  local survey
  for _, rule in ipairs(editor.rules) do
    if isReady(rule, profile) then
      survey = survey or Attacks.survey(pos())
      if profile.pvpMode and tryOnPlayer(rule) or TRIES[rule.category](rule, profile, survey) then return end
    end
  end
end

macro(100, Attacks.run)
