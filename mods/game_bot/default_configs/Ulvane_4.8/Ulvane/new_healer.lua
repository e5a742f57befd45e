-- Heals the most hurt friend in sight, by the first action of a list that fits.

dofile("/Ulvane/parts/healer_window.lua")

local Forms = Ulvane.Forms

local NORMAL_HEAL, STRONG_HEAL, AREA_HEAL = "exura sio", "exura gran sio", "exura gran mas res"
local PAUSES = {spell = 1000, area = 2000, item = 1000}
local AFTER_STRONG_HEAL = 60000
local NO_FORMULA = "Custom Spell"
local AREA_RANGE, SIGHT = 3, 10
local GUILD_EMBLEM = 1

-- What "Check Players" writes over a player, and the switch of that vocation.
local VOCATION_MARKS = {EK = "knights", RP = "paladins", ED = "druids", MS = "sorcerers", EM = "monks"}

-- Places in the list `settings`.
local MANA_ITEM, ITEM_RANGE, HEALTH_ITEM, AREA_PLAYERS, HEAL_AT, STRONG_AT, OWN_HEALTH, OWN_MANA = 1, 2, 3, 4, 5, 6, 7, 8
local SETTINGS = {
  {type = "HealItem", text = "Mana Item ", value = 268},
  {type = "HealScroll", text = "Item Range: ", value = 6},
  {type = "HealItem", text = "Health Item ", value = 3160},
  {type = "HealScroll", text = "Mas Res Players: ", value = 2},
  {type = "HealScroll", text = "Heal Friend at: ", value = 80},
  {type = "HealScroll", text = "Use Gran Sio at: ", value = 30},
  {type = "HealScroll", text = "Min Player HP%: ", value = 90},
  {type = "HealScroll", text = "Min Player MP%: ", value = 30},
}

local config = toolSettings("storage.newHealer", {
  enabled = false,
  customPlayers = {},
  priorities = {
    {name = NO_FORMULA, enabled = false, custom = true},
    {name = "Exura Gran Sio", enabled = true, strong = true},
    {name = "Exura Sio", enabled = true, normal = true},
    {name = "Exura Gran Mas Res", enabled = true, area = true},
    {name = "Health Item", enabled = true, health = true},
    {name = "Mana Item", enabled = true, mana = true},
  },
})
config.settings = Forms.withDefaults(config.settings, SETTINGS)
config.conditions = Forms.withDefaults(config.conditions, {knights = true, paladins = true, druids = false,
  sorcerers = false, monks = true, party = true, guild = false, friends = false})

setDefaultTab("Main")
Forms.toolPanel("newHealer", "Friend Healer", config, Ulvane.createHealerWindow(config))

local function setting(place) return config.settings[place].value end

-- Whom

local function isOnFriendList(name)
  return Ulvane.placeOfName(storage.playerList and storage.playerList.friendList or {}, name) ~= nil
end

local function hasUnwantedVocation(creature)
  if not storage.extras.checkPlayer then return false end
  for mark, switch in pairs(VOCATION_MARKS) do
    if not config.conditions[switch] and creature:getText():find(mark, 1, true) then return true end
  end
  return false
end

local function isInWantedGroup(creature)
  local wanted = config.conditions
  return wanted.party and CaveBot.isInParty(creature) or wanted.friends and isFriend(creature) or
    wanted.guild and creature:getEmblem() == GUILD_EMBLEM
end

-- For one who may be healed, the health by which he ranks, and whether the area heal would be for him.
local function isCandidate(creature)
  if not creature:isPlayer() or creature:isLocalPlayer() then return nil end
  local health, ownLimit = creature:getHealthPercent(), Ulvane.namedEntry(config.customPlayers, creature:getName())
  if health == 100 or ownLimit and health > ownLimit or not creature:canShoot(SIGHT) then return nil end
  if not ownLimit and hasUnwantedVocation(creature) then return nil end
  if not isOnFriendList(creature:getName()) or not isInWantedGroup(creature) then return nil end
  local isHurt = ownLimit or health <= setting(HEAL_AT)
  return ownLimit and health / 2 or health, isHurt and distanceFromPlayer(creature:getPosition()) <= AREA_RANGE
end

-- How. Each of these gives true when it has acted.

-- The game has one pause for all healing spells; the strong one and the area heal have longer ones of their own.
local readyAt = {spell = 0, strong = 0, area = 0, item = now + PAUSES.item}

local function speak(words, friend)
  if now <= readyAt.spell or not canCast(words) then return false end
  readyAt.spell = now + PAUSES.spell
  say(friend and words .. ' "' .. friend:getName() or words)
  return true
end

local function healAround(nearCount)
  if now <= readyAt.area or nearCount < setting(AREA_PLAYERS) or not speak(AREA_HEAL) then return false end
  readyAt.area = now + PAUSES.area
  return true
end

-- Only what the game shows has worked.
onTalk(function(speaker, _, _, text)
  if speaker == name() and text:lower():starts(STRONG_HEAL) then readyAt.strong = now + AFTER_STRONG_HEAL end
end)

local function give(id, friend)
  if distanceFromPlayer(friend:getPosition()) > setting(ITEM_RANGE) or not Carried.has(id) or now <= readyAt.item then
    return false
  end
  readyAt.item = now + PAUSES.item
  useWith(id, friend)
  return true
end

local function tryAction(action, friend, nearCount)
  local health, ownLimit = friend:getHealthPercent(), Ulvane.namedEntry(config.customPlayers, friend:getName())
  local limit = ownLimit or setting(HEAL_AT)
  if action.area then return healAround(nearCount) end
  if action.mana then return friend:getManaPercent() <= limit and give(setting(MANA_ITEM), friend) end
  if action.strong then
    local isGrave = health <= (ownLimit and ownLimit / 2 or setting(STRONG_AT))
    return isGrave and now > readyAt.strong and speak(STRONG_HEAL, friend)
  end
  if health > limit then return false end
  if action.health then return give(setting(HEALTH_ITEM), friend) end
  -- Otherwise the area heal would never have its turn.
  local areaHeal = table.findbyfield(config.priorities, "area", true)
  if areaHeal and areaHeal.enabled and healAround(nearCount) then return true end
  local hasFormula = action.custom and action.name ~= NO_FORMULA and action.name ~= ""
  return speak(hasFormula and action.name or NORMAL_HEAL, friend)
end

local function friendHealerAction(friend, nearCount)
  for _, action in ipairs(config.priorities) do
    if action.enabled and tryAction(action, friend, nearCount) then return end
  end
end

-- When she is hurt herself, her own heals go first, but only while there is one: else neither would be healed.
local function healsHerself() return hppercent() <= setting(OWN_HEALTH) and HealBot.isNeeded() end

macro(100, function()
  if not config.enabled or healsHerself() then return end
  local friend, lowest, nearCount = nil, 100, 0
  for _, creature in ipairs(getSpectators()) do
    local rank, needsAreaHeal = isCandidate(creature)
    if needsAreaHeal then nearCount = nearCount + 1 end
    if rank and rank <= lowest then friend, lowest = creature, rank end
  end
  if friend and manapercent() > setting(OWN_MANA) then return friendHealerAction(friend, nearCount) end
  local potion = friend and friend:getHealthPercent() <= setting(HEAL_AT) and FirstAid.potionFor("mana")
  if potion then TargetBot.useItem(potion, 0, player) end
end)
