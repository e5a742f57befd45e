-- Who presses an arrow, clicks on the map or talks leads himself, however far the server is.
drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local at, world = routes.at, drive.world()
world:setConditions({delay = 50})
world:keepPeace()
local player = drive.enterGame("Rowan")
local run = routes.open(drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8")
for _, turnBack in ipairs({
  function() drive.press("Right", 2000) end,
  function()
    for _ = 1, 10 do
      drive.press("Right", 90)
      drive.pause(100)
    end
  end,
  function()
    drive.click(at(111, 100))
    drive.pause(2000)
  end,
}) do
  run("CaveBot.setOff()")
  world:moveTo("Rowan", at(109, 100))
  drive.pause(500)
  routes.start("goto:1109,1100,7\ngoto:1102,1102,7\ngoto:1095,1100,7\n")
  assert(drive.waitFor(function() return player:getPosition().x < 1107 end, 5000))
  turnBack()
  assert(player:getPosition().x > 1107, player:getPosition().x)
end

-- He stands still while he talks.
drive.write("Hello")
drive.press("Enter")
drive.pause(1000)
local talksAt = player:getPosition()
drive.pause(8000)
drive.equal(player:getPosition(), talksAt)
assert(drive.waitFor(function() return player:getPosition().x < talksAt.x end, 3000))
