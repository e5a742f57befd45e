-- Every window of the client, and how a player opens it filled with true data. For tests that visit them all:
--
--   local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
--   windows.visit(function(widget, window) drive.shot(window.name .. ".png") end)
--
-- or one of them, in any language: `local market = windows.open("market")` ... `windows.close("market")`.

local windows = {all = {}}

-- A row of the table, which stands in window_table.lua:
--   name        its own, fit for a file's name
--   id          of its widget; without one it is whatever comes to lie on top of the screen
--   kind        "dialog" (floats over the game), "side" (in a column), "page" (a tab of its parent) or "login"
--   from, to    the versions that have it; without them, all
--   character   who has the right or the means for it; else anybody, and Rowan when nobody plays
--   parent      the window from which it is opened
--   open        what the player does, with the parent's widget before him
--   close       given its widget; without it Escape, or the cross of a side window
--   confirm     the text of the button that Enter stands for, where it is not "Ok"
--   ownKeys     Enter, or Escape too, means something else in it
--   comesByItself  the keys stay where they are, and a line that is begun there comes before it
--   anyTime     it belongs to the client, and stays when the game ends
--   abandon     undoes what `open` has done in the world, when the window has gone by itself
local byName = {}
for place, window in ipairs(assert(loadstring(g_files.read("/tests/drive/window_table.lua"), "@window_table.lua"))()) do
  window.kind = window.kind or "dialog"
  windows.all[place], byName[window.name] = window, window
end

function windows.named(name) return type(name) == "table" and name or byName[name] or error("no window " .. name, 2) end

-- The one with which the way to it begins.
function windows.first(window) return window.parent and windows.first(windows.named(window.parent)) or window end

function windows.isOfGame(window) return windows.first(window).kind ~= "login" end

local function existsNow(window)
  return drive.version >= (window.from or 0) and drive.version <= (window.to or math.huge) and
         (not window.parent or existsNow(windows.named(window.parent)))
end

-- Those of drive.version. With `wanted`, only the rows for which it answers true.
function windows.list(wanted)
  local found = {}
  for _, window in ipairs(windows.all) do
    if existsNow(window) and (not wanted or wanted(window)) then found[#found + 1] = window end
  end
  return found
end

function windows.isShown(widget) return widget ~= nil and not widget:isDestroyed() and widget:isVisible() end

-- The widgets that lie on the screen itself, from the bottom up.
function windows.onTop()
  local shown = {}
  for _, widget in ipairs(rootWidget:getChildren()) do
    if widget:isVisible() and not widget:isPhantom() then shown[#shown + 1] = widget end
  end
  return shown
end

local function newOnTop(before)
  local known, now = {}, windows.onTop()
  for _, widget in ipairs(before) do known[widget] = true end
  for place = #now, 1, -1 do
    if not known[now[place]] then return now[place] end
  end
end

local function bringPlayer(window)
  local first = windows.first(window)
  local character = first.kind ~= "login" and (first.character or g_session.isOnline() and g_session.getCharacterName() or "Rowan")
  if g_session.isOnline() and g_session.getCharacterName() ~= character then drive.logOut() end
  if character and not g_session.isOnline() then
    drive.enterGame(character)
    drive.world():keepPeace()
    drive.pause(300)
  end
end

local opened = {}  -- the widgets, by their rows

-- The widget of a window that `open` has opened, while it can be seen.
function windows.widget(name)
  local widget = opened[windows.named(name)]
  return windows.isShown(widget) and widget or nil
end

-- Opens it, after its parents, and gives its widget. It logs in or out, or changes the character, where it must.
function windows.open(name)
  local window = windows.named(name)
  bringPlayer(window)
  local parent = window.parent and (windows.widget(window.parent) or windows.open(window.parent))
  local widget = window.id and drive.find(window.id)
  if not windows.isShown(widget) then
    local before = windows.onTop()
    window.open(parent)
    local function isThere()
      widget = window.kind == "page" and parent or window.id and drive.find(window.id) or not window.id and newOnTop(before)
      return widget and windows.isShown(widget)
    end
    if not drive.waitFor(isThere) then error("the window " .. window.name .. " does not open", 2) end
    drive.pause(250)  -- answers arrive, and dialogs begin to take keys
  end
  opened[window] = widget
  return widget
end

-- For a test that has ended the game under open windows.
function windows.forget()
  for window in pairs(opened) do
    if window.abandon then window.abandon() end
  end
  opened = {}
end

-- Closes it and its parents, as far as they are still open.
function windows.close(name)
  local window = windows.named(name)
  local widget = windows.widget(window)
  if widget and window.kind ~= "page" then
    if window.close then window.close(widget)
    elseif window.kind == "side" then drive.click(widget:descendantById("closeButton"))
    else drive.press("Escape") end
    if not window.stays and not drive.waitFor(function() return not windows.isShown(widget) end) then
      error("the window " .. window.name .. " does not close", 2)
    end
  end
  if opened[window] and window.abandon then window.abandon() end
  opened[window] = nil
  if window.parent then windows.close(window.parent) end
end

-- Opens each window of the version in turn, hands it to `look(widget, row)` and closes it. `wanted` is that of `list`.
function windows.visit(look, wanted)
  for _, window in ipairs(windows.list(wanted)) do
    local widget = windows.open(window)
    if look then look(widget, window) end
    windows.close(window)
  end
end

return windows
