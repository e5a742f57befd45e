-- Cures the character's ailments and keeps up haste, the mana shield, invisibility and a slow heal.

local Forms = Ulvane.Forms

-- In the order in which they are cured.
local CURES = {
  {switch = "curePoison", cost = "poisonCost", words = "exana pox", ails = isPoisioned},
  {switch = "cureCurse", cost = "curseCost", words = "exana mort", ails = isCursed},
  {switch = "cureBleed", cost = "bleedCost", words = "exana kor", ails = isBleeding},
  {switch = "cureBurn", cost = "burnCost", words = "exana flam", ails = isBurning},
  {switch = "cureElectrify", cost = "electrifyCost", words = "exana vis", ails = isEnergized},
}
local MANA_SHIELD, INVISIBILITY = "utamo vita", "utana vid"
local SUPPORT_HEALS = {"utura", "utura belo"}

local HEALING_GROUP = 2
local CURES_ABOVE, SUPPORT_HEAL_BELOW = 95, 90 -- percent of health
local INVISIBILITY_LASTS, STANDS_AFTER, BETWEEN_SAME_WORDS = 120000, 3000, 1000

local DEFAULTS = {
  enabled = false,
  curePoison = false, poisonCost = 20,
  cureCurse = false, curseCost = 80,
  cureBleed = false, bleedCost = 45,
  cureBurn = false, burnCost = 30,
  cureElectrify = false, electrifyCost = 22,
  cureParalyse = false, paralyseCost = 40, paralyseSpell = "utani hur",
  holdHaste = false, hasteCost = 40, hasteSpell = "utani hur",
  holdUtamo = false, utamoCost = 40,
  holdUtana = false, utanaCost = 440,
  holdUtura = false, uturaCost = 100, uturaType = "",
  ignoreInPz = true, stopHaste = false,
}

local config = toolSettings("HealBotConfig.ConditionPanel", DEFAULTS)
local function save() UlvaneConfigSave("heal") end

-- The window. A control's id is its key with a capital first letter.

local window = Forms.window("ConditionsWindow", save)
local ui = Forms.parts(window)
local BINDINGS = {boolean = Forms.bindCheck, number = Forms.bindNumber, string = Forms.bindText}

for _, words in ipairs(SUPPORT_HEALS) do ui.UturaType:addOption(words) end
for key, default in pairs(DEFAULTS) do
  local control = ui[key:gsub("^.", string.upper)]
  local bind = key == "uturaType" and Forms.bindChoice or BINDINGS[type(default)]
  if control then bind(control, config, key) end
end
-- The box shows its first option while none is stored, and choosing that one raises no change event.
Forms.bindCheck(ui.HoldUtura, config, "holdUtura", function()
  if config.uturaType == "" then config.uturaType = ui.UturaType:getCurrentOption().text end
end)

setDefaultTab("HP")
Forms.toolPanel("ConditionPanel", tr("Conditions"), config, window, save).settings:setId("conditionList")

Conditions = {show = function() Forms.show(window) end}

-- The spells

local function wants(switch, cost, words)
  return config[switch] and mana() >= (tonumber(config[cost]) or DEFAULTS[cost]) and not getSpellCoolDown(words) and
    FirstAid.canPay(words)
end

local function holds(switch, cost, words)
  return wants(switch, cost, words) and not (config.ignoreInPz and isInPz())
end

local function cure()
  for _, each in ipairs(CURES) do
    if wants(each.switch, each.cost, each.words) and each.ails() then return say(each.words) end
  end
end

local function needsSupportHeal()
  local words = config.uturaType
  return words ~= "" and hppercent() < SUPPORT_HEAL_BELOW and holds("holdUtura", "uturaCost", words) and canCast(words)
end

local utanaCast -- when the game has last shown it

onTalk(function(speaker, _, _, text)
  if speaker == name() and text:lower() == INVISIBILITY then utanaCast = now end
end)

macro(500, function()
  if not config.enabled or modules.game_cooldown.isGroupCooldownIconActive(HEALING_GROUP) then return end
  if hppercent() > CURES_ABOVE then cure() end
  if needsSupportHeal() then
    say(config.uturaType)
  elseif holds("holdUtana", "utanaCost", INVISIBILITY) and (not utanaCast or now - utanaCast > INVISIBILITY_LASTS) then
    say(INVISIBILITY)
  end
end)

local function needsHaste()
  if hasHaste() or standTime() >= STANDS_AFTER or not holds("holdHaste", "hasteCost", config.hasteSpell) then return false end
  return not (config.stopHaste and target()) or TargetBot.isCaveBotActionAllowed()
end

macro(50, function()
  if not config.enabled then return end
  local needsShield = holds("holdUtamo", "utamoCost", MANA_SHIELD) and not (hasManaShield() or hasNewManaShield())
  local needsCure = wants("cureParalyse", "paralyseCost", config.paralyseSpell) and isParalyzed()
  if needsShield then say(MANA_SHIELD) end
  if needsCure then say(config.paralyseSpell) elseif needsHaste() then say(config.hasteSpell) end
  -- Old games do not tell which spell they would refuse. Said together each time, neither always comes too late.
  if needsShield and needsCure then delay(BETWEEN_SAME_WORDS) end
end)
