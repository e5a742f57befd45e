-- The window follows what is heard. The device plays into nothing, at the real pace.
local shot = function(name) drive.shot("sound-" .. name .. ".png") end
local function reads(id, part)
  local deadline = os.clock() + 20
  while not drive.find(id):getText():find(part) do
    assert(os.clock() < deadline, drive.find(id):getText())
    drive.pause(80)
  end
end

drive.openLogin()
drive.press("Ctrl+Alt+S")
assert(drive.find("soundDebugButton"):isOn())
reads("headerLabel", "hot Music | lead startup.wav")
reads("spatialSummaryLabel", "waiting for a tracked listener")
shot("login")
drive.press("Ctrl+Alt+S")

g_window.resize({width = 1280, height = 644})  -- the squares beside him lie under no window
local player = drive.enterGame("Rowan", 1525)
drive.press("Ctrl+Alt+S")
local here = player:getPosition()
local function beside(dx, dy) return {x = here.x + dx, y = here.y + dy, z = here.z} end

-- A fire sounds from where it stands.
drive.world():place(beside(-1, 1), {id = 2403})
reads("itemSummaryLabel", "nearest 100.wav @ 1.4")
reads("sourceSummaryLabel", "visible")
local function fire()
  for _, source in ipairs(modules.game_sounds.debugSnapshot().sources) do
    if source.name == "/sounds/100.wav" then return source end
  end
end
local deadline = os.clock() + 20
while not fire() and os.clock() < deadline do drive.pause() end
assert(fire().looping and fire().kind == "item-ambient" and fire().position.x < 0)

-- Sounds with a place get rings, through which the character is still sent there.
drive.send("onSoundEffect", {sound = 1, pos = beside(-3, 0)})
drive.send("onSoundEffect", {sound = 23, pos = beside(-3, -2), secondary = true})
drive.pause(160)
assert(drive.findText("SEC", drive.find("eventList")) and drive.findText("OPC", drive.find("eventList")))
assert(drive.findText("S", drive.find("soundDebugOverlay")))
reads("spatialSummaryLabel", "overlay online")
shot("game")
drive.click(beside(-3, 0))
assert(drive.waitFor(function() return player:getPosition().x < here.x end))

-- In a fight, the blow sounds at the attacker and its impact at the victim.
drive.pause(5000)
drive.world():moveTo("Rowan", {x = 1110, y = 1094, z = 7})
local rat = drive.world():addMonster("Rat", {x = 1110, y = 1095, z = 7})
assert(drive.waitFor(function() return g_world.getCreature(rat) end))
g_session.attack(g_world.getCreature(rat))
assert(drive.waitFor(function() return drive.findText("SEC", drive.find("eventList")) end, 60000))
shot("fight")
drive.world():moveTo("Rowan", here)
drive.pause(61000)  -- until he may log out
reads("itemSummaryLabel", "nearest 100.wav")

-- The window outlasts the game; the fire does not.
drive.logOut()
reads("itemSummaryLabel", "No ambient items")
assert(not drive.find("soundDebugOverlay"):isShown() and not (fire() and fire().looping))
