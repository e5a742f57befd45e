-- The player takes a quest, arranges his log, and follows a mission.
drive.atVersions(1525, 860)
local player = drive.enterGame("Rowan")
local world = drive.world()
local hasTracker = drive.version >= 1280
world:keepPeace()

local function quests() return drive.find("areaPanelQuestList").questList end
local function tracked()
  local texts = {}
  for place, row in ipairs(drive.find("questTrackerWindow"):descendantById("list"):getChildren()) do
    texts[place] = row.description:getText()
  end
  return table.concat(texts, "|")
end
--- The first letters of the quests, from the top.
local function listed()
  local rows = {}
  for _, row in ipairs(quests().viewport:getChildren()) do
    if row:isVisible() then rows[#rows + 1] = row end
  end
  table.sort(rows, function(a, b) return a:getY() < b:getY() end)
  for place, row in ipairs(rows) do rows[place] = row.name:getText():sub(1, 1) end
  return table.concat(rows)
end
local function trackerMenu(entry)
  drive.click(drive.find("questTrackerWindow"):descendantById("contextMenuButton"))
  drive.choose(entry)
end
local function killRat()
  local at = player:getPosition()
  world:slay(world:addMonster("Rat", {x = at.x + 1, y = at.y, z = at.z}), "Rowan")
  drive.pause(10)
end

if drive.restarted then
  assert(tracked() == "Greet Captain Brand." and drive.find("questTrackerWindow"):isVisible())
  local row = drive.findText("Greet Captain Brand."):getParent()
  local late = {missionId = row.missionId, missionName = "Brand", description = "Greet Captain Brand."}
  drive.click(row, "right")
  drive.choose("remove")
  drive.send("onUpdateQuestTracker", late)
  assert(tracked() == "", "a report that was under way brings it back")
  drive.send("onUpdateQuestTracker", {missionId = 9, missionName = "Fish", description = "Catch a fish."})
  assert(tracked() == "Catch a fish.")
  trackerMenu("Remove all quests")
  drive.clickText("Yes")
  assert(tracked() == "")
  return
end

local temple = player:getPosition()
world:moveTo("Rowan", {x = 1104, y = 1169, z = 7})
drive.pause(100)
g_session.talk("hi")
drive.pause(100)
g_session.talk("quest")
drive.pause(100)
world:moveTo("Rowan", temple)
drive.pause(1000)

drive.click("questLogButton")
assert(listed() == "AGOS" and drive.find("lblCompleteNumber"):getText() == "1")
drive.click("questSortOrder")
drive.choose("Completed on Bottom")
assert(listed() == "GOSA")
drive.clickText("Old Bones", quests())
drive.click(quests():descendantById("3").iconShow)
drive.look()
drive.clickText("Stowaways", quests())
drive.click(quests():descendantById("4").iconPin)
assert(listed() == "SGA" and drive.find("lblHiddenNumber"):getText() == "1" and drive.findText("Rat: 0 of 3 killed."))
assert(quests():descendantById("4").iconShow:isVisible() and not quests():descendantById("2").iconPin:isVisible())
drive.shot("quest-log.png")
drive.click("checkboxShowHidden")
assert(listed() == "O")
drive.click("checkboxShowHidden")
drive.click("textEditSearchQuest")
drive.write("G a")
assert(listed() == "G")
drive.find("textEditSearchQuest"):setText(".")
drive.pause()
assert(listed() == "", "a point stands for itself")

assert(drive.find("checkboxShowInQuestTracker"):isVisible() == hasTracker)
if not hasTracker then
  assert(#drive.requests("sendQuestTracker") == 0 and not drive.find("QuestLogTracker"))
  return
end
drive.find("textEditSearchQuest"):setText("stow")
drive.pause()
drive.clickText("Stowaways", quests())
drive.click("checkboxShowInQuestTracker")
drive.find("textEditSearchQuest"):setText("old")
drive.clickText("Close", "questLogWindow")
killRat()
assert(tracked() == "Rat: 1 of 3 killed.")

-- A click on the row finds the mission, whatever was searched.
drive.clickText("Rat: 1 of 3 killed.", "questTrackerWindow")
drive.pause()
assert(drive.find("questName"):getText() == "Stowaways" and drive.find("checkboxShowInQuestTracker"):isChecked())
drive.click(quests():descendantById("4").iconShow)
drive.clickText("Rat: 1 of 3 killed.", "questTrackerWindow")
drive.pause()
assert(drive.find("questName"):getText() == "Stowaways", "another quest opens in place of a hidden one")
trackerMenu("Automatically track new quests")
drive.press("Escape")
assert(not drive.find("questLogWindow"):isVisible())
killRat()
killRat()
assert(tracked() == "Rat: 3 of 3 killed.|Greet Captain Brand.")

-- He reads on where he has stopped.
local function mission() return drive.find("panelQuestInfo").questList:getText() end
drive.clickText("Greet Captain Brand.", "questTrackerWindow")
drive.pause()
drive.click(quests():descendantById("4").iconShow)  -- no longer hidden
drive.press("Escape")
drive.clickText("Greet Captain Brand.", "questTrackerWindow")
drive.pause()
drive.press("Escape")
drive.click("questLogButton")
drive.pause()
assert(mission() == "Greet Captain Brand.", mission())
drive.press("Escape")
drive.shot("quest-tracker.png")
trackerMenu("Remove completed quests")
assert(tracked() == "Greet Captain Brand.")
trackerMenu("Remove all quests")
drive.clickText("No")
assert(tracked() == "Greet Captain Brand.")

drive.logOut()
world:setConditions({delay = 300})
drive.enterGame("Mira")
assert(not drive.find("questTrackerWindow") and not drive.find("questLogWindow"))
drive.click("questLogButton")
drive.pause(1000)
drive.clickText("Old Bones", quests())
drive.pause(1000)
assert(drive.find("checkboxShowInQuestTracker"):isEnabled())
drive.clickText("Getting Around", quests())
assert(not drive.find("checkboxShowInQuestTracker"):isEnabled(), "a mission of the last quest can be tracked")
world:setConditions({})

-- Another server is not asked for them.
drive.logOut()
local host = G.host
G.host = "elsewhere"
drive.enterGame("Rowan")
local sent = drive.requests("sendQuestTracker")
assert(#sent[#sent].missionIds == 0)
drive.logOut()
G.host = host
drive.enterGame("Rowan")
sent = drive.requests("sendQuestTracker")
assert(#sent[#sent].missionIds == 1)
drive.restart()
