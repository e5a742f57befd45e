-- He opens a body himself while the next monster stands some squares away: the bot leaves him there until he has looked.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Rowan")
world:setLevel("Rowan", 60)
hunter.open(drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8")
hunter.hunt({{name = "*", chase = true}}, {items = {}, containers = {}, maxDanger = 10, minCapacity = 50})

local wolf = hunter.monster("Wolf", 1, 0)
hunter.await(function() return g_session.getAttackedCreature() == wolf end)
local far = hunter.dummy("Orc", -5, 0)
world:slay(wolf:getId(), "Rowan")
drive.pause(200)
drive.click(hunter.at(1, 0), "Ctrl")
drive.pause(2500)
assert(table.size(g_session.getOpenContainers()) == 1 and hunter.distanceTo(far) >= 4, "he was led away from the body")
hunter.await(function() return hunter.distanceTo(far) == 1 end)
