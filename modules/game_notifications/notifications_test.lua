local version = drive.atVersions(860, 1525)
local world = drive.world()
world:keepPeace()
drive.enterGame("Rowan")
local notifications = modules.game_notifications
local function shows(title)
  return drive.waitFor(function()
    return notifications.state == "holding" and drive.findText(title, "infoBanner")
  end, 6000)
end

-- One after the other, each once, and nothing is left of them.
world:setLevel("Rowan", 21)
drive.pause(50)
drive.send("onClientEvent", {category = 1, type = 5})
drive.send("onClientEvent", {category = 5, skill = 2, level = 11})
local function refuseToCarry() drive.send("onClientEvent", {category = 1, type = 10}) end
for _ = 1, 3 do refuseToCarry() end
drive.send("onClientEvent", {category = 9, lookType = 131, skinName = "Knight", skinType = 2})
assert(shows("Level 21!"))
modules.game_textmessage.displayPrivateMessage("Mira:\nHello there")
drive.pause(500)
drive.shot("banner.png")
local banner = drive.find("infoBanner"):getRect()
assert(drive.find("privateLabel"):getY() >= banner.y + banner.height, "the message lies under the banner")
drive.click("infoBanner", "right")
assert(drive.menu(), "the click has not reached the map")
drive.press("Escape")
assert(shows("Sword Fighting"))
assert(shows("Capacity Limit"))
refuseToCarry()
assert(shows("Outfit Unlocked") and drive.findText("You have unlocked 'Knight (Addon 2)'"))
assert(drive.find("append"):childCount() == 1)
assert(drive.waitFor(function() return not drive.find("infoBanner") end, 6000))

-- What still waits at the end of a game comes first in the character's next. Nobody else sees it, and none come with the
-- option off.
world:setLevel("Rowan", 22)
drive.pause(50)
world:setLevel("Rowan", 23)
assert(shows("Level 22!"))
drive.logOut()
drive.enterGame("Rowan")
assert(not drive.find("infoBanner"))
notifications.notificationsController.onClientEvent(notifications.CLIENT_EVENT_TYPE_QUEST, "The Well", 1)
assert(shows("Level 23!") and shows("Quest completed"))
drive.send("onClientEvent", {category = 1, type = 11})
drive.logOut()
drive.enterGame("Mira")
notifications.onClientEvent(notifications.CLIENT_EVENT_TYPE_LEVEL, 9)
assert(drive.waitFor(function() return notifications.state == "holding" end) and drive.findText("Level 9!"))
assert(drive.waitFor(function() return not drive.find("infoBanner") end, 6000))
modules.client_options.setOption("showInfoBanner", false)
world:setLevel("Mira", 50)
drive.pause(1000)
assert(not drive.find("infoBanner"))

modules.client_options.openOptionsCategory("Misc.", "Screenshot")
if version < 1180 then return assert(not drive.find("enableScreenshots")) end

-- The file is written by another thread, for which the held clock does not wait.
local function hasSaved(count)
  local status = drive.find("statusLabel")
  status:setText("")
  local function isTold() return status:getText():find("^Screenshot has been saved to '.*/auto_screenshots'") end
  return drive.waitFor(isTold, 3600000) and #g_files.list("/auto_screenshots") == count
end
local function box(event) return drive.find(event):childById("enabled") end

world:setLevel("Mira", 51)  -- while they are switched off
drive.pause(200)
drive.click("enableScreenshots")
drive.click(box("SkillUp"))
drive.shot("screenshot-page.png")
notifications.onScreenShot(notifications.ScreenshotType.SKILL_UP)
drive.pause(200)
world:setLevel("Mira", 52)
assert(hasSaved(1))
local files = g_files.list("/auto_screenshots")
assert(files[1]:find("^Mira52_LevelUp_" .. ("%d"):rep(14) .. "%.png$"), files[1])

-- The map alone, under a name that is taken.
drive.click("onlyCaptureGameWindow")
notifications.takeScreenshot("/auto_screenshots/" .. files[1])
assert(hasSaved(2))
local function pictureWidth(file)
  local high, low = g_files.read("/auto_screenshots/" .. file):byte(19, 20)
  return high * 256 + low
end
assert(pictureWidth(files[1]) == rootWidget:getWidth())
assert(pictureWidth((files[1]:gsub("%.png", "_2.png"))) < modules.game_interface.getMapPanel():getWidth())

drive.logOut()
assert(not drive.find("enableScreenshots"))
drive.enterGame("Mira")
modules.client_options.openOptionsCategory("Misc.", "Screenshot")
assert(drive.find("enableScreenshots"):isChecked() and not box("SkillUp"):isChecked())
drive.click("resetEvents")
assert(box("SkillUp"):isChecked())
