-- The gear that a server can show on a figure, by the ids that it uses:
--
--     PaperdollManager.register(id, name, look type, config)
--
-- Offsets count in sprite pixels, to the right and down. A config may have
--
--     addon, onlyAddon, priority (the lowest is drawn first), speed, shader, opacity, sizeFactor, drawOnUI
--     color, headColor, bodyColor, legsColor, feetColor
--     offset = {x, y, on top}, onTop, dirOffset = {[North] = {x, y, on top} or {true}, ...}
--     showOnMount, useMountPattern, mountOffset, mountDirOffset
--     onAttach, onDetach = function(paperdoll, creature, the hook that an override has replaced)
--
-- The scripts in configs/ change these for the wearers of one look.

local register = PaperdollManager.register
local BEHIND = {0, 0, false}

register(1, "Helmet", 600, {
  priority = 3,
  addon = 1,
  onlyAddon = true,
  onAttach = function(_, creature) pdebug(creature:getName() .. " puts on a helmet.") end,
  onDetach = function(_, creature) pdebug(creature:getName() .. " takes off a helmet.") end,
})

register(2, "Sword", 600, {
  priority = 4,
  addon = 2,
  onlyAddon = true,
  dirOffset = {[North] = BEHIND, [West] = BEHIND},
  mountDirOffset = {[North] = BEHIND, [West] = BEHIND},
})

register(3, "Shield", 601, {
  priority = 5,
  addon = 1,
  onlyAddon = true,
  dirOffset = {[North] = BEHIND, [East] = BEHIND},
  mountDirOffset = {[North] = BEHIND, [East] = BEHIND},
})

register(4, "Armour", 602, {priority = 1, addon = 1, onlyAddon = true})

register(5, "Backpack", 603, {priority = 2, addon = 1, onlyAddon = true, color = 94})
