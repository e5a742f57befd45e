-- He looks into a body while the next monster comes: neither the bot nor the game's chase mode leads him away, until he
-- has looked or clicks on another monster.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Rowan")
world:setLevel("Rowan", 60)
hunter.open(drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8")
hunter.hunt({{name = "*", chase = true}}, {items = {}, containers = {}, maxDanger = 10, minCapacity = 50})
g_session.setChaseMode(1)

local wolf = hunter.monster("Wolf", 1, 0)
hunter.await(function() return g_session.getAttackedCreature() == wolf end)
world:slay(wolf:getId(), "Rowan")
drive.pause(200)
drive.click(hunter.at(1, 0), "Ctrl")
drive.pause(700)
local far = hunter.dummy("Orc", -5, 0)
drive.pause(2500)
assert(table.size(g_session.getOpenContainers()) == 1 and hunter.distanceTo(far) >= 4, "he was led away from the body")
hunter.await(function() return hunter.distanceTo(far) == 1 end)

-- A look into his own backpack is none into a body, however soon it follows one.
world:setHealth(far:getId(), 0)
hunter.goHome()
drive.click(hunter.at(1, 0), "Ctrl")
drive.pause(500)
for _, body in pairs(g_session.getOpenContainers()) do g_session.closeContainer(body) end
drive.click(drive.find("onPanel"):childById("backpack").item, "Ctrl")
drive.pause(300)
far = hunter.dummy("Orc", -5, 0)
hunter.await(function() return hunter.distanceTo(far) == 1 end, 3000)
for _, bag in pairs(g_session.getOpenContainers()) do g_session.closeContainer(bag) end

hunter.goHome()
local near = hunter.monster("Wolf", 1, 0)
drive.click(near:getPosition(), "Alt")
hunter.await(function() return g_session.getAttackedCreature() == near end)
local next = hunter.dummy("Orc", 6, 0)
world:slay(near:getId(), "Rowan")
drive.pause(200)
drive.click(hunter.at(1, 0), "Ctrl")
drive.pause(700)
drive.click(next:getPosition(), "Alt")
drive.pause(2500)
assert(hunter.distanceTo(next) == 1, "he waits beside the body although he has gone on")

-- A route lets him go to a chest and look into it, though he opens his backpack on the way.
for _, creature in ipairs {far, next} do world:setHealth(creature:getId(), 0) end
hunter.goHome()
local chest, home = hunter.at(4, 1), player:getPosition()
world:place(chest, {id = 2365})
g_files.write("/bot/" .. hunter.set .. "/cavebot_configs/away.cfg", ("goto:%d,%d,7\n"):format(home.x - 12, home.y))
hunter.run("storage._configs.cavebot_configs.selected = 'away' CaveBot.setOn()")
drive.click(chest, "Ctrl")
drive.pause(300)
drive.click(drive.find("onPanel"):childById("backpack").item, "Ctrl")
drive.pause(3500)
assert(table.size(g_session.getOpenContainers()) == 2, "the route has led him away from the chest")
hunter.await(function() return player:getPosition().x < home.x - 10 end)
