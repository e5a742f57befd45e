-- The client's own work from the click on a character until the first frames of the game, with all modules, and the
-- longest frame when the game ends.
drive.atVersions(860, 1525)
drive.world()
drive.openLogin()
drive.setFrames("compared")

-- A player's client reads them when his account logs in, before he chooses.
local start = drive.work()
g_session.setClientVersion(drive.version)
drive.figure("reading the game's data of " .. drive.version, (drive.work() - start) / 1000, "ms", 8)

local function longestFrame(deed)
  local longest, before = 0, drive.work()
  deed()
  for _ = 1, 60 do
    drive.pause()
    longest, before = math.max(longest, drive.work() - before), drive.work()
  end
  return longest / 1000
end

for _, which in ipairs({"first", "second"}) do
  local before = drive.work()
  drive.enterGame("Rowan")
  drive.pause(100)
  drive.figure(which .. " game's start at " .. drive.version, (drive.work() - before) / 1000, "ms", 100)
  drive.pause(12000)  -- until pictures that nobody sees are released
  drive.figure(which .. " game's end at " .. drive.version, longestFrame(g_session.safeLogout), "ms a frame", 8)
end
