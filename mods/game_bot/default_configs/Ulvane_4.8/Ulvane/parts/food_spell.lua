-- The switch "Cast Food" of those who can make their own, for eat_food.lua and cast_food.lua.

local FOOD_SPELL, SPELL_PAUSE = "exevo pan", 5000
local SPELL_MADE_FOOD = {3607, 3585, 3592, 3600, 3601}
local HUNGRY_AT = 400 -- seconds of regeneration that are left

function Ulvane.needsFood() return player:getRegenerationTime() <= HUNGRY_AT end

if Ulvane.isMelee() or Ulvane.castFood then return end

if type(storage.foodItems) == "table" then
  local listed = Ulvane.Bags.idSet(storage.foodItems)
  for _, id in ipairs(SPELL_MADE_FOOD) do
    if not listed[id] then table.insert(storage.foodItems, {id = id, count = 1}) end
  end
end

Ulvane.castFood = macro(500, "Cast Food", function()
  if Ulvane.needsFood() and not Carried.firstOf(storage.foodItems) and canCast(FOOD_SPELL) then
    cast(FOOD_SPELL, SPELL_PAUSE)
  end
end)
