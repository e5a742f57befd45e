-- ComboBot: strikes when the leader does, attacks his target and follows him, by sight or over the team's channel.

local Forms, Channel = Ulvane.Forms, Ulvane.Channel

local SUDDEN_DEATH = 3155
local ANNOUNCES_EVERY = 500 -- ms between two announcements of the target
local FOLLOWS_WITHIN = 20 -- squares
local WAITS_WITHIN = 5 -- squares, when there is no room beside her
local TRADES_WITHIN = 3 -- squares that she may go while he talks with a trader
local LONGEST_DETOUR = 2 -- squares, to where he waits
local LONGEST_ASKED_STEP = 1000 -- ms after he was sent somewhere; a later one is the player's own
local LOOTS_FOR = 5000 -- ms after such a step, while the leader stands
local ARRIVES_WITHIN = 1000 -- ms after such a step, when she goes on
local LEADER_APPEARS_WITHIN = 1000 -- ms after he has used a passage, until she is seen on the other floor
local LONGEST_STEP = 2000 -- ms from his last try to enter a passage until he is on the other floor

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
local tradeSquare -- where the leader stood when he opened a trader's window
local trail -- begins at `square`, where the leader was last seen on this floor; nil when it leads nowhere
local triedPassageAt = 0

local function noteLeader(position)
  if position.z == posz() then trail = {square = position, waitsTill = 0} end
end

-- Stairs, a ladder or a grate.
local function passageAt(square)
  for _, position in ipairs({square, _passageBeside(square)}) do
    local tile = g_world.getTile(position)
    if tile and tile:hasFloorChange() then return position end
  end
end

-- Steps that neither ComboBot nor the targeting has asked for are the player's own.
local askedAt, ownStepAt, leadersStepAt = 0, 0, 0
local function isSteered()
  return not TargetBot.isActive() and now - modules.game_interface.lastManualWalk < LONGEST_ASKED_STEP
end
onPlayerPositionChange(function()
  if not TargetBot.isActive() and (isSteered() or now - askedAt > LONGEST_ASKED_STEP) then ownStepAt = now end
end)
local function isLeftAlone() return now - ownStepAt < (leadersStepAt > ownStepAt and ARRIVES_WITHIN or LOOTS_FOR) end

-- By clicks on the map, so that he is as fast as she.
local function walkTo(square, precision)
  if distanceFromPlayer(square) <= precision or isSteered() or isLeftAlone() then return end
  if CaveBot.isTradingWithPlayer() then return end
  TargetBot.beforeStep()
  askedAt = now
  local function walk(ignoreCreatures)
    local way = {ignoreNonPathable = true, precision = precision, ignoreCreatures = ignoreCreatures}
    return autoWalk(square, FOLLOWS_WITHIN, way)
  end
  -- In a passage, the friends who stand in the way go on, too.
  if not walk() then walk(true) end
end

-- Only one can pass there, as in a doorway.
local function isNarrow(x, y)
  local function isFree(dx, dy)
    local tile = g_world.getTile({x = x + dx, y = y + dy, z = posz()})
    return tile and tile:isWalkable(true)
  end
  return isFree(0, 0) and not ((isFree(-1, 0) or isFree(1, 0)) and (isFree(0, -1) or isFree(0, 1)))
end

-- Whoever stands there bars nobody's way.
local function isAside(square)
  for _, offset in ipairs({{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}}) do
    if isNarrow(square.x + offset[1], square.y + offset[2]) then return false end
  end
  return true
end

-- In her sight, so that they can heal each other, and on his side of a passage.
local function isForWaiting(square, leader)
  return isAside(square) and g_world.isSightClear(square, leader)
    and findPath(pos(), square, distanceFromPlayer(leader) + LONGEST_DETOUR)
end

-- Beside her, or else as near as he can stand without being in her way.
local function stayWith(leader)
  -- A step would end his talk with a trader. That window also stays open when he is done, so he follows when she goes on.
  if tradeSquare and getDistanceBetween(tradeSquare, leader) <= TRADES_WITHIN then return end
  if distanceFromPlayer(leader) <= 1 and isAside(pos()) then return end
  local square = TargetBot.Moves.squareAround(leader, 1, WAITS_WITHIN, {}, isForWaiting)
  if square then walkTo(square, 0) else walkTo(leader, 1) end
end

-- Some passages take him along when he steps on them, others when he uses them.
local function followTrail()
  local passage = passageAt(trail.square)
  local goal, precision = passage or trail.square, passage and 0 or 1
  local isThere = distanceFromPlayer(goal) <= precision
  if isThere and (not passage or trail.isUsed) then
    trail = nil
    return
  end
  if passage then triedPassageAt = now end
  if not isThere then return walkTo(goal, precision) end
  trail.isUsed, trail.waitsTill = true, now + LEADER_APPEARS_WITHIN
  use(g_world.getTile(passage):getTopUseThing())
end

-- The leader may have come back while he went after her. Then he goes back, too, but only once.
local function followBack()
  local mayGoBack = now - triedPassageAt < LONGEST_STEP and not trail.isWayBack
  trail = mayGoBack and {square = pos(), isWayBack = true, waitsTill = now + LEADER_APPEARS_WITHIN} or nil
end

local function isLooting() return TargetBot.isActive() and TargetBot.Looting.getStatus() == "Looting" end

macro(100, function()
  local whom = config.enabled and config.followLeaderEnabled and WHOM_TO_FOLLOW[config.follow]
  followedName = whom and whom()
  local followed = followedName and getCreatureByName(followedName)
  if followed then noteLeader(followed:getPosition()) end
  if not followedName then trail = nil end
  if trail and trail.square.z ~= posz() then followBack() end
  if not trail then return end
  tradeSquare = NPC.isTrading() and (tradeSquare or trail.square) or nil
  if followed then
    if not TargetBot.isActive() then stayWith(trail.square) end
  elseif now >= trail.waitsTill and not isLooting() then
    followTrail()
  end
end)

onCreaturePositionChange(function(creature, position)
  if not position or not followedName or creature:getName():lower() ~= followedName:lower() then return end
  noteLeader(position)
  leadersStepAt = now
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
