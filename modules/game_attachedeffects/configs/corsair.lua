-- The corsair carries his effects higher, and they move faster.

local corsair = AttachedEffectManager.registerThingConfig(ThingCategoryCreature, 618)

corsair:set(1, {
  speed = 1,
  dirOffset = {[North] = {0, -10, true}, [East] = {4, -8, true}, [South] = {0, -6, true}, [West] = {-4, -8, true}},
  onAttach = function(effect, owner, registered)
    registered(effect, owner)
    owner:setBounce(0, 7, 600)
  end,
})

corsair:set(2, {
  speed = 2,
  dirOffset = {[North] = {16, 12, true}, [East] = {14, 12}, [South] = {16, 12}, [West] = {18, 12}},
  onAttach = function(_, owner)
    local tile = owner:getTile()
    if tile then tile:showEffect(24) end  -- a wave
  end,
})
