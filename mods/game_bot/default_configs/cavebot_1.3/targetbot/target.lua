-- Which creatures this set looks at. The work is done in engine.lua.

TargetBot.Sight = {isPrey = CaveBot.isWildMonster}

dofile("/targetbot/engine.lua")

function TargetBot.Danger() return TargetBot.isOn() and TargetBot.lastPass.danger or 0 end
