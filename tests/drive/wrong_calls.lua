-- Whatever a script calls, with whatever arguments, is at worst an error for that script. This calls all that every
-- class, service and module describes, before a game, in one and after it, and passes when the client is still there.
--
--     harvoqn-drive tests/drive/wrong_calls.lua SEED 1     another run; with the 1 it logs each call before it is made
--     tools/seeds tests/drive/wrong_calls.lua 120          that many runs

local seed, isTelling = drive.option(1, 1), drive.option(2, 0) == 1

drive.allowLog("")

-- The calls may replace any global name.
local drive, g_widgets, rootWidget, g_session, log = drive, g_widgets, rootWidget, g_session, g_log.log

local state = seed * 7919 + 17
local function random(count)
  state = state * 48271 % 2147483647
  return state % count + 1
end
local function pick(list) return list[random(#list)] end

local function sortedKeys(map)
  local keys = {}
  for key in pairs(map) do
    if type(key) == "string" then keys[#keys + 1] = key end
  end
  table.sort(keys)
  return keys
end

-- What is called ------------------------------------------------------------------------------------------------------

local classes = {}  -- by name: {name =, members =, objects =, make =}
local objects = {}  -- the latest that were met, as arguments
local waiting = {}  -- calls still to make in this round: {class =, name =, kind =} or {name =, native =}

local function queue(class)
  for _, name in ipairs(sortedKeys(class.members)) do
    waiting[#waiting + 1] = {class = class, name = name, kind = class.members[name]}
  end
end

local function keep(list, object, most) list[#list < most and #list + 1 or random(most)] = object end

-- Takes note of an object, also of those in a list; a class that is new gets its turn.
local function meet(value)
  if type(value) == "table" then
    for i = 1, 3 do
      if type(rawget(value, i)) == "userdata" then meet(rawget(value, i)) end
    end
  end
  if type(value) ~= "userdata" then return end
  local isObject, described = pcall(drive.describe, value)
  if not isObject then return end
  local class = classes[described.class]
  if not class then
    class = {name = described.class, members = described.members, objects = {}}
    classes[class.name] = class
    queue(class)
  end
  keep(class.objects, value, 8)
  keep(objects, value, 64)
  return class
end

local function meetBranch(widget)
  meet(widget)
  for _, child in ipairs(widget:getChildren()) do meetBranch(child) end
end

-- The interpreter's own functions and those written in Lua cannot harm the engine, but may well never return.
local function isNative(value)
  return type(value) == "function" and not pcall(string.dump, value) and not tostring(value):find("builtin")
end

local function beginRound()
  waiting = {}
  for _, name in ipairs(sortedKeys(classes)) do queue(classes[name]) end
  for _, name in ipairs(sortedKeys(_G)) do
    local value = _G[name]
    if isNative(value) then
      waiting[#waiting + 1] = {name = name, native = value}
    elseif type(value) == "table" and value ~= _G and value ~= drive and value ~= package then
      for _, field in ipairs(sortedKeys(value)) do
        if isNative(value[field]) then waiting[#waiting + 1] = {name = name .. "." .. field, native = value[field]} end
      end
    elseif type(value) == "userdata" and not meet(value) then
      for _, make in ipairs({function() return g_widgets.createWidget(name, rootWidget) end,
                             function() return value.create(3031) end}) do
        local isMade, object = pcall(make)
        local class = isMade and meet(object)
        if class then class.make = class.make or make end
      end
    end
  end
  for _, module in ipairs(drive.modules()) do meet(modules[module.name]) end
  meetBranch(rootWidget)
end

-- The arguments -------------------------------------------------------------------------------------------------------

local callAtRandom
local depth, again = 0, nil

local numbers = {0, 0, 1, 1, 2, 3, 7, -1, -1, 0.5, 33, 100, 255, 256, 860, 3031, 65535, 65536, -70000, 2 ^ 31 - 1, -2 ^ 31,
                 2 ^ 32, 2 ^ 53, 1e300, -1e300, 1 / 0, -1 / 0, 0 / 0}
local texts = {"", "", " ", "a", "1", "-1", "0 0", "5 5 5 5", "%s%n%d", "{}", "{a, #f00}", "\0", "\255\n\t", "/", "..",
               "../a", "#ff000080", "left", "top", "parent", "prev", "Ctrl+A", "Button", "Label", "UIWidget", "TabBar",
               "MiniWindow", "Rowan", "UIWidget\n  id: a", "<div>a</div>", ("long "):rep(500)}
local function number() return pick(numbers) end
local function text() return pick(texts) end
local function object() return pick(objects) end

local handlers = {
  function() end,
  function() return true end,
  function() return {} end,
  function() error("a handler fails") end,
  function() coroutine.yield() end,
  function(sender) sender:destroy() end,
  function(sender) sender:destroyChildren() end,
  function(_, other) other:destroy() end,
  -- Only during a call: a callback that repeats its request at each answer would never let the simulated clock advance.
  function() if depth > 0 and depth < 3 then again() end end,
  function() if depth < 3 then callAtRandom() end end,
}
local function handler() return pick(handlers) end

local anything
local function list()
  local entry = pick({number, text, object, anything})
  return pick({{}, {entry()}, {entry(), entry(), entry()}, {[2] = entry(), [3031] = entry()}})
end
local function record()
  local player = g_session.getLocalPlayer()
  local circle = {}
  circle.x = circle
  return pick({{}, circle, {x = number(), y = number(), z = number()}, player and player:getPosition() or {},
               {x = number(), y = number(), width = number(), height = number()},
               {r = number(), g = number(), b = number(), a = number()},
               {id = number(), type = number(), name = text(), text = text(), callback = handler()}})
end
local function flag() return random(2) == 1 end
function anything() return pick({number, number, text, text, flag, object, handler, record, function() end})() end

local makers = {["a number"] = number, ["a text"] = text, ["a list"] = list, ["a record"] = record,
                ["a function"] = handler, ["an object"] = object}
local kinds = {["nil"] = "nothing", boolean = "a flag", number = "a number", string = "a text", table = "a table",
               ["function"] = "a function", userdata = "an object"}

-- Arguments of the wrong type are rejected early, so the error message is used to choose those of the next attempt.
local function heed(complaint, arguments)
  local wanted, got = tostring(complaint):match("expected (.-), got (%a+ ?%a*)")
  if not wanted then return false end
  local places = {}
  for i = 1, 6 do
    if kinds[type(arguments[i])] == got then places[#places + 1] = i end
  end
  local place = #places == 0 and random(3) or places[math.min(random(#places), random(#places))]
  local class = classes[wanted]
  arguments[place] = class and pick(class.objects) or (makers[wanted] or anything)()
  return true
end

-- Where scripts might meet what modules and engine keep with an object.
local fieldNames = {"attachments", "mapMarks", "world", "characterInfo", "tooltip", "content", "awaitedPicture"}

-- The calls -----------------------------------------------------------------------------------------------------------

local function targetOf(class)
  local target = pick(class.objects)
  if class.make and target:isDestroyed() and random(4) > 1 then
    local isMade, made = pcall(class.make)
    if isMade and meet(made) == class then return made end
  end
  return target
end

local function perform(call, target, arguments)
  if call.native then return call.native(unpack(arguments, 1, 6)) end
  if random(50) == 1 then target[pick(fieldNames)] = arguments[1] end
  if call.kind == "operation" then return target[call.name](target, unpack(arguments, 1, 6)) end
  local value = target[call.name]
  target[call.name] = arguments[1]
  return value
end

local function make(call)
  local target = call.class and targetOf(call.class)
  local arguments = {}
  for i = 1, random(5) - 1 do arguments[i] = (random(8) == 1 and list or anything)() end
  if call.kind == "signal" then arguments[1] = handler() end
  local function attempt()
    if isTelling then
      local told = {}
      for i = 1, 6 do told[i] = tostring(arguments[i]):sub(1, 30) end
      log(1, ("call %s %s(%s)"):format(tostring(target), call.name, table.concat(told, ", ")))
    end
    depth = depth + 1
    local works, result = pcall(perform, call, target, arguments)
    depth = depth - 1
    return works, result
  end
  again = attempt
  for _ = 1, 12 do
    local works, result = attempt()
    if works then return meet(result) end
    if not heed(result, arguments) then return end
  end
end

function callAtRandom()
  if #waiting > 0 then make(pick(waiting)) end
end

-- Between the calls the client draws what has become of it, and a player goes on using it.
local function play()
  local point = {x = random(1020), y = random(644)}
  pick({function() drive.click(point, pick({"left", "right"})) end,
        function() drive.drag(point, {x = random(1020), y = random(644)}) end,
        function() drive.wheel(point, "down") end,
        function() drive.press(pick({"Enter", "Escape", "Tab", "Up", "Down", "Backspace"})) end,
        function() drive.write("a") end})()
end

local calls = 0
local function round()
  beginRound()
  while #waiting > 0 do
    local place = random(#waiting)
    local call = waiting[place]
    waiting[place] = waiting[#waiting]
    waiting[#waiting] = nil
    make(call)
    calls = calls + 1
    if calls % 1000 == 0 then play() end
  end
  drive.pause(20)
end

drive.holdOpen()
drive.world(seed % 4 < 2 and 860 or 1525)
-- The first round destroys most things, so the seed decides which round gets the intact client.
if seed % 2 == 1 then
  drive.enterGame()
  drive.pause(100)
  round()
  pcall(g_session.forceLogout)
else
  drive.openLogin()
  round()
  pcall(drive.enterGame)
end
drive.pause(50)
round()
log(1, calls .. " calls survived")
