-- Gear that was made for people, on a centipede: larger, and where its head is.

local centipede = PaperdollManager.registerThingConfig(35)

centipede:set(1, {sizeFactor = 1.7, dirOffset = {[North] = {0, 15}, [East] = {5, 16}, [South] = {0, 18}, [West] = {-5, 16}}})
centipede:set(2, {
  sizeFactor = 1.7,
  dirOffset = {[North] = {-8, 2, false}, [East] = {-8, 2}, [South] = {8, 2}, [West] = {8, 2}},
})
centipede:set(3, {sizeFactor = 1.7, dirOffset = {[North] = {0, 9}, [East] = {0, 9}, [South] = {1, 9}, [West] = {3, 9}}})
