-- Only what has changed is drawn again. Whatever happens, the picture is the one that drawing all of it gives.
local function check(what)
  local stale = drive.stalePixels()
  assert(stale == 0, string.format("%d stale pixels %s", stale, what))
end

-- The share of the window that a frame draws on average in this time.
local function drawnShare(ms)
  local pixels, frames, size = drive.drawnPixels(), drive.frames(), g_window.size()
  drive.pause(ms)
  return (drive.drawnPixels() - pixels) / math.max(drive.frames() - frames, 1) / (size.width * size.height)
end

-- Goes by unseen, which is faster.
local function skip(ms)
  drive.setFrames("painted")
  drive.pause(ms)
  drive.setFrames("drawn")
  drive.pause()
end

drive.openLogin()
skip(4000)
assert(drawnShare(500) < 0.1, "the sparks draw too much")
drive.write("abc")
check("on the login screen")

drive.setFrames("painted")
local world, player = drive.world(), drive.enterGame("Rowan")
local map, here = drive.find("gameMapPanel"), player:getPosition()
local function near(x, y) return {x = here.x + x, y = here.y + y, z = here.z} end
skip(1000)
assert(drawnShare(1000) < 0.3, "the town draws too much")
check("in the town")

local mira = drive.join("Mira")
local function bustle(what)
  mira.walk(1)
  mira.send("talk", {text = what})
  for _ = 1, 3 do
    drive.pause(100)
    check(what)
  end
end
bustle("beside somebody who walks")
map:setLightsDrawn(true)
map:setMinimumAmbientLight(0)
drive.send("onChangeWorldTime", {hour = 23, minute = 0})
bustle("at night")
world:place(near(1, 1), 3031)
drive.move(near(1, 1))
drive.click(near(1, 1), "right")
check("under a menu")
drive.press("Escape")

map:setFloorViewMode(4)  -- transparent
bustle("through the floors above")
map:setFloorViewMode(0)
g_window.scale = 1.25
bustle("at another scale")
g_window.scale = 1
drive.press("Down")
check("after a step")

local frames = drive.frames()
drive.setHidden(true)
mira.walk(2)
drive.pause(1000)
assert(drive.frames() == frames, "a hidden window draws")
drive.setHidden(false)
drive.pause()
assert(drive.frames() > frames, "the window stays blank")
check("after it was hidden")
