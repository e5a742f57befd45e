-- He runs by key and clicks: the key that goes up a moment later keeps him neither from a body nor from a monster.
local world = drive.world()
world:setConditions({delay = 60})
local player = drive.enterGame("Rowan")
world:keepPeace()
local kCorpse, kChase = 4011, 1
local function at(x, y) return {x = 1066 + x, y = 1132 + y, z = 7} end

local function clickInARun(square, modifier, phase)
  world:moveTo("Rowan", at(-3, 0))
  drive.pause(500)
  drive.hold("Right", true)
  assert(drive.waitFor(function() return player:getPosition().x >= at(-1, 0).x end))
  drive.pause(phase)
  drive.click(square, modifier)
  drive.pause(200)
  drive.hold("Right", false)
  drive.pause(2500)
end

world:place(at(4, 2), {id = kCorpse})
local wolf = world:addMonster("Wolf", at(4, -3))
for phase = 0, 250, 50 do
  clickInARun(at(4, 2), "Ctrl", phase)
  local _, body = next(g_session.getOpenContainers())
  assert(body, "the body stays shut")
  g_session.closeContainer(body)

  world:setHealth(wolf, 100000)
  g_session.setChaseMode(kChase)
  clickInARun(at(4, -3), "Alt", phase)
  assert(g_session.isAttacking() and g_session.getChaseMode() == kChase, "the chase has ended")
  g_session.cancelAttackAndFollow()
end
