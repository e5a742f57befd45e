-- The global names of the player's own code: a table of its own in front of the set's. It reads the set's names, and what
-- it assigns stays there, so `hp = 50` stops no healing. The set finds there only what it lacks, such as a function that
-- its tools call when he has written one. Only `panel` is for the builders of widgets too.

local own = {}

setmetatable(sandbox, {__index = function(_, name)
  if name == "panel" then return currentPanel() end
  return rawget(own, name)
end})

return setmetatable(own, {
  __index = sandbox,
  __newindex = function(_, name, value)
    if name == "panel" then
      sandbox.panel = value
    elseif name ~= "storage" then
      rawset(own, name, value)
    elseif value ~= sandbox.storage then -- another table would not be saved
      sandbox.error("storage cannot be replaced. Set what it holds, as in storage.limit = 50.")
    end
  end,
})
