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
  return usePaced("itemUse", id, subType, target, wait or Turns.potionPause(last.itemUse))
end

function TargetBot.useAttackItem(id, subType, target, wait)
  return Turns.isRuneReady() and usePaced("runeAttack", id, subType, target, wait or 2000)
end

-- Ammunition

local BOW, CROSSBOW = 7, 9 -- types of weapons

local function lacksAmmunition()
  local weapon, beside, worn = getSlot(InventorySlotLeft), getSlot(InventorySlotRight), getSlot(InventorySlotAmmo)
  local kind = weapon and weapon:getThingType():getWeaponType()
  if kind ~= BOW and kind ~= CROSSBOW or worn and worn:isStackable() then return false end
  for _, container in pairs(getContainers()) do
    if Carried.isQuiver(container) then return container:getItemsCount() == 0 end
  end
  return not (beside and beside:isContainer()) -- nobody tells what is in a closed quiver
end

local NO_AMMUNITION = 'The weapon has no ammunition. "Auto equip" in the tab "HP" can fill its slot from the bags.'
local REFILLED_WITHIN = 3000 -- ms, where a tool does it
local emptySince, isOut = nil, false

local function noteAmmunition()
  emptySince = lacksAmmunition() and (emptySince or now) or nil
  isOut = emptySince ~= nil and now - emptySince > REFILLED_WITHIN
  tellLack(NO_AMMUNITION, isOut)
end

macro(1000, function()
  if isOut then noteAmmunition() end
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

-- Between two of these there may be single attacks.
local function groupAttack(timer, wait, attack, ...)
  if last[timer] + wait >= now or not attack(...) then return false end
  last[timer] = now
  return true
end

-- Until the next attack, whichever it is.
local function pauseOf(rule, group, single) return math.min(number(rule, group), number(rule, single)) end

-- Waves run ahead.
local function sayFacing(target, words, wait)
  if last.attackSpell + wait >= now then return false end
  TargetBot.Moves.face(target)
  return TargetBot.sayAttackSpell(words, wait)
end

local function groupSpell(rule, target)
  return rule.useGroupAttack and isSpell(rule.groupAttackSpell) and hasMana(rule, "minManaGroup")
    and isGroupSpellWorthIt(rule)
    and groupAttack("groupSpell", number(rule, "groupAttackDelay"), sayFacing, target, rule.groupAttackSpell,
      pauseOf(rule, "groupAttackDelay", "attackSpellDelay"))
end

local function groupRune(rule, target)
  local rune, radius = number(rule, "groupAttackRune"), number(rule, "groupRuneAttackRadius")
  return rule.useGroupAttackRune and rune > NO_ITEM and FirstAid.has(rune)
    and isGroupWorthIt(rule, target:getPosition(), radius, number(rule, "groupRuneAttackTargets"), radius)
    and groupAttack("groupRune", number(rule, "groupRuneAttackDelay"), TargetBot.useAttackItem, rune, 0, target,
      pauseOf(rule, "groupRuneAttackDelay", "runeAttackDelay"))
end

-- Where it is worth it, the group spell is not to wait for a single one.
local function isGroupSpellNext(rule)
  local words = rule.groupAttackSpell
  if not rule.useGroupAttack or not isWords(words) or not FirstAid.canPay(words) or not hasMana(rule, "minManaGroup") then
    return false
  end
  local due = math.max(last.groupSpell + number(rule, "groupAttackDelay"), Turns.readyAt(words))
  return due >= now and due + 500 < now + number(rule, "attackSpellDelay") -- one that was due before is refused
    and isGroupSpellWorthIt(rule)
end

local function singleSpell(rule, target)
  return rule.useSpellAttack and not isGroupSpellNext(rule) and isSpell(rule.attackSpell) and hasMana(rule, "minMana")
    and FirstAid.reaches(rule.attackSpell, getDistanceBetween(pos(), target:getPosition()))
    and TargetBot.sayAttackSpell(rule.attackSpell, number(rule, "attackSpellDelay"))
end

local function singleRune(rule, target)
  local rune = number(rule, "attackRune")
  return rule.useRuneAttack and rune > NO_ITEM and TargetBot.useAttackItem(rune, 0, target, number(rule, "runeAttackDelay"))
end

function Creature.attack(params, targets, isLooting)
  local target, rule = params.creature, params.config
  if TargetBot.leadsHim(rule, isLooting) then TargetBot.endChase() end
  if g_session.getAttackedCreature() ~= target then
    TargetBot.ordered = target
    g_session.attack(target)
  end
  noteAmmunition()
  if isOut and not isLooting and CaveBot.isOn() then
    TargetBot.allowCaveBot(300) -- to where he gets more
  elseif not isLooting then
    Creature.walk(target, rule, targets)
  end
  if groupSpell(rule, target) or not TargetBot.Moves.canHit(target) then return end
  return groupRune(rule, target) or singleSpell(rule, target) or singleRune(rule, target)
end
