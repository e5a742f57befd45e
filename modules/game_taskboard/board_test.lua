-- Bounties, a week, the shop and the kill tracker, in a client that has played a game without the board before.
drive.atVersions(1525)
local TASK_POINTS, BOUNTY_POINTS = 12, 13
local world = drive.world()
world:keepPeace()
drive.enterGame("Linnet", 860)
drive.pause(200)
assert(not drive.find("taskHuntButton") and not drive.find("taskboardTrackerButton"))
drive.logOut()
local player = drive.enterGame("Linnet", 1525)
drive.pause(200)

local board = modules.game_taskboard
local function window() return drive.find("taskBoardWindow") end
local function part(id) return window():descendantById(id) end
local function tracker() return drive.find("taskBoardKillTracker") end
local function slot(id) return tracker():descendantById(id) end
local function click(what, how)
  drive.click(what, how)
  drive.pause(550)  -- longer than a double click
end
local function press(text, within) click((assert(drive.findText(text, within), text))) end
local function card(box, number) return part(box):getChildren()[number] end
local function upgrade(number) click(card("talismans", number):getChildren()[4]) end
local function call(race)
  local at = player:getPosition()
  for dx = -2, 2 do  -- a citizen may be in the way
    local isThere, id = pcall(world.addMonster, world, race, {x = at.x + dx, y = at.y + 1, z = at.z})
    if isThere then return id end
  end
end
local function kill(race, count)
  for _ = 1, count do world:slay(call(race), "Linnet") end
  drive.pause(60)
end

