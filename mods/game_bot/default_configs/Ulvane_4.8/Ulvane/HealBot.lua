-- Heals the character by spells and items, each by the first rule of its list that matches.

dofile("/Ulvane/parts/heal_window.lua")

local READINGS = {["HP%"] = hppercent, HP = hp, ["MP%"] = manapercent, MP = mana, burst = burstDamageValue}
local MOST = {HP = maxhp, MP = maxmana}
local NEEDS = {["HP%"] = "health", HP = "health", ["MP%"] = "mana", MP = "mana", burst = "health"}

-- Milliseconds between two item uses. "By message" is for those who wait for the sound of drinking instead.
local LOOTING_PAUSE, LOOTING_PAUSE_BY_MESSAGE = 700, 200

dofile("/first_aid.lua")
-- A new character heals himself without being told.
keepByCharacter("HealBotConfig.healbot")
if not HealBotConfig.healbot then
  local spell = FirstAid.firstSpell()
  toolSettings("HealBotConfig.healbot.1", {
    enabled = true,
    spellTable = {
      {index = 1, enabled = true, origin = "HP%", sign = "<", value = 80, spell = spell.words, cost = spell.mana},
    },
    -- The second potion is there so that he can always pay for the spell.
    itemTable = {
      {index = 1, enabled = true, origin = "HP%", sign = "<", value = 50, item = FirstAid.potion},
      {index = 2, enabled = true, origin = "MP", sign = "<", value = spell.mana - 1, item = FirstAid.manaPotion},
    },
  })
end

setDefaultTab("HP")
local panel = UI.createWidget("BotProfilePanel")
panel:setId("healbot")

local profiles = Ulvane.createProfiles({
  name = "HealBot", panel = panel,
  config = HealBotConfig, configName = "HealBotConfig", kind = "heal",
  listKey = "healbot", numberKey = "currentHealBotProfile",
  defaults = function()
    return {enabled = false, spellTable = {}, itemTable = {}, Visible = true, Cooldown = true, Interval = true,
            Conditions = true, Delay = true, MessageDelay = false}
  end,
})

-- A macro that found nothing to do sleeps until health, mana or the rules change.
local standBySpells, standByItems = false, false
local function wake() standBySpells, standByItems = false, false end

-- Up to how many per cent of his health or mana a rule holds.
local function limitOf(rule)
  if rule.sign == ">" or rule.origin == "burst" then return math.huge end
  local most = MOST[rule.origin]
  return most and rule.value * 100 / most() or rule.value
end

-- A new rule goes above the first one that holds at more health. Those for his mana come last.
local function goesAbove(new, rule)
  if NEEDS[new.origin] ~= NEEDS[rule.origin] then return NEEDS[new.origin] == "health" end
  return limitOf(new) < limitOf(rule)
end

HealBot = profiles.start(Ulvane.createHealWindow(profiles, wake, goesAbove))

local function matches(rule)
  local read = READINGS[rule.origin]
  if not read then return false end
  if rule.sign == ">" then return read() >= rule.value end
  if rule.sign ~= "<" then return read() == rule.value end
  -- The limit may have been set for a character who has more than this one at his best.
  local most = MOST[rule.origin]
  return read() <= rule.value and not (most and read() >= most())
end

-- What he says by this rule; nil when he does not know the spell or cannot pay for it.
local function wordsOf(rule)
  local words = rule.enabled and FirstAid.wordsFor(rule.spell)
  if not words then return nil end
  if words == rule.spell then return rule.cost <= mana() and words or nil end
  return FirstAid.canPay(words) and words or nil -- a cheaper one, which he knows
end

macro(100, function()
  local profile = profiles.active
  if standBySpells or not profile.enabled then return end
  local wasRefused = false
  for _, rule in ipairs(profile.spellTable) do
    local words = wordsOf(rule)
    if words and not canCast(words, not profile.Conditions, not profile.Cooldown) then
      wasRefused = true
    elseif words and matches(rule) then
      return say(words)
    end
  end
  -- No event tells that a cooldown is over.
  standBySpells = not wasRefused
end)

-- Whether a rule for his health that passes the test has something to heal him with, now or as soon as the game lets him.
local function canHeal(test)
  local profile = profiles.active
  if not profile.enabled then return false end
  local function isDue(rule) return rule.enabled and NEEDS[rule.origin] == "health" and test(rule) end
  for _, rule in ipairs(profile.spellTable) do
    local words = isDue(rule) and wordsOf(rule)
    if words and canCast(words, not profile.Conditions, true) then return true end
  end
  for _, rule in ipairs(profile.itemTable) do
    if isDue(rule) and (FirstAid.has(rule.item) or FirstAid.potionFor("health")) then return true end
  end
  return false
end

function HealBot.isNeeded() return canHeal(matches) end
addReserve(function() return canHeal(function() return true end) end)

local usedAt = 0

macro(100, function()
  local profile = profiles.active
  if standByItems or not profile.enabled or #profile.itemTable == 0 then return end
  if not profile.MessageDelay and now < usedAt + Turns.potionPause() then return end
  if profile.Delay and Ulvane.isUsing or profile.MessageDelay and Ulvane.isUsingPotion then return end
  if profile.Interval and TargetBot.isOn() and TargetBot.Looting.getStatus() ~= "" then
    delay(profile.MessageDelay and LOOTING_PAUSE_BY_MESSAGE or LOOTING_PAUSE)
  end
  local best, looksAgain, lacks, hasRule = nil, false, {}, {}
  for _, rule in ipairs(profile.itemTable) do
    if rule.enabled then hasRule[rule.item] = true end
    if rule.enabled and matches(rule) then
      if Turns.isPlayersPotion(NEEDS[rule.origin]) then
        looksAgain = true
      elseif profile.Visible and not FirstAid.has(rule.item) then
        looksAgain = true
        if rule.sign == "<" then lacks[NEEDS[rule.origin]] = true end
      elseif not best then
        best = rule
      end
    end
  end
  local item = best and best.item
  if lacks.health and not (best and NEEDS[best.origin] == "health") then
    item = FirstAid.potionFor("health", hasRule) or item
  end
  item = item or lacks.mana and FirstAid.potionFor("mana", hasRule)
  if item then
    usedAt = now
    return useWith(item, player)
  end
  standByItems = not looksAgain
end)

UI.Separator()

onPlayerHealthChange(wake)
onManaChange(wake)
