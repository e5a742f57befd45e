-- What the status service says reaches both bars and the calendar.
local version = drive.atVersions(860, 1525)
local world = drive.world()
if not drive.restarted then
  drive.openLogin()
  modules.client_bottommenu.onClickOnCalendar()
  assert(#world:webRequests() == 0 and drive.find("monsterImage"):isVisible() and not drive.find("calendarWindow"))
  drive.shot("bottom-bar-plain.png")
  g_settings.set("host", "localhost")
  g_settings.set("client-version", version)
  world:setConditions({web = {noisy = "/status"}})
  drive.restartWithServices()
end

local function hasFigures()
  return drive.findText("0 players online") and drive.findText("Harvest", "activeScheduleEvent") and
           drive.findText("* Fair", "upcomingScheduleEvent") and drive.find("boss"):isVisible()
end
drive.openLogin()
assert(drive.waitFor(hasFigures) and g_session.getClientVersion() == version)
drive.shot("bottom-bar.png")

drive.click(drive.findText("Harvest", "activeScheduleEvent"))
assert(drive.waitFor("calendarWindow"))
drive.move(drive.findText("Harvest", "calendarWindow"))
assert(drive.waitFor(function() return drive.findText("Harvest:") end))
drive.shot("calendar.png")
local function pageToEnd(button)
  for _ = 1, 24 do drive.click(button) end
  return drive.find("calendarCurrentMonth"):getText()
end
local today = os.date("*t")
local first, last = pageToEnd("calendarPrevButton"), pageToEnd("calendarNextButton")
assert(first:find(today.year .. "$") and last:find((today.year + 1) .. "$"))
assert(today.month == 1 or first:match("%a+") == last:match("%a+"))
drive.press("Escape")
assert(not drive.find("calendarWindow"):isVisible() and drive.find("enterGame"):isFocused())

-- A failure changes nothing, and neither does a change of language.
world:setConditions({web = {down = "/status"}})
drive.expectLog("[Webscraping - eventschedule] Bad Request")
local lines = #drive.log()
EnterGame.postEventScheduler()
assert(drive.waitFor(function() return #drive.log() > lines end) and hasFigures())
modules.client_locales.selectFirstLocale("de")
drive.pause(100)
modules.client_locales.selectFirstLocale("en")
assert(drive.waitFor(hasFigures))

drive.click("calendarButton")
world:setConditions({})
drive.enterGame()
local asked = #world:webRequests()
assert(not drive.find("bottomMenu"):isVisible() and not drive.find("calendarWindow"):isVisible())
drive.logOut()
assert(drive.waitFor("bottomMenu"))
assert(drive.waitFor(function() return #world:webRequests() == asked + 3 end), "it asks again after a game")
