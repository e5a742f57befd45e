-- Damage and healing, who hurts the character, and experience.

local Hunt = Ulvane.Hunt

local DAMAGE_MODE, HEALING_MODE = 21, 23
local RATE_SPAN, DISTRIBUTION_SPAN = 3000, 600000 -- ms for which samples count
local EXP_EVERY, MOST_EXP_SAMPLES = 500, 900
local WHOLE_SESSION_FOR = 900 -- seconds, after which only the samples count for the experience per hour
local ATTACKERS_SHOWN = 5

-- Samples are lists of {value, time}, oldest first.

local function dropOlder(samples, span)
  while samples[1] and now - samples[1].time > span do table.remove(samples, 1) end
end

local function secondsSince(sample) return math.max((now - sample.time) / 1000, 1) end

local function perSecond(samples)
  dropOlder(samples, RATE_SPAN)
  local sum = 0
  for _, sample in ipairs(samples) do sum = sum + sample.value end
  return samples[1] and math.ceil(sum / secondsSince(samples[1])) or 0
end

-- Damage and healing

local impact = Hunt.pages.ImpactAnalyzer

-- Sums the messages of a mode in `Hunt[total]`, and keeps the highest ever in `storage[best]`.
local function addMeter(mode, total, best, unit)
  local samples, bestRate = {}, 0
  Hunt[total], storage[best] = 0, tonumber(storage[best]) or 0

  onTextMessage(function(messageMode, text)
    local value = messageMode == mode and getFirstNumberInText(text)
    if not value then return end
    Hunt[total], storage[best] = Hunt[total] + value, math.max(storage[best], value)
    table.insert(samples, {value = value, time = now})
  end)
  table.insert(Hunt.resetters, function() Hunt[total], samples = 0, {} end)

  Hunt.addNumber(impact, "Total:", function() return Hunt[total] end)
  Hunt.addNumber(impact, "Max-" .. unit .. ":", function()
    bestRate = math.max(bestRate, perSecond(samples))
    return bestRate
  end)
  Hunt.addFigure(impact, "All-Time High:", function() return storage[best] end)
  Hunt.addGraph(impact, unit, function() return perSecond(samples) end)
end

function damageHour() return Hunt.perHour(Hunt.totalDmg) end
function healHour() return Hunt.perHour(Hunt.totalHeal) end

Hunt.addTitle(impact, "Damage", "#E3242B")
addMeter(DAMAGE_MODE, "totalDmg", "bestHit", "DPS")

UI.Separator(impact)
Hunt.addTitle(impact, "Damage Distribution", "#FABD02")
local attackerRows = {}
for i = 1, ATTACKERS_SHOWN do
  local share, attacker = Hunt.addRow(impact, "-")
  attackerRows[i] = {share = share, attacker = attacker}
end

UI.Separator(impact)
Hunt.addTitle(impact, "Healing", "#03C04A")
addMeter(HEALING_MODE, "totalHeal", "bestHeal", "HPS")

-- Who hurts him

local dmgDistribution = {}

onTextMessage(function(_, text)
  local value, attacker = text:match("You lose (%d+) hitpoints? due to an attack by %l+ ([%a %-]+)")
  if value then table.insert(dmgDistribution, {value = tonumber(value), attacker = attacker, time = now}) end
end)

local function attackerText(attacker)
  local words = {}
  for word in attacker:gmatch("%S+") do table.insert(words, capitalFistLetter(word)) end
  local text = table.concat(words, " ")
  return (#text >= 19 and text:sub(1, 16) .. "..." or text) .. ": "
end

local function showDistribution()
  dropOlder(dmgDistribution, DISTRIBUTION_SPAN)
  local attackers, sums, total = {}, {}, 0
  for _, sample in ipairs(dmgDistribution) do
    if not sums[sample.attacker] then table.insert(attackers, sample.attacker) end
    sums[sample.attacker], total = (sums[sample.attacker] or 0) + sample.value, total + sample.value
  end
  table.sort(attackers, function(a, b) return sums[a] > sums[b] or sums[a] == sums[b] and a < b end)
  for i, row in ipairs(attackerRows) do
    local attacker = attackers[i]
    row.attacker:setText(attacker and attackerText(attacker) or "-")
    row.share:setText(attacker and math.floor(sums[attacker] * 100 / math.max(total, 1)) .. "%" or "0")
  end
end

-- Experience

local expTable = {} -- oldest first

local function expPerHour()
  if not expTable[1] then return end
  if Hunt.uptime < WHOLE_SESSION_FOR then return math.ceil(hourVal(Analyzer.getXpGained())) end
  return math.ceil((exp() - expTable[1]) * 3600000 / (EXP_EVERY * MOST_EXP_SAMPLES))
end

local function experienceFor(wanted) return math.floor((50 * wanted ^ 3 - 300 * wanted ^ 2 + 850 * wanted) / 3 - 200) end

function Analyzer.getXpHour() return expTable[1] and format_thousand(expPerHour()) or "-" end

function Analyzer.getTimeToNextLevel()
  local rate = expPerHour() or 0
  if rate <= 0 then return "-" end
  return niceTimeFormat(math.ceil(math.max(experienceFor(level() + 1) - exp(), 0) / rate * 3600))
end

local page = Hunt.pages.XPAnalyzer
Hunt.addNumber(page, "XP Gain:", Analyzer.getXpGained)
Hunt.addFigure(page, "XP/h:", Analyzer.getXpHour)
Hunt.addFigure(page, "Next Level:", Analyzer.getTimeToNextLevel, "-")

local levelBar = UI.createWidget("AnalyzerProgressBar", page)
local function showLevel() levelBar:setPercent(player:getLevelPercent()) end
showLevel()
table.insert(Hunt.refreshers, showLevel)
Hunt.addGraph(page, "XP/h", function() return expPerHour() or 0 end)

macro(EXP_EVERY, function()
  table.insert(expTable, exp())
  if #expTable > MOST_EXP_SAMPLES then table.remove(expTable, 1) end
  showDistribution()
end)

table.insert(Hunt.resetters, function()
  expTable, dmgDistribution = {}, {}
  showDistribution()
end)
