-- The global names of the player's own code: the sandbox's, with a table in front of them. `pos = player:getPosition()`
-- must not end all tools that call `pos()`. So what cannot do the work of the tool whose name it takes stays in that
-- table, where all his code finds it, and so do his `now` and `time`, which the clock would overwrite.

local TOOLS = {["function"] = "function", table = "object", userdata = "object"}
local CLOCK = {now = true, time = true}

local kept, given = {}, {}  -- names: of values that stay in front, and of those that his code has put into the sandbox

return setmetatable({}, {
  __index = function(_, name)
    if not kept[name] then return sandbox[name] end
  end,
  __newindex = function(own, name, value)
    local tool = not given[name] and TOOLS[type(sandbox[name])]
    if CLOCK[name] or tool and tool ~= TOOLS[type(value)] then
      kept[name] = true
      rawset(own, name, value)
    else
      kept[name], given[name] = nil, true
      sandbox[name] = value
    end
  end,
})
