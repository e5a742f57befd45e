-- The global names of the player's own code: the sandbox's, with a table in front of them. `pos = player:getPosition()`
-- must not end all tools that call `pos()`, nor must a helper `function hp()`. So what takes the name of one of the set's
-- functions or objects stays in that table, where all his code finds it. Only a function that goes on calling the one
-- whose place it takes, as after `local old = say`, is for the tools too.

local IS_TOOL = {["function"] = true, table = true, userdata = true}
local REPLACEABLE = {storage = "table", panel = "userdata"}  -- the set goes on with what he puts there

-- By names: what stays in front, and what his code has put into the sandbox.
local kept, given = {}, setmetatable({}, {__mode = "v"})
local renamed = setmetatable({}, {__mode = "k"})  -- the functions that have a name of his, as after `old = say`

local function wraps(value, present)
  return type(value) == "function" and type(present) == "function" and
    (renamed[present] or closesOver(value, present))
end

local function isTool(name, value)
  local present = sandbox[name]
  if not IS_TOOL[type(present)] or present == given[name] or present == value then return false end
  return REPLACEABLE[name] ~= type(value) and not wraps(value, present)
end

setmetatable(sandbox, {__index = function(_, name)
  if name == "panel" then return currentPanel() end
end})

return setmetatable({}, {
  __index = function(_, name)
    if not kept[name] then return sandbox[name] end
  end,
  __newindex = function(own, name, value)
    kept[name] = name == "time" or isTool(name, value) or nil  -- the clock would overwrite `time`
    if kept[name] then return rawset(own, name, value) end
    if sandbox[name] == nil or sandbox[name] == given[name] then
      given[name] = value
      if type(value) == "function" then renamed[value] = true end
    end
    sandbox[name] = value
  end,
})
