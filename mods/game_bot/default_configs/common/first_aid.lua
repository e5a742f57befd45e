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

local HEALING_GROUP = 2

FirstAid = {potion = 266, manaPotion = 268}
-- The weakest first.
local POTIONS = {
  health = {FirstAid.potion, 7642, 236, 23374, 239, 7643, 23375},
  mana = {FirstAid.manaPotion, 7642, 237, 23374, 238, 23373},
}

local spells = {}  -- by their words
FirstAid.spells = spells
for _, spell in pairs(modules.gamelib.SpellInfo.Default) do spells[spell.words] = spell end

function FirstAid.healsCaster(spell)
  return spell.words:starts("exura") and spell.group[HEALING_GROUP] and not spell.parameter
end

-- A promoted vocation has 10 more.
local function basicVocation() return voc() % 10 end

local function isOfVocation(spell)
  return table.contains(spell.vocations, modules.game_actionbar.translateVocation(voc()))
end

local MELEE = {[1] = true, [5] = true} -- knights and monks
function FirstAid.isMelee() return MELEE[basicVocation()] == true end

function FirstAid.canCast(spell) return spell.level <= level() and isOfVocation(spell) end

-- The healing spell that his vocation learns first. He may not know it yet.
function FirstAid.firstSpell()
  local first
  for _, spell in pairs(spells) do
    if FirstAid.healsCaster(spell) and isOfVocation(spell) and (not first or spell.level < first.level) then first = spell end
  end
  return first or spells.exura
end

-- The first healing spell that the character can cast, or nil.
function FirstAid.findSpell()
  local spell = FirstAid.firstSpell()
  return FirstAid.canCast(spell) and spell or nil
end

-- The rule may be another character's, from when they shared them. One who cannot cast its healing spell says his own
-- first one, and nothing (nil) before he knows that.
function FirstAid.wordsFor(words)
  local spell = spells[words:lower()]
  if not spell or not FirstAid.healsCaster(spell) or FirstAid.canCast(spell) then return words end
  if voc() ~= 0 and not isOfVocation(FirstAid.firstSpell()) then return words end  -- a server's own vocation
  local own = FirstAid.findSpell()
  return own and own.words
end

-- Whether he has one of these potions or runes, and the level that it needs.
function FirstAid.has(id)
  return Carried.has(id) and g_world.createItem(id):getMarketData().requiredLevel <= level()
end

local function isForVocation(market)
  local number = basicVocation()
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

-- With or without a name behind the words.
function FirstAid.spellOf(words) return spells[words:match('^[^"]*'):trim():lower()] end

function FirstAid.isSpell(words) return FirstAid.spellOf(words) ~= nil end

-- False for one that he cannot cast. Of a server's own vocations nobody can say.
function FirstAid.mayKnow(words)
  local spell = spells[words:lower()]
  return not spell or FirstAid.canCast(spell) or not isOfVocation(FirstAid.firstSpell())
end

-- False for a spell that costs more mana than he has. Of unknown words nobody can say.
function FirstAid.canPay(words)
  local spell = spells[words:lower()]
  return not spell or mana() >= spell.mana
end

-- False for a spell whose range is shorter.
function FirstAid.reaches(words, squares)
  local spell = spells[words:lower()]
  return not spell or spell.range <= 0 or squares <= spell.range
end
