-- A boss is found, tracked, put into a slot and taken out again.
local world = drive.world(1525)
drive.enterGame("Wren", 1525)
world:keepPeace()
local cyclopedia = modules.game_cyclopedia
local function listed() return #drive.find("BossList"):getChildren() end
local function boss(raceId) return drive.find("BossList"):childById(tostring(raceId)) end
local function tracked() return drive.findText("Old Whiskers", "bosstiaryTracker") end
local WHISKERS = 101

cyclopedia.toggleBosstiaryTracker()
cyclopedia.show("bosstiary")
drive.pause()
assert(listed() == 8 and drive.find("PageValue"):getText() == "1 / 2")
drive.click("BaneCheck")
assert(listed() == 6)
drive.click(drive.find("bosstiaryPage").SearchEdit)
drive.write("whisk")
assert(listed() == 1)
drive.click(boss(WHISKERS).TrackCheck)
assert(tracked())
drive.write("ers and no more")
for _, box in ipairs({"ArchfoeCheck", "NemesisCheck"}) do drive.click(box) end
assert(listed() == 0)
drive.click(tracked())
assert(boss(WHISKERS), "a search and the boxes hide what he has clicked")
cyclopedia.hide()
drive.click(tracked())
assert(boss(WHISKERS).TrackCheck:isChecked())
drive.shot("bosstiary.png")

-- A report that was under way does not undo his choice; a later one does.
local stale = {type = 1, entries = {{raceId = WHISKERS, kills = 5, goal1 = 1, goal2 = 3, finalGoal = 5}}}
drive.click(tracked(), "right")
drive.choose("Stop tracking Old Whiskers")
drive.send("onCyclopediaTracker", stale)
assert(not tracked() and not boss(WHISKERS).TrackCheck:isChecked())
drive.pause(6000)
drive.send("onCyclopediaTracker", stale)
assert(tracked())
drive.send("onBosstiaryInfo", {bosses = {{raceId = 9999, kills = 1, category = 7, trackingState = 1}}})
assert(boss(9999):getText() == "?" and not tracked())

-- Each slot takes the boss that is marked in its own list.
cyclopedia.show("bossSlot")
drive.pause()
assert(drive.findText("Unlocks at 1,500 Boss Points", "RightBase"))
world:grantBossPoints("Wren", 1500)
cyclopedia.show("bossSlot")
drive.clickText("Old Whiskers", "LeftBase")
drive.clickText("Grimtooth", "RightBase")
drive.clickText("Select", "LeftBase")
assert(drive.find("LeftBase"):getText() == "Slot 1: Old Whiskers")
drive.shot("boss-slots.png")
world:setBalance("Wren", 0, 0)
drive.pause(50)
assert(not drive.find("LeftBase"):descendantById("RemoveButton"):isEnabled())
world:setBalance("Wren", 0, 1000000)
drive.pause(600)
local before = g_session.getLocalPlayer():getTotalMoney()
drive.clickText("Remove", "LeftBase")
drive.clickText("Yes")
assert(drive.find("LeftBase"):getText() == "Slot 1: Select Boss")
assert(g_session.getLocalPlayer():getTotalMoney() == before - 5000)

drive.logOut()
drive.enterGame("Tam", 1525)
assert(not cyclopedia.focusBosstiaryRace(9999), "the next character sees nothing of them")

-- A boss that he kills is counted at once.
drive.logOut()
drive.enterGame("Rowan", 1525)
world:addKills("Rowan", "Old Whiskers", 1)
cyclopedia.toggleBosstiaryTracker()
cyclopedia.setBosstiaryTrackerStatus(WHISKERS, true)
world:moveTo("Rowan", {x = 1110, y = 1094, z = 7})
local foe = world:addMonster("Old Whiskers", {x = 1110, y = 1095, z = 7})
world:setHealth(foe, 1)
assert(drive.waitFor(function() return g_world.getCreature(foe) end))
g_session.attack(g_world.getCreature(foe))
assert(drive.waitFor(function() return drive.findText("2/5", "bosstiaryTracker") end, 120000))
