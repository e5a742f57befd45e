-- The player reads the guide; newer news come from the service and stay when it is down.
if not drive.restarted then drive.restartWithServices({}) end
drive.enterGame("Rowan", 1525)

local function title() return drive.find("contentTitle"):getText() end
local function read(category, ...)
  drive.click(category)
  for _, entry in ipairs({...}) do drive.clickText(entry, "entryList") end
  drive.pause(10)
end

drive.click("compendiumButton")
if drive.restarted.isServiceGone then
  drive.pause(10)
  assert(title() == "The fair is coming")
  read("QNC")
  assert(drive.findText("No address is set for the QNC Solvance page."))
  return
end

assert(drive.waitFor(function() return title() == "The fair is coming" end))
drive.pause(300)
drive.shot("compendium-news.png")
read("PLAYER_GUIDE")
assert(title() == "Walking")
drive.clickText("Talking to citizens", "entryList")
drive.pause(10)
drive.shot("compendium-guide.png")
read("USEFUL_INFO")
drive.shot("compendium-table.png")
read("QNC")
assert(drive.waitFor(function() return drive.findText("Where to find help") end))

-- A hostile entry runs nothing, and names no local file.
read("PVP-ARENA")
assert(drive.find("PVP-ARENA"):getText() == "Pvp-Arena" and title() == "A stranger writes")
drive.click("contentArea")
drive.pause(200)
assert(hasRun == nil and drive.find("compendiumWindow"):isVisible())
local function showsNoPicture(widget)
  assert(not (widget:getImageSource() or ""):find("clienticon"))
  for _, child in ipairs(widget:getChildren()) do showsNoPicture(child) end
end
showsNoPicture(drive.find("contentArea"))

drive.distribute("services:\n  status:\n  helpPage:\n")
drive.restart({isServiceGone = true})
