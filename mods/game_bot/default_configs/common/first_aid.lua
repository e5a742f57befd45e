-- With what a character heals himself before his player has chosen anything.

local HEALING_GROUP = 2

FirstAid = {potion = 266}

local spells = modules.gamelib.SpellInfo.Default
local costs = {}
for _, spell in pairs(spells) do costs[spell.words] = spell.mana end

-- The first healing spell that the character can cast, or nil.
function FirstAid.findSpell()
  local vocation, best = modules.game_actionbar.translateVocation(voc()), nil
  for _, spell in pairs(spells) do
    local isFitting = spell.words:starts("exura") and spell.group[HEALING_GROUP] and not spell.parameter and
                      spell.level <= level() and table.contains(spell.vocations, vocation)
    if isFitting and (not best or spell.level < best.level) then best = spell end
  end
  return best
end

function FirstAid.isSpell(words) return costs[words:match('^[^"]*'):trim():lower()] ~= nil end

-- False for a spell that costs more mana than he has. Of unknown words nobody can say.
function FirstAid.canPay(words) return mana() >= (costs[tostring(words):lower()] or 0) end
