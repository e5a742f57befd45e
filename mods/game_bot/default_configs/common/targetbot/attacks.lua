-- The attack on the chosen monster, and the timers that space all of the set's spells and item uses.

local Creature = TargetBot.Creature
local number = Creature.number

local OWN_ATTACK_COOLDOWN_FROM = 1090 -- before this protocol, any spell holds attack spells back
local USE_BY_ID_FROM = 780
local SUBTYPE_ZERO_FROM = 860
local NO_ITEM = 100
local TIMES_UNTIL_TOLD = 3 -- while a player types, half of the words may be said

-- Spells and items

local last = {spell = 0, attackSpell = 0, itemUse = 0, runeAttack = 0, groupSpell = 0, groupRune = 0}

local function isWords(words) return type(words) == "string" and words ~= "" end

local timesSaid = {} -- of words that the client does not know as a spell

-- A game may have spells of its own, so they are said all the same.
local function noteUnknown(words)
  if FirstAid.isSpell(words) then return end
  timesSaid[words] = (timesSaid[words] or 0) + 1
  if timesSaid[words] == TIMES_UNTIL_TOLD then warn('"' .. words .. '" is no spell that the client knows.') end
end

local function sayPaced(timer, words, wait)
  if last[timer] + wait >= now then return false end
  noteUnknown(words)
  say(words)
  last[timer] = now
  return true
end

function TargetBot.saySpell(words, wait)
  if not isWords(words) then return end
  if g_session.getProtocolVersion() < OWN_ATTACK_COOLDOWN_FROM then last.attackSpell = now end
  return sayPaced("spell", words, wait or 500)
end

function TargetBot.sayAttackSpell(words, wait)
  if isWords(words) then return sayPaced("attackSpell", words, wait or 2000) end
end

local function usePaced(timer, id, subType, target, wait)
  if last[timer] + wait >= now or hp() == 0 then return false end
  local version, kind = g_session.getClientVersion(), g_world.createItem(id)
  local isFluid = kind and kind:isFluidContainer()
  if not isFluid then subType = version >= SUBTYPE_ZERO_FROM and 0 or 1 end
  if version >= USE_BY_ID_FROM then
    g_session.useInventoryItemWith(id, target, subType)
  else
    local item = g_session.findPlayerItem(id, isFluid and subType or -1) -- a stack of any size
    if not item then return false end
    g_session.useWith(item, target, subType)
  end
  last[timer] = now
  return true
end

function TargetBot.useItem(id, subType, target, wait)
  return usePaced("itemUse", id, subType, target, wait or Turns.potionPause())
end

function TargetBot.useAttackItem(id, subType, target, wait)
  return Turns.isRuneReady() and usePaced("runeAttack", id, subType, target, wait or 2000)
end

-- Ammunition

local BOW, CROSSBOW = 7, 9 -- types of weapons

function TargetBot.lacksAmmunition()
  local weapon, beside, worn = getSlot(InventorySlotLeft), getSlot(InventorySlotRight), getSlot(InventorySlotAmmo)
  local kind = weapon and weapon:getThingType():getWeaponType()
  if kind ~= BOW and kind ~= CROSSBOW or worn and worn:isStackable() then return false end
  for _, container in pairs(getContainers()) do
    if Carried.isQuiver(container) then return container:getItemsCount() == 0 end
  end
  return not (beside and beside:isContainer()) -- nobody tells what is in a closed quiver
end

local NO_AMMUNITION = 'The weapon has no ammunition. "Auto equip" in the tab "HP" can fill its slot from the bags.'
local isOut = false

macro(1000, function()
  isOut = TargetBot.isOn() and TargetBot.lacksAmmunition()
  tellLack(NO_AMMUNITION, isOut)
end)

-- The attacks of a rule

