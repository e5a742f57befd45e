-- Whoever holds an item, a creature or a square, such as what lies under the mouse, may ask each of them what it is.
-- These are the questions that they do not answer by themselves.

local function deny(class, questions)
  for _, question in ipairs(questions) do
    class[question] = function() return false end
  end
end

-- All creatures are of one class; isPlayer and isMonster tell them apart.
Player, Monster = Creature, Creature

deny(Creature, {"isEffect", "isMissile"})
deny(Item, {"isEffect", "isMissile", "isPlayer", "isLocalPlayer", "isNpc", "isMonster"})
deny(Tile, {"isEffect", "isMissile", "isPlayer", "isLocalPlayer", "isNpc", "isMonster", "isCreature", "isItem",
            "isContainer"})
