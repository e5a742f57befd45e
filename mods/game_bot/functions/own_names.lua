-- The global names of the player's own code: the sandbox's, with a table in front of them. `pos = player:getPosition()`
-- must not end all tools that call `pos()`, nor must a helper `function hp()`. So what takes the name of one of the
-- set's functions or objects stays in that table. Only in a file that has read the function before, as in
-- `local old = say`, is another one for the tools too; `say = old` brings theirs back from anywhere. This file gives a
-- function that makes the names for one file: his files share `front`.

local IS_TOOL = {["function"] = true, table = true, userdata = true}
local NOTHING = {}  -- stands for `hp = nil`

-- By names: what he has put into the sandbox. All his code shares it, wherever he has written it first.
local given = setmetatable({}, {__mode = "v"})
local frontOf = setmetatable({}, {__mode = "k"})  -- by the names of a file
local replaced = {}  -- by names: the tools' own functions, where another one has taken the place

setmetatable(sandbox, {__index = function(_, name)
  if name == "panel" then return currentPanel() end
end})

return function(front)
  local read = {}

  local function isForTools(name, value, present)
    if value == present or (name == "panel" and type(value) == "userdata") then return true end
    if type(value) ~= "function" or type(present) ~= "function" then return false end
    if read[name] then replaced[name] = replaced[name] or present end
    return read[name] or value == replaced[name]
  end

  local names = setmetatable({}, {
    __index = function(_, name)
      local value = front[name]
      if value == NOTHING then return nil end
      if value ~= nil then return value end
      read[name] = true
      return sandbox[name]
    end,
    __newindex = function(_, name, value)
      if name == "storage" and type(value) == "table" then return replaceStorage(value) end
      local present = sandbox[name]
      local isTool = IS_TOOL[type(present)]
      -- The functions of a shipped file that he has changed are tools for his other files.
      if present == given[name] then isTool = type(present) == "function" and frontOf[getfenv(present)] ~= front end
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
  frontOf[names] = front
  return names
end
