-- Creature rules: the list of them, and which of them holds for a creature.

local MOST_CACHED_NAMES = 1000

-- What a new rule starts with, and what counts for a number that a stored rule lacks.
local DEFAULTS = {
  priority = 1, danger = 1, maxDistance = 10, keepDistanceRange = 2, lureCount = 3, chase = true,
  minMana = 100, attackSpellDelay = 2500, runeAttackDelay = 2000, attackRune = 0,
  minManaGroup = 300, groupAttackTargets = 2, groupAttackRadius = 1, groupAttackDelay = 5000,
  groupRuneAttackTargets = 2, groupRuneAttackRadius = 1, groupRuneAttackDelay = 5000, groupAttackRune = 0,
  anchorRange = 3, lureMin = 1, lureMax = 3, lureDelay = 250, delayFrom = 2, rePositionAmount = 5, closeLureAmount = 3,
}

-- The first row whose health is above the creature's gives its bonus.
local CHASED_BONUS = {below = 30, bonus = 5}
local HEALTH_BONUSES = {
  {below = 20, bonus = 2.5}, {below = 40, bonus = 1.5}, {below = 60, bonus = 0.5}, {below = 80, bonus = 0.2},
}

local Creature = {configsCache = {}, cached = 0, defaults = DEFAULTS}
TargetBot.Creature = Creature

function Creature.number(rule, key) return tonumber(rule[key]) or DEFAULTS[key] end

-- "Rat, giant*" gives "^rat$|^giant.*$".
function Creature.compile(names)
  local parts = {}
  for part in names:gmatch("[^,]+") do
    parts[#parts + 1] = "^" .. part:trim():lower():gsub("%*", ".*"):gsub("%?", ".?") .. "$"
  end
  return table.concat(parts, "|")
end

-- The list

function Creature.resetConfigsCache()
  Creature.configsCache, Creature.cached = {}, 0
end

function Creature.resetConfigs()
  TargetBot.targetList:destroyChildren()
  Creature.resetConfigsCache()
end

local function show(entry, rule)
  entry:setText(rule.name)
  entry.value = rule
  Creature.resetConfigsCache()
end

function Creature.editEntry(entry)
  if entry:isDestroyed() then return end
  local profile, place, old = TargetBot.profileInList(), TargetBot.targetList:childPosition(entry), entry.value
  Creature.edit(old, function(rule)
    if profile ~= TargetBot.profileInList() then
      return TargetBot.changeOtherProfile(profile, function(rules)
        if not rules[place] or rules[place].name ~= old.name then return false end
        rules[place] = rule
        return true
      end)
    end
    if entry:isDestroyed() then entry = TargetBot.targetList:childAt(place) end -- it was built anew
    if not entry or entry.value.name ~= old.name then return info("The rule is no longer in its list.") end
    show(entry, rule)
    TargetBot.save()
  end)
end

function Creature.addConfig(rule, focus)
  if type(rule) ~= "table" or type(rule.name) ~= "string" then
    return error("Invalid targetbot creature config (missing name)")
  end
  if type(rule.regex) ~= "string" then rule.regex = Creature.compile(rule.name) end

  local entry = UI.createWidget("TargetBotEntry", TargetBot.targetList)
  show(entry, rule)
  entry.onDoubleClick = function()
    schedule(20, function() Creature.editEntry(entry) end) -- when the list has settled its focus
  end
  if focus then
    entry:focus()
    TargetBot.targetList:ensureChildVisible(entry)
  end
  return entry
end

-- The rule for a creature

function Creature.getConfigs(creature)
  if not creature then return {} end
  local key = creature:getName():trim():lower()
  if Creature.configsCache[key] then return Creature.configsCache[key] end

  -- At the same priority, a name goes before a pattern.
  local rules, patterns = {}, {}
  for _, entry in ipairs(TargetBot.targetList:getChildren()) do
    local rule = entry.value
    if rule.regex ~= "" and regexSearch(key, rule.regex)[1] then
      table.insert(rule.name:find("*", 1, true) and patterns or rules, rule)
    end
  end
  for _, rule in ipairs(patterns) do table.insert(rules, rule) end
  if Creature.cached > MOST_CACHED_NAMES then Creature.resetConfigsCache() end
  Creature.configsCache[key] = rules
  Creature.cached = Creature.cached + 1
  return rules
end

function Creature.calculateDanger(creature, rule, path) return Creature.number(rule, "danger") end

-- The rule is chosen by its own priority, whatever else makes the creature a better target; of rules with the same one,
-- the earlier. One for nearer monsters comes last. None is for a priority of 0.
function Creature.calculateParams(creature, path)
  local params, best = {creature = creature, danger = 0, priority = 0}, 0
  for _, rule in ipairs(Creature.getConfigs(creature)) do
    local priority = Creature.calculatePriority(creature, rule, path)
    local own = #path <= Creature.number(rule, "maxDistance") and Creature.number(rule, "priority") or 0
    if priority > 0 and (not params.config or own > best) then
      best = own
      params.config, params.priority, params.danger = rule, priority, Creature.calculateDanger(creature, rule, path)
    end
  end
  return params
end

-- For calculatePriority: the weak are finished first.
function Creature.healthBonus(creature, rule)
  local health = creature:getHealthPercent()
  if rule.chase and health < CHASED_BONUS.below then return CHASED_BONUS.bonus end
  for _, row in ipairs(HEALTH_BONUSES) do
    if health < row.below then return row.bonus end
  end
  return 0
end
