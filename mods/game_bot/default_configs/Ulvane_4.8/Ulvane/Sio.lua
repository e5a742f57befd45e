-- A simpler friend healer than new_healer.lua. To have it, add it to the loader's list.

local Forms = Ulvane.Forms

local NORMAL_HEAL, STRONG_HEAL, AREA_HEAL = "exura sio", "exura gran sio", "exura gran mas res"
local PAUSES = {custom = 1000, normal = 1000, strong = 60000, area = 2000, item = 1000}
local HEALING_GROUP = 2
local VOCATIONS_KNOWN_FROM = 960 -- the client's version
local SIGHT = 10

-- By the last digit of a vocation's number.
local VOCATION_SWITCHES = {"healEk", "healRp", "healMs", "healEd", "healEm"}

local DEFAULTS = {
  enabled = false, minMana = 60, minFriendHp = 40, distance = 8, id = 3160, customSpellName = "exura max sio",
  customSpell = false, itemHeal = false, exuraSio = false, exuraGranSio = false, exuraMasRes = false,
  healEk = false, healRp = false, healEd = false, healMs = false, healEm = false,
}
local BAR_TEXTS = {
  distance = "Max Distance: %d", minMana = "Minimum Mana >= %d%%", minFriendHp = "Heal Friend Below %d%% hp",
}

local config = toolSettings("storage.advancedFriendHealer", DEFAULTS)

local window = Forms.window("SioListWindow")
local ui = Forms.parts(window)
for key, default in pairs(DEFAULTS) do
  if default == false and ui[key] then Forms.bindCheck(ui[key], config, key) end
end
for key, text in pairs(BAR_TEXTS) do
  local function showValue() ui[key .. "Text"]:setText(text:format(config[key])) end
  Forms.bindValue(ui[key], config, key, showValue)
  showValue()
end
Forms.bindText(ui.customSpellName, config, "customSpellName")
Forms.bindItem(ui.itemId, config, "id")

setDefaultTab("Main")
Forms.toolPanel("advancedFriendHealer", "Friend Healer", config, window)

local function isPatient(creature)
  if not creature:isPlayer() or creature:isLocalPlayer() or creature:getHealthPercent() > config.minFriendHp then
    return false
  end
  local vocation = g_session.getClientVersion() >= VOCATIONS_KNOWN_FROM and Ulvane.BotServerMembers[creature:getName()]
  if tonumber(vocation) and not config[VOCATION_SWITCHES[vocation % 10]] then return false end
  return isFriend(creature) and creature:canShoot(SIGHT)
end

local function countPatientsAround()
  local count = 0
  for _, creature in ipairs(getSpectators(pos(), largeRuneArea)) do
    if isPatient(creature) then count = count + 1 end
  end
  return count
end

local function tryCast(words, pause, friend)
  local phrase = friend and words .. ' "' .. friend:getName() .. '"' or words
  if manapercent() < config.minMana or not canCast(words) or not canCast(phrase) then return false end
  cast(phrase, pause)
  return true
end

local function heal(friend)
  if config.customSpell and tryCast(config.customSpellName, PAUSES.custom, friend) then return true end
  local isGrave = friend:getHealthPercent() <= config.minFriendHp / 3
  if config.exuraGranSio and isGrave and tryCast(STRONG_HEAL, PAUSES.strong, friend) then return true end
  if config.exuraMasRes and countPatientsAround() > 1 and tryCast(AREA_HEAL, PAUSES.area) then return true end
  if config.exuraSio and tryCast(NORMAL_HEAL, PAUSES.normal, friend) then return true end
  local isInReach = distanceFromPlayer(friend:getPosition()) <= config.distance
  return config.itemHeal and isInReach and Carried.has(config.id) and useRune(config.id, friend, PAUSES.item)
end

macro(200, function()
  if not config.enabled or modules.game_cooldown.isGroupCooldownIconActive(HEALING_GROUP) then return end
  for _, creature in ipairs(getSpectators()) do
    if isPatient(creature) and heal(creature) then return end
  end
end)
