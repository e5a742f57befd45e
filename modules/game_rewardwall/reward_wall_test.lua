-- The player claims two days' rewards: at the shrine, and with an access from the store.
drive.atVersions(1525, 1332)
local player = drive.enterGame("Rowan")
local world = drive.world()
-- A reward day must not end in the middle of the test.
drive.pause((3600 - os.time() % 3600) * 1000)

local function wall() return drive.find("rewardWallWindow") end
local function explanation(id)
  drive.move(id)
  return wall().infoPanel.statusText:getText()
end
local function row(place) return drive.find("rewardList"):getChildren()[place].quantity end

assert(drive.find("condition_Rewards"), "the temple is a resting area")
drive.click("rewardWall")
assert(explanation("bonusIcon3"):find("Stamina Regeneration (Locked)\nThis bonus is active if you are Premium", 1, true))
assert(explanation("rewardGold2"):find("still locked") and explanation("rewardStreakIcon"):find("streak"))
drive.move("rewardButton1")
assert(wall().infoPanel.premium:getText():find("Pick 10 items") and wall().infoPanel.free:getText():find("Pick 5 items"))
drive.shot("reward-wall.png")

-- Away from the shrine he needs an access.
drive.click("rewardButton1")
assert(drive.findText("Warning: No Sufficient Instant Reward Access") and not drive.find("pickRewardWindow"))
assert(not drive.layoutFaults()[1], drive.layoutFaults()[1])
drive.press("Enter")
drive.press("Escape")
assert(not wall():isVisible() and not drive.find("rewardWall"):isOn())

local shrine = {x = 1093, y = 1082, z = 7}
world:moveTo("Rowan", {x = shrine.x + 1, y = shrine.y, z = shrine.z})
drive.pause(100)
g_session.use(g_world.getTile(shrine):getTopUseThing())
drive.pause()
drive.click("rewardButton1")
-- What was free when he began never costs him an access.
drive.send("onOpenRewardWall", {bonusShrines = 0})
assert(not drive.find("pickRewardWindow"))
g_session.use(g_world.getTile(shrine):getTopUseThing())
drive.pause()
drive.click("rewardButton1")
assert(not drive.find("costNote"):isVisible())
drive.click(row(6).btnInc)
drive.click(row(1).btnMax)
assert(row(1).numberValue:getText() == "9" and not row(2).btnInc:isEnabled())
assert(drive.find("pickRewardWindow").weight:getText() == "Total weight: 26.20 oz")
drive.shot("reward-choice.png")

-- What he cannot carry is refused, and his choice stays.
for _ = 1, 14 do world:give("Rowan", {id = 3264}) end
drive.pause()
assert(player:getFreeCapacity() == 22)
for _, goOn in ipairs({function() drive.clickText("Ok") end, function() drive.click("rewardButton1") end}) do
  drive.click("btnOk")
  assert(drive.findText("You cannot carry that much."))
  g_session.use(g_world.getTile(shrine):getTopUseThing())
  drive.pause()
  goOn()
  assert(row(1).numberValue:getText() == "9" and drive.find("pickRewardWindow").weight:isOn())
end
drive.click(row(6).btnMin)
drive.click(row(1).btnMax)
drive.click("btnOk")
local claim = drive.requests("claimDailyReward")[3]
assert(claim.token == 0 and drive.find("rewardStreakIcon"):getText() == "1" and not drive.find("rewardButton2"):isOn())
drive.click("rewardButton2")
assert(#drive.requests("claimDailyReward") == 3)
drive.shot("reward-waiting.png")

-- When the day is over the wall asks by itself.
world:moveTo("Rowan", {x = shrine.x + 6, y = shrine.y, z = shrine.z})
drive.pause(3601 * 1000)
assert(drive.find("rewardButton2"):isOn())
local function missedDay() return drive.find("streakWarning"):getText() end
assert(missedDay():find("a Daily Reward Joker will be used"))
drive.send("onOpenRewardWall", {tokens = 0, canGetReward = 2})
assert(missedDay():find("your streak will be reset"))
drive.click("getAccessButton")
assert(drive.find("productDetails").lblName:getText() == "Instant Reward Access")
drive.click(drive.find("productDetails"):descendantById("btnBuy"))
drive.press("Enter")
assert(drive.find("footerGold2").text:getText() == "1")
drive.click("buttonAnimation")
drive.pause(2000)
drive.press("Escape")
drive.click("rewardButton2")
drive.clickText("OK")
assert(player:getStoreExpBoostTime() > 1700 and drive.find("footerGold2").text:getText() == "0")
assert(explanation("bonusIcon1"):find("Active bonuses: Hit Point Regeneration.", 1, true))

drive.click(wall().footerPanel.historyButton)
assert(drive.findText("Claimed reward no. 2.") and drive.findText("Back"))
drive.shot("reward-history.png")

drive.logOut()
drive.enterGame("Mira")
assert(not wall() and drive.find("condition_Rewards"))
