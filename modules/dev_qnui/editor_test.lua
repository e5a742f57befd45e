-- The editor in a developer's hands. It saves into a copy of the client.
drive.atVersions(1525)
if not drive.restarted then drive.restart(true, {"--copy"}) end
drive.openLogin()
local tools, shot = modules.dev_qnui, function(name) drive.shot("editor-" .. name .. ".png") end
local kMinimap = "/modules/game_minimap/minimap.qnui"

local function says(part)
  local text = drive.find("qnuiEditor").statusLabel:getText()
  assert(text:find(part, 1, true), text)
end
local function refuses(part, action)
  drive.expectLog(part)
  action()
  says(part)
end
local function press(text) drive.clickText(text, drive.find("qnuiEditor")) end
local function fill(field, text)
  drive.click(field)
  drive.press("Ctrl+A")
  drive.write(text)
end
local function pick(filter, label)
  drive.write(filter)
  drive.clickText(label, drive.find("itemList"))
  shot("picker")
  drive.click("acceptBtn")
end
local function row(key) return drive.findText(key, drive.find("propList")):getParent() end
local function staged(id) return drive.find("qnuiStage"):descendantById(id) end
local function replaced(text, from, to)
  local first, last = assert(text:find(from, 1, true))
  return text:sub(1, first - 1) .. to .. text:sub(last + 1)
end
-- As a text editor would, a moment later.
local function writeOutside(path, text)
  local before = g_files.modificationTime(path)
  repeat
    drive.writeInCopy(path, text)
  until g_files.modificationTime(path) > before
end

-- A value is changed, one added, one removed: only those lines differ.
drive.press("Ctrl+Alt+U")
assert(drive.find("qnuiEditorButton"):isOn())
press("Browse")
drive.write("game_minimap/minimap.q")
drive.press("Down")
drive.press("Enter")
says("Loaded: " .. kMinimap)
local original = g_files.read(kMinimap)
drive.clickText("  UIWidget #minimapBorder", drive.find("treeList"))
fill(row("width").valueEdit, "100")
drive.click(row("margin").removeBtn)
for _, line in ipairs {"opacity: 0.9", "phantom: true"} do
  fill("newPropEdit", line)
  drive.press("Enter")
end
tools.removeProperty("phantom")
press("Preview")
assert(staged("minimapBorder"):getWidth() == 100)
shot("loaded")
drive.click("saveButton")
says("3 change(s) saved to modules/game_minimap/minimap.qnui")
local saved = replaced(original, "    width: 119\n    margin: 4 0 4 4\n", "    width: 100\n")
saved = replaced(saved, "    background-color: var(ink)\n", "    background-color: var(ink)\n    opacity: 0.9\n")
assert(g_files.read(kMinimap) == saved and g_files.read(kMinimap .. ".bak") == original)

-- Nothing is written over a file in which the widget has become another. The stage follows the file.
fill(row("width").valueEdit, "90")
drive.expectLog('it is anchored to "minimapBorder"')
writeOutside(kMinimap, replaced(saved, "id: minimapBorder", "id: frame"))
refuses("The file changed since it was loaded", tools.saveFile)
drive.click("autoReloadCheck")
assert(staged("frame"):getWidth() == 100)
writeOutside(kMinimap, original)
assert(drive.waitFor(function() return staged("minimapBorder") end))
assert(drive.find("infoLabel"):getText():find("#minimapBorder"))
drive.click("autoReloadCheck")

-- A new screen, and elements in it.
fill("pathEdit", "../outside")
refuses("Type the path of the new file", tools.newScreen)
fill("pathEdit", "x")
press("New")
says("Screen created at x.qnui")
for _, style in ipairs {"Button", "CheckBox"} do
  press("+ Element")
  pick(style .. "   (/styles/b", style .. "   (/styles/buttons.qnui)")
end
says("CheckBox #checkbox1 added to MainWindow anchored to prev.bottom")

-- Dragging, resizing, anchoring.
staged("x"):applyAttributes({x = 500})
drive.click("pickCheck")
drive.click("guidesCheck")
local start = staged("button1"):getRect()
local function at(dx, dy) return {x = start.x + dx, y = start.y + dy} end
drive.drag(at(5, 5), at(35, 25))
says("Moved through margins")
fill("pathEdit", "y")
for _, button in ipairs {"Load", "Reload", "New", "Unload", "+ Element", "- Element"} do
  press(button)
  drive.clickText("Cancel")
  assert(staged("button1"):getX() == start.x + 30 and not g_files.exists("/y.qnui"), button)