-- Players count up to `reach` squares away.
local function isGroupWorthIt(rule, centre, radius, leastMonsters, reach)
  local monsters = 0
  for _, creature in ipairs(g_world.getSpectatorsInRange(centre, false, reach, reach)) do
    if CaveBot.isWildMonster(creature) then
      if getDistanceBetween(centre, creature:getPosition()) <= radius then monsters = monsters + 1 end
    elseif creature:isPlayer() and not creature:isLocalPlayer() and not rule.groupAttackIgnorePlayers then
      if not rule.groupAttackIgnoreParty or not CaveBot.isInParty(creature) then return false end
    end
  end
  return monsters >= leastMonsters
end

local function isSpell(words)
  return type(words) == "string" and #words >= 2 and Turns.isReady(words)
end

-- A wave runs farther than the monsters for whom it is worth it. Without the secure mode it hurts players there.
local WAVE, WAVE_REACH = "exevo", 6

local function isGroupSpellWorthIt(rule)
  local radius = number(rule, "groupAttackRadius")
  local isRisky = not g_session.isSafeFight() and rule.groupAttackSpell:lower():starts(WAVE)
  local reach = isRisky and math.max(radius, WAVE_REACH) or radius
  return isGroupWorthIt(rule, pos(), radius, number(rule, "groupAttackTargets"), reach)
end

-- Half of his mana is enough, however little that is: below it he drinks.
local function hasMana(rule, least) return mana() > math.min(number(rule, least), player:getMaxMana() / 2) end

-- After any attack there is a pause, and between two for a group a longer one.
local function isDue(timer, pause) return last[timer] + pause < now end

local function groupSpell(rule, target)
  local groupPause = number(rule, "groupAttackDelay")
  local pause = math.min(groupPause, number(rule, "attackSpellDelay"))
  if not rule.useGroupAttack or not isDue("groupSpell", groupPause) or not isDue("attackSpell", pause) then return false end
  if not isSpell(rule.groupAttackSpell) or not hasMana(rule, "minManaGroup") or not isGroupSpellWorthIt(rule) then
    return false
  end
  TargetBot.Moves.face(target) -- waves run ahead
  last.groupSpell = now
  return TargetBot.sayAttackSpell(rule.groupAttackSpell, pause)
end

local function groupRune(rule, target)
  local rune, radius = number(rule, "groupAttackRune"), number(rule, "groupRuneAttackRadius")
  local groupPause = number(rule, "groupRuneAttackDelay")
  if not rule.useGroupAttackRune or rune <= NO_ITEM or not isDue("groupRune", groupPause) or not FirstAid.has(rune) then
    return false
  end
  local isWorthIt = isGroupWorthIt(rule, target:getPosition(), radius, number(rule, "groupRuneAttackTargets"), radius)
  local pause = math.min(groupPause, number(rule, "runeAttackDelay"))
  if not isWorthIt or not TargetBot.useAttackItem(rune, 0, target, pause) then return false end
  last.groupRune = now
  return true
end

local function singleSpell(rule, target)
  return rule.useSpellAttack and isSpell(rule.attackSpell) and hasMana(rule, "minMana")
    and FirstAid.reaches(rule.attackSpell, getDistanceBetween(pos(), target:getPosition()))
    and TargetBot.sayAttackSpell(rule.attackSpell, number(rule, "attackSpellDelay"))
end

local function singleRune(rule, target)
  local rune = number(rule, "attackRune")
  return rule.useRuneAttack and rune > NO_ITEM and TargetBot.useAttackItem(rune, 0, target, number(rule, "runeAttackDelay"))
end

function Creature.attack(params, targets, isLooting)
  local target, rule = params.creature, params.config
  TargetBot.setLeading(isLooting or rule.chase or rule.keepDistance or TargetBot.isCaveBotActionAllowed() or isSpent())
  if g_session.getAttackedCreature() ~= target then
    TargetBot.ordered = target
    g_session.attack(target)
  end
  if isOut and not isLooting and CaveBot.isOn() then
    TargetBot.allowCaveBot(300) -- to where he gets more, or the hunt ends
  elseif not isLooting then
    Creature.walk(target, rule, targets)
  end
  if groupSpell(rule, target) or not TargetBot.Moves.canHit(target) then return end
  return groupRune(rule, target) or singleSpell(rule, target) or singleRune(rule, target)
end
