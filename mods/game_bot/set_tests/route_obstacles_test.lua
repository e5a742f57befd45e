-- The larger set's route gets past what bars its way, and takes the boat.
drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local at, isAt, play = routes.at, routes.isAt, routes.play
local KEY, LOCKED_DOOR, CRATE, WILD_GROWTH, RUNE, SWORD = 2956, 5007, 2380, 2130, 3197, 3264
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
world:give("Rowan", KEY)
world:give("Rowan", {id = RUNE, count = 10})
routes.openBackpack()
local run = routes.open("Ulvane_4.8")

-- The minimap's menu
routes.start("label:a")
local minimap = modules.game_minimap.getMiniMapUi()
drive.click(minimap, "right")
drive.choose("Add CaveBot GoTo")
assert(g_files.read(routes.path("test1")):find("label:a\ngoto:11%d%d,108%d,7\n"))
drive.click(drive.find("caveBotPanel").showEditor)
run("CaveBot.setOff()")
drive.shot("bot-route-editor-large.png")

local function standAt(place)
  world:moveTo("Rowan", place)
  drive.pause(1000)
end
local function holds(place, id)
  for _, item in ipairs(g_world.getTile(place):getItems()) do
    if item:getId() == id then return true end
  end
end

-- Across the pier, which has water on both sides.
local function bar(y, id)
  for _, x in ipairs({99, 100, 101}) do
    if g_world.getTile(at(x, y)):isWalkable() then world:place(at(x, y), id) end
  end
end
standAt(at(100, 163))

bar(164, LOCKED_DOOR)
assert(not play("opendoors:1100,1164,7") and routes.logged("too many tries, can't open doors") == 1)
assert(play("opendoors:1100,1164,7,2956\ngoto:1100,1165,7,0") and isAt(at(100, 165)))

world:place(at(100, 166), SWORD)
assert(play("cleartile:1100,1166,7, Stand") and isAt(at(100, 166)) and holds(at(100, 165), SWORD))

local mira = drive.join("Mira")
world:moveTo("Mira", at(100, 167))
assert(play("cleartile:1100,1167,7") and routes.logged("pushing player... Mira out of the way") == 1)
mira.leave()

for _, id in ipairs({WILD_GROWTH, CRATE}) do
  standAt(at(100, 166))
  bar(167, id)
  assert(play("goto:1100,1169,7,0") and isAt(at(100, 169)), "item " .. id .. " still bars the way")
end

-- A heap refuses the step, and is thinned out.
standAt(at(100, 165))
for _ = 1, 9 do world:place(at(100, 164), SWORD) end
local runes = player:getItemsCount(RUNE)
assert(play("goto:1100,1162,7,0") and player:getItemsCount(RUNE) == runes - 1)

-- In a protection zone it is pushed aside instead.
standAt(at(100, 83))
for _ = 1, 9 do world:place(at(100, 84), SWORD) end
assert(play("goto:1100,1084,7,0") and isAt(at(100, 84)) and player:getItemsCount(RUNE) == runes - 1)
standAt(at(100, 162))

-- A monster in the door
local rat = world:addCreature({name = "Rat", type = 1, healthPercent = 5, outfit = {type = 21}}, at(100, 164))
assert(play("goto:1100,1166,7,0") and isAt(at(100, 166)) and not g_world.getCreature(rat))

-- A rush lure switches the target engine on at its square, and as it is told after the next waypoint. When it is
-- skipped, since a supply is short, he can defend himself on his way home.
run("TargetBot.setOn()")
local note = "function:fought = (fought or '') .. tostring(TargetBot.isOn()) .. ' ' return true\n"
local lure = "rushlure:1100,1168,7,500,no\n" .. note .. note
assert(play("lure:START\n" .. note .. lure .. "function:Supplies.addSupplyItem(3160, 5) return true\n" .. lure))
assert(isAt(at(100, 168)) and run("return fought") == "false true false true true ", run("return fought"))
-- Whatever ends the lure, he can defend himself: another route, or a broken line, after which the set begins anew.
assert(run("return TargetBot.isOn()"))
for _, ending in ipairs({"CaveBot.setCurrentProfile('Town_rats')", "reload()"}) do
  routes.start("delay:2000\nlure:start\ndelay:100000")
  drive.pause(3000)
  assert(run("return TargetBot.isOff()"), ending)
  run(ending)
  drive.pause(500)
  assert(run("return CaveBot.isOn() and TargetBot.isOn()"), ending)
end
run("CaveBot.setOff() TargetBot.setOff()")

-- There by boat; a position check sends the route back until it has sailed.
standAt(at(101, 171))
assert(play([[
  gotolabel:check
  label:boat
  travel: Captain Brand , Westshore
  label:check
  poscheck:boat,3,1061,1172,7
]]))
assert(routes.logged("going back to label: boat") == 1 and run("return CaveBot.lastReachedLabel()") == "check")
assert(not play("label:again\nposcheck:again,3,1101,1171,7,2") and routes.logged("going back to label: again") == 2)
assert(play("follow:Edda\nnpcsay:hi\nnpcsay:Alderbrook\nnpcsay:yes\ndelay:500,10") and isAt(at(101, 171)))

drive.expectLog("CaveBot[Travel]: Captain Brand has not taken him to Atlantis, proceeding")
assert(not play("travel:Captain Brand,Atlantis") and player:getPosition().y == 1171)

-- A route that is lost looks for a goto within reach, after ten that were not.
drive.expectLog("No position of the route can be reached from here.")
local far = string.rep("goto:1000,1000,7\n", 12)
assert(play("label:lost\n" .. far .. "function:assert(false)\ngoto:1100,1170,7,0") and isAt(at(100, 170)))
assert(run([[
  assert(CaveBot.gotoLabel("LOST") and not CaveBot.getPreviousLabel() and not CaveBot.getNextLabel())
  CaveBotList():focusChild(CaveBotList():lastChild())
  assert(CaveBot.gotoFirstPreviousReachableWaypoint() and CaveBot.currentRow().value == "1100,1170,7,0")
  return CaveBot.getPreviousLabel()
]]) == "lost")

-- A route chosen by a script begins at its first row.
g_files.write(routes.path("other"), "function:hasBegun = true CaveBot.setOff() return true\nlabel:b\n")
drive.expectLog("there is no cavebot profile with that name!")
run("CaveBot.setCurrentProfile('../cavebot_configs/other') assert(CaveBot.isOff())")
routes.start("function:CaveBot.setCurrentProfile('other') return true")
drive.pause(120)
assert(run("return hasBegun and CaveBot.getCurrentProfile()") == "other")

-- With no goto in reach, a script's own route and the fallback take turns.
g_files.write(routes.path("#Unibase"), "function:wasInBase = true return true\n" .. far)
run("hasBegun = false function getConfigFromName() return 'other' end")
routes.start(far)
routes.waitForStop()
assert(run("return wasInBase and hasBegun"))

-- With the other set, the minimap is as it was.
routes.open("cavebot_1.3")
drive.click(minimap, "right")
assert(drive.findText("Create mark", drive.menu()) and not drive.findText("Add CaveBot GoTo"))

-- Where no position can be reached, he is told until his next step.
local function isTold() return (routes.sets.messages()[1] or ""):starts("No position of the route can be reached") end
routes.start(far)
drive.pause(8000)
run("CaveBot.setOff()")
assert(isTold())
standAt(at(100, 84))
assert(not isTold())