end
drive.drag(at(30 + start.width, 20 + start.height), at(40 + start.width, 28 + start.height))
says("Resized")
drive.click("saveButton")
assert(g_files.read("/x.qnui"):find("    margin-left: 30\n    margin-top: 20\n    width: 100\n    height: 30\n", 1, true))
drive.clickText("  CheckBox #checkbox1", drive.find("treeList"))
press("Anchor")
pick("anchors.left   <-   button1.r", "anchors.left   <-   button1.right")
assert(staged("checkbox1"):getX() == start.x + 130)
shot("dragged")

-- It takes the preview along, and brings it back.
press("Close")
assert(not drive.find("qnuiStage"):isVisible())
drive.click("qnuiEditorButton")
assert(drive.find("qnuiStage"):isVisible())
drive.click("pickCheck")

-- One save writes what was changed in several widgets.
fill(row("margin-top").valueEdit, "7")
drive.clickText("  Button #button1", drive.find("treeList"))
fill(row("width").valueEdit, "110")
drive.click("saveButton")
local text = g_files.read("/x.qnui")
assert(text:find("width: 110", 1, true) and text:find("margin-top: 7", 1, true), text)
drive.clickText("  CheckBox #checkbox1", drive.find("treeList"))

-- "Yes" removes the widget that was named.
press("- Element")
tools.selectWidget(staged("button1"))
drive.clickText("Yes")
assert(staged("button1") and not staged("checkbox1") and not g_files.read("/x.qnui"):find("CheckBox"))

-- Without an id, a widget is not taken for another one that has come into its place.
writeOutside("/x.qnui", "MainWindow\n  Label\n    text: mine\n")
tools.reloadTarget()
drive.clickText("  Label", drive.find("treeList"))
writeOutside("/x.qnui", "MainWindow\n  Label\n    text: new\n  Label\n    text: mine\n")
refuses("Nothing was removed", tools.confirmRemoveElement)

-- Lines are found behind a style's children and behind a bad line; faults stay on the status line.
writeOutside("/x.qnui", "MiniWindow\n  NoSuchStyle\n  Label\n    id: mine\n    @onClick: |\n      print(1)\n" ..
                          "    heigth: 4\n")
refuses("2 line(s) of /x.qnui are wrong", tools.reloadTarget)
says('x.qnui:2: there is no style "NoSuchStyle"')
says('x.qnui:7: there is no "heigth"; "height" is meant?')
shot("wrong-lines")
tools.selectWidget(staged("mine"))
assert(drive.find("infoLabel"):getText():find("line 3 of the file"))
fill("newPropEdit", "@onClick: print(2)")
refuses("Block property", tools.addPropertyFromInput)
fill("newPropEdit", "color: var(none)")
refuses('Preview failed at "color"', tools.addPropertyFromInput)
tools.removeProperty("color")
tools.selectWidget(staged("miniwindowTitle"))
refuses("Cannot save: this widget is not in the file", tools.saveFile)
writeOutside("/x.qnui", "Own < Label\nNoSuchStyle\n")
refuses("Error while loading", tools.reloadTarget)
writeOutside("/x.qnui", "Own < Label\n  color: reed\n")
refuses('x.qnui:2: there is no colour "reed"', tools.reloadTarget)

-- The styles of a window that was never opened come from the layout's neighbours.
fill("pathEdit", "modules/game_wheel/styles/renamePreset")
drive.press("Enter")
says("Loaded: ")

-- A style file: its samples stand for their definitions.
fill("pathEdit", "styles/buttons")
drive.press("Enter")
says("Style library: ")
tools.selectWidget(staged("qnuiShowcase"):childAt(2))
fill(row("size").valueEdit, "96 22")
shot("showcase")
drive.click("saveButton")
says("1 change(s) saved to data/styles/buttons.qnui")
press("Unload")

-- Of our styles only those are not shown that never stand alone.
press("Gallery")
assert(drive.waitFor(function() return drive.find("galleryCount"):getText():find("rendered") end))
shot("gallery")
for _, line in ipairs(drive.log()) do
  assert(not line:find("  /styles/") or line:find("a menu only exists") or line:find("grade children"), line)
end
tools.closeGallery()

drive.expectLog("Could not read the file")
assert(tools.selfTest(), table.concat(drive.log(), "\n"))
