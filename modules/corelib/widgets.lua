-- The widget functions that must be written in Lua: those that need the calling file, or return two results.

local engine = ...

-- A relative name means the layout beside the calling file, where there is one.
local function besideCaller(path, caller)
  local folder = caller and caller:match("^(/.+)/[^/]*$")
  if not folder or type(path) ~= "string" or path == "" or path:starts("/") or path:find("\n") then return path end
  local beside = folder .. "/" .. path
  return engine.fileExists(beside:ends(".qnui") and beside or beside .. ".qnui") and beside or path
end

for _, name in ipairs({"loadLayout", "displayLayout", "importStyle"}) do
  g_widgets[name] = nil -- what an earlier run of this file has put there
  local load = g_widgets[name]
  g_widgets[name] = function(path, ...)
    if path == g_widgets then return load(...) end
    return load(besideCaller(path, engine.sourceOf(2)), ...)
  end
end

function UIImageView:getImagePosition(x, y)
  local point = self:getImagePoint(x, y)
  return point.x, point.y
end
