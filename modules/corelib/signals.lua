-- Hearing what happens, and calling what may fail.
--
-- A signal is a field "on...". The engine's own signals (widget.onClick, or Creature.onWalk for every
-- creature) keep their handlers themselves. In any other field, of a table or an object, stands nothing, one handler
-- or a list of them in calling order. A change makes a new list: the old one may be running, or belong to a class.

local engine = ...

-- Both forms of the arguments as a table of handlers by name, and what follows them.
local function byName(signals, handler, front)
  if type(signals) == "string" then return {[signals] = handler}, front end
  return signals, handler
end

-- connect(object, {onClick = handler}, front) or connect(object, "onClick", handler, front)
function connect(object, ...)
  if object == nil then return end
  local handlers, front = byName(...)
  for name, handler in pairs(handlers) do
    if type(handler) ~= "function" then
      perror("unable to connect a non function value\n" .. engine.stackTrace())
    end
    if engine.connectSignal(object, name, handler, front) then
      -- the engine keeps it
    elseif object[name] == nil then
      object[name] = handler
    else
      local slot = object[name]
      local list = type(slot) == "table" and table.copy(slot) or {slot}
      table.insert(list, front and 1 or #list + 1, handler)
      object[name] = list
    end
  end
end

-- disconnect(object, {onClick = handler}) or disconnect(object, "onClick", handler); without a handler the signal is
-- emptied.
function disconnect(object, signals, handler)
  if object == nil then return end
  if type(signals) == "string" and handler == nil then
    engine.disconnectSignal(object, signals)
    object[signals] = nil
    return
  end
  if type(signals) ~= "string" and type(signals) ~= "table" then
    perror("unable to disconnect\n" .. engine.stackTrace())
    return
  end
  for name, given in pairs(byName(signals, handler)) do
    local slot = object[name]
    if engine.disconnectSignal(object, name, given) then
      -- the engine kept it
    elseif slot == given then
      object[name] = nil
    elseif type(slot) == "table" then
      local list = table.copy(slot)
      table.removevalue(list, given)
      object[name] = #list > 1 and list or list[1]
    end
  end
end

-- The first result, or false when it failed.
function protectedcall(func, ...)
  local works, result = pcall(func, ...)
  if works then return result end
  perror(result)
  return false
end

-- Calls what a signal holds. A list runs until a handler answers neither false nor nothing, which gives true.
function signalcall(slot, ...)
  if slot == nil then return false end
  if type(slot) == "function" then return protectedcall(slot, ...) end
  if type(slot) ~= "table" then error("attempt to call a non function value", 2) end
  for _, handler in ipairs(slot) do
    if protectedcall(handler, ...) then return true end
  end
  return false
end
