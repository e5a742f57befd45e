-- Keeps the character fed. The TargetBot eats from corpses by the same list.

local Forms = Ulvane.Forms

local DEFAULT_FOOD = {3582, 3577, 3585}

setDefaultTab("HP")
dofile("/Ulvane/parts/food_spell.lua")

if type(storage.foodItems) ~= "table" then storage.foodItems = DEFAULT_FOOD end
UI.Label("Eatable items:")
Forms.itemList(storage, "foodItems")

-- A new character eats without being told.
if storage._macros["Eat Food"] == nil then storage._macros["Eat Food"] = true end
macro(15000, "Eat Food", function()
  local food = Ulvane.needsFood() and Carried.nextMeal()
  if food then use(findItem(food) or food) end
end)

UI.Separator()
