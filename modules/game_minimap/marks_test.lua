-- A mark gets the icon that was clicked, all of the text, also what is typed after that click, and the place that was
-- chosen last.
drive.enterGame("Rowan", 860)
drive.click("minimap", "right")
drive.choose("Create mark")
drive.write("Good ")
drive.click(drive.find("minimapMarkWindow").icons:getChildren()[4])
local map, place = drive.find("minimap"):getRect(), drive.find("minimapMarkWindow"):descendantById("position")
local first = place:getText()
drive.click({x = map.x + 30, y = map.y + 30}, "right")
drive.choose("Create mark")
local chosen = place:getText()
assert(chosen ~= first)
drive.write("hunt")
drive.press("Enter")
drive.pause(1500)  -- marks are stored together
local mark = g_settings.getNode("Minimap").flags[1]
drive.equal(mark.description, "Good hunt")
drive.equal(mark.icon, 3)
drive.equal(("%d, %d, %d"):format(mark.position.x, mark.position.y, mark.position.z), chosen)
