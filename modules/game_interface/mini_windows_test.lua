-- The windows of the side columns: what a player does to them by mouse, and how the character finds them the next time.
g_window.resize({width = 1020, height = 1000})  -- room for four windows below the main column
drive.enterGame("Rowan")
assert(drive.waitFor("minimapWindow"))
modules.game_skills.close()  -- their room in the column is needed
modules.game_battle.close()
drive.click("leftIncreaseSidePanels")
drive.pause(300)

local windows = {}
for _, name in ipairs({"skills", "battle", "vip", "quests"}) do
  local window = assert(g_widgets.loadLayoutText([[
MiniWindow
  height: 130
  ContentsPanel
    layout: verticalBox
]]), g_widgets.failure())
  window:setId(name .. "Test")
  window:childById("miniwindowTitle"):setText(name)
  window:setup()
  for i = 1, 10 do g_widgets.createWidget("ListLabel", window:childById("contentsPanel")):setText(name .. " " .. i) end
  windows[name] = window
end
local function start()
  for _, name in ipairs({"quests", "vip", "skills", "battle"}) do windows[name]:setupOnStart() end
  drive.pause(100)
end
local function titleOf(name)
  local bar = windows[name]:childById("miniwindowTopBar"):getRect()
  return {x = bar.x + 30, y = bar.y + 8}
end
start()
local right, left = windows.vip:getParent(), drive.find("gameLeftPanel")
assert(right:getId() == "gameRightPanel")

local column = left:getRect()
drive.drag(titleOf("battle"), {x = column.x + 40, y = column.y + 100})
drive.holdMouse(titleOf("skills"), true)
drive.move({x = 400, y = 300})
drive.move({x = column.x + 40, y = column.y + 20})
drive.shot("mini-windows-gap.png")
drive.holdMouse({x = column.x + 40, y = column.y + 20}, false)
assert(left:firstChild() == windows.skills, "it does not go where the gap has opened")
drive.drag(titleOf("vip"), {x = 400, y = 200})
drive.click(windows.quests:childById("minimizeButton"))
drive.doubleClick(titleOf("quests"))
assert(windows.quests:getHeight() == 130)
drive.click(windows.quests:childById("minimizeButton"))
local border = windows.battle:childById("bottomResizeBorder")
local edge = border:getRect()
drive.drag(border, {x = edge.x + 60, y = edge.y + 52})
drive.click(windows.skills:childById("lockButton"))
drive.drag(titleOf("skills"), {x = 400, y = 300})
assert(windows.skills:getParent() == left, "a locked window does not stay")
drive.shot("mini-windows.png")

local function describe()
  local all = {}
  for _, name in ipairs({"skills", "battle", "vip", "quests"}) do
    local window = windows[name]
    local parent = window:getParent()
    table.insert(all, table.concat({name, parent:getId(), parent:childPosition(window), window:getX(), window:getY(),
                                    window:getHeight()}, " "))
  end
  return table.concat(all, "\n")
end
local before = describe()

drive.press("Ctrl+L")
assert(drive.waitFor(function() return not g_session.isOnline() end))
for _, window in pairs(windows) do window:setParent(nil, true) end
drive.enterGame("Rowan")
assert(drive.waitFor("minimapWindow"))
drive.pause(300)
start()
drive.shot("mini-windows-again.png")
assert(describe() == before, describe())

-- What floats is pushed inside when the client's window shrinks, and goes back with it.
g_window.resize({width = 1600, height = 900})
drive.pause(100)
drive.drag(titleOf("vip"), {x = 1200, y = 300})
local function resized(width, height)
  g_window.resize({width = width, height = height})
  drive.pause(100)
  return windows.vip:getRect()
end
local function isAtEdge(vip) return vip.x + vip.width == 1020 end
local place = windows.vip:getPosition()
assert(isAtEdge(resized(1020, 644)))
drive.press("Ctrl+L")
assert(drive.waitFor(function() return not g_session.isOnline() end))
drive.enterGame("Rowan")
drive.pause(300)
start()
assert(isAtEdge(windows.vip:getRect()))
for _ = 1, 3 do  -- through the full view, which lowers the screen
  drive.press("Ctrl+.")
  drive.pause(100)
end
local again = resized(1600, 900)
assert(again.x == place.x and again.y == place.y)

-- So does the chat in the full view, as wide as it was made.
drive.press("Ctrl+.")
drive.press("Ctrl+.")
local chat = drive.find("gameBottomPanel")
local edge = chat:getRect()
drive.drag({x = edge.x + edge.width - 1, y = edge.y + 60}, {x = edge.x + 900, y = edge.y + 60})
local before = json.encode(chat:getRect())
resized(1020, 644)
assert(chat:getWidth() < 900)
resized(1600, 900)
drive.equal(json.encode(chat:getRect()), before)
