-- The game screen as players arrange it: columns of windows, the three views of the map, the full minimap with a mark,
-- what the server says, and the questions before leaving.
drive.enterGame("Rowan")
assert(drive.waitFor("minimapWindow"))
local world = drive.world()
world:moveTo("Rowan", {x = 1112, y = 1092, z = 7})
drive.pause(300)

-- Messages
for _, message in ipairs({{33, "You see a lamp.\nIt is lit."}, {19, "The market closes at midnight."},
                          {54, "The server will be saved in five minutes. Please find a safe place."},
                          {18, "There is not enough room."}, {254, "Ann: Are you coming?"}}) do
  drive.send("onTextMessage", {mode = message[1], text = message[2]})
end
assert(drive.waitFor("statusLabel"))
drive.shot("screen-messages.png")

-- Columns
for _, arrow in ipairs({"leftIncreaseSidePanels", "leftIncreaseSidePanels", "rightIncreaseSidePanels"}) do
  drive.click(arrow)
end
assert(drive.find("gameLeftExtraPanel"):isVisible() and drive.find("gameRightExtraPanel"):isVisible())
g_window.resize({width = 1920, height = 1080})
drive.pause(300)
drive.click("gameSelectLeftColumn")
drive.shot("screen-columns.png")
for _, arrow in ipairs({"leftDecreaseSidePanels", "leftDecreaseSidePanels", "rightDecreaseSidePanels"}) do
  drive.click(arrow)
end
g_window.resize({width = 1020, height = 644})
drive.pause(300)

-- The line between map and chat
local line = drive.find("bottomSplitter")
local from = line:getRect()
drive.drag({x = 400, y = from.y + 2}, {x = 400, y = from.y + 62})
drive.pause(50)
assert(math.abs(line:getRect().y - from.y - 60) < 3, "the line does not follow the mouse")

-- Views
drive.press("Ctrl+.")
drive.pause(300)
drive.shot("screen-wide.png")
drive.press("Ctrl+.")
drive.pause(300)
local root = drive.find("gameRootPanel"):getRect()
assert(drive.find("gameMapPanel"):getRect().width == root.width)
drive.shot("screen-full.png")
drive.press("Ctrl+.")
drive.pause(300)

-- The minimap over everything, with a mark
drive.click("fullscreen")
drive.click({x = 300, y = 200}, "right")
drive.pause(100)
drive.shot("screen-map-menu.png")
drive.press("Escape")
drive.find("minimap"):createFlagWindow({x = 1108, y = 1085, z = 7})
assert(drive.waitFor("minimapMarkWindow"))
drive.write("Fountain")
drive.shot("screen-mark.png")
drive.press("Enter")
assert(drive.find("minimap"):getFlag({x = 1108, y = 1085, z = 7}).description == "Fountain")
drive.pause(50)
drive.shot("screen-map.png")
drive.press("Escape")
assert(drive.find("minimapWindow"):isVisible(), "Escape does not close the map")

-- Leaving asks first; Escape stays
modules.game_interface.tryLogout()
drive.pause(50)
drive.shot("screen-logout.png")
drive.press("Escape")
assert(g_session.isOnline())
drive.press("Ctrl+L")
assert(drive.waitFor(function() return not g_session.isOnline() end), "Ctrl+L does not log out")
assert(not drive.find("gameRootPanel"):isVisible())
