-- The depot's windows do not crowd the backpack out of a full side column, and the control panel's jumps are made, also
-- when the line breaks before.
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local POTION, ARROW = 236, 3447
local world = drive.world(1525)
world:keepPeace()
drive.enterGame("Rowan")
world:setLevel("Rowan", 100)
world:setHealth("Rowan", 100000)
world:moveTo("Rowan", routes.at(80, 93))
local run = routes.open("Ulvane_4.8")

for text, label in pairs({["To Trainers"] = "toTrainers", Offline = "toOfflineTraining"}) do
  drive.clickText("Cave", routes.sets.part("botTabs"))
  routes.start("delay:1000\nlabel:hunt\nsupplycheck:hunt\ndepositor:no\nfunction:assert(false)\nlabel:" .. label ..
               "\nfunction:CaveBot.setOff() return true")
  routes.press(text)
  run("reload()")  -- the set begins anew after a broken line
  routes.waitForStop()
  assert(routes.logged("going to label '" .. label) == 1 and not run("return storage.caveBot.backTrainers"))
end

routes.openBackpack()
local backpack = drive.find("container" .. routes.window("backpack"):getId())
world:deliver("Rowan", {id = ARROW, count = 50})
routes.start("withdraw:inbox,3447,20\nwithdraw:1,236,30\ndelay:60000")  -- the inbox stays open, and is not taken for the box
assert(drive.waitFor(function() return routes.logged("enough items") == 2 end, 30000))
assert(routes.countIn("backpack", ARROW) == 20 and routes.countIn("backpack", POTION) == 30)

-- With the walker off, the column makes room again, and the next hunt begins without orders.
drive.clickText("Cave", routes.sets.part("botTabs"))
drive.expectLog('The route has no "supply check"')
routes.press("Back & Stop")
assert(run("return storage.caveBot.backStop"))
run("CaveBot.setOff()")
drive.pause(200)
assert(not backpack.keepsItsRoom and not run("return storage.caveBot.backStop"))
