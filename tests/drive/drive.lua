-- The hands and eyes of a player, for tests that play. A test file runs as a coroutine: whatever takes time lets the
-- client live on meanwhile.

local hands = ...
drive = {}

-- Waits this many milliseconds; 0 is one turn of the client.
function drive.pause(ms)
  local running = coroutine.running()
  hands.later(function() hands.resume(running) end, ms or 0)
  coroutine.yield()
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
    drive.pause(10)
  end
  return true
end

-- The first widget of this id at any depth, nil when there is none.
function drive.find(id) return rootWidget:descendantById(id) end

local function pointOf(what)
  if type(what) == "table" then return what end
  local widget = what
  if type(what) == "string" then widget = drive.find(what) or error("there is no widget " .. what, 3) end
  if not widget:isVisible() then error("the widget " .. widget:getId() .. " is not visible", 3) end
  local rect = widget:getRect()
  return {x = rect.x + math.floor(rect.width / 2), y = rect.y + math.floor(rect.height / 2)}
end

local buttons = {left = 1, right = 2, middle = 3}

local function strike(point, button)
  hands.button(point, button, true)
  drive.pause(0)
  hands.button(point, button, false)
  drive.pause(0)
end

-- What is a widget, an id or a point {x =, y =}; the button "left", "right" or "middle".
function drive.click(what, button)
  local point = pointOf(what)
  hands.move(point)
  drive.pause(0)
  strike(point, buttons[button or "left"])
end

function drive.doubleClick(what)
  drive.click(what)
  strike(pointOf(what), buttons.left)
end

function drive.move(to)
  hands.move(pointOf(to))
  drive.pause(0)
end

function drive.drag(from, to)
  local a, b = pointOf(from), pointOf(to)
  hands.move(a)
  hands.button(a, buttons.left, true)
  for step = 1, 8 do
    hands.move({x = a.x + (b.x - a.x) * step / 8, y = a.y + (b.y - a.y) * step / 8})
    drive.pause(0)
  end
  hands.button(b, buttons.left, false)
  drive.pause(0)
end

-- Puts the left button down and leaves it there, or lets go of it where the mouse is by then.
function drive.holdMouse(what, down)
  local point = pointOf(what)
  hands.move(point)
  hands.button(point, buttons.left, down)
  drive.pause(0)
end

function drive.wheel(what, direction)
  hands.wheel(pointOf(what), direction == "up" and 1 or 2)
  drive.pause(0)
end

-- A key combination such as "Ctrl+L", for this long when a time is given.
function drive.press(combo, ms)
  hands.press(combo, true)
  drive.pause(ms or 0)
  hands.press(combo, false)
  drive.pause(0)
end

-- Puts a key down and leaves it there, or lets go of it.
function drive.hold(combo, down)
  hands.press(combo, down)
  drive.pause(0)
end

function drive.write(text)
  for character in text:gmatch(".") do hands.write(character) end
  drive.pause(0)
end

-- What the client shows now, as a PNG file beside the folder from which the test was started.
function drive.shot(file)
  drive.pause(20)
  if not hands.shot(file) then error("no picture could be written to " .. file, 2) end
end

-- The practice world, which begins when a test first asks for it; the next games are of this version, at first 8.60.
-- What it can do stands in practice/stage.h:
-- drive.world():setConditions({places = 0})
function drive.world(version) return hands.world(version) end

-- What a new player does first: he takes the language that is offered, and has the login window before him, with the
-- practice world's account filled in.
local isLanguageChosen = false
function drive.openLogin()
  isLanguageChosen = true
  if drive.waitFor("localesPanel", 500) then drive.press("Enter") end
  assert(drive.waitFor("enterGame"), "there is no login window")
  drive.find("serverPortTextEdit"):setText(tostring(drive.world():getPort()))
end

-- Begins a game with one of the practice world's characters, past the login window.
function drive.enterGame(character)
  if not isLanguageChosen then drive.openLogin() end
  hands.enterGame(character or "Rowan")
  if not drive.waitFor(function() return g_session.isOnline() end) then error("the game does not begin", 2) end
  modules.client_entergame.hide()
end

-- Another player comes into the game: drive.join("Mira").walk(2) is a step to the south.
function drive.join(character) return hands.join(character) end

-- Says something to the client as the server would: drive.send("onTalk", {name = "Ann", mode = 1, text = "Hello"})
function drive.send(name, fields)
  if not drive.world():send(name, fields or {}) then error("no client hears " .. name, 2) end
end

-- The fields of every request of this name that the client has sent so far, oldest first.
function drive.requests(name) return drive.world():requests(name) end

-- Microseconds that the client has worked so far, without what the graphics driver took. The practice world is part of
-- it, since it lives in the same process.
function drive.work() return hands.work() end
-- Frames drawn since the start.
function drive.frames() return hands.frames() end
-- Kilobytes that the process uses now.
function drive.memory() return hands.memory() end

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

-- An object's class and all that it offers by name: {class = "UIButton", members = {setText = "operation", ...}}
function drive.describe(object) return hands.describe(object) end
-- Every module that the client has: {{name =, ...}, ...}
function drive.modules() return hands.modules() end
-- From now on the client ends only with the test, whoever asks it to.
function drive.holdOpen() hands.holdOpen() end

-- The lines logged so far.
function drive.log() return hands.log() end
