-- A mark gets the icon that was clicked, and all of the text, also what is typed after that click.
drive.enterGame("Rowan", 860)
drive.click("minimap", "right")
drive.choose("Create mark")
drive.write("Good ")
drive.click(drive.find("minimapMarkWindow").icons:getChildren()[4])
drive.write("hunt")
drive.press("Enter")
drive.pause(1500)  -- marks are stored together
local mark = g_settings.getNode("Minimap").flags[1]
drive.equal(mark.description, "Good hunt")
drive.equal(mark.icon, 3)
