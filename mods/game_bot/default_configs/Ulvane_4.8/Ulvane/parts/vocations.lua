-- Which tools a character is offered depends on his vocation. Each vocation has a second number for its promotion.

local MELEE = {[1] = true, [11] = true, [5] = true, [15] = true} -- knights and monks
local PALADINS = {[2] = true, [12] = true}

function Ulvane.isMelee() return MELEE[voc()] == true end
function Ulvane.isPaladin() return PALADINS[voc()] == true end
