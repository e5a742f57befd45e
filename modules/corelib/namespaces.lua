-- Loaded modules, code in name spaces of its own, and files beside the calling one.

local engine = ...

-- Every loaded module under its name, beside the interpreter's own libraries; nothing for one that is not loaded.
modules = setmetatable(
  {_G = _G, string = string, table = table, math = math, os = os, bit = bit, coroutine = coroutine},
  {__index = function(_, name) return type(name) == "string" and engine.findModule(name) or nil end})
package = {loaded = modules}

-- A module that this code cannot do without: loads it when it is not loaded yet.
function require(name)
  if modules[name] ~= nil then return modules[name] end
  if not engine.isModule(name) then error("module '" .. name .. "' not found:\n\tno module '" .. name .. "'", 2) end
  if not engine.loadModule(name) then error("unable to load required module " .. name, 2) end
  return modules[name]
end

-- Loads a module that only loads on request. Returns whether it is loaded afterwards.
loadModule = engine.loadModule

-- The folder of the file whose function calls this one (depth 1), or is so many calls further out.
function getfsrcpath(depth)
  local source = engine.sourceOf((depth or 2) + 1)
  local folder = source and source:match("^(.*)/[^/]*$") or "/"
  return folder:sub(1, 1) == "/" and folder or "/" .. folder
end

-- A file's name as written beside the calling file, as a full path.
function resolvepath(path, depth)
  if path == nil or path:sub(1, 1) == "/" then return path end
  local folder = getfsrcpath((depth or 1) + 1)
  return folder .. (folder:sub(-1) == "/" and "" or "/") .. path
end

local function readFile(path)
  local text = engine.readFile(path)
  if not text then error("cannot read " .. path, 0) end
  return text
end

io = {content = function(path) return readFile("/" .. path) end}

-- The extension may be left out.
local function readSource(path) return readFile(engine.fileExists(path) and path or path .. ".lua") end

-- Runs a function or a file. All that it defines at its top level lands in a new name space, which is the result.
function runinsandbox(code, ...)
  local before = getfenv(0)
  local space = setmetatable({}, {__index = before})
  if type(code) == "string" then
    local path = resolvepath(code, 2)
    code = assert(loadstring(readSource(path), "=" .. path))
  end
  local own = getfenv(code)
  setfenv(code, space)
  setfenv(0, space)
  local works, failure = pcall(code, ...)
  setfenv(0, before)
  setfenv(code, own)
  if not works then error(failure, 0) end
  return space
end

function loadasmodule(name, path)
  if modules[name] == nil then
    local space = runinsandbox(resolvepath(path or name, 2))
    modules[name] = space
  end
  return modules[name]
end

-- The record's fields become names of the calling code.
function import(record)
  assert(type(record) == "table", "import needs a table")
  local space = getfenv(2)
  for name, value in pairs(record) do space[name] = value end
end

function export(value, name)
  if name then
    _G[name] = value
  else
    for field, content in pairs(value) do _G[field] = content end
  end
end

function unexport(names)
  for _, name in pairs(type(names) == "table" and names or {names}) do _G[name] = nil end
end
