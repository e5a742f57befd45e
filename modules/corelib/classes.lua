-- Classes of scripts. An instance has copies of its class's fields and of every base's, as they were when it was made.

local engine = ...

-- The classes of widgets are names in every script: connect(UIButton, {onClick = handler}) hears all buttons.
setmetatable(_G, {__index = function(_, name)
  local class = engine.widgetClass(name)
  if class then rawset(_G, name, class) end
  return class
end})

local function copyFields(class, instance)
  for name, value in pairs(class) do instance[name] = value end
  return instance
end

local function newRecord(name, make)
  local class = {__class = name}
  function class.internalCreate() return copyFields(class, make()) end
  function class.getClassName() return name end
  class.create = class.internalCreate
  return class
end

function newclass(name)
  if not name then perror("new class has no name.\n" .. engine.stackTrace()) end
  return newRecord(name, function() return {} end)
end

-- The base may be a class of the engine; instances are then objects of the engine. Styles and layouts can name a class
-- of widgets that stands among the global names.
function extends(base, name)
  if not name then perror("extended class has no name.\n" .. engine.stackTrace()) end
  return newRecord(name, function() return base.create() end)
end

-- The operations of an object's class, each bound to this object.
function makesingleton(object)
  local singleton = {}
  local class = object.getClassName and _G[object:getClassName()]
  if type(class) == "userdata" then  -- a class of the engine, whose operations cannot be listed
    return setmetatable(singleton, {__index = function(_, name)
      local operation = class[name]
      return type(operation) == "function" and function(...) return operation(object, ...) end or nil
    end})
  end
  if type(class) ~= "table" then return singleton end
  for name, operation in pairs(class) do
    if type(operation) == "function" then
      singleton[name] = function(...) return operation(object, ...) end
    end
  end
  return singleton
end
