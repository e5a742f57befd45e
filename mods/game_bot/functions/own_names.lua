-- The global names of the player's own code: the sandbox's, with a table in front of them. `pos = player:getPosition()`
-- must not end all tools that call `pos()`, nor must a helper `function hp()`. So what takes the name of one of the
-- set's functions or objects stays in that table. Only a function that goes on calling the one whose place it takes, as
-- after `local old = say`, is for the tools too. This file gives a function that makes such a table.

local IS_TOOL = {["function"] = true, table = true, userdata = true}

-- By names: what he has put into the sandbox. All his code shares it, wherever he has written it first.
local given = setmetatable({}, {__mode = "v"})

setmetatable(sandbox, {__index = function(_, name)
  if name == "panel" then return currentPanel() end
end})

return function()
  local kept = {}  -- the names of what stays in front
  local named = setmetatable({}, {__mode = "k"})  -- the functions to which this code gives a name, as in `old = say`

  local function wraps(value, present)
    return type(value) == "function" and type(present) == "function" and (named[present] or closesOver(value, present))
  end

  -- The functions of a shipped file that he has changed are tools for his other files.
  local function isTool(name, value)
    local present = sandbox[name]
    if not IS_TOOL[type(present)] or present == value then return false end
    if present == given[name] and (type(present) ~= "function" or named[present]) then return false end
    return not (name == "panel" and type(value) == "userdata") and not wraps(value, present)
  end

  return setmetatable({}, {
    __index = function(_, name)
      if not kept[name] then return sandbox[name] end
    end,
    __newindex = function(own, name, value)
      if name == "storage" and type(value) == "table" then  -- the set's own one also holds the tools' settings
        for key, field in pairs(value) do sandbox.storage[key] = field end
        value = sandbox.storage
      end
      kept[name] = name == "time" or isTool(name, value) or nil  -- the clock would overwrite `time`
      if kept[name] or name == "now" then return rawset(own, name, value) end  -- `now` until the clock is read
      if sandbox[name] == nil or sandbox[name] == given[name] then
        given[name] = value
        if type(value) == "function" then named[value] = true end
      end
      sandbox[name] = value
    end,
  })
end
