-- The first list of food, and the switch "Cast Food" of those who can make their own: for eat_food.lua and cast_food.lua.

local FOOD_SPELL, SPELL_PAUSE = "exevo pan", 5000
local FIRST_FOOD = {3582, 3577, 3585, 3607, 3592, 3600, 3601}
local MADE_BY_SPELL = {3585, 3607, 3592, 3600, 3601}
local HUNGRY_AT = 400 -- seconds of regeneration that are left

function Ulvane.needsFood() return player:getRegenerationTime() <= HUNGRY_AT end

if type(storage.foodItems) ~= "table" then storage.foodItems = FIRST_FOOD end

if Ulvane.isMelee() or Ulvane.castFood then return end

Ulvane.castFood = macro(500, "Cast Food", function()
  local hasFood = Carried.firstOf(storage.foodItems) or Carried.firstOf(MADE_BY_SPELL)
  if Ulvane.needsFood() and not hasFood and canCast(FOOD_SPELL) then cast(FOOD_SPELL, SPELL_PAUSE) end
end)
