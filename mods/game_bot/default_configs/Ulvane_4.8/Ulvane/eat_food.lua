-- Keeps the character fed. The TargetBot eats from corpses by the same list.

local Forms, Bags = Ulvane.Forms, Ulvane.Bags

local DEFAULT_FOOD = {3582, 3577, 3585}

setDefaultTab("HP")
dofile("/Ulvane/parts/food_spell.lua")

if type(storage.foodItems) ~= "table" then storage.foodItems = DEFAULT_FOOD end
UI.Label("Eatable items:")
Forms.itemList(storage, "foodItems")

-- A new character eats without being told.
if storage._macros["Eat Food"] == nil then storage._macros["Eat Food"] = true end
macro(15000, "Eat Food", function()
  local foods = storage.foodItems
  if not (Ulvane.needsFood() and foods[1]) then return end
  local food = Bags.findItem(Bags.idSet(foods))
  if food then return use(food) end
  -- It may lie in a closed bag.
  local guess = foods[math.random(#foods)]
  use(type(guess) == "table" and guess.id or guess)
end)

UI.Separator()
