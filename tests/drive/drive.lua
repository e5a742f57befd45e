-- The test driver: simulates a player's input and inspects the screen. A test file runs as a coroutine, so the client
-- keeps running while it waits. The clock is simulated (engine/base/held_clock.h): waiting costs no real time, and time
-- only advances once client and world have no more messages to exchange.

local hands, test = ...
drive = {}

-- What an earlier start of this test has left for this one.
local state = hands.state ~= "" and json.decode(hands.state) or {}

-- Time

local kFrame = 17  -- ms

local function wait(ms)
  local running = coroutine.running()
  hands.later(function() hands.resume(running) end, ms)
  coroutine.yield()
end

-- Advances the clock by this many milliseconds, and at least one frame. A long pause only draws frames at its end.
function drive.pause(ms)
  local kWatched = 5000
  ms = math.max(ms or 0, kFrame)
  if ms > kWatched then
    hands.skipFrames(true)
    wait(ms - kWatched)
    hands.skipFrames(false)
  end
  wait(math.min(ms, kWatched))
end

-- The player looks at what has come up: a question takes no answer in its first half second. A key, or a click on a
-- widget, waits for that by itself; drive.holdMouse() and drive.hold() do not.
function drive.look()
  while hands.isQuestionNew() do drive.pause() end
end

-- What the test was started with after its file's name, as a number: drive.option(1, 60)
function drive.option(place, otherwise)
  return tonumber(hands.arguments()[place]) or otherwise
end

-- Until a function answers true or a widget of this id is visible: true in time, else false.
function drive.waitFor(what, ms)
  local deadline = g_clock.freshMillis() + (ms or 5000)
  local arrived = what
  if type(what) == "string" then
    arrived = function()
      local widget = drive.find(what)
      return widget and widget:isVisible()
    end
  end
  while not arrived() do
    if g_clock.freshMillis() >= deadline then return false end
    drive.pause()
  end
  return true
end

-- Like assert(actual == expected), but a failure tells both values. Tables are compared by what they hold.
function drive.equal(actual, expected)
  if table.equal(actual, expected) then return end
  local function shown(value)
    return type(value) == "table" and json.encode(value) or type(value) == "string" and '"' .. value .. '"' or
      tostring(value)
  end
  error(string.format("it is %s, and should be %s", shown(actual), shown(expected)), 2)
end

-- Eyes

-- The first widget of this id at any depth, nil when there is none.
function drive.find(id) return rootWidget:descendantById(id) end

local function widgetOf(what)
  if type(what) ~= "string" then return assert(what, "there is no such widget") end
  return drive.find(what) or error("there is no widget " .. what)
end

