-- No key of a new player means two things, in either chat mode, but for those that are listed here.
drive.atVersions(860, 1525)
local player = drive.enterGame("Warden")  -- a game master has the most keys
local console, hotkeys, bars = modules.game_console, modules.game_hotkeys, modules.game_actionbar

-- How many meanings they have on purpose, while the keys write and while they walk
local kShared = {
  Escape = {2, 1},      -- leaves the chat's line, stops the character
  Enter = {3, 2},       -- opens the chat, sends its line; shows a hidden chat
  ["Ctrl+A"] = {2, 1},  -- empties the chat's line; opens the kill tasks, or turns west
  ["Ctrl+C"] = {2, 1},  -- copies from the line or from the tab
  ["Ctrl+W"] = {1, 2},  -- clears the map of texts, turns north
}

-- One meaning binds the key going down, being pressed and coming up at most once each.
local function countBound(widget, meanings)
  if not widget:isVisible() then return end
  local bound, here = widget.keyBindings, {}
  for _, moment in ipairs(bound and {bound.down, bound.press, bound.up} or {}) do
    for combo, count in pairs(moment) do here[combo] = math.max(here[combo] or 0, count) end
  end
  for combo, count in pairs(here) do meanings[combo] = (meanings[combo] or 0) + count end
  for _, child in ipairs(widget:getChildren()) do countBound(child, meanings) end
end

local function check(column)
  local meanings = {}
  countBound(rootWidget, meanings)
  assert(meanings["Ctrl+L"] and meanings.Up and meanings.Tab, "the keys are found")
  for _, entry in ipairs(bars.ApiJson.getHotkeyEntries(console.isChatEnabled() and "chatOn" or "chatOff")) do
    local combo = entry.keysequence
    if combo ~= "" then meanings[combo] = (meanings[combo] or 0) + 1 end
  end
  for combo, count in pairs(meanings) do
    if hotkeys.isHotkeyUsedByManager(combo) then count = count + 1 end
    assert(count == (kShared[combo] and kShared[combo][column] or 1), combo .. " has " .. count .. " meanings")
  end
end

local function areTasksOpen() return drive.waitFor("tasksWindow", 50) end

check(1)
drive.write("hello")
drive.press("Ctrl+A")
assert(console.getConsole():getText() == "" and not areTasksOpen())
drive.press("Ctrl+A")
assert(areTasksOpen())
drive.press("Escape")

drive.press("Ctrl+Z")
assert(drive.waitFor("bugReportWindow"))
drive.press("Ctrl+A")
assert(not areTasksOpen(), "in any other field it selects all, even nothing")
drive.press("Escape")

console.toggleChat()
drive.pause()
check(2)
drive.press("Ctrl+A")
assert(player:getDirection() == West and not areTasksOpen())
