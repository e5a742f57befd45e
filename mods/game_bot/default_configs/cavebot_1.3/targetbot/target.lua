-- Which creatures this set looks at. The work is done in engine.lua.

TargetBot.Sight = {
  pathOptions = {ignoreLastCreature = true, ignoreNonPathable = true, ignoreCost = true},
  crowdSize = function(creatures) return #creatures end,
  isPrey = CaveBot.isWildMonster,
}

dofile("/targetbot/engine.lua")

function TargetBot.Danger() return TargetBot.isOn() and TargetBot.lastPass.danger or 0 end
