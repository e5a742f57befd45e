-- What the whole process takes of a core while nobody does anything, the graphics driver and the practice world
-- included. The limits are for a machine without a graphics card; with a display the window is a real one.
--
--   build/harvoqn-drive tests/benchmarks/at_rest.lua 20 --live      20 seconds at each place
local seconds = drive.option(1, 10)

local function rest(ms)
  for _ = 1, ms / 1000 do drive.pause(1000) end  -- a long pause would leave out frames
end

local function measure(place, limit)
  local time, frames, pixels, start = drive.processorTime(), drive.frames(), drive.drawnPixels(), g_clock.freshMillis()
  rest(seconds * 1000)
  local ms = g_clock.freshMillis() - start
  frames = drive.frames() - frames
  drive.figure(place, (drive.processorTime() - time) / ms / 10, "%", limit)
  print(string.format("  %.0f frames a second, of %.0f pixels", frames * 1000 / ms,
                      (drive.drawnPixels() - pixels) / math.max(frames, 1)))
end

g_settings.set("warned-of-renderer", g_window.rendererName())
drive.openLogin()
rest(10000)  -- until the sparks fill the screen
measure("at rest: login screen", 20)

drive.enterGame("Rowan")
drive.world():moveTo("Rowan", {x = 1099, y = 1098, z = 7})  -- by the fountain, among the citizens
rest(6000)  -- until the greetings have faded
measure("at rest: in the town", 20)

drive.setHidden(true)
measure("at rest: in the town, hidden")