-- Bounties
click("taskHuntButton")
assert(part("tabDaily"):isChecked() and part("bountyPoints"):getText() == "2,500")
assert(#drive.requests("sendBountyTaskAction") == 1, "showing the difficulty has asked for another")
click("dailyDifficultySelect")
drive.choose("Adept")
drive.pause(600)
press("Claim Daily")
assert(board.bountyDifficulty == 2 and part("rerollTokens"):getText() == "3" and not part("claimDailyButton"):isEnabled())
drive.doubleClick("rerollButton")
drive.press("Enter")
drive.pause(600)
assert(board.rerollPoints == 2 and not drive.findText("Yes") and board.bountyTasks[1].xp == "800")
press("Select Task", card("bountyCards", 2))
local bounty = board.bountyTasks[2]
for _ = 1, 5 do upgrade(1) end
assert(drive.findText("MAX", "talismans") and part("bountyPoints"):getText() == "2,125")

-- The tracker follows a hunt while the board is closed.
press("Close", window())
assert(not window())
Keybind.setPrimaryActionKey("Windows", "Show/Hide kill tracker", Keybind.currentPreset, "Ctrl+Alt+K", CHAT_MODE.ON)
Keybind.setPrimaryActionKey("Windows", "Show/Hide kill tracker", Keybind.currentPreset, "Ctrl+Alt+K", CHAT_MODE.OFF)
drive.press("Ctrl+Alt+K")
assert(tracker():isVisible() and drive.find("taskboardTrackerButton"):isOn())
kill(bounty.name, 1)
assert(slot("bslot1"):getTooltip():find(("Progress: 1/%d"):format(bounty.total), 1, true))
assert(slot("wslot1"):getTooltip() == "Weekly Task: Any Creature\nProgress: 6/15 kills" and not slot("wslot7"):isVisible())
kill(bounty.name, bounty.total - 1)
assert(slot("bslot1").time:getPercent() == 100)
click(slot("bslot1"))
drive.shot("taskboard-bounties.png")
press("Claim Reward")
press("Yes")
assert(part("bountyPoints"):getText() == "2,165" and slot("bslot1").creatureName:getText() == "Inactive")
assert(drive.findText("Completed", card("bountyCards", 2)))

-- A question ends with the board.
click("rerollButton")
board.hide()
assert(not drive.findText("Yes"))

-- The week
click(slot("wslot1"))
assert(part("tabWeekly"):isChecked())
local earned, wanted = tonumber(board.weeklyRewardTokens), board.weeklyItems[1]
assert(not drive.findText("Deliver", card("deliveryTasksBox", 1)):isEnabled())
world:give("Linnet", {id = wanted.itemId, count = wanted.total + 1})
drive.pause(60)
press("Deliver", card("deliveryTasksBox", 1))
assert(drive.findText(("Do you want to deliver %s?"):format(wanted.itemName)))
press("Yes")
assert(board.weeklyItems[1].delivered and tonumber(part("weeklyPoints"):getText()) >= earned + 75)
local hunted = board.weeklyMonsters[6]
kill(hunted.fullName, hunted.total - hunted.current)
assert(drive.findText("Completed", card("killTasksBox", 6)) and part("weeklyProgress"):getPercent() >= 20)
assert(part("soulpitPoints"):getText() == tostring(118 + board.weeklyHdr.soulsealsEarned))
drive.shot("taskboard-week.png")

wanted = board.weeklyItems[2]
click(card("deliveryTasksBox", 2), "right")
drive.choose("Cyclopedia")
assert(drive.findText(wanted.itemName, "SelectedItem"))
modules.game_cyclopedia.hide()
click(card("deliveryTasksBox", 2), "right")
drive.choose("Show in Market")
drive.pause(200)
assert(drive.find("selectedItem"):getItemId() == wanted.itemId)
drive.press("Escape")
click("unlockKillTasks")
assert(drive.findText("Weekly Task Expansion", "storeWindow"))
modules.game_store.hide()

-- The shop
world:setBalance("Linnet", TASK_POINTS, 6000)
click("tabShop")
local function buy(title)
  press("Buy", drive.findText(title, "shopOffers"):getParent())
  press("Yes")
end
buy("Horned Archer: Helmet")
assert(drive.findText("You need the base outfit first."))
drive.clickText("Ok")
for _, title in ipairs {"Horned Archer", "Horned Archer: Helmet", "Crimson Charger", "Bonus Promotion Point",
                        "Hunter's Backpack", "Weekly Task Expansion"} do
  buy(title)
end
assert(part("taskShopPoints"):getText() == "450" and board.shopItems[6].price == 200)
assert(board.shopItems[2].bought and board.shopItems[4].bought and not board.shopItems[3].canAfford)
drive.shot("taskboard-shop.png")
drive.press("Escape")
assert(not window() and #board.shopItems == 0)
click("wheelButton")
drive.pause(300)
assert(drive.find("selection").points:getText() == "301 / 301", "the bought promotion point does not count")
drive.press("Escape")
click("taskHuntButton")
assert(part("tabShop"):isChecked())
click("tabWeekly")
assert(#board.weeklyItems == 9 and slot("wslot9"):isVisible() and not part("unlockKillTasks"):isVisible())
drive.shot("taskboard-expansion.png")

-- The week ends with its summary.
world:passTaskDays(5)
drive.pause(300)
assert(drive.findText("You have completed 1 / 9 delivery tasks.", "weekSummary"))
drive.shot("taskboard-summary.png")
press("Master", "difficultyChoice")
assert(not part("difficultyChoice"):isVisible() and drive.findText("Days left: 7"))
click("tabDaily")
assert(part("claimDailyButton"):isEnabled())
press("Select Task", card("bountyCards", 1))

-- Another character finds nothing of hers, and a board that is locked until he has chosen.
local column = tracker():getParent():getId()
drive.logOut()
assert(not window() and #board.bountyTasks == 0 and #board.Tracker.Weekly.slots == 0)
drive.enterGame("Rowan", 1525)
drive.pause(200)
assert(not drive.find("taskboardTrackerButton"):isOn())
click("taskHuntButton")
click("tabShop")
assert(part("tabWeekly"):isChecked() and part("bountyPoints"):getText() == "0" and not part("weekSummary"):isVisible())
local master = drive.findText("Master", "difficultyChoice")
assert(not master:isEnabled() and master:getTooltip() == "The minimum level to start this difficulty is 300")
press("Beginner", "difficultyChoice")
click("tabDaily")
upgrade(2)
assert(board.talismans[2].current == "Current: 2.5%" and world:balanceOf("Rowan", BOUNTY_POINTS) == 0)

drive.logOut()
drive.enterGame("Linnet", 1525)
drive.pause(200)
assert(tracker():isVisible() and tracker():getParent():getId() == column and slot("wslot9"):isVisible())
assert(slot("bslot1").creature:isVisible())
click(slot("bslot1"))
assert(part("tabDaily"):isChecked())
