-- In every dialog Escape closes it and nothing else, and Enter does what its confirming button does; without such a
-- button, nothing. Neither key reaches the chat, which has the keys again afterwards.
drive.atVersions(860, 1525)
local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
drive.openLogin()

local function titlesOnTop()
  local titles = {}
  for place, widget in ipairs(windows.onTop()) do titles[place] = widget:getText() end
  return table.concat(titles, "|")
end

local function leaveGame()
  if not g_session.isOnline() then return end
  g_session.forceLogout()
  assert(drive.waitFor(function() return not g_session.isOnline() end))
  windows.forget()
end

local function checkEscape(window)
  local parent = window.parent and windows.open(window.parent)
  local widget = windows.open(window)
  drive.press("Escape")
  drive.pause(300)
  if windows.isShown(widget) then return "Escape leaves it open" end
  if parent and not windows.isShown(parent) then return "Escape closes its parent too" end
  windows.close(window)
  if not windows.isOfGame(window) then return end
  drive.write("x")
  local typed = drive.find("consoleTextEdit"):getText()
  drive.find("consoleTextEdit"):setText("")
  if typed ~= "x" then return "after Escape the chat does not have the keys" end
end

local function requestsSent()
  local names = {}
  for _, name in ipairs(drive.world():requestNames()) do
    if not name:lower():find("ping") then names[#names + 1] = name end
  end
  return table.concat(names, " ")
end

-- What is on the screen after the action, and what the server was asked: a dialog that is cancelled closes too.
local function outcome(window, action)
  local widget = windows.open(window)
  local chat, draft = modules.game_console, drive.find("consoleTextEdit")
  chat.consoleTabBar:selectTab(chat.defaultTab)  -- a channel that was chosen is in front
  draft:setText(window.comesByItself and "" or "draft")
  drive.world():forgetRequests()
  action(widget)
  drive.pause(300)
  local result = (windows.isShown(widget) and "open, " or "closed, ") .. titlesOnTop() .. ", " .. draft:getText()
  -- Not at a login: a character's second one sends more than his first.
  if windows.isOfGame(window) then result = result .. ", " .. requestsSent() end
  draft:setText("")
  -- Whatever has come of it goes away.
  if windows.first(window).anyTime or not windows.isOfGame(window) then
    if windows.isShown(widget) and windows.onTop()[#windows.onTop()] ~= widget then drive.press("Escape") end
    windows.close(window)
  elseif windows.isShown(widget) or window.parent then
    leaveGame()
  else
    windows.close(window)
  end
  return result
end

local function checkEnter(window)
  local byMouse = outcome(window, function(widget)
    local button = drive.findText(window.confirm or "Ok", widget)
    assert(button or not window.confirm, window.name .. " has no such button")
    if button then drive.click(button) end
  end)
  local byKey = outcome(window, function() drive.press("Enter") end)
  if byKey ~= byMouse then return "Enter gives '" .. byKey .. "', its button '" .. byMouse .. "'" end
end

local faults = {}
for _, window in ipairs(windows.list(function(row) return row.kind == "dialog" and not row.ownKeys end)) do
  for _, check in ipairs {checkEscape, checkEnter} do
    local fault = check(window)
    if fault then
      faults[#faults + 1] = window.name .. ": " .. fault
      leaveGame()
    end
  end
end

-- The setup windows of the larger script set
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
leaveGame()
drive.enterGame("Rowan")
local known = {}
for _, widget in ipairs(rootWidget:getChildren()) do known[widget] = true end
sets.start("Ulvane_4.8")
local tried = 0
for _, widget in ipairs(rootWidget:getChildren()) do
  if not known[widget] and drive.describe(widget).class == "UIWindow" then
    tried = tried + 1
    widget:show()
    widget:focus()
    drive.press("Escape")
    if windows.isShown(widget) then faults[#faults + 1] = widget:getText() .. ": Escape leaves it open" end
  end
end
assert(tried > 10, "the set's windows were not found")

assert(#faults == 0, "\n" .. table.concat(faults, "\n"))
