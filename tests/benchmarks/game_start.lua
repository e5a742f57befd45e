-- The client's own work from the click on a character until the first frames of the game, with all modules. The
-- practice world's share is in it.
drive.atVersions(860, 1525)
drive.world()
drive.openLogin()
drive.setFrames("compared")

for _, which in ipairs({"first", "second"}) do
  local before = drive.work()
  drive.enterGame("Rowan")
  drive.pause(100)
  drive.figure(which .. " game's start at " .. drive.version, (drive.work() - before) / 1000, "ms", 100)
  drive.logOut()
  drive.pause(1000)
end
