-- Linnet fills, unlocks and clears the slots of her preferred and unwanted creatures.
drive.atVersions(1525)
drive.enterGame("Linnet")
local world, board = drive.world(), modules.game_taskboard.TaskBoardController
local RAT, WOLF = 1, 3
local function setPoints(points)
  world:setBalance("Linnet", ResourceTypes.BountyPoints, points)
  drive.pause(100)
end
local function points() return world:balanceOf("Linnet", ResourceTypes.BountyPoints) end
local function part(slot, id) return drive.find("preferredSlot" .. slot):descendantById(id) end
local function sent() return drive.requests("sendBountyPreferredAction") end
local function click(what)
  assert(drive.waitFor(function() return not board.isPaying end))
  drive.pause(100)
  drive.click(what)
  drive.pause(100)
end
local function search(text)
  click("monsterSearch")
  drive.press("Ctrl+A")
  drive.press("Backspace")
  drive.write(text)
end
local function listed()
  local names = {}
  for _, monster in ipairs(board.allAvailableMonsters) do names[#names + 1] = monster.name end
  return table.concat(names, ", ")
end

setPoints(400)
click("taskHuntButton")
click("preferredListButton")
board:showPreferred()
assert(#sent() == 1, "a window that is open does not ask again")
local list = drive.find("monsterListScroll")
assert(not part(1, "preferredButton"):isEnabled(), "nothing is selected")
assert(part(2, "unlockButton"):isEnabled() and not part(3, "unlockButton"):isEnabled())

-- Only what is in sight has rows. A notch of the wheel moves by one, and the bar reaches the last.
local all = board.allAvailableMonsters
assert(#all > 40 and #board.visibleMonsters <= 13)
drive.wheel(list, MouseWheelDown)
assert(not drive.findText(all[1].name, list) and drive.findText(all[2].name, list))
local bar = list:descendantById("scrollBar")
drive.drag(bar:descendantById("sliderButton"), {x = bar:getX() + 5, y = bar:getY() + bar:getHeight()})
assert(drive.findText(all[#all].name, list))

-- A selection outlasts a search that hides it.
search("WOLF")
assert(listed() == "Dire Wolf, Timber Wolf, Wolf")
drive.clickText("Wolf", list)
search("w.lf")
assert(listed() == "" and board.selectedRaceId == WOLF)
assert(not part(1, "preferredButton"):isEnabled(), "nobody pays for what he does not see")
search("wolf")
drive.pause(100)
drive.doubleClick(part(1, "preferredButton"))
drive.pause(100)
assert(not drive.findText("Clear Preferred"), "a double click only assigns")
assert(part(1, "preferredName"):getText() == "Wolf" and listed() == "Dire Wolf, Timber Wolf" and points() == 390)
assert(board.selectedRaceId == 0 and not part(1, "unwantedButton"):isEnabled())
board:selectMonster(WOLF)
board:assignUnwanted(1)
drive.pause(100)
assert(#sent() == 2, "a race stands in one cell only")

-- A double click asks once, and nothing is paid before the answer.
drive.pause(600)  -- until the last payment is over
drive.doubleClick(part(2, "unlockButton"))
assert(drive.findText("Unlock this preferred slot for 300 Bounty Task Points?") and points() == 390)
drive.press("Enter")
drive.pause(100)
assert(points() == 90 and not drive.findText("Unlock Slot"))
search("rat")
drive.clickText("Rat", list)
drive.pause(100)
click(part(2, "unwantedButton"))
assert(board.preferredSlots[2].unwantedId == RAT)
search("")
drive.clickText("Ape", list)
drive.pause(100)
drive.shot("preferred-lists.png")
assert(not drive.layoutFaults(board.preferredModal)[1], drive.layoutFaults(board.preferredModal)[1])

-- Clearing costs what the server says. When it refuses, the cell is filled again.
click(part(1, "preferredButton"))
assert(drive.findText("Remove preferred monster? This costs 20 Bounty Task Points."))
drive.press("Escape")
assert(board.preferredModal and points() == 80)
drive.pause(500)  -- else it is a double click
click(part(1, "preferredButton"))
drive.clickText("Yes")
drive.pause(100)
assert(part(1, "preferredName"):getText() == "Empty" and listed():find(", Wolf, ") and points() == 60)
setPoints(19)
assert(not board.preferredSlots[2].canClear)
click(part(2, "unwantedButton"))
drive.clickText("Yes")
drive.pause(100)
assert(part(2, "unwantedName"):getText() == "Rat")

-- What he reads stays in its place, until he searches.
setPoints(620)
for _ = 1, 2 do drive.wheel(list, MouseWheelDown) end
local place = drive.findText("Cobra", list):getY()
drive.clickText("Beholder", list)
local wished = board.selectedRaceId
click(part(1, "preferredButton"))
assert(part(1, "preferredName"):getText() == "Beholder")
drive.equal(drive.findText("Cobra", list):getY(), place)
search("a")
assert(drive.findText(board.allAvailableMonsters[1].name, list))
search("")

-- Rerolls never bring an unwanted race, but a preferred one, even from far away.
for _, task in ipairs(board.bountyTasks) do
  if task.raceId ~= RAT and task.raceId ~= wished then board:selectMonster(task.raceId) end
end
local shunned = board.selectedRaceId
board:assignUnwanted(1)
assert(board.rerollPoints > 0)
for _ = 1, board.rerollPoints do
  board:rerollMonsters()
  drive.clickText("Yes")
  drive.pause(100)
  local offered = {}
  for _, task in ipairs(board.bountyTasks) do offered[task.raceId] = true end
  assert(offered[wished] and not offered[shunned] and not offered[RAT])
end

-- What a server leaves out.
drive.send("onPreferredServerData", {slots = {{locked = 1, preferred = 60000}, {locked = 1, price = 450}, {locked = 1},
                                              {slot = 6, locked = 1}}, raceIds = {60001}})
drive.pause(100)
for place, wanted in ipairs {{1, 0, false}, {0, 450, true}, {0, 600, true}, {0, 0, false}} do
  local slot = board.preferredSlots[place]
  assert(slot.unlocked == wanted[1] and slot.lockPrice == wanted[2] and slot.canUnlock == wanted[3], place)
end
assert(part(1, "preferredName"):getText() == "Unknown" and listed() == "Unknown")

-- The window and its question end with the board.
click(part(1, "preferredButton"))
assert(drive.findText("Remove preferred monster? This costs 10 Bounty Task Points."))
board:hide()
drive.pause(100)
assert(not drive.find("preferredWindow") and not drive.findText("Clear Preferred") and #board.preferredSlots == 0)