-- The visible widget with exactly this text, in the topmost window that has one or within a widget or id; else nil.
function drive.findText(text, within)
  local function search(widget)
    if not widget:isVisible() then return nil end
    if widget:getText() == text then return widget end
    local children = widget:getChildren()
    for i = 1, #children do
      local found = search(children[widget == rootWidget and #children + 1 - i or i])
      if found then return found end
    end
  end
  return search(widgetOf(within or rootWidget))
end

local function middleOf(rect)
  return {x = rect.x + math.floor(rect.width / 2), y = rect.y + math.floor(rect.height / 2)}
end

-- The screen point of a widget, an id, a map square {x =, y =, z =} or a point {x =, y =}. The mouse takes all of them.
function drive.pointOf(what)
  if type(what) == "table" then
    if not what.z then return what end
    local square = widgetOf("gameMapPanel"):tileRect(what)
    return middleOf(square or error(string.format("the square %d, %d, %d is not in sight", what.x, what.y, what.z)))
  end
  local widget = widgetOf(what)
  if not widget:isVisible() then error("the widget " .. widget:getId() .. " is not visible") end
  return middleOf(widget:getRect())
end
local pointOf = drive.pointOf

-- Mouse. `how` names a button, keys that are held meanwhile, or both: "right", "Ctrl", "Ctrl+Shift+middle".

local buttons = {left = 1, right = 2, middle = 3, fourth = 4, fifth = 5}

local function readHow(how)
  local button, keys = buttons.left, {}
  for part in (how or ""):gmatch("[^+]+") do
    if buttons[part] then button = buttons[part] else keys[#keys + 1] = part end
  end
  return button, keys
end

-- Puts a button down and leaves it there, or lets go of it.
function drive.holdMouse(what, down, how)
  local point, button, keys = pointOf(what), readHow(how)
  if down then for _, key in ipairs(keys) do hands.press(key, true) end end
  hands.move(point)
  hands.button(point, button, down)
  if not down then for _, key in ipairs(keys) do hands.press(key, false) end end
  drive.pause()
end

function drive.move(to)
  hands.move(pointOf(to))
  drive.pause()
end

local function strike(point, how)
  drive.holdMouse(point, true, how)
  drive.holdMouse(point, false, how)
end

-- The hand comes from beside it: two clicks on one spot are no double click.
function drive.click(what, how)
  if type(what) ~= "table" then drive.look() end  -- a bare point is struck at once
  local point = pointOf(what)
  hands.move({x = point.x + 5, y = point.y + 5})
  drive.move(point)
  strike(point, how)
end

function drive.doubleClick(what, how)
  local point = pointOf(what)
  drive.click(point, how)
  strike(point, how)
end

function drive.drag(from, to, how)
  local a, b = pointOf(from), pointOf(to)
  drive.holdMouse(a, true, how)
  for step = 1, 8 do drive.move({x = a.x + (b.x - a.x) * step / 8, y = a.y + (b.y - a.y) * step / 8}) end
  drive.holdMouse(b, false, how)
end

function drive.wheel(what, direction)
  hands.wheel(pointOf(what), direction == "up" and 1 or 2)
  drive.pause()
end

-- Waits for a widget with this text and clicks it: drive.clickText("Ok")
function drive.clickText(text, within)
  if not drive.waitFor(function() return drive.findText(text, within) end) then error("nothing says " .. text, 2) end
  drive.click(drive.findText(text, within))
end

-- The menu that is open, or nil.
function drive.menu() return hands.menu() end

-- Clicks the entry with this text in the menu that is open or about to open, and scrolls to it first where it must.
function drive.choose(text)
  if not drive.waitFor(drive.menu) then error("no menu is open", 2) end
  local menu = drive.menu()
  local entry = drive.findText(text, menu) or error("the menu has no entry " .. text, 2)
  for _ = 1, 1000 do
    local room, y = entry:getParent():getRect(), pointOf(entry).y
    if y >= room.y and y < room.y + room.height then return drive.click(entry) end
    drive.wheel(menu, y < room.y and "up" or "down")
  end
  error("the entry " .. text .. " is out of reach", 2)
end

-- Keyboard

-- A key combination such as "Ctrl+L", for this long when a time is given.
function drive.press(combo, ms)
  drive.look()
  hands.press(combo, true)
  drive.pause(ms)
  hands.press(combo, false)
  drive.pause()
end

-- Puts a key down and leaves it there, or lets go of it.
function drive.hold(combo, down)
  hands.press(combo, down)
  drive.pause()
end

function drive.write(text)
  for character in text:gmatch(".") do hands.write(character) end
  drive.pause()
end

-- Pictures

-- What the client shows now, as a PNG file in the folder from which the test was started. At a test's further versions
-- the name gets their number: login-1525.png.
function drive.shot(file)
  drive.pause()
  if state.round then file = file:gsub("%.png$", "-" .. drive.version .. ".png") end
  if not hands.shot(file) then error("no picture could be written to " .. file, 2) end
end

-- What the client shows now, and the same at twice the scale, where less has room: "login" gives login.png and
-- login@2x.png.
function drive.shots(name)
  drive.shot(name .. ".png")
  g_window.scale = 2
  drive.pause(100)
  drive.shot(name .. "@2x.png")
  g_window.scale = 1
  drive.pause(100)
end

-- What is cut off, overlaps or sticks out: drive.layoutFaults()
hands.library("layout_faults.lua")()

-- The game

-- The version of the next games; at first that of --version=1525, if it was given.
local function useVersion(version)
  drive.version = version or drive.version
  hands.setVersion(drive.version)
end
useVersion(hands.onlyVersion ~= 0 and hands.onlyVersion or 860)

-- The practice world, which begins when a test first asks for it; a version holds for the next games. What it can do
-- stands in practice/stage.h: drive.world():setConditions({places = 0})
function drive.world(version)
  useVersion(version)
  return hands.world()
end

-- Lays this text over the start-up values, now and at further starts; port 7172 in it becomes the web service's. A test
-- that installs beside the program restarts with the option "--copy", which gives it a work folder of its own.
function drive.distribute(text) hands.distribute(text) end
-- Changes a file of that work folder, as another program would.
function drive.writeInCopy(path, text) assert(hands.writeInCopy(path, text)) end

-- What a new player does first: he takes the language that is offered, and has the login window before him, with the
-- practice world's account filled in.
local isLanguageChosen = false
function drive.openLogin()
  isLanguageChosen = true
  if drive.waitFor("localesPanel", 500) then drive.press("Enter") end
  assert(drive.waitFor("enterGame"), "there is no login window")
  drive.find("serverPortTextEdit"):setText(tostring(drive.world():getPort()))
end

local function isOnline() return g_session.isOnline() end

-- Begins to connect, and does not wait.
function drive.beginLogin(character)
  if not isLanguageChosen then drive.openLogin() end
  hands.enterGame(character or "Rowan")
end

-- Begins a game with one of the practice world's characters, past the login window; the modules have answered by its
-- end. Gives the player.
function drive.enterGame(character, version)
  useVersion(version)
  drive.beginLogin(character)
  if not drive.waitFor(isOnline) then error("the game does not begin", 2) end
  modules.client_entergame.hide()
  if CharacterList.isVisible() then CharacterList.hide() end
  drive.pause()
  return g_session.getLocalPlayer()
end

function drive.logOut()
  g_session.safeLogout()
  if not drive.waitFor(function() return not isOnline() end) then error("the game does not end", 2) end
  drive.pause()
end

-- Another player comes into the game, with a client of this version or of ours. Requests and messages have the names and
-- fields of engine/protocol/messages:
--   local mira = drive.join("Mira")
--   mira.send("talk", {text = "hi"})
--   mira.heard("onTalk")      the fields of each such message so far, oldest first; mira.forget() empties all
--   mira.walk(2)              a step to the south
--   mira.leave()
function drive.join(character, version)
  local client = hands.join(character, version)
  local player = {heard = client.heard, forget = client.forget}
  function player.send(name, fields)
    client.send(name, fields or {})
    drive.pause()
  end
  function player.walk(direction) player.send("walk", {direction = direction}) end
  function player.leave()
    client.leave()
    drive.pause()
  end
  if not drive.waitFor(function() return #client.heard("onGameStart") > 0 end) then
    error(character .. " does not get into the game", 2)
  end
  return player
end

-- Says something to the client as the server would: drive.send("onTalk", {name = "Ann", mode = 1, text = "Hello"})
function drive.send(name, fields)
  if not drive.world():send(name, fields or {}) then error("no client hears " .. name, 2) end
  drive.pause()
end

-- A server that talks nonsense, beside the practice world: see wrong_server.h.
function drive.wrongServer(seed, isTelling) return hands.wrongServer(seed, isTelling) end

-- The fields of every request of this name that the client has sent so far, oldest first.
function drive.requests(name) return drive.world():requests(name) end

-- Measures

-- Microseconds that the client has worked so far, without what the graphics driver took, and without the practice
-- world's answers and heartbeats.
drive.work = hands.measures.work
-- The same for the whole process, with the driver and all threads.
drive.processorTime = hands.measures.processorTime
-- Frames since the start, and the pixels that were drawn for them.
drive.frames, drive.drawnPixels = hands.measures.frames, hands.measures.drawnPixels
-- Kilobytes that the process uses now, and those of them that it has allocated and not freed.
drive.memory, drive.allocated = hands.measures.memory, hands.measures.allocated
-- How far frames go from now on: "painted" as usual, "compared" with the one before too, or really "drawn".
drive.setFrames = hands.measures.setFrames
-- How many pixels in the window differ from the last frame, drawn whole.
drive.stalePixels = hands.measures.stalePixels
-- As the system would hide the window in the task bar, or bring it back.
drive.setHidden = hands.measures.setHidden

-- A benchmark's line: drive.figure("game start", 42.5, "ms", 100)
function drive.figure(name, value, unit, limit)
  print(string.format("%-44s %9.3f %-3s %s", name, value, unit, limit and "limit " .. limit .. " " .. unit or ""))
end

-- What was made since the first call and is still there: {widgets =, handlers =, timers =, pictures =, largePictures =},
-- each with counts by a name that says where to look. A timer whose owner has ended counts until it is due.
function drive.census()
  hands.beginCensus()
  for _ = 1, 2 do
    collectgarbage()
    drive.pause()
  end
  return hands.census()
end
-- Of these kinds, what the second census has more of than the first, a line for each; "" for nothing.
function drive.growth(before, after, kinds)
  local lines = {}
  for _, kind in ipairs(kinds) do
    for name, count in pairs(after[kind]) do
      local more = count - (before[kind][name] or 0)
      if more > 0 then lines[#lines + 1] = string.format("%s: %d more of %s", kind, more, name:sub(1, 200)) end
    end
  end
  table.sort(lines)
  return table.concat(lines, "\n")
end

-- The client itself

-- An object's class and all that it offers by name: {class = "UIButton", members = {setText = "operation", ...}}
function drive.describe(object) return hands.describe(object) end
-- Every module that the client has: {{name =, ...}, ...}
function drive.modules() return hands.modules() end
-- The paths of all files in the folder into which the client writes.
function drive.userFiles() return hands.userFiles() end
-- From now on the client ends only with the test, whoever asks it to.
function drive.holdOpen() hands.holdOpen() end

-- The log. A warning or error fails the test, unless the test expects a part of its text before it ends or restarts.

function drive.expectLog(part) hands.expectLog(part) end
-- The same for lines that may or may not appear.
function drive.allowLog(part) hands.allowLog(part) end
-- The lines logged so far.
function drive.log() return hands.log() end

-- Further starts. Each plays the test's file from its top.

local function startAgain(next, withSameFolder, options)
  hands.startAgain(json.encode(next), withSameFolder, options or {})
  coroutine.yield()
end

-- What drive.restart was given, or true; nil at the first start.
drive.restarted = state.restarted

-- Closes the client and starts it again, with the same folder and the same world. It does not return:
--   if not drive.restarted then ... drive.restart({height = window:getHeight()}) end
--   assert(window:getHeight() == drive.restarted.height)
-- Options are words for the command line of that one start: {"--profile", "5"}
function drive.restart(note, options)
  startAgain({round = state.round, restarted = note or true}, true, options)
end

-- The same as after a crash: nothing more is saved. With real microseconds it returns, and the end comes that much later.
function drive.kill(note, micros)
  hands.killIn(micros or 0, json.encode({round = state.round, restarted = note or true}))
  if not micros then coroutine.yield() end
end

--- `restart` with the start-up values of `./play --newest`.
function drive.restartWithServices(note)
  drive.distribute(g_files.read("/data/newest.qnml"))
  drive.restart(note)
end

local versions = {}

-- As a test's first line: it is played at each of these versions, each time with a new client in a new world. Gives the
-- present one. Started with --version=1525, it is played at that one only.
function drive.atVersions(...)
  versions = hands.onlyVersion ~= 0 and {hands.onlyVersion} or {...}
  useVersion(versions[state.round or 1])
  print("At version " .. drive.version)
  return drive.version
end

hands.resume(coroutine.create(function()
  test()
  local round = (state.round or 1) + 1
  if versions[round] then startAgain({round = round}, false) end
end))
