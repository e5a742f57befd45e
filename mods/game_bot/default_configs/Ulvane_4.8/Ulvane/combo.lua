-- ComboBot: strikes when the leader does, attacks his target and follows him, by sight or over the team's channel.

local Forms, Channel = Ulvane.Forms, Ulvane.Channel

local SUDDEN_DEATH = 3155
local ANNOUNCES_EVERY = 500 -- ms between two announcements of the target
local FOLLOWS_WITHIN = 20 -- squares

local config = toolSettings("storage.combobot", {enabled = false}, {
  onSayEnabled = false, sayLeader = "", sayPhrase = "", onCastEnabled = false, castLeader = "",
  onShootEnabled = false, shootLeader = "", attackSpellEnabled = false, spell = "", attackItemEnabled = false,
  item = SUDDEN_DEATH, attackLeaderTargetEnabled = false, attack = "", followLeaderEnabled = false, follow = "",
  commandsEnabled = true, serverEnabled = false, serverLeader = "", serverLeaderTarget = false, serverTriggers = true,
})

local startCombo, leaderTarget, serverTarget = false, nil, nil
local targetToldAt, TARGET_LASTS = 0, 5000 -- ms since the leader's last shot or message

-- `role` is the key of a leader's name, such as "sayLeader".
local function isLeader(role, playerName) return config[role] ~= "" and config[role]:lower() == playerName:lower() end
local function isInServerMode() return config.enabled and config.serverEnabled end

setDefaultTab("Main")
dofile("/Ulvane/parts/combo_window.lua")
dofile("/Ulvane/parts/combo_party.lua")

-- The combo

-- Leaders throw area runes among their own people too.
local function isOnOurSide(creature) return isFriend(creature) or creature:isPlayer() and CaveBot.isInParty(creature) end

local function useItemOn(thing)
  if thing and config.attackItemEnabled and Ulvane.isItemId(config.item) and Carried.has(config.item) then
    useWith(config.item, thing)
  end
end

local function strike(creature)
  useItemOn(creature)
  if config.attackSpellEnabled and #config.spell > 1 then say(config.spell) end
end

local announcedAt = now

macro(10, function()
  if not config.enabled then return end
  if startCombo then
    startCombo = false
    strike(target())
  end
  if config.serverEnabled and target() and now - announcedAt > ANNOUNCES_EVERY and Channel.isUp() then
    announcedAt = now
    Channel.send("target", target():getName())
  end
end)

-- "sd, name", "att, name", "attack, name" or "ue"
local function obey(text)
  local words = text:trim():lower()
  if words == "ue" and config.spell ~= "" then say(config.spell) end
  local order, whom = words:match("^(%a+)%s*,([^,]+)$")
  local named = whom and getCreatureByName(whom:trim())
  if not named or named:isLocalPlayer() then return end
  if order == "sd" then useWith(SUDDEN_DEATH, named) end
  if (order == "att" or order == "attack") and config.attack == "COMMAND TARGET" then attack(named) end
end

onTalk(function(speaker, _, _, text)
  if not config.enabled then return end
  local says, casts = isLeader("sayLeader", speaker), isLeader("castLeader", speaker)
  if says and config.onSayEnabled and Ulvane.hasPhrase(text, config.sayPhrase) then startCombo = true end
  if casts and config.onCastEnabled and isAttSpell(text) then startCombo = true end
  if config.commandsEnabled and (says or casts or isLeader("shootLeader", speaker)) then obey(text) end
  if config.serverEnabled and isAttSpell(text) then Channel.send("trigger", "start") end
end)

local function onlyCreatureAt(position)
  local tile = g_world.getTile(position)
  local creatures = tile and tile:getCreatures() or {}
  return #creatures == 1 and creatures[1]
end

onMissle(function(missile)
  if not (config.enabled and config.onShootEnabled) or missile.from.z ~= posz() then return end
  local shooter, hit = onlyCreatureAt(missile.from), onlyCreatureAt(missile.to)
  if not (shooter and hit and isLeader("shootLeader", shooter:getName())) or isOnOurSide(hit) then return end
  leaderTarget, targetToldAt = hit, now
  strike(hit)
end)

-- The leader's target

