-- The mouse: where it is, what is held, how it looks, and handlers for what it does on a widget.

g_mouse = {}
for _, name in ipairs {"mousePosition", "isButtonPressed", "pushCursor", "popCursor", "isCursorChanged",
                       "setSystemCursor", "restoreSystemCursor", "useSystemCursor"} do
  g_mouse[name] = g_window[name]
end

-- Calls back at the press and then for as long as the button is held: callback(widget, position, button, heldMs)
function g_mouse.bindAutoPress(widget, callback, delay, button, interval)
  button, interval = button or MouseLeftButton, interval or 30
  connect(widget, {onMousePress = function(_, position, pressed)
    if pressed ~= button then return false end
    local start = g_clock.millis()
    callback(widget, position, button, 0)
    periodicalEvent(
      function() callback(widget, g_window.mousePosition(), button, g_clock.millis() - start) end,
      function() return not widget:isDestroyed() and g_window.isButtonPressed(button) end,
      interval, delay)
    return true
  end})
end

-- Events that match `concerns` are consumed. The callback gets the signal's arguments, without the widget.
local function take(widget, signal, callback, concerns)
  connect(widget, {[signal] = function(_, ...)
    if concerns and not concerns(...) then return false end
    callback(...)
    return true
  end})
end

-- Moves while the widget is pressed: callback(position, way)
function g_mouse.bindPressMove(widget, callback)
  take(widget, "onMouseMove", callback, function() return widget:isPressed() end)
end

-- All moves over it: callback(position, way)
function g_mouse.bindMove(widget, callback) take(widget, "onMouseMove", callback) end

-- Presses of this button, or of any: callback(position, button)
function g_mouse.bindPress(widget, callback, button)
  take(widget, "onMousePress", callback, function(_, pressed) return not button or pressed == button end)
end

-- Drops onto it: callback(position)
function g_mouse.bindOnDrop(widget, callback)
  take(widget, "onDrop", function(_, position) callback(position) end)
end
