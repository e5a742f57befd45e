-- "Cast Food" without the rest of eat_food.lua. To have it, put it in that script's place in the loader's list.

setDefaultTab("HP")
dofile("/Ulvane/parts/food_spell.lua")