-- The one that he is to attack, while it is in view.
function Ulvane.teamTarget()
  if not (config.enabled and config.attackLeaderTargetEnabled) or now - targetToldAt > TARGET_LASTS then return nil end
  local wanted = config.attack == "LEADER TARGET" and leaderTarget or
    config.attack == "SERVER LEADER TARGET" and config.serverEnabled and serverTarget
  return wanted and getCreatureById(wanted:getId())
end

macro(10, function()
  local wanted = TargetBot.isOff() and Ulvane.teamTarget() -- the targeting attacks it by itself
  if wanted and target() ~= wanted then attack(wanted) end
end)

-- Following

local function named(role, isOn) return isOn and config[role] ~= "" and config[role] end

local WHOM_TO_FOLLOW = {
  ["LEADER TARGET"] = function() return leaderTarget and leaderTarget:isPlayer() and leaderTarget:getName() end,
  ["SERVER LEADER TARGET"] = function() return named("serverLeader", serverTarget) and serverTarget:getName() end,
  ["SERVER LEADER"] = function() return named("serverLeader", true) end,
  ["LEADER"] = function()
    return named("sayLeader", config.onSayEnabled) or named("castLeader", config.onCastEnabled)
      or named("shootLeader", config.onShootEnabled)
  end,
}

local followedName
local lastSeen -- where the leader was, on this floor

local function noteLeader(position)
  if position.z == posz() then lastSeen = position end
end

-- He walks to her, or to where she was last seen, by clicks on the map, so that he is as fast as she.
local function followLeader(isInSight)
  local precision = isInSight and 1 or 0
  if distanceFromPlayer(lastSeen) > precision then
    autoWalk(lastSeen, FOLLOWS_WITHIN, {ignoreNonPathable = true, precision = precision})
  elseif not isInSight then
    lastSeen = nil
  end
end

macro(100, function()
  local whom = config.enabled and config.followLeaderEnabled and WHOM_TO_FOLLOW[config.follow]
  followedName = whom and whom()
  local leader = followedName and getCreatureByName(followedName)
  if leader then noteLeader(leader:getPosition()) end
  if not followedName or lastSeen and lastSeen.z ~= posz() then lastSeen = nil end
  if lastSeen and not isPlayerLeading() and not TargetBot.isActive() then followLeader(leader ~= nil) end
end)

onCreaturePositionChange(function(creature, position)
  if followedName and position and creature:getName():lower() == followedName:lower() then noteLeader(position) end
end)

-- Orders over the channel

onUseWith(function(_, id, thing)
  local position = id == SUDDEN_DEATH and thing and thing:getPosition()
  if position then Channel.send("useWith", position) end
end)

local function onOrder(topic, switch, carryOut)
  Channel.listen(topic, function(sender, message)
    if isInServerMode() and config[switch] and isLeader("serverLeader", sender) and sender:lower() ~= name():lower() then
      carryOut(message, sender)
    end
  end)
end

local function isPosition(message)
  for axis, most in pairs({x = 65535, y = 65535, z = 15}) do
    local value = type(message) == "table" and message[axis]
    if type(value) ~= "number" or value < 0 or value > most then return false end
  end
  return true
end

onOrder("trigger", "serverTriggers", function(message)
  if message == "start" then startCombo = true end
end)

-- Of several with that name, the leader fights the nearest one.
onOrder("target", "serverLeaderTarget", function(creatureName, sender)
  local leader, earlier, least = getCreatureByName(sender) or player, serverTarget, math.huge
  serverTarget, targetToldAt = nil, now
  for _, creature in ipairs(getSpectators()) do
    local distance = getDistanceBetween(creature:getPosition(), leader:getPosition())
    local isNearer = distance < least or distance == least and creature == earlier
    if creature:getName() == creatureName and isNearer then serverTarget, least = creature, distance end
  end
  local isFree = not target() or target() == earlier
  if serverTarget and isFree and target() ~= serverTarget then attack(serverTarget) end
end)

onOrder("useWith", "serverTriggers", function(position)
  local tile = isPosition(position) and g_world.getTile(position)
  if not tile then return end
  for _, creature in ipairs(tile:getCreatures()) do
    if isOnOurSide(creature) then return end
  end
  useItemOn(tile:getTopUseThing())
end)
