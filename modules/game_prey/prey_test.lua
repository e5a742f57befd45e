-- The player chooses preys, pays for better ones, and hunts.
drive.atVersions(1525, 1332, 860)
local player = drive.enterGame("Rowan")
local world = drive.world()
if drive.version == 860 then
  modules.game_prey.show()
  assert(not drive.find("preyButton") and not drive.find("preyWindow"))
  return
end
world:keepPeace()

local function dialog() return drive.find("preyWindow") end
local function slot(number) return dialog()["slot" .. number] end
local function kill(race, killer)
  local at = g_session.getLocalPlayer():getPosition()
  world:slay(world:addMonster(race, {x = at.x + 1, y = at.y, z = at.z}), killer)
  drive.pause(10)
end
local function lastActions(count)
  local sent, words = drive.requests("sendPreyAction"), {}
  for i = #sent - count + 1, #sent do words[#words + 1] = sent[i].action .. ":" .. sent[i].number end
  return table.concat(words, " ")
end

drive.click("preyButton")
assert(slot(3).title:getText() == "Locked" and not slot(1).inactive.choose.choosePreyButton:isEnabled())
-- Premium time is offered to those who have none.
for _, isPremium in ipairs({true, false}) do
  drive.send("playerInfo", {premium = isPremium})
  assert((drive.findText("Get Premium Time", dialog()) == nil) == isPremium)
end
drive.shot("prey-locked.png")
for _, told in ipairs({slot(1).inactive.list.viewport:getChildren()[1], dialog().gold}) do
  drive.move(told)
  drive.equal(drive.find("toolTip"):getText(), told:getTooltip())
end
drive.click(slot(1).inactive.list)
assert(dialog():descendantById("description"):getText():find("Select a new prey creature"))
drive.click(slot(1).inactive.choose.choosePreyButton)
local active = slot(1).active
assert(lastActions(1) == "2:4" and active.creatureAndBonus.timeLeft:getText() == "02:00")
drive.move(active.creatureAndBonus.bonus)
drive.shot("prey.png")

-- The first reroll is free, the second asks for gold.
local reroll = slot(2).inactive.reroll
drive.click(reroll.button.rerollButton)
assert(reroll.price.text:getText() == "3,000" and reroll.button.time:getText() == "20:00")
local gold = player:getTotalMoney()
assert(not reroll.button.rerollButton:isEnabled(), "a double click pays once")
drive.pause(600)
drive.click(reroll.button.rerollButton)
assert(not dialog():isVisible())
drive.press("Escape")
assert(dialog():isVisible() and player:getTotalMoney() == gold)
drive.pause(600)
drive.click(reroll.button.rerollButton)
drive.press("Enter")
assert(player:getTotalMoney() == gold - 3000)
world:setMoney("Rowan", 0)
drive.pause(600)
assert(not reroll.button.rerollButton:isEnabled())

-- From all creatures; a search that hides the chosen one drops it.
drive.click(slot(2).inactive.select.pickSpecificPrey)
assert(drive.findText("Are you sure you want to use 5 of your remaining 12 Prey Wildcards?"))
drive.clickText("Yes")
local search = slot(2).inactive.fullList.searchEdit
drive.click(search)
drive.write("RED DRA")
drive.clickText("Red Dragon", slot(2))
assert(slot(2).title:getText() == "Selected: Red Dragon")
drive.shot("prey-all.png")
search:setText("wolf")
search:setText("")
assert(slot(2).title:getText() == "Select your prey creature")
search:setText("wolf")
drive.pause(600)
drive.clickText("Wolf", slot(2))
drive.click(slot(2).inactive.choose.choosePreyButton)
assert(slot(2).title:getText() == "Wolf" and dialog().wildCards:getText() == "7")

-- One option at most
drive.click(active.autoReroll.autoRerollCheck)
drive.press("Enter")
drive.click(active.lockPrey.lockPreyCheck)
drive.press("Escape")
assert(active.autoReroll.autoRerollCheck:isChecked() and not active.lockPrey.lockPreyCheck:isChecked())
drive.click(active.lockPrey.lockPreyCheck)
drive.press("Enter")
assert(lastActions(2) == "5:0 5:2" and not active.autoReroll.autoRerollCheck:isChecked())
for _ = 1, 3 do
  drive.pause(600)
  drive.click(active.choose.selectPrey)
  drive.press("Enter")
end
drive.pause(600)
assert(not active.select.pickSpecificPrey:isEnabled() and active.choose.selectPrey:isEnabled())
local WILDCARDS = 11
for _, count in ipairs({0, 4}) do
  world:setBalance("Rowan", WILDCARDS, count)
  drive.pause(60)
  assert(active.choose.selectPrey:isEnabled() == (count > 0))
end
kill("Wolf", "Rowan")
assert(active.creatureAndBonus.timeLeft:getText() == "01:59")

assert((drive.find("preyTrackerButton") ~= nil) == (drive.version == 1332))
if drive.version == 1332 then
  drive.press("Escape")
  drive.click("preyTrackerButton")
  local row = drive.find("preyTracker"):descendantById("slot2")
  assert(row:getTooltip():find("^Creature: Wolf\nDuration: 01:59\nValue: "))
  drive.shot("prey-tracker.png")
  drive.click(row)
  assert(dialog():isVisible())
end

-- What makes no sense shows a blank, and a question ends with the game.
drive.send("onPreyActive", {slot = 2, creatureName = "odd one", bonus = {type = 9, grade = 200}})
drive.send("onPreySelection", {slot = 1, names = {"a", "b"}, outfits = {}})
drive.send("onPreyLocked", {slot = 7})
assert(slot(3).title:getText() == "Odd One")
drive.click(active.choose.selectPrey)
drive.logOut()
drive.enterGame("Mira")
assert(not dialog() and not drive.findText("Yes"))
modules.game_prey.show()
drive.pause()
assert(slot(1).active.creatureAndBonus.timeLeft:getText() == "00:01")
kill("Rat", "Mira")
assert(slot(1).title:getText() == "Select monster")
