-- With what a character heals himself before his player has chosen anything.

local HEALING_GROUP = 2

FirstAid = {potion = 266, manaPotion = 268}

local spells = {}  -- by their words
for _, spell in pairs(modules.gamelib.SpellInfo.Default) do spells[spell.words] = spell end

local function healsCaster(spell)
  return spell.words:starts("exura") and spell.group[HEALING_GROUP] and not spell.parameter
end

local function canLearn(spell)
  return spell.level <= level() and table.contains(spell.vocations, modules.game_actionbar.translateVocation(voc()))
end

-- The first healing spell that the character can cast, or nil.
function FirstAid.findSpell()
  local best
  for _, spell in pairs(spells) do
    if healsCaster(spell) and canLearn(spell) and (not best or spell.level < best.level) then best = spell end
  end
  return best
end

-- All characters share the heal rules. One who cannot cast the healing spell of a rule says his own first one.
function FirstAid.wordsFor(words)
  local spell = spells[words:lower()]
  local own = spell and healsCaster(spell) and not canLearn(spell) and FirstAid.findSpell()
  return own and own.words or words
end

-- Whether the client knows these words as a spell with which a character heals himself.
function FirstAid.isHealing(words)
  local spell = spells[words:lower()]
  return spell ~= nil and healsCaster(spell)
end

function FirstAid.isSpell(words) return spells[words:match('^[^"]*'):trim():lower()] ~= nil end

-- False for a spell that costs more mana than he has. Of unknown words nobody can say.
function FirstAid.canPay(words)
  local spell = spells[words:lower()]
  return not spell or mana() >= spell.mana
end
