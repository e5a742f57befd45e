-- Each player is told whose an effect is from where he stands.

local player = drive.enterGame('Rowan', 1525)
local mira = drive.join('Mira')
local function sourceForMira(causeId)
  mira.forget()
  drive.world():showEffect(player:getPosition(), 1, causeId)
  drive.pause()
  return mira.heard('onAddThing')[1].thing.source
end
local miraId
for _, creature in ipairs(g_world.getSpectators(player:getPosition())) do
  if creature:getName() == 'Mira' then miraId = creature:getId() end
end
assert(sourceForMira(nil) == 0 and sourceForMira(miraId) == 1 and sourceForMira(player:getId()) == 2)
