-- What the player opens himself is his: a body is left to him, and the route waits beside a chest or a trader.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Rowan")
world:setLevel("Rowan", 60)
hunter.open(drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8")
local GOLD, BACKPACK = 3031, 2854
hunter.hunt({{name = "*", chase = true}}, {items = {GOLD}, containers = {BACKPACK}, maxDanger = 10, minCapacity = 0})

local chief = hunter.monster("Goblin Chief", 1, 0)
hunter.await(function() return g_session.getAttackedCreature() == chief end)
hunter.run("TargetBot.delay(500)")
world:slay(chief:getId(), "Rowan")
drive.pause(200)
drive.click(hunter.at(1, 0), "Ctrl")
drive.pause(3000)
local function windows() return table.size(g_session.getOpenContainers()) end
assert(windows() == 1 and #drive.requests("move") == 0, "the bot has looted the body that he looks into")
assert(not hunter.run("return TargetBot.Looting.list[1]"))

-- The route goes on when the chest is closed, or when it is switched on again.
for _, body in pairs(g_session.getOpenContainers()) do g_session.closeContainer(body) end
hunter.goHome()
local chest, home = hunter.at(1, 1), player:getPosition()
world:place(chest, {id = 2365})
local function isWaiting()
  drive.pause(2500)
  local isTold = (hunter.sets.messages()[1] or ""):starts("The route waits")
  return isTold and table.equals(player:getPosition(), home)
end
drive.allowLog("The route waits while the window that you have opened is open.")
g_files.write("/bot/" .. hunter.set .. "/cavebot_configs/away.cfg", ("goto:%d,%d,7\n"):format(home.x - 7, home.y))
local function startRoute()
  hunter.run("CaveBot.setOff() storage._configs.cavebot_configs.selected = 'away' CaveBot.setOn()")
end
local function isAway() return player:getPosition().x < home.x - 3 end
startRoute()
drive.click(chest, "Ctrl")
assert(isWaiting(), "the route has led him away from the chest")
for _, window in pairs(g_session.getOpenContainers()) do g_session.closeContainer(window) end
hunter.await(isAway, 5000)
hunter.run("CaveBot.setOff()")
hunter.goHome()
startRoute()
drive.click(chest, "Ctrl")
assert(isWaiting())
startRoute()
hunter.await(isAway, 5000)
hunter.run("CaveBot.setOff()")

-- A bag in a body is the body's: it holds nothing up.
local BAG = 2853
hunter.goHome()
world:place(hunter.at(0, 1), {id = 4011, contents = {{id = BAG, contents = {{id = GOLD}}}}})
drive.pause(200)
drive.click(hunter.at(0, 1), "Ctrl")
drive.pause(500)
for _, slot in ipairs(drive.find("container" .. next(g_session.getOpenContainers())):descendants()) do
  if slot.getItemId and slot:getItemId() == BAG then drive.click(slot, "Ctrl") end
end
drive.pause(500)
assert(select(2, next(g_session.getOpenContainers())):getName():lower() == "bag")
assert(not hunter.run("return playersWindow()"))

-- The wares of a trader with whom he talks
home = {x = 1133, y = 1091, z = 7}
world:moveTo("Rowan", home)
drive.pause(1000)
g_files.write("/bot/" .. hunter.set .. "/cavebot_configs/away.cfg", "delay:1500\ngoto:1133,1093,7,0\n")
startRoute()
for _, words in ipairs({"hi", "trade"}) do
  modules.game_console.sendMessage(words)
  drive.pause(300)
end
assert(hunter.run("return NPC.isTrading()") and isWaiting(), "the route has led him away from the trader")
hunter.run("NPC.closeTrade()")
hunter.await(function() return player:getPosition().y > home.y end)

-- Those for which the route has asked hold nothing up, whatever he said before.
hunter.run("CaveBot.setOff()")
world:moveTo("Rowan", home)
drive.pause(1000)
g_files.write("/bot/" .. hunter.set .. "/cavebot_configs/away.cfg",
              "delay:500\nsay:hi\ndelay:500\nsay:trade\ndelay:1000\ngoto:1133,1093,7,0\n")
startRoute()
modules.game_console.sendMessage("brb")
hunter.await(function() return hunter.run("return NPC.isTrading()") end)
hunter.await(function() return player:getPosition().y > home.y end)
