-- Linnet uses the obelisk on herself, pays for a fight and wins it.
drive.atVersions(1525)
local player = drive.enterGame("Linnet")
local world, board = drive.world(), modules.game_taskboard.TaskBoardController
local OBELISK, HERE = {x = 1107, y = 1090, z = 7}, {x = 1107, y = 1091, z = 7}
local function setSeals(seals)
  world:setBalance("Linnet", ResourceTypes.Soulseals, seals)
  drive.pause(100)
end
local function click(what)
  drive.click(what)
  drive.pause(100)
end
local function useObelisk()
  drive.click(OBELISK, "Ctrl")
  drive.click(player:getPosition())
  assert(drive.waitFor("soulsealWindow"))
end
local function listed()
  local names = {}
  for _, entry in ipairs(board.filteredSoulsealEntries) do names[#names + 1] = entry.name end
  return table.concat(names, ", ")
end
local function chooseCategory(label)
  click("soulsealCategorySelect")
  drive.choose(label)
  drive.pause(100)
end

world:keepPeace()
world:moveTo("Linnet", HERE)
setSeals(4)
drive.pause(500)
useObelisk()
assert(not drive.find("soulsealFightButton"):isEnabled() and #board.soulsealEntries <= 13)

chooseCategory("Easy")
click("soulsealSearch")
drive.write("WOLF")
assert(listed() == "Dire Wolf")
drive.clickText("Dire Wolf", "soulsealListScroll")
drive.pause(100)
assert(board.soulsealSelectedHint == "You do not have enough Soulseals to fight this creature.")
board:fightSoulseal()
assert(not drive.findText("Confirm"))
setSeals(5)
assert(drive.find("soulsealFightButton"):isEnabled() and board.filteredSoulsealEntries[1].canFight)

-- The selection lasts as long as it passes.
chooseCategory("Challenging")
assert(not board.soulsealHasSelection and board.soulsealEmptyText == "No Soulseal creatures match the current filters.")
chooseCategory("All")
drive.clickText("Dire Wolf", "soulsealListScroll")
click(drive.find("soulsealSearch"):descendantById("clearButton"))
assert(board.soulsealSelectedName == "Dire Wolf" and #board.filteredSoulsealEntries > 40)
drive.shot("soul-pit.png")
assert(not drive.layoutFaults(board.soulsealModal)[1], drive.layoutFaults(board.soulsealModal)[1])

drive.doubleClick("soulsealFightButton")
assert(drive.findText('Are you sure you want to fight "Dire Wolf" for 5 Soulseal points?'))
drive.clickText("Ok")
drive.pause(100)
assert(not drive.find("soulsealWindow") and not drive.findText("Confirm") and #drive.requests("fightSoulseal") == 1)
assert(world:balanceOf("Linnet", ResourceTypes.Soulseals) == 0)

local wolf
for _, creature in ipairs(g_world.getSpectators(HERE, false)) do
  if creature:getName() == "Dire Wolf" then wolf = creature end
end
world:setHealth(wolf:getId(), 1)
g_session.setChaseMode(ChaseOpponent)
g_session.attack(wolf)
assert(drive.waitFor(function() return not g_session.getAttackedCreature() end, 60000))

world:moveTo("Linnet", HERE)
setSeals(100)
drive.pause(500)
useObelisk()
click("soulsealListScroll")
drive.press("End")
drive.pause(100)
assert(board.soulsealSelectedName == "Dire Wolf" and board.soulsealSelectedDone and not board.soulsealSelectedCanFight)
drive.shot("soul-pit-done.png")

-- A new list begins afresh. What it leaves out comes from the races.
chooseCategory("Hard")
drive.send("onSoulsealsData", {seals = {{raceId = 1, done = true}, {raceId = 60000}, {raceId = 9, name = "wolf"},
                                        {raceId = 3, category = 9}, {}}})
drive.pause(100)
assert(listed() == "60000, Unknown, Wolf, Wolf, Rat" and board.filteredSoulsealEntries[3].raceId == 3)
assert(board.filteredSoulsealEntries[3].categoryLabel == "Unknown" and not board.soulsealHasSelection)
assert(drive.find("soulsealCategorySelect"):getText() == "All")

-- It outlasts a change of language.
board:selectSoulseal(3)
for _, language in ipairs {"de", "en"} do
  modules.client_locales.selectFirstLocale(language)
  drive.pause(500)
end
board = modules.game_taskboard.TaskBoardController
assert(board.soulsealModal and board.soulsealSelectedRaceId == 9)

-- It stays when the board closes, and keeps its list until the game ends.
board:show()
board:hide()
drive.press("Escape")
assert(not board.soulsealModal)
board:showSoulseal()
assert(#board.filteredSoulsealEntries == 5)
board:selectSoulseal(2)
board:fightSoulseal()
drive.logOut()
assert(not drive.find("soulsealWindow") and not drive.findText("Confirm"))
drive.enterGame("Linnet")
board:showSoulseal()
assert(board.soulsealEmptyText == "No Soulseal creatures available.")
