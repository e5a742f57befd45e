-- The global names of the player's own code: the sandbox's, with a table in front of them. `pos = player:getPosition()`
-- must not end all tools that call `pos()`, nor must a helper `function hp()`. So what takes the name of one of the
-- set's functions or objects stays in that table. Only a function that goes on calling what the tools have had there, as
-- after `local old = say`, is for them too, and so is `say = old`. This file gives a function that makes such a table.

local IS_TOOL = {["function"] = true, table = true, userdata = true}
local NOTHING = {}  -- stands for `hp = nil`
local STEPS = 3  -- in which a function gets to another, by way of his own functions and tables

-- By names: what he has put into the sandbox. All his code shares it, wherever he has written it first.
local given = setmetatable({}, {__mode = "v"})
local former = {}  -- by names: the functions that the tools have had there, as keys

setmetatable(sandbox, {__index = function(_, name)
  if name == "panel" then return currentPanel() end
end})

-- What a function reaches: the local names around it, and those of his global ones that its code has.
local function reachedBy(body)
  local reached, isScript, code = localsAround(body), pcall(string.dump, body, true)
  for name, value in pairs(isScript and given or {}) do
    if code:find(name, 1, true) then reached[name] = value end
  end
  return reached
end

local function leadsTo(functions, value, steps)
  if functions[value] then return true end
  local isFunction = type(value) == "function"
  if steps == 0 or not (isFunction or type(value) == "table") then return false end
  for _, inner in pairs(isFunction and reachedBy(value) or value) do
    if leadsTo(functions, inner, steps - 1) then return true end
  end
  return false
end

local function isForTools(name, value, present)
  if value == present or (name == "panel" and type(value) == "userdata") then return true end
  if type(value) ~= "function" or type(present) ~= "function" then return false end
  former[name] = former[name] or setmetatable({}, {__mode = "k"})
  former[name][present] = true
  return leadsTo(former[name], value, STEPS)
end

return function(front)
  return setmetatable({}, {
    __index = function(_, name)
      local value = front[name]
      if value == nil then return sandbox[name] end
      if value ~= NOTHING then return value end
    end,
    __newindex = function(own, name, value)
      if name == "storage" and type(value) == "table" then return replaceStorage(value) end
      local present = sandbox[name]
      local isTool = IS_TOOL[type(present)]
      -- The functions of a shipped file that he has changed are tools for his other files.
      if present == given[name] then isTool = type(present) == "function" and getfenv(present) ~= own end
      local isClock = name == "time" or name == "now"  -- his `now` goes when the clock is read
      if isClock or (isTool and not isForTools(name, value, present)) then
        front[name] = value == nil and NOTHING or value
        return
      end
      front[name] = nil
      if not isTool then given[name] = value end
      sandbox[name] = value
    end,
  })
end
