-- With the three large panels a player records a route, writes a rule and says what to loot; the character hunts alone.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
local function at(x, y, z) return {x = 1000 + x, y = 1000 + y, z = z or 7} end
local function isAt(place) return table.equals(player:getPosition(), place) end

local run = sets.open("hunt", {["main.lua"] = [[
  route = Panels.Waypoints()
  Panels.Attacking(addTab("Hunt"))
  Panels.Looting(getTab("Hunt"))
  Panels.Health(getTab("Hunt"))
  Panels.HealthItem(getTab("Hunt"))
]]})
local storage = run("return storage")
local window = modules.game_bot.botWindow
window:setHeight(500)
local function addConfig(panel)
  drive.click(panel.add)
  drive.clickText("Ok")
end

-- The recorder: steps, a hole that is dug, and a rope.
local waypoints = drive.find("waypoints")
world:moveTo("Rowan", at(66, 126))
world:give("Rowan", 3457)
world:give("Rowan", 3003)
addConfig(waypoints)
drive.click(waypoints.recording)
local function walk(...)
  for _, direction in ipairs {...} do
    g_session.walk(direction)
    drive.pause(1000)
  end
end
local function useOn(item, place)
  g_session.useInventoryItemWith(item, g_world.getTile(place):getTopUseThing())
  drive.pause(1000)
end
walk(North)
useOn(3457, at(66, 124))
walk(North, West)
useOn(3003, at(64, 124, 8))
assert(storage.cavebot.configs[1] == [[
name:Config name
label:start

goto:1066,1126,7
goto:1066,1125,7
usewith:3457,1066,1124,7
goto:1066,1124,7
goto:1066,1124,8
goto:1065,1124,8
usewith:3003,1064,1124,8
goto:1064,1124,8
goto:1064,1125,7]], storage.cavebot.configs[1])
drive.click(waypoints.wSay)
drive.press("Enter")
assert(waypoints.list:getFocusedChild():getText() == "say:text")
drive.shot("bot-waypoints.png")

