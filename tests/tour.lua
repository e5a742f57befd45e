-- All that a player does on his first day, from the choice of a language to a lost connection, with a picture at every
-- stop: tour-01-language.png and so on. What a single module does is played beside that module.

local stops = 0
local function picture(name)
  stops = stops + 1
  drive.shots(string.format("tour-%02d-%s", stops, name))
end

local function isOnline() return g_session.isOnline() end

-- The way into the game

assert(drive.waitFor("localesPanel"), "nobody asks for the language")
drive.pause(1600)  -- the version fades in
picture("language")
drive.openLogin()
picture("login")
drive.click("rememberEmailBox")
drive.click("autoLoginBox")
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
picture("characters")

-- Whoever wants it is logged in as the client starts. His password is not to be read in the settings.
drive.press("Escape")
assert(drive.waitFor("enterGame"))
EnterGame.firstShow()
assert(drive.waitFor("charactersWindow"))
local kept = g_settings.getNode("ServerList")["127.0.0.1"]
assert(#kept.password > 20 and not kept.password:find("practice", 1, true))

drive.press("Enter")
assert(drive.waitFor(isOnline))
assert(drive.waitFor("minimapWindow"))
assert(not drive.find("charactersWindow"):isVisible())
drive.pause(300)
picture("temple")

-- Walking. He comes to himself in the temple, before its doors and beside the stairs to its cellar.

local world, player = drive.world(), g_session.getLocalPlayer()
local map, minimap = drive.find("gameMapPanel"), drive.find("minimap")

local function at() return player:getPosition() end
local function isAt(x, y, z) return at().x == x and at().y == y and at().z == z end
local function arrives(x, y, z)
  local isThere = drive.waitFor(function() return isAt(x, y, z) and not player:isWalking() end, 8000)
  if not isThere then error(string.format("he is at %d, %d, %d", at().x, at().y, at().z), 2) end
  drive.pause(200)
end
local function middleOf(rect)
  return {x = rect.x + math.floor(rect.width / 2), y = rect.y + math.floor(rect.height / 2)}
end
local function pointOf(x, y) return middleOf(map:tileRect({x = x, y = y, z = at().z})) end
local function pointOnMinimap(x, y)
  local middle, scale = middleOf(minimap:getRect()), minimap:getScale()
  return {x = math.floor(middle.x + (x - at().x) * scale), y = math.floor(middle.y + (y - at().y) * scale)}
end

assert(isAt(1100, 1084, 7))
drive.press("Down", 60)  -- a tap is one step
arrives(1100, 1085, 7)
drive.press("Numpad9", 60)
arrives(1101, 1084, 7)
drive.press("Numpad3", 60)
arrives(1102, 1085, 7)

-- The stairs. Whoever still holds the key at their end does not go straight back over them.
drive.hold("Right", true)
assert(drive.waitFor(function() return at().z == 8 end, 8000), "the stairs lead nowhere")
drive.pause(800)
assert(at().z == 8, "he goes up again")
drive.hold("Right", false)
picture("cellar")
drive.press("Right", 60)
arrives(1105, 1085, 7)

-- A closed door stops him. Ctrl and a click open it, and he walks through.
drive.click(pointOf(1099, 1086))
arrives(1099, 1086, 7)
drive.press("Down", 300)
assert(at().y == 1086, "he walks through a closed door")
drive.hold("Ctrl", true)
drive.click(pointOf(1099, 1087))
drive.hold("Ctrl", false)
assert(drive.waitFor(function() return g_world.getTile({x = 1099, y = 1087, z = 7}):isWalkable() end), "no open door")
picture("door")

-- A held key walks on and on, and no step waits for the next.
local kSouth, time = 2, 3000
drive.press("Down", time)
drive.waitFor(function() return not player:isWalking() end)
local steps, most = at().y - 1086, math.ceil(time / player:stepDuration(false, kSouth))
assert(steps >= most - 1, "walked " .. steps .. " squares instead of " .. most)
drive.pause(300)

-- The minimap, which fills as he goes, leads him where he has been.
drive.click(pointOnMinimap(1100, 1088))
arrives(1100, 1088, 7)
picture("minimap")

-- Another player comes out of the temple.
local mira = drive.join("Mira")
local function seen()
  for _, creature in ipairs(g_world.getSpectators(at(), false)) do
    if creature:getName() == "Mira" then return creature end
  end
end
assert(drive.waitFor(seen), "nobody sees Mira")
drive.press("Left", 60)
local doorstep = seen():getPosition().y + 4
while seen():getPosition().y < doorstep do
  local before = seen():getPosition().y
  mira.walk(kSouth)
  assert(drive.waitFor(function() return seen():getPosition().y > before end), "Mira stands still")
end
drive.press("Ctrl+Right")  -- he turns to her
assert(drive.waitFor(function() return player:getDirection() == 1 end), "he does not turn")
picture("mira")

-- The screen as he likes it

for _, arrow in ipairs({"leftIncreaseSidePanels", "leftIncreaseSidePanels", "rightIncreaseSidePanels"}) do
  drive.click(arrow)
end
assert(drive.find("gameLeftExtraPanel"):isVisible() and drive.find("gameRightExtraPanel"):isVisible())
g_window.resize({width = 1920, height = 1080})
drive.pause(300)
drive.click("gameSelectLeftColumn")
picture("columns")
for _, arrow in ipairs({"leftDecreaseSidePanels", "leftDecreaseSidePanels", "rightDecreaseSidePanels"}) do
  drive.click(arrow)
end
g_window.resize({width = 1020, height = 644})
drive.pause(300)

local line = drive.find("bottomSplitter")
local from = line:getRect()
drive.drag({x = 400, y = from.y + 2}, {x = 400, y = from.y + 62})
drive.pause(50)
assert(math.abs(line:getRect().y - from.y - 60) < 3, "the line does not follow the mouse")
picture("splitter")

for _, message in ipairs({{33, "You see a lamp.\nIt is lit."}, {19, "The market closes at midnight."},
                          {54, "The server will be saved in five minutes. Please find a safe place."},
                          {18, "There is not enough room."}, {254, "Ann: Are you coming?"}}) do
  drive.send("onTextMessage", {mode = message[1], text = message[2]})
end
assert(drive.waitFor("statusLabel"))
drive.press("Ctrl+.")
drive.pause(300)
picture("wide")
drive.press("Ctrl+W")
assert(not drive.find("statusLabel"):isVisible())
drive.press("Ctrl+.")
drive.pause(300)
assert(map:getRect().width == drive.find("gameRootPanel"):getRect().width)
modules.client_options.setOption("enableLights", true)
drive.send("onChangeWorldTime", {hour = 23, minute = 0})
drive.pause(50)
picture("full-at-night")
drive.press("Ctrl+.")
drive.pause(300)

-- The map over everything, with a mark
drive.click("fullscreen")
drive.click({x = 300, y = 200}, "right")
drive.pause(100)
drive.shot("tour-map-menu.png")  -- at one scale: a change of it closes menus
drive.press("Escape")
minimap:createFlagWindow({x = 1108, y = 1085, z = 7})
assert(drive.waitFor("minimapMarkWindow"))
drive.write("Fountain")
picture("mark")
drive.press("Enter")
assert(minimap:getFlag({x = 1108, y = 1085, z = 7}).description == "Fountain")
drive.pause(50)
picture("map")
drive.press("Escape")
assert(drive.find("minimapWindow"):isVisible(), "Escape does not close the map")

-- Ways out of the game, and back

modules.game_interface.tryLogout()
drive.pause(50)
picture("logout")
drive.press("Escape")
modules.game_interface.tryExit()  -- as the window's own button does
assert(drive.findText("Force Exit"), "no question before the client closes")
drive.pause(50)
picture("exit")
drive.press("Escape")
assert(isOnline())

world:kick("Sorrel")
assert(drive.waitFor("charactersWindow"))
drive.pause(50)
picture("kicked")
drive.press("Enter")  -- he has read it
drive.click("autoReconnect")
drive.press("Enter")
assert(drive.waitFor(isOnline))
assert(minimap:getFlag({x = 1108, y = 1085, z = 7}), "the mark is gone")

world:drop("Sorrel")
assert(drive.waitFor(function() return not isOnline() end))
drive.pause(50)
picture("lost")
assert(drive.waitFor(isOnline, 8000), "the client does not come back by itself")

drive.press("Ctrl+G")  -- another character in place of this one
assert(drive.waitFor("charactersWindow"))
drive.press("Down")
drive.press("Down")
drive.press("Enter")
assert(drive.waitFor(function() return isOnline() and g_session.getCharacterName() ~= "Sorrel" end, 8000))
drive.press("Ctrl+L")
assert(drive.waitFor(function() return not isOnline() end), "Ctrl+L does not log out")
assert(not drive.find("gameRootPanel"):isVisible())
