-- With what a character heals himself before his player has chosen anything, and what he can use at all.

if FirstAid then return end
dofile("/carried.lua")

-- The dead do nothing. A game that still listened to them would let them drink and eat all that they have.
local function whileAlive(act)
  return function(...)
    if hp() > 0 then return act(...) end
  end
end
say, use, useWith, useRune = whileAlive(say), whileAlive(use), whileAlive(useWith), whileAlive(useRune)

local ATTACK_GROUP, HEALING_GROUP = 1, 2
local COOLDOWNS_TOLD_FROM = 960 -- the client's version
local LONGEST_POTION_PAUSE = 1000 -- ms

FirstAid = {potion = 266, manaPotion = 268}
-- The weakest first.
local POTIONS = {
  health = {FirstAid.potion, 7642, 236, 23374, 239, 7643, 23375},
  mana = {FirstAid.manaPotion, 7642, 237, 23374, 238, 23373},
}

local spells = {}  -- by their words
for _, spell in pairs(modules.gamelib.SpellInfo.Default) do spells[spell.words] = spell end

local function healsCaster(spell)
  return spell.words:starts("exura") and spell.group[HEALING_GROUP] and not spell.parameter
end

local function isOfVocation(spell)
  return table.contains(spell.vocations, modules.game_actionbar.translateVocation(voc()))
end

local function canCast(spell) return spell.level <= level() and isOfVocation(spell) end

-- The healing spell that his vocation learns first. He may not know it yet.
function FirstAid.firstSpell()
  local first
  for _, spell in pairs(spells) do
    if healsCaster(spell) and isOfVocation(spell) and (not first or spell.level < first.level) then first = spell end
  end
  return first or spells.exura
end

-- The first healing spell that the character can cast, or nil.
function FirstAid.findSpell()
  local spell = FirstAid.firstSpell()
  return canCast(spell) and spell or nil
end

-- The rule may be another character's, from when they shared them. One who cannot cast its healing spell says his own
-- first one, and nothing (nil) before he knows that.
function FirstAid.wordsFor(words)
  local spell = spells[words:lower()]
  if not spell or not healsCaster(spell) or canCast(spell) then return words end
  if voc() ~= 0 and not isOfVocation(FirstAid.firstSpell()) then return words end  -- a server's own vocation
  local own = FirstAid.findSpell()
  return own and own.words
end

-- Whether he has one of these potions or runes, and the level that it needs.
function FirstAid.has(id)
  return Carried.has(id) and g_world.createItem(id):getMarketData().requiredLevel <= level()
end

local function isForVocation(market)
  local number = voc() % 10  -- a promoted one has 10 more
  if market.restrictVocation == 0 then return true end
  return number > 0 and math.floor(market.restrictVocation / 2 ^ (number - 1)) % 2 == 1
end

-- The potions for "health" or "mana" that he may drink.
function FirstAid.potions(need)
  local allowed = {}
  for _, id in ipairs(POTIONS[need]) do
    local kind = g_world.createItem(id)  -- none where the game's files lack it
    local market = kind and kind:getMarketData()
    if market and market.requiredLevel <= level() and isForVocation(market) then table.insert(allowed, id) end
  end
  return allowed
end

-- For one who has none of what a rule names: the strongest potion for "health" or "mana" that he has and may drink.
-- Where the game's files do not tell who may, it is the weakest. Those with rules of their own, by ids, are kept for them.
function FirstAid.potionFor(need, hasRule)
  local best
  for _, id in ipairs(FirstAid.potions(need)) do
    local isFree = not (hasRule and hasRule[id]) and Carried.has(id)
    if isFree and (not best or g_world.createItem(id):getMarketData().name ~= "") then best = id end
  end
  return best
end

-- Whether the client knows these words as a spell with which a character heals himself.
function FirstAid.isHealing(words)
  local spell = spells[words:lower()]
  return spell ~= nil and healsCaster(spell)
end

-- With or without a name behind the words.
local function spellOf(words) return spells[words:match('^[^"]*'):trim():lower()] end

function FirstAid.isSpell(words) return spellOf(words) ~= nil end

-- False for a spell that costs more mana than he has. Of unknown words nobody can say.
function FirstAid.canPay(words)
  local spell = spells[words:lower()]
  return not spell or mana() >= spell.mana
end

local readyAt = {}  -- by the spells: a refused one is not heard, and does not count
local coolsTill = {}  -- by the words and groups, in old games, which do not tell