-- Every kind of command, and those that are wrong.
drive.click(waypoints.add)
rootWidget:getFocusedChild().text:setText([[
name:Round
goto:1,2
wait:soon
goto:1,2,7
say:never
function:function() return true end
goto:1066,1126,7
wait:3000
function:function(waypoints) tries = (tries or 0) + 1 return tries == 3 and waypoints.gotoLabel("on") end
say:never
label:on
function:broken(
say:done
function:function(waypoints) waypoints.disable() end]])
drive.clickText("Ok")
for _, line in ipairs {"invalid use of goto", "invalid use of wait", "Waypoints function execution error"} do
  drive.expectLog(line)
end
drive.click(waypoints.enableButton)
assert(not waypoints.recording:isOn() and waypoints.enableButton:getText() == "On")
assert(drive.waitFor(function() return not storage.cavebot.enabled end, 30000))
assert(isAt(at(66, 126)) and run("return tries") == 3)
assert(#drive.requests("talk") == 1 and drive.requests("talk")[1].text == "done")

drive.click(waypoints.remove)
drive.pause(500)
drive.press("Enter")
assert(#storage.cavebot.configs == 1 and storage.cavebot.activeConfig == 1)

-- A rule for rats
drive.clickText("Hunt", window)
local attacking, looting = drive.find("attacking"), drive.find("looting")
addConfig(attacking)
drive.click(attacking.mAdd)
drive.write("Wolf")
local editor = drive.find("monsterEditor")
editor.priority:setValue(3)
drive.click(editor.ignore)
drive.click(editor.attack)
drive.click(editor.chase)
assert(editor.priorityText:getText() == "Priority: 3" and not editor.ignore:isOn())
drive.shot("bot-monster-editor.png")
drive.press("Enter")
drive.click(attacking.mEdit)
editor = drive.find("monsterEditor")
assert(editor.name:getText() == "wolf" and editor.chase:isOn() and editor.priority:getValue() == 3)
editor.name:setText("rat")
drive.click(editor.okButton)
assert(attacking.list:childCount() == 1 and attacking.list:firstChild():getText() == "rat")

-- What to loot; ids that the game's data lack and bags beyond the fifth stay.
addConfig(looting)
storage.looting.configs[1] = "name:Coins\n60000\ncontainer:101\ncontainer:102\ncontainer:103\ncontainer:104\ncontainer:105\ncontainer:106"
drive.click(looting.enableButton)
local backpack = player:getInventoryItem(InventorySlotBack)
world:place(at(67, 126), {id = 3031, count = 7})
drive.pause()
drive.drag(at(67, 126), looting.items:getChildren()[2])
drive.drag(drive.find("backpack").item, looting.containers.item1)
assert(storage.looting.configs[1] == "name:Coins\n\n60000\n3031\ncontainer:" .. backpack:getId() ..
       "\ncontainer:102\ncontainer:103\ncontainer:104\ncontainer:105\ncontainer:106", storage.looting.configs[1])
assert(drive.waitFor(function() return g_session.getContainer(0) end), "the worn bag is opened")

-- The hunt: down the street, past a rat.
world:moveTo("Rowan", at(100, 112))
storage.cavebot.configs[1] = "goto:1100,1118,7\ngoto:1100,1124,7\nfunction:function(route) route.disable() end"
local rat = world:addMonster("Rat", at(100, 121))
drive.click(attacking.enableButton)
run("route.enable()")
assert(drive.waitFor(function() return g_session.getAttackedCreature() end, 20000))
assert(g_session.getAttackedCreature():getId() == rat)
assert(drive.waitFor(function() return g_session.getContainer(1) end, 120000), "the corpse is opened")
local corpse = g_session.getContainer(1)
assert(corpse.autoLooting)
drive.shot("bot-hunt.png")
assert(drive.waitFor(function() return not storage.cavebot.enabled end, 60000) and isAt(at(100, 124)))
assert(corpse:getItemsCount() == 0)

-- Without the attacking panel, all that is opened is looted, and the bags in it too.
drive.click(attacking.enableButton)
local function purse(coins) return {id = 2853, contents = {{id = 3031, count = coins}}} end
world:place(at(100, 125), {id = 2853, contents = {purse(9), {id = 3003}, purse(4)}})
drive.pause()
local coins, ropes = player:getItemsCount(3031), player:getItemsCount(3003)
g_session.openContainer(g_world.getTile(at(100, 125)):getTopUseThing())
local function inBackpack(id)
  local count = 0
  for _, item in ipairs(g_session.getContainer(0):getItems()) do count = count + (item:getId() == id and item:getCount() or 0) end
  return count
end
assert(drive.waitFor(function() return inBackpack(3031) == coins + 13 end, 10000) and inBackpack(3003) == ropes)

-- What he opens at his locker stays there.
world:moveTo("Rowan", at(83, 91))
drive.pause(1000)
local locker
for x = 82, 84 do
  for y = 90, 92 do
    local thing = g_world.getTile(at(x, y)):getTopUseThing()
    if thing and thing:isContainer() then locker = thing end
  end
end
g_session.openContainer(locker)
drive.pause(1000)
for _, container in pairs(g_session.getOpenContainers()) do
  assert(container:getName() ~= "Locker" or not container.autoLooting)
  assert(not container:getName():starts("Depot"), "its boxes are not opened")
end

-- With half of his health, he hunts on while something heals him. A knight cannot cast the panel's first spell.
world:moveTo("Rowan", at(100, 112))
storage.cavebot.configs[1] = "goto:1100,1112,7\ngoto:1100,1124,7\n"
storage.autoHealthPanel1.enabled, storage.autoHealthItemPanel1.enabled = true, true
storage.autoHealthItemPanel1.max = 20
world:give("Rowan", {id = 2854, contents = {{id = 266}}}, InventorySlotBack)
world:setHealth("Rowan", player:getMaxHealth() / 2)
run("route.enable()")
assert(drive.waitFor(function() return isAt(at(100, 124)) end, 20000))
drive.expectLog("The hunt has ended: the character is hurt, and no healing tool that is on can heal him.")
world:give("Rowan", {id = 2854}, InventorySlotBack)
assert(drive.waitFor(function() return not storage.cavebot.enabled end, 20000) and player:getPosition().y <= 1113)

-- There he stays, though the game chases what he attacks, until something is switched on.
drive.pause(1000)
local stands = player:getPosition()
storage.attacking.enabled = true
g_session.setChaseMode(ChaseOpponent)
rat = world:addMonster("Rat", at(100, 117))
drive.pause(3000)
assert(isAt(stands))
drive.click(attacking.enableButton)
drive.click(attacking.enableButton)
assert(drive.waitFor(function() return player:getPosition().y >= 1116 end, 10000))
