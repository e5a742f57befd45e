drive.atVersions(860, 1525)
local world = drive.world()
world:keepPeace()
drive.openLogin()
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.press("Enter")
assert(drive.waitFor(g_session.isOnline))
local name = g_session.getCharacterName()

local starts = 0
connect(g_session, {onGameStart = function() starts = starts + 1 end})
local function die()
  drive.pause(3000)
  starts = 0
  world:setHealth(name, 0)
  assert(drive.waitFor("deathWindow"))
end
local function says(part) return drive.find("labelText"):getText():find(part, 1, true) end
local function isBackOnce()
  drive.pause(3000)
  drive.pause(5000)
  return starts == 1 and g_session.isOnline() and not g_session.isDead() and not drive.find("deathWindow")
end

-- The window waits for him: he clicks on it, and Enter brings him back.
die()
assert(says("a small sacrifice") and not says("reduced") and drive.findText("You are dead."))
drive.shot("death.png")
drive.pause(20000)
drive.click("labelText")
drive.press("Enter")
assert(isBackOnce())

-- The one who died comes back, whoever was looked at in the list meanwhile.
drive.press("Ctrl+G")
drive.press("Down")
drive.press("Escape")
die()
drive.clickText("Ok", "deathWindow")
assert(isBackOnce() and g_session.getCharacterName() == name, g_session.getCharacterName())

-- A later death takes the window's place.
die()
drive.send("onDeath", {kind = 0, penalty = 70})
assert(drive.waitFor(function() return says("reduced by 30%\n") end))
drive.send("onDeath", {kind = 1, penalty = 70})
assert(drive.waitFor(function() return says("reduced by 100%\n") end))
drive.shot("death-blessed.png")
drive.press("Escape")
assert(drive.waitFor("charactersWindow") and not drive.find("deathWindow"))
drive.click("autoReconnect")
drive.press("Enter")
assert(isBackOnce())

-- With automatic reconnection there is one login: without a click, with one, and when the server ends the game.
for _, meanwhile in ipairs({function() end, function() drive.clickText("Ok", "deathWindow") end, function() world:kick(name) end}) do
  die()
  meanwhile()
  assert(isBackOnce())
end

-- Also when the world takes nobody at first.
die()
world:setConditions({worldError = "The game is starting up."})
drive.pause(10000)
assert(not g_session.isOnline())
world:setConditions({delay = 300})
assert(drive.waitFor(g_session.isOnline, 30000))

-- And none against his will, even if the server hears of that too late.
for _, key in ipairs({"Escape", "Ctrl+Q", "Ctrl+G"}) do
  die()
  drive.pause(1800)
  drive.press(key)
  if key == "Ctrl+Q" then drive.clickText("Yes") end  -- letters that walk hit it easily, so it asks
  drive.pause(8000)
  assert(starts == 0 and drive.find("charactersWindow"):isVisible(), key)
  drive.press("Enter")
  assert(isBackOnce(), key)
end

-- The wheel over the characters keeps him out after a lost connection.
world:drop(name)
assert(drive.waitFor(function() return not g_session.isOnline() end))
drive.press("Enter")
drive.wheel("characters", "down")
drive.pause(8000)
assert(not g_session.isOnline())
