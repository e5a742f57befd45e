-- The character walks and walks among 50 creatures. Other programs and the graphics driver do not count, whatever they
-- take.
--
--   build/harvoqn-drive tests/benchmarks/crowd.lua 600      for ten minutes
local seconds = drive.option(1, 12)

drive.enterGame("Rowan")
local world, player = drive.world(), g_session.getLocalPlayer()
assert(drive.waitFor("minimapWindow"))
local middle = {x = 1110, y = 1090, z = 7}  -- in the street
world:moveTo("Rowan", middle)
drive.pause(300)
local kinds = {21, 22, 23, 24, 25}
for number = 0, 49 do  -- rings around the way that he walks
  local place = {x = middle.x - 8 + number % 10 * 2, y = middle.y - 5 + math.floor(number / 10) * 3, z = middle.z}
  world:addCreature({name = "Beast " .. number, type = 1, healthPercent = 40 + number,
                     outfit = {type = kinds[number % #kinds + 1]}}, place)
end
drive.pause(1500)  -- what is seen for the first time is read from files

local keys = {"Down", "Right", "Up", "Left"}
local costs = {}  -- of each turn in which a frame was drawn, in microseconds
local function play(time)
  local finish, key = g_clock.freshMillis() + time, 1
  while g_clock.freshMillis() < finish do
    local turnAt = math.min(g_clock.freshMillis() + 2000, finish)
    drive.hold(keys[key], true)
    while g_clock.freshMillis() < turnAt do
      local before, count = drive.work(), drive.frames()
      drive.pause(0)
      if drive.frames() > count then costs[#costs + 1] = drive.work() - before end
    end
    drive.hold(keys[key], false)
    key = key % 4 + 1
  end
end

drive.setFrames("compared")
play(3000)
costs = {}
local memory = drive.memory()
play(seconds * 1000)
local grown = drive.memory() - memory

table.sort(costs)
local function share(part) return costs[math.max(math.ceil(#costs * part), 1)] / 1000 end
drive.figure("crowd: half of the frames", share(0.5), "ms")
drive.figure("crowd: the longest frame", share(1), "ms", 8)
drive.figure("crowd: memory's growth", grown / 1024, "MB", 12)
