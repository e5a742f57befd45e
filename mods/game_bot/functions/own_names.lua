-- The global names of the player's own code: the sandbox's, with a table in front of them. `pos = player:getPosition()`
-- must not end all tools that call `pos()`, nor must a helper `function hp()`. So what takes the name of one of the set's
-- functions or objects stays in that table, where all his code finds it. Only a function may take the place of one that
-- his code has read before: it wraps that, as after `local old = say`, and the tools shall call it.

local IS_TOOL = {["function"] = true, table = true, userdata = true}
local REPLACEABLE = {storage = "table", panel = "userdata"}  -- the set goes on with what he puts there

-- By names: what stays in front, what his code has read, and what it has put into the sandbox.
local kept, read, given = {}, {}, setmetatable({}, {__mode = "v"})

local function isTool(name, value)
  local present, kind = sandbox[name], type(value)
  if not IS_TOOL[type(present)] or present == given[name] or present == value then return false end
  return REPLACEABLE[name] ~= kind and not (read[name] and kind == "function" and type(present) == "function")
end

setmetatable(sandbox, {__index = function(_, name)
  if name == "panel" then return currentPanel() end
end})

return setmetatable({}, {
  __index = function(_, name)
    if kept[name] then return nil end
    read[name] = true
    return sandbox[name]
  end,
  __newindex = function(own, name, value)
    kept[name] = name == "time" or isTool(name, value) or nil  -- the clock would overwrite `time`
    if kept[name] then return rawset(own, name, value) end
    if sandbox[name] == nil or sandbox[name] == given[name] then given[name] = value end
    sandbox[name] = value
  end,
})
