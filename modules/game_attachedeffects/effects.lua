-- The effects that a server can attach, by the ids that it uses:
--
--     AttachedEffectManager.register(id, name, thing id or picture, category, config)
--
-- Offsets and sizes count in sprite pixels, to the right and down; times in milliseconds. A config may have
--
--     speed, shader, opacity, light = {color, intensity}, size = {width, height}, drawOrder
--     offset = {x, y, on top}, onTop, dirOffset = {[North] = {x, y, on top} or {true}, ...}
--     bounce, pulse = {lowest, height, time}, fade = {from, to, time} in percent
--     duration, loop, permanent, followOwner, drawOnUI, hideOwner, transform, disableWalkAnimation
--     onAttach, onDetach = function(effect, owner, the hook that an override has replaced)
--
-- The scripts in configs/ change these for the owners of one look.

local register = AttachedEffectManager.register
local PUFF, EXPLOSION, YELLOW_RINGS = 3, 5, 7
local FIRE_MISSILE = 4
local SQUARE = 32

--- A hook that shows an effect of the map where the owner stands. A figure in a window stands nowhere.
local function showing(effectId)
  return function(_, owner)
    local tile = owner.getTile and owner:getTile()
    if tile then tile:showEffect(effectId) end
  end
end

register(1, "Sparks", 13, ThingCategoryEffect, {
  speed = 0.5,
  shader = "Outfit - Rainbow",
  dirOffset = {[North] = {0, -2, true}, [East] = {2, 0, true}, [South] = {0, 2, true}, [West] = {-2, 0, true}},
  onAttach = function(_, owner)
    if owner.setBounce then owner:setBounce(0, 4, 900) end
  end,
  onDetach = function(_, owner)
    if owner.setBounce then owner:setBounce(0, 0, 0) end
  end,
})

register(2, "Angel Wings", 610, ThingCategoryCreature, {
  speed = 1,
  dirOffset = {[North] = {16, 16, true}, [East] = {15, 16}, [South] = {16, 16}, [West] = {17, 16}},
  onAttach = showing(YELLOW_RINGS),
  onDetach = showing(PUFF),
})

register(3, "Vanishing", PUFF, ThingCategoryEffect, {hideOwner = true, duration = 1500, onDetach = showing(PUFF)})

register(4, "Golden Aura", 611, ThingCategoryCreature, {offset = {16, 16}, light = {color = 213, intensity = 3}})

register(5, "Ghost Form", 61, ThingCategoryCreature, {transform = true})

register(6, "Hearts", 19, ThingCategoryEffect, {loop = 5, speed = 0.5, offset = {0, -10, true}})

register(7, "Rune Circle", "/images/game/effects/rune_circle", ThingExternalTexture, {
  size = {40, 20},
  offset = {0, 12},
  pulse = {0, 5, 1800},
})

register(8, "Halo", "/images/game/effects/halo", ThingExternalTexture, {
  size = {16, 8},
  offset = {0, -21, true},
  bounce = {0, 2, 1400},
})

register(9, "Star", "/images/game/effects/star", ThingExternalTexture, {
  size = {14, 14},
  offset = {12, -14, true},
  fade = {45, 100, 1200},
})

register(10, "Four Stars", 0, 0, {
  onAttach = function(effect, owner)
    -- A figure in a window has little room around it; it is recognised by its id of 0.
    local reach = owner.getOutfit and owner:getId() == 0 and 12 or 50
    for _, corner in ipairs({{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) do
      local star = g_attachedEffects.getById(9)
      star:setOffset(corner[1] * reach, corner[2] * reach)
      star:setOnTop(true)
      effect:attachEffect(star)
    end
  end,
})

register(11, "Crossfire", 0, 0, {
  duration = 600,
  onTop = true,
  onAttach = function(effect)
    for _, side in ipairs({-1, 1}) do
      local missile = g_attachedEffects.create(FIRE_MISSILE, ThingCategoryMissile)
      missile:setDuration(effect:getDuration())
      missile:move(side * 3 * SQUARE, 0, 0, 0)
      effect:attachEffect(missile)
    end
  end,
  onDetach = showing(EXPLOSION),
})
