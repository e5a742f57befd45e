-- When the bot's next spell, rune or potion can come: not while the game lets him wait, and after what the player does by
-- hand.

if Turns then return end
dofile("/first_aid.lua")
Turns = {}

local ATTACK_GROUP, HEALING_GROUP = 1, 2
local COOLDOWNS_TOLD_FROM = 960 -- the client's version
local OWN_TURN = 1200 -- ms for the player's hand, which may be refused and try again
local LONGEST_POTION_PAUSE = 1000 -- ms
local LONGEST_TURN = 2500 -- ms without a potion, for who taps a key in vain

local spellOf, healsCaster, canCast = FirstAid.spellOf, FirstAid.healsCaster, FirstAid.canCast
local screen, cooldowns = modules.game_interface, modules.game_cooldown

-- Cooldowns. In old games they are known from the words that were heard: a refused spell is not.

Turns.areCooldownsTold = g_session.getClientVersion() >= COOLDOWNS_TOLD_FROM

local readyAt, groupReadyAt = {}, {}  -- by the spells' words, and by the groups

onTalk(function(speaker, _, _, text)
  local spell = speaker == name() and spellOf(text)
  if not spell then return end
  readyAt[spell.words] = now + spell.exhaustion
  for group, pause in pairs(spell.group) do groupReadyAt[group] = now + pause end
end)

-- The time from which the words can be said again; 0 for unknown ones.
function Turns.readyAt(words)
  local spell = spellOf(words)
  return spell and readyAt[spell.words] or 0
end

-- The player's own spells

local function isInTurn(own, spell)
  if not own or not spell then return false end
  -- His own health goes before a friend's, and the bot's spell may heal more.
  if healsCaster(spell) and (own.parameter or healsCaster(own) and own.mana < spell.mana) then return false end
  if not canCast(own) or mana() < own.mana or now < (readyAt[own.words] or 0) then return false end
  for group in pairs(own.group) do
    if spell.group[group] then return true end
  end
  return false
end

-- The words for which he has just pressed a key, when they go before this spell of the bot's.
local function ownWordsBefore(spell)
  local own = now - screen.ownSpellAt < OWN_TURN and screen.ownSpell
  return own and isInTurn(spellOf(own), spell) and own or nil
end

local sayAtOnce = say
function say(words, ...)
  local own = not _isPlayerActing() and ownWordsBefore(spellOf(words)) -- else the words are his
  return sayAtOnce(own or words, ...)
end

-- His own runes, potions and tools

local function hasUsedByHand() return now - screen.ownToolAt < OWN_TURN and FirstAid.has(screen.ownTool) end
local function ownRune() return hasUsedByHand() and modules.gamelib.SpellRunesData[screen.ownTool] end

-- A game may allow one potion, rune or tool a second. His attack runes and mana potions do not hold back what heals him.
local function isToolFirst()
  local rune = ownRune()
  if rune then return not rune.group[ATTACK_GROUP] end
  return hasUsedByHand() and
    (table.contains(FirstAid.potions("health"), screen.ownTool) or not g_world.createItem(screen.ownTool):isStackable())
end

-- The bot's spells and runes

function Turns.isGroupCoolingDown(group)
  local own = ownRune()
  if own and own.group[group] then return true end
  if Turns.areCooldownsTold then return cooldowns.isGroupCooldownIconActive(group) end
  return now < (groupReadyAt[group] or 0)
end

-- Whether a spell, given by its row of the client's table, or one of its groups is cooling down.
function Turns.isCoolingDown(spell)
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

local ATTACK_RUNE = {words = "", group = {[ATTACK_GROUP] = 0}}

function Turns.isRuneReady()
  return not Turns.isGroupCoolingDown(ATTACK_GROUP) and not ownWordsBefore(ATTACK_RUNE)
end

-- The bot's potions

local refusedAt = 0
onTextMessage(function(_, text)
  if text:lower():find("exhausted", 1, true) then refusedAt = now end
end)

Turns.toolTill = 0 -- until then, a tool of the route has its turn

-- The milliseconds from the potion that was drunk at that time to the next one; endless while it is not the bot's turn,
-- and on a line that stands. Until the game has answered, a wound looks as it did before the first.
function Turns.potionPause(usedAt)
  if now <= Turns.toolTill or now - usedAt < LONGEST_TURN and isToolFirst() then return math.huge end
  local lag = g_session.getPing()
  if lag and not g_session.isConnectionSound() then return math.huge end
  -- While the player uses runes of his own, the refusal may be theirs.
  local isRefused = refusedAt >= usedAt + (lag or 0) and now - screen.ownToolAt > OWN_TURN
  return isRefused and 100 or math.min(200 + (lag or 0), LONGEST_POTION_PAUSE)
end
