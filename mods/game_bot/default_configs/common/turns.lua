-- When the bot's next spell, rune or potion can come: not while the game lets him wait, and for a second after the player
-- has used one himself, only to heal him. `isPlayersTurn` tells of that second, for a "spell", "rune", "potion" or "tool".

if Turns then return end
dofile("/first_aid.lua")
Turns = {}

local ATTACK_GROUP = 1
local COOLDOWNS_TOLD_FROM = 960 -- the client's version
local LONGEST_POTION_PAUSE = 1000 -- ms

local cooldowns = modules.game_cooldown

-- Spells. In old games their cooldowns are known from the words that were heard: a refused spell is not.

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

-- Whether a spell, given by its row of the client's table, has to wait.
function Turns.isCoolingDown(spell)
  if isPlayersTurn("spell") and not (spell.words and FirstAid.healsCaster(spell)) then return true end
  if Turns.areCooldownsTold and cooldowns.isCooldownIconActive(spell.id) then return true end
  if not Turns.areCooldownsTold and now < (readyAt[spell.words] or 0) then return true end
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

function Turns.isRuneReady() return not Turns.isGroupCoolingDown(ATTACK_GROUP) and not isPlayersTurn("rune") end

Turns.toolTill = 0 -- until then, a tool of the route has its turn

-- The milliseconds between two potions; endless on a line that stands. Until the game has answered, a wound looks as it did
-- before the first.
function Turns.potionPause()
  local lag = g_session.getPing()
  if now <= Turns.toolTill or lag and not g_session.isConnectionSound() then return math.huge end
  return math.min(200 + (lag or 0), LONGEST_POTION_PAUSE)
end