onTalk(function(speaker, _, _, text)
  local spell = speaker == name() and spellOf(text)
  if not spell then return end
  readyAt[spell] = now + spell.exhaustion
  if g_session.getClientVersion() >= COOLDOWNS_TOLD_FROM then return end
  coolsTill[spell.words] = readyAt[spell]
  for group, pause in pairs(spell.group) do coolsTill[group] = now + pause end
end)

-- The time from which the words can be said again; 0 for unknown ones.
function FirstAid.readyAt(words) return readyAt[spellOf(words)] or 0 end

-- The spell for which the player has just pressed a key goes before the bot's of the same group, which would take its turn.
local OWN_TURN = 1200 -- ms

local function isInTurn(own, spell)
  if not own or not spell then return false end
  -- His own health goes before a friend's, and the bot's spell may heal more.
  if healsCaster(spell) and (own.parameter or healsCaster(own) and own.mana < spell.mana) then return false end
  if not canCast(own) or mana() < own.mana or now < (readyAt[own] or 0) then return false end
  for group in pairs(own.group) do
    if spell.group[group] then return true end
  end
  return false
end

-- The player's own words, when they go before this spell of the bot's.
local function ownSpellFor(spell)
  local screen = modules.game_interface
  local own = now - screen.ownSpellAt < OWN_TURN and screen.ownSpell
  return own and isInTurn(spellOf(own), spell) and own or nil
end

local sayAtOnce = say
function say(words, ...) return sayAtOnce(ownSpellFor(spellOf(words)) or words, ...) end

-- False for a spell whose range is shorter.
function FirstAid.reaches(words, squares)
  local spell = spells[words:lower()]
  return not spell or spell.range <= 0 or squares <= spell.range
end

-- What the player uses by hand may be refused, and then he tries again.
local function hasUsedByHand()
  local screen = modules.game_interface
  return now - screen.ownToolAt < OWN_TURN and FirstAid.has(screen.ownTool)
end

local function ownRune()
  return hasUsedByHand() and modules.gamelib.SpellRunesData[modules.game_interface.ownTool]
end

function FirstAid.isGroupCoolingDown(group)
  local own = ownRune()
  return own and own.group[group] ~= nil or now < (coolsTill[group] or 0) or modules.game_cooldown.isGroupCooldownIconActive(group)
end

-- Whether an attack rune would be thrown now, and would not take the turn of the player's own spell.
function FirstAid.mayThrowRune()
  return not FirstAid.isGroupCoolingDown(ATTACK_GROUP) and not ownSpellFor({words = "", group = {[ATTACK_GROUP] = 0}})
end

-- Whether a spell, given by its row of the client's table, or one of its groups is cooling down.
function FirstAid.isCoolingDown(spell)
  if now < (coolsTill[spell.words] or 0) or modules.game_cooldown.isCooldownIconActive(spell.id) then return true end
  for group in pairs(spell.group or {}) do
    if FirstAid.isGroupCoolingDown(group) then return true end
  end
  return false
end

function FirstAid.isReady(words)
  local spell = spells[words:lower()]
  -- Each try would hold back other spells. Of a server's own vocations nobody can say.
  if spell and not canCast(spell) and isOfVocation(FirstAid.firstSpell()) then return false end
  return FirstAid.canPay(words) and not (spell and FirstAid.isCoolingDown(spell))
end

local function healsByHand()
  local rune = ownRune()
  return rune and rune.group[HEALING_GROUP] or
    hasUsedByHand() and table.contains(FirstAid.potions("health"), modules.game_interface.ownTool)
end

local refusedAt = 0
onTextMessage(function(_, text)
  if text:lower():find("exhausted", 1, true) then refusedAt = now end
end)

-- The milliseconds from one potion to the next. Until the game has answered, a wound looks as it did before the first.
-- Endless on a line that stands, where more would be wasted, and as long as a tool of the route or what the player heals
-- himself with by hand has its turn.
FirstAid.restTill = 0
function FirstAid.potionPause(usedAt)
  if now <= FirstAid.restTill or healsByHand() then return math.huge end
  local lag = g_session.getPing()
  if lag and not g_session.isConnectionSound() then return math.huge end
  -- While the player uses runes of his own, the refusal may be theirs.
  local isRefused = usedAt and refusedAt >= usedAt + (lag or 0) and now - modules.game_interface.ownToolAt > OWN_TURN
  if isRefused then return 100 end
  return math.min(200 + (lag or 0), LONGEST_POTION_PAUSE)
end
