local version = drive.atVersions(860, 1525)
drive.world():keepPeace()
local player = drive.enterGame("Rowan")
drive.pause(1000)
if version < 1100 then return assert(not drive.find("imbuementTrackerButton")) end

local function rows() return drive.find("imbuementTracker"):childById("contentsPanel"):childCount() end
local function shows(time) return drive.findText(time, "imbuementTracker") end
local function flip(filter)
  drive.click(drive.find("imbuementTracker"):descendantById("contextMenuButton"))
  drive.click(filter)
  assert(not drive.menu())
end

drive.click("imbuementTrackerButton")
assert(rows() == 4 and shows("44m") and shows(" 2h01") and shows("19h"))
drive.shot("imbuements.png")
drive.pause(60000)
assert(shows("43m") and shows(" 2h00"))

-- The sword has imbuements of two and of nineteen hours, and counts by the one that ends first.
for _, case in ipairs({{"showMoreThan3h", 4}, {"showNoImbuements", 3}, {"showBetween1hAnd3h", 1}, {"showBetween1hAnd3h", 3}}) do
  flip(case[1])
  assert(rows() == case[2], case[1])
end

drive.logOut()
player = drive.enterGame("Rowan")
assert(drive.waitFor(function() return rows() == 3 end))
g_session.move(player:getInventoryItem(InventorySlotBody), player:getPosition(), 1)
assert(drive.waitFor(function() return rows() == 2 end))

drive.click(drive.find("imbuementTracker"):descendantById("closeButton"))
local requests = drive.requests("requestImbuementDurations")
assert(not requests[#requests].wanted and not drive.find("imbuementTrackerButton"):isOn())
