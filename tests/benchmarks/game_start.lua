-- The client's own work from the click on a character until the first frames of the game, with all modules.
drive.atVersions(860, 1525)
drive.world()
drive.openLogin()
drive.setFrames("compared")

-- A player's client reads them when his account logs in, before he chooses.
local start = drive.work()
g_session.setClientVersion(drive.version)
drive.figure("reading the game's data of " .. drive.version, (drive.work() - start) / 1000, "ms")

for _, which in ipairs({"first", "second"}) do
  local before = drive.work()
  drive.enterGame("Rowan")
  drive.pause(100)
  drive.figure(which .. " game's start at " .. drive.version, (drive.work() - before) / 1000, "ms", 100)
  drive.logOut()
  drive.pause(1000)
end
