-- Which tools a character is offered depends on his vocation.

dofile("/first_aid.lua")
local PALADINS = {[2] = true, [12] = true}

Ulvane.isMelee = FirstAid.isMelee
function Ulvane.isPaladin() return PALADINS[voc()] == true end
