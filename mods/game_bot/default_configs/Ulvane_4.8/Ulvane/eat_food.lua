-- Keeps the character fed. The TargetBot eats from corpses by the same list.

local Forms = Ulvane.Forms

setDefaultTab("HP")
dofile("/Ulvane/parts/food_spell.lua")

UI.Label("Eatable items:")
Forms.itemList(storage, "foodItems")

-- A new character eats without being told.
if storage._macros["Eat Food"] == nil then storage._macros["Eat Food"] = true end
macro(15000, "Eat Food", function()
  local food = Ulvane.needsFood() and Carried.nextMeal()
  if food then use(findItem(food) or food) end
end)

UI.Separator()
