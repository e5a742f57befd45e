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

-- Moves while the widget is pressed: callback(position, way)
function g_mouse.bindPressMove(widget, callback)
  connect(widget, {onMouseMove = function(_, position, way)
    if not widget:isPressed() then return false end
    callback(position, way)
    return true
  end})
end

-- All moves over it: callback(position, way)
function g_mouse.bindMove(widget, callback)
  connect(widget, {onMouseMove = function(_, position, way)
    callback(position, way)
    return true
  end})
end

-- Presses of this button, or of any: callback(position, button)
function g_mouse.bindPress(widget, callback, button)
  connect(widget, {onMousePress = function(_, position, pressed)
    if button and pressed ~= button then return false end
    callback(position, pressed)
    return true
  end})
end

-- Drops onto it: callback(position)
function g_mouse.bindOnDrop(widget, callback)
  connect(widget, {onDrop = function(_, _, position)
    callback(position)
    return true
  end})
end
