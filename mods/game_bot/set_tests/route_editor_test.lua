-- With the smaller set a player records a way down to the rats, edits it, and lets the walker go round.
drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local at, isAt = routes.at, routes.isAt
local world = drive.world()
world:keepPeace()
drive.enterGame("Rowan")
local run = routes.open("cavebot_1.3")
local list, panel = run("return CaveBot.actionList"), drive.find("caveBotPanel")
local function press(text) drive.clickText(text, "caveBotEditor") end
local function file() return g_files.read(routes.path("mine")) end

drive.click(routes.selector().add)
routes.answer("mine")
assert(routes.rows() == "")
drive.click(panel.showEditor)

-- Recording, in the temple's crypt, where nobody strolls into the way.
world:moveTo("Rowan", at(98, 85, 8))
press("Auto Recording")
local function walk(direction, steps)
  for _ = 1, steps do
    g_session.walk(direction)
    drive.pause(700)
  end
end
walk(East, 8)
assert(routes.rows() == "goto:1098,1085,8\ngoto:1104,1085,8\ngoto:1106,1085,8,0", routes.rows())
-- What he adds meanwhile belongs where he stands.
walk(East, 2)
local place = run("return CaveBot.Editor.here()")
for _, label in ipairs({"up", "here"}) do
  press("label")
  routes.answer(label)
end
assert(routes.rows():ends("goto:" .. place .. ",0\nlabel:up\nlabel:here"), routes.rows())
world:moveTo("Rowan", at(94, 103))
drive.pause(100)
g_session.use(g_world.getTile(at(94, 104)):getTopUseThing())
drive.pause(500)
assert(routes.rows():ends("goto:1094,1103,7,0\nuse:1094,1104,7\ngoto:1094,1104,7,0"), routes.rows())
drive.click(routes.selector().switch)
assert(run("return CaveBot.isOff() and not CaveBot.Recorder.isOn()") and file():find("use:1094,1104,7"))

-- What is recorded stays with its route when another one is chosen.
run("CaveBot.Recorder.enable() CaveBot.addAction('label', 'recorded')")
routes.selector().list:setCurrentOption("Town_rats")
assert(file():find("label:recorded") and not run("return CaveBot.Recorder.isOn()"))
routes.selector().list:setCurrentOption("mine")

-- Editing
while list:childCount() > 2 do
  list:focusChild(list:lastChild())
  press("remove")
end
drive.doubleClick(list:childAt(2))
routes.answer("1103,1084,8")
drive.click(list:childAt(1))
press("label")
routes.answer("round")
press("move up")
press("move up")
drive.click(list:childAt(3))
press("delay")
list:focusChild(list:childAt(1))  -- as the walker does meanwhile
routes.answer(" 300 ")
press("function")
drive.click("examples")
drive.choose("Say hello 5 times with some delay")
drive.shot("bot-route-function.png")
drive.clickText("Ok")
press("move down")
assert(routes.rows() == "label:round\ngoto:1098,1085,8\ngoto:1103,1084,8\ndelay: 300 \n" ..
                        "function:if retries > 5 then return true end", routes.rows())
press("go to label")
drive.press("Enter")
assert(routes.rows():ends("\ngotolabel:round"), routes.rows())
press("remove")
assert(file():find('say("hello")', 1, true) and file():find('"Depositer"', 1, true))
drive.shot("bot-route-editor.png")

-- Round after round, by steps and then by clicks on the map.
local function goRound()
  for _, x in ipairs({98, 103, 98}) do
    assert(drive.waitFor(function() return run("return posx()") == 1000 + x end, 20000), "it does not come to " .. x)
  end
end
world:moveTo("Rowan", at(100, 85, 8))
drive.click(routes.selector().switch)
goRound()
assert(#drive.requests("autoWalk") == 0 and routes.said():find("hello|hello|hello|hello|hello|hello"))

-- While he walks on, the editor keeps to the row that was clicked, and then to the one that was added.
-- The list may have gone on under the pointer before the button comes up.
local before, clicked = routes.rows(), list:childAt(2)
drive.holdMouse(drive.pointOf(clicked), true)
drive.holdMouse(drive.pointOf(list:childAt(4)), false)
assert(drive.waitFor(function() return list:getFocusedChild() ~= clicked end, 20000))
drive.shot("bot-route-edited-on-the-way.png")
press("move up")
press("label")
routes.answer("start")
assert(routes.rows():starts("goto:1098,1085,8\nlabel:start\nlabel:round\n"), routes.rows())
press("remove")
press("move up")
assert(routes.rows() == before, routes.rows())
drive.click(panel.showEditor)
drive.click(panel.showConfig)
drive.click(drive.find("mapClick").value)
drive.shot("bot-route-settings.png")
goRound()
assert(#drive.requests("autoWalk") >= 2 and file():find('"mapClick":true'))

-- A flip of the switch keeps the place; the next game keeps the route and its settings.
drive.click(routes.selector().switch)
drive.click(list:childAt(4))
run("CaveBot.setOn() CaveBot.setOff()")
assert(list:childPosition(list:getFocusedChild()) == 4 and routes.selector().switch:getText() == "Off")
local rows = routes.rows()
run = routes.open("cavebot_1.3")
assert(routes.rows() == rows and run("return CaveBot.Config.get('mapClick')"))

-- What goes wrong in a waypoint is told, and the route goes on.
drive.expectLog("Error in cavebot function")
drive.expectLog("Macros inside cavebot functions are not allowed")
drive.expectLog('Invalid return from cavebot action (function), should be "retry", false or true, is: nil')
drive.expectLog("Error while executing cavebot action (delay)")
drive.expectLog("Invalid cavebot goto action value. It should be position (x,y,z), is: 1,2")
drive.expectLog('The route has no label "nowhere".')
assert(routes.play([[
  function:return (
  function:macro(100, function() end)
  delay:soon
  gotolabel:nowhere
  gotolabel:nowhere
  goto:1,2
  function:assert(prev == false) return retries == 3 or "retry"
  gotolabel:END
  function:assert(false)
  label:end
  function:return Depositer.run(retries, prev) and retries == 0
]]))
assert(routes.logged("nowhere") == 1)

-- A file of which something had to be left out is not lost by the next save.
drive.expectLog("Error while parsing CaveBot extensions from config")
routes.start("label:a\r\nextensions:{bank\nconfig:{\"ping\":250,\"other\":1}")
assert(routes.rows() == "label:a" and run("return CaveBot.Config.get('ping')") == 250)
run("CaveBot.save() CaveBot.save()")
local copies = {}
for _, path in ipairs(g_files.listFiles("/bot/cavebot_1.3/cavebot_configs")) do
  if path:ends(".broken") then table.insert(copies, g_files.read(path)) end
end
assert(#copies == 1 and copies[1]:find("{bank", 1, true))

-- The script that knows an action may run after the route has been read.
drive.expectLog("Invalid cavebot action: wave")
assert(routes.play("wave:3\nlabel:end"))
run("CaveBot.registerAction('wave', 'orange', function(value) say('wave ' .. value) return true end)")
assert(routes.play("wave:3\nlabel:end") and routes.said():ends("wave 3"), routes.said())

-- The template works as it says, and its text outlives a load.
local loader = "/bot/cavebot_1.3/cavebot.lua"
g_files.write(loader, (g_files.read(loader):gsub('"depositer",', '"depositer", "extension_template",')))
run = routes.open("cavebot_1.3")
routes.play('sayhello:2\nextensions:{"Example":{"text":"Ahoy"}}\nfunction:return Example.run(retries + 10)')
assert(routes.said():ends("hello 1|hello 2|Ahoy x10"), routes.said())
