-- When the bot's next spell, rune or potion can come. It waits while the game makes it wait. For a second after the
-- player has asked for one himself, it only heals him. `isPlayersTurn` gives what he has asked for within that second, by
-- its words or its item's id: a "spell", a "rune", or a "potion" that he drinks. A heal for which he has asked while the
-- game makes him wait is the next one.

if Turns then return end
dofile("/first_aid.lua")
Turns = {}

local ATTACK_GROUP, HEALING_GROUP = 1, 2
local COOLDOWNS_TOLD_FROM = 960 -- the client's version
local LONGEST_PAUSE = 1000 -- ms

local cooldowns = modules.game_cooldown

-- Spells. In old games their cooldowns are known from the words that were heard: a refused spell is not. A healing rune
-- is refused while healing cools down, and else makes him wait.

Turns.areCooldownsTold = g_session.getClientVersion() >= COOLDOWNS_TOLD_FROM

local readyAt, groupReadyAt = {}, {}  -- by the spells' words, and by the groups

onTalk(function(speaker, _, _, text)
  local spell = speaker == name() and FirstAid.spellOf(text)
  if not spell then return end
  readyAt[spell.words] = now + spell.exhaustion
  for group, pause in pairs(spell.group) do groupReadyAt[group] = now + pause end
end)

function Turns.isGroupCoolingDown(group)
  if Turns.areCooldownsTold then return cooldowns.isGroupCooldownIconActive(group) end
  return now < (groupReadyAt[group] or 0)
end

onUseWith(function(_, id) -- `onPlayersHeal` has been told of his rune before
  local rune = modules.gamelib.SpellRunesData[id]
  local pause = rune and rune.group[HEALING_GROUP]
  if pause and not Turns.isGroupCoolingDown(HEALING_GROUP) then groupReadyAt[HEALING_GROUP] = now + pause end
end)

-- Whether its own cooldown runs, whatever its groups do.
local function isPausing(spell)
  if Turns.areCooldownsTold then return cooldowns.isCooldownIconActive(spell.id) end
  return now < (readyAt[spell.words] or 0)
end

-- The player's own heal

local refusedHeal    -- the words or the rune's id of one that came too early
local answeredAt = 0 -- until then, the game may not have answered the heal that was said for him

onPlayersHeal(function(heal) refusedHeal = Turns.isGroupCoolingDown(HEALING_GROUP) and heal or nil end)

local function isRefusedHealNext()
  if type(refusedHeal) == "number" then return FirstAid.has(refusedHeal) end
  local spell = FirstAid.spells[refusedHeal]
  return spell and FirstAid.mayKnow(refusedHeal) and FirstAid.canPay(refusedHeal) and not isPausing(spell)
end

-- Until the game has answered, a wound looks as it did before.
local function answerTime() return math.min(200 + (g_session.getPing() or 0), LONGEST_PAUSE) end

macro(50, function()
  if not refusedHeal or Turns.isGroupCoolingDown(HEALING_GROUP) then return end
  local heal = hp() < maxhp() and isRefusedHealNext() and refusedHeal
  refusedHeal = nil
  if not heal then return end
  answeredAt = now + answerTime()
  if type(heal) == "number" then useWith(heal, player) else say(heal) end
end)

-- Whether a spell, given by its row of the client's table, has to wait.
function Turns.isCoolingDown(spell)
  if now < answeredAt or isRefusedHealNext() or isPausing(spell) then return true end
  if isPlayersTurn("spell") and not (spell.words and FirstAid.healsCaster(spell)) then return true end
  for group in pairs(spell.group or {}) do
    if Turns.isGroupCoolingDown(group) then return true end
  end
  return false
end

-- Each try of one that he cannot cast would hold back others.
function Turns.isReady(words)
  if not FirstAid.mayKnow(words) or not FirstAid.canPay(words) then return false end
  local spell = FirstAid.spells[words:lower()]
  return not (spell and Turns.isCoolingDown(spell))
end

-- Runes and potions

function Turns.isRuneReady()
  return not (Turns.isGroupCoolingDown(ATTACK_GROUP) or isPlayersTurn("rune"))
end

-- Whether the bot leaves potions for "health" or "mana" to the player, who has just asked for one that he has. His own
-- mana potion does not keep it from healing him.
function Turns.isPlayersPotion(need)
  local id = isPlayersTurn("potion")
  return id and FirstAid.has(id) and (need == "mana" or table.contains(FirstAid.potions("health"), id))
end

Turns.toolTill = 0 -- until then, a tool of the route has its turn

-- The milliseconds between two potions; endless on a line that stands.
function Turns.potionPause()
  local isStanding = g_session.getPing() and not g_session.isConnectionSound()
  return (now <= Turns.toolTill or isStanding) and math.huge or answerTime()
end
