-- Rats become known kill by kill, and the tracker counts.
local world = drive.world(1525)
drive.enterGame("Rowan", 1525)
world:keepPeace()
local cyclopedia = modules.game_cyclopedia
local function text(id) return drive.find(id):getText() end
local function listed(raceId) return drive.find("CreatureList"):childById(tostring(raceId)) end
local function row(raceId) return drive.findText(g_types.getRace(raceId).name, "bestiaryTracker") end
local function openMammals()
  cyclopedia.show("bestiary")
  drive.clickText("Mammal")
end
local RAT, WOLF = 1, 3

local function killRat()
  world:moveTo("Rowan", {x = 1110, y = 1094, z = 7})
  local rat = world:addMonster("Rat", {x = 1110, y = 1095, z = 7})
  assert(drive.waitFor(function() return g_world.getCreature(rat) end))
  g_session.attack(g_world.getCreature(rat))
  assert(drive.waitFor(function() return not g_session.isAttacking() end, 120000))
end

if drive.restarted then
  assert(drive.waitFor(function() return row(RAT) end), "the tracker is as he left it")
  assert(cyclopedia.getTrackerFilter("bestiary", "sortByName"))
  drive.logOut()
  drive.enterGame("Tam", 1525)
  assert(not cyclopedia.getTrackerFilter("bestiary", "sortByName") and #cyclopedia.Trackers.storedTrackerData == 0)
  return
end

cyclopedia.show("bestiary")
drive.shot("bestiary-categories.png")
assert(text("PageValue") == "1 / 2")
drive.click("NextPageButton")
assert(text("PageValue") == "2 / 2" and drive.findText("Vermin"))
openMammals()
assert(listed(RAT).Name:getText() == "Unknown" and listed(RAT).KillsLabel:getText() == "?")
drive.click(listed(RAT))
assert(not drive.find("CreatureInfo"):isVisible())

killRat()
world:addKills("Rowan", "Wolf", 4)
world:addKills("Rowan", "Timber Wolf", 10)
openMammals()
assert(listed(RAT).KillsLabel:getText() == "0 / 3")
drive.shot("bestiary-creatures.png")
drive.click(listed(RAT))
assert(text("LeftBase") == "Rat" and text("Value1") == "?")
drive.click("TrackCheck")
drive.click("BestiaryTrackerButton")
assert(drive.findText("1/10", "bestiaryTracker"))
killRat()
assert(drive.findText("2/10", "bestiaryTracker"))

-- A row leads to the detail, over a list of that race alone.
world:addKills("Rowan", "Rat", 4)
cyclopedia.hide()
drive.click(row(RAT))
assert(text("Value1") == "20" and drive.find("TrackCheck"):isChecked())
drive.shot("bestiary-detail.png")
local coins = drive.find("Itemlist"):getChildren()[1].Items:getChildren()[1]
for _, entry in ipairs({"Skip when Quick Looting", "Loot when Quick Looting"}) do
  drive.click(coins, "right")
  drive.choose(entry)
end
drive.click("BackPageButton")
assert(#drive.find("CreatureList"):getChildren() == 1)

-- Searches: several hits, none, and one while a detail is shown.
local function search(name)
  drive.click(drive.find("bestiaryPage").SearchEdit)
  drive.write(name)
  drive.press("Enter")
end
search("wolf ")
assert(#drive.find("CreatureList"):getChildren() == 2)
search("dragon")
assert(drive.find("NothingFound"):isVisible())
drive.click(listed(WOLF))
drive.click("TrackCheck")
search("timber")
assert(text("LeftBase") == "Timber Wolf")
drive.click("BackPageButton")
assert(drive.find("CreatureList"):isVisible())

-- The tracker's order, and its end for one race.
assert(row(RAT):getRect().y < row(WOLF):getRect().y, "the fewest remaining kills first")
for _, entry in ipairs({"Sort by name", "Sort descending"}) do
  drive.click(drive.find("bestiaryTracker").contextMenuButton)
  drive.choose(entry)
end
assert(row(WOLF):getRect().y < row(RAT):getRect().y)
drive.click(listed(WOLF))
drive.click(row(WOLF), "right")
drive.choose("Stop tracking Wolf")
assert(not row(WOLF) and not drive.find("TrackCheck"):isChecked())
cyclopedia.setBestiaryTrackerStatus(WOLF, true, {WOLF, 4, 10, 20, 30, 1}, false)
assert(drive.findText("4/30", "bestiaryTracker") and #cyclopedia.storedTrackerData == 2, "scripts write entries as lists")

-- The last creature's answer comes late. What no game data know.
cyclopedia.openBestiaryCreatureDetail(9999)
drive.send("onBestiaryCreature", {raceId = WOLF, kills = 3})
assert(not drive.find("CreatureInfo"):isVisible())
drive.send("onBestiaryCreature", {raceId = 9999, kills = 3, occurrence = 200, difficulty = 99, resistances = {5},
                                  loot = {{itemId = 60000, rarityClass = 9}}})
assert(text("LeftBase") == "?")
drive.send("onBestiaryCategories", {categories = {{name = "../../tabs/items"}}})
cyclopedia.hide()
drive.restart()
