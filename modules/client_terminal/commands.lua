-- The terminal's own commands, and how a typed line is run. Names that a line assigns stay among the commands.

local commands = setmetatable({}, {__index = _G})
commandEnv = commands

function commands.pcolored(text, color) terminal.addLine(tostring(text), color or "white") end
local say = commands.pcolored

function commands.clear() terminal.clear() end

function commands.ls(path)
  path = path or "/"
  if path:sub(-1) ~= "/" then path = path .. "/" end
  for _, name in ipairs(g_files.list(path) or error("there is no folder " .. path, 0)) do
    say(path .. name, g_files.isFolder(path .. name) and "blue" or "white")
  end
end

local isPinging = false

local function showPing(ms)
  say(g_session.getWorldName() .. " => " .. ms .. " ms", ms < 300 and "green" or ms < 600 and "yellow" or "red")
end

local function stopPing()
  if not isPinging then return end
  isPinging = false
  g_session.setPingInterval(1000)
  disconnect(g_session, {onPing = showPing})
end

function commands.ping()
  if isPinging then
    say("Ping stopped.")
    stopPing()
  elseif not g_session.hasFeature(GameClientPing) and not g_session.hasFeature(GameExtendedClientPing) then
    say("this server does not support ping", "red")
  elseif not g_session.isOnline() then
    say("ping command is only allowed when online", "red")
  else
    say("Starting ping...")
    isPinging = true
    g_session.setPingInterval(0)
    connect(g_session, {onPing = showPing})
  end
end

function commands.draw_debug_boxes() g_widgets.setDebugOutlines(not g_widgets.getDebugOutlines()) end
function commands.hide_map() modules.game_interface.getMapPanel():hide() end
function commands.show_map() modules.game_interface.getMapPanel():show() end
function commands.live_textures_reload() engine.reloadPictures() end

function commands.about_version()
  say(("%s %s\nRev  %s (%s)\nBuilt on %s"):format(g_application.getName(), engine.version, engine.revision,
                                                 engine.commit, engine.date))
end

function commands.about_graphics()
  say("Vendor " .. g_window.graphicsVendor())
  say("Renderer " .. g_window.rendererName())
  say("Version " .. g_window.graphicsVersion())
end

function commands.about_modules()
  for _, module in ipairs(engine.modules()) do
    say(module.name .. (module.isLoaded and " => loaded" or " => not loaded"), module.isLoaded and "green" or "red")
  end
end

-- The line as a function: Lua, or a function's name with words as its arguments. Else nothing, and what is wrong.
local function compile(line)
  local chunk, failure = loadstring(line:sub(1, 1) == "=" and "print(" .. line:sub(2) .. "\n)" or line, "=")
  if chunk then return setfenv(chunk, commands) end
  local name, rest = line:match("^([%w_]+)%s*(.*)$")
  local command = name and commands[name]
  if type(command) == "function" then
    local words = {}
    for word in rest:gmatch("%S+") do words[#words + 1] = word end
    return function() return command(unpack(words)) end
  end
  if name == line then return nil, "command not found" end
  return nil, "incorrect Lua syntax: " .. failure:gsub("^:%d+: ", "")
end

local function run(line)
  local chunk, failure = compile(line)
  if not chunk then return say("ERROR: " .. failure, "red") end
  local works, result = pcall(chunk)
  if not works then
    say("ERROR: command failed: " .. tostring(result):gsub("^:%d+: ", ""), "red")
  elseif result ~= nil then
    say(result)
  end
end

-- The longest beginning that all names with this one share; nothing when there is none.
local function complete(prefix)
  local names, seen = {}, {}
  for _, space in ipairs({_G, commands}) do
    for name in pairs(space) do
      if type(name) == "string" and name:sub(1, #prefix) == prefix and not seen[name] then
        names[#names + 1], seen[name] = name, true
      end
    end
  end
  if #names <= 1 then return names[1] end
  table.sort(names)
  print(">> " .. prefix)
  for _, name in ipairs(names) do print(name) end
  local first, last, length = names[1], names[#names], #prefix
  while length < #first and first:byte(length + 1) == last:byte(length + 1) do length = length + 1 end
  return first:sub(1, length)
end

return {run = run, complete = complete, stop = stopPing}
