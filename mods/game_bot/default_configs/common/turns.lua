-- When the bot's next spell, rune or potion can come. It waits while the game makes it wait. For a second after the
-- player has asked for one himself, it only heals him; and if he has asked for a heal that the game can give him, it
-- leaves that kind of heal to him, too. `isPlayersTurn` gives what he has asked for within that second, by its words or
-- its item's id: a "heal" (a spell or rune), any other "spell" or "rune", a "potion" or a "tool".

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

-- Whether its own cooldown runs, whatever its groups do.
local function isPausing(spell)
  if Turns.areCooldownsTold then return cooldowns.isCooldownIconActive(spell.id) end
  return now < (readyAt[spell.words] or 0)
end

local function isPlayersHeal()
  local asked = isPlayersTurn("heal")
  if type(asked) == "number" then return FirstAid.has(asked) end
  local spell = FirstAid.spells[asked]
  return spell and FirstAid.mayKnow(spell.words) and FirstAid.canPay(spell.words) and not isPausing(spell)
end

-- Whether a spell, given by its row of the client's table, has to wait.
function Turns.isCoolingDown(spell)
  if isPlayersHeal() or isPausing(spell) then return true end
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
  return not (Turns.isGroupCoolingDown(ATTACK_GROUP) or isPlayersTurn("rune") or isPlayersHeal())
end

-- Whether the bot leaves potions for "health" or "mana" to the player, who has just asked for one that he has. His own
-- mana potion does not keep it from healing him.
function Turns.isPlayersPotion(need)
  local id = isPlayersTurn("potion")
  return id and FirstAid.has(id) and (need == "mana" or table.contains(FirstAid.potions("health"), id))
end

Turns.toolTill = 0 -- until then, a tool of the route has its turn

-- The milliseconds between two potions; endless on a line that stands. Until the game has answered, a wound looks as it did
-- before the first.
function Turns.potionPause()
  local lag = g_session.getPing()
  if now <= Turns.toolTill or lag and not g_session.isConnectionSound() then return math.huge end
  return math.min(200 + (lag or 0), LONGEST_POTION_PAUSE)
end
