drive.atVersions(860, 1525)
drive.enterGame("Rowan")
local function text(id) return drive.find(id):getText() end

drive.press("Ctrl+Alt+D")
g_session.talk("Hello")
local function work()
  local start = os.clock()
  while os.clock() < start + 0.05 do end
end
-- On a busy machine, other slow entries may push it off the list.
assert(drive.waitFor(function()
  scheduleEvent(work, 1)
  return text("slowMain"):find("debug_info_test.lua:7")
end), text("slowMain"))
drive.click("widgetsInfoToggle")
drive.pause(1200)
drive.shot("statistics.png")
assert(text("sleepTime"):find("^GFPS: %d+ PFPS: [1-9]%d* Packets: [1-9]%d* , [%d.]+ KB$"), text("sleepTime"))
assert(text("widgetsInfo"):find("widgets of %d+ styles"))
for _, id in ipairs {"mainStats", "render", "dispatcherStats", "scriptStats", "scriptCallback", "packets"} do
  assert(text(id):find("%d%%"), id .. ": " .. text(id))
end
drive.click("widgetsInfoToggle")
for _ = 1, 30 do drive.wheel("reports", MouseWheelDown) end
drive.shot("statistics-slow.png")

-- Closed, it renews nothing.
drive.clickText("Close", drive.find("debugInfoWindow"))
local before = text("mainStats")
drive.pause(500)
assert(text("mainStats") == before and not drive.find("debugInfoButton"):isOn())
