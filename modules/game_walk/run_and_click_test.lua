-- One hand runs by keys, the other clicks: neither disturbs the other.
local world = drive.world()
world:setConditions({delay = 60})
local player = drive.enterGame("Rowan")
world:keepPeace()
local kCorpse, kChase = 4011, 1
local function at(x, y) return {x = 1066 + x, y = 1132 + y, z = 7} end

-- The key that goes up just after the click keeps him neither from a body nor from a monster.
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

-- He heals himself in the middle of an Alt+click.
world:setHealth("Rowan", 100)
world:forgetRequests()
drive.hold("Alt", true)
drive.holdMouse(at(4, -3), true)
drive.press("F1")
drive.holdMouse(at(4, -3), false)
drive.hold("Alt", false)
drive.equal({#drive.requests("talk"), #drive.requests("attack")}, {1, 1})

-- He runs on while he chooses in a menu, and round a corner while Ctrl is down for a click to come.
drive.click("toggleChat")
world:moveTo("Rowan", at(-3, 0))
drive.pause(500)
drive.hold("D", true)
drive.click(at(4, -3), "right")
assert(drive.waitFor(function() return player:getPosition().x >= at(0, 0).x end) and drive.menu(), "he stands")
drive.choose("Stop Attack")
drive.hold("Ctrl", true)
drive.hold("E", true)
drive.hold("D", false)
assert(drive.waitFor(function() return player:getPosition().y <= at(0, -1).y end), "he has missed the corner")
drive.hold("E", false)
drive.hold("Ctrl", false)

-- Alt is down for a click when he sets out, and Ctrl still from a turn when he casts.
world:moveTo("Rowan", at(-3, 0))
drive.pause(1000)
drive.hold("Alt", true)
drive.press("D", 80)
drive.hold("Alt", false)
assert(drive.waitFor(function() return player:getPosition().x == at(-2, 0).x end), "he stands still")
world:setHealth("Rowan", 100)
world:forgetRequests()
drive.hold("Ctrl", true)
drive.press("W", 80)
drive.press("F1")
drive.hold("Ctrl", false)
drive.equal({#drive.requests("turn"), #drive.requests("talk")}, {1, 1})

-- A dialog that asks for a combination gets all of it.
drive.click("1.13", "right")
drive.choose("Assign Hotkey")
drive.press("Alt+D")
assert(drive.findText("Alt+D", rootWidget:getFocusedChild()))
