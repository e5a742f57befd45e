-- The player takes kill tasks from the world's own script, hunts, and hands them in.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local world = drive.world()
world:keepPeace()

local function row(id) return drive.find("selectionList"):descendantById(tostring(id)) end
local function information() return drive.find("tasksWindow").info:getText() end
local function stored(name, key) return world:runScript(("Game.getPlayer('%s'):getStored(%d)"):format(name, key)) end
local function kill(race, times)
  local at = player:getPosition()
  for _ = 1, times do
    world:slay(world:addMonster(race, {x = at.x + 1, y = at.y, z = at.z}), "Rowan")
    drive.pause(10)
  end
end

drive.press("Ctrl+A")
assert(row(1).kills:getText() == "Kills: 25" and row(3).rewardTaskPoints:getText() == "Task Points: 0")
drive.click(drive.find("listSearch"))
drive.write(" CAVE r")
assert(not drive.findText("Snake", "tasksWindow"))
drive.click("startButton")
assert(information() == "Task started." and row(2).kills:getText() == "Kills: 0/25")
drive.find("listSearch").search:setText("(")
drive.click("startButton")
assert(information() == "Please select monster from monster list.")
drive.find("listSearch").search:setText("")
drive.click(row(1))
drive.click("startButton")
drive.pause(5000)
assert(information() == "")

-- A party member nearby gets the kills of his own tasks.
local mira = drive.join("Mira")
mira.send("sendExtendedOpcode", {extendedOpcode = 215, text = 'S{"action": "start",'})
mira.send("sendExtendedOpcode", {extendedOpcode = 215, text = 'E"entry": 1}'})
g_session.inviteToParty(1002)
drive.pause(10)
mira.send("joinParty", {creature = 1001})
kill("Rat", 10)
assert(row(1).kills:getText() == "Kills: 10/25" and row(1).progress:getWidth() == 63)
assert(stored("Mira", 1501) == 16)
drive.shot("tasks.png")

-- A push moves the selection while the question is open; the answer is still about the task that was named.
drive.click(row(2))
drive.click("abortButton")
kill("Rat", 15)
drive.clickText("Yes")
assert(information() == "Task aborted." and row(2).kills:getText() == "Kills: 25")

kill("Rat", 1)
drive.click(row(1))
assert(information() == "Task finished." and row(1).progress:getWidth() == 159)
local experience = player:getExperience()
local finish = drive.pointOf("finishButton")
drive.click(finish)
drive.pause(150)
drive.click(finish)  -- a second click, on the button that has come up there
assert(player:getExperience() == experience + 1500 and stored("Rowan", 5151) == 0)
assert(row(1).kills:getText() == "Kills: 25", "it is not begun anew")

-- What makes no sense is refused or passed over, and sends nobody away.
drive.expectLog("extended JSON opcode (215)")
mira.forget()
for _, text in ipairs({'7', '{"action": 1}', '{"action": "finish", "entry": "1"}', '{"action": "cancel", "entry": 2}', '{'}) do
  mira.send("sendExtendedOpcode", {extendedOpcode = 215, text = text})
end
local answers = mira.heard("onExtendedOpcode")
assert(#answers == 2 and answers[1].text:find("Unknown task.") and answers[2].text:find("don't have this task active"))
drive.send("onExtendedOpcode", {extendedOpcode = 215, text = '{"playerTasks": [7, {"id": 4, "kills": 0, "done": 9, "looktype": 1}]}'})
assert(row(4).progress:getWidth() == 159 and drive.find("finishButton"):isVisible())

drive.press("Escape")
assert(not drive.find("tasksWindow"):isVisible() and not world:runScript("TaskSystem.players[1001]"))
assert(TaskSystem == nil and world:runScript("g_session") == nil)

-- Over the full map too, its button is there.
modules.game_interface.setupViewMode(2)
drive.pause(20)
drive.click("taskButton")
assert(drive.find("tasksWindow"):isVisible())
