local version = drive.atVersions(860, 1525)
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
drive.pause(1000)
if version < 1053 then return assert(not drive.find("unjustifiedPointsButton")) end

drive.click("unjustifiedPointsButton")
local bar = drive.find("dayProgressBar")
assert(not bar:isVisible() and drive.findText("Open: 0") and drive.findText("0 days"))

g_session.setSafeFight(false)
g_session.setChaseMode(1)
world:moveTo("Rowan", {x = 1110, y = 1090, z = 7})
-- The third kill costs a red skull, and brings its limits.
for kills, color in ipairs({"green", "yellow", "yellow"}) do
  local tam = drive.join("Tam")
  world:moveTo("Tam", {x = 1110, y = 1091, z = 7})
  world:setHealth("Tam", 1)
  drive.pause(100)
  for _, creature in ipairs(g_world.getSpectators(player:getPosition(), false)) do
    if creature:getName() == "Tam" then g_session.attack(creature) end
  end
  assert(drive.waitFor(function() return #tam.heard("onDeath") == 1 end, 20000))
  drive.pause(100)
  assert(bar:getImageSource():find(color) and bar:getWidth() == ({30, 60, 45})[kills], color)
  assert(player:getSkull() == (kills < 3 and SkullWhite or SkullRed) and drive.findText("Open: 1"))
  tam.leave()
end
assert(drive.findText("30 days") and drive.find("daySkullWidget"):getImageSource():find("black"))
drive.shot("unjustified-points.png")

-- He finds it open again.
drive.logOut()
drive.enterGame("Rowan")
assert(drive.waitFor("unjustifiedPointsWindow") and drive.find("unjustifiedPointsButton"):isOn())
assert(bar:getImageSource():find("yellow") and bar:getWidth() == 45)
