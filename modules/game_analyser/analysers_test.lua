local version = drive.atVersions(860, 1525)
local GOLD, MEAT, POTION, CORPSE = 3031, 3577, 266, 4011
local world, analysers = drive.world(), modules.game_analyser
world:keepPeace()
local player = drive.enterGame("Rowan")
drive.pause(1000)

local window
local function part(id) return window:descendantById(id) or error("there is no " .. id) end
local function reads(id, text) assert(part(id):getText() == text, id .. " reads " .. part(id):getText()) end
local function shows(text) return drive.findText(text, window) end
local function choose(entry)
  drive.click(part("contextMenuButton"))
  drive.choose(entry)
end
local function answer(text)
  drive.write(text)
  drive.press("Enter")
  assert(not drive.find("analyserTargetWindow"))
end
--- One at a time, since the column has no room for all.
local function open(button, id)
  if window then drive.click(part("closeButton")) end
  drive.click(drive.find("analyserSelector"):descendantById(button))
  window = drive.find(id)
  assert(window:isVisible() and drive.find("analyserSelector"):descendantById(button):isOn(), id)
end
local function kill(race)
  local at = player:getPosition()
  at.x = at.x + 1
  world:slay(world:addMonster(race, at), "Rowan")
  drive.pause(1100)
  return at
end

if drive.restarted then
  assert(drive.find("lootTracker"):isVisible() and not drive.find("lootAnalyser"))
  assert(analysers.LootAnalyser:getTarget() == 5000 and not analysers.ImpactAnalyser:graphDPSIsVisible())
  assert(analysers.ImpactAnalyser.allTimeHightDps == 240 and analysers.isInDropTracker(GOLD))
  analysers.startNewSession()
  assert(analysers.LootAnalyser:getTarget() == 5000 and analysers.ImpactAnalyser.allTimeHightDps == 240)
  drive.logOut()
  drive.enterGame("Mira")
  drive.pause(1000)
  assert(analysers.ImpactAnalyser:graphDPSIsVisible() and not analysers.isInDropTracker(GOLD))
  assert(analysers.HuntingAnalyser:getXpGain() == 0 and not drive.find("lootTracker"))
  return
end

-- A hunt, while no window is there yet.
assert(not drive.find("huntingSessionAnalyser"))
analysers.managerDropTracker(GOLD, true)
local before = player:getExperience()
g_session.use(g_world.getTile(kill("Old Whiskers")):getTopUseThing())
drive.pause(500)
local coins
for _, container in pairs(g_session.getOpenContainers()) do
  for _, item in ipairs(container:getItems()) do
    if container:getContainerItem():getId() == CORPSE and item:getId() == GOLD then coins = item end
  end
end
local gold = coins:getCount()
g_session.move(coins, {x = 65535, y = InventorySlotBack, z = 0}, gold)
drive.pause(500)
for _, container in pairs(g_session.getOpenContainers()) do g_session.closeContainer(container:getId()) end
kill("Grimtooth")
world:give("Rowan", POTION)
world:setHealth("Rowan", player:getMaxHealth() - 40)
g_session.useInventoryItemWith(POTION, player)
drive.pause(1000)

drive.click("analyzerButton")
drive.find("analyserSelector"):setParent(rootWidget)  -- the column has room for one window
drive.find("analyserSelector"):setRect({x = 180, y = 400, width = 176, height = 237})
open("huntingButton", "huntingSessionAnalyser")
reads("xpGain", tostring(player:getExperience() - before))
reads("loot", tostring(gold))
reads("damage", "285")
reads("monster", "1x Grimtooth\n1x Old Whiskers")
choose("Show Raw XP")
reads("rawXpGain", version == 860 and "330" or "220")
choose("Copy to Clipboard")
assert(g_window.clipboardText():find("\nDamage: 285\n.*\nLooted Items: \n\t" .. gold .. "x gold coin$"))
choose("Export to Json")
local start = analysers.HuntingAnalyser:getSession()
local file = ("Hunting_Session_%s_%d.json"):format(os.date("%Y-%m-%d", start), start)
assert(json.decode(g_files.read("/" .. file)).Damage == "285")
local textFile = file:gsub("json$", "txt")
g_files.makeFolder("/" .. textFile)  -- which is in the way
drive.expectLog("Cannot write")
choose("Save to File")
local place = g_files.writeFolder() .. textFile
assert(drive.findText(("Hunting Session data could not be written to location '%s'"):format(place)))
g_files.removeFolder("/" .. textFile)
choose("Save to File")
assert(g_files.read("/" .. textFile):find("\nDamage: 285\n"))
drive.shot("hunt.png")

open("lootButton", "lootAnalyser")
reads("gold", tostring(gold))
choose("Set Loot Per Hour Target")
answer("5,000")
reads("goldTarget", "5,000")
if version == 1525 then
  drive.send("onLootStats", {item = {id = MEAT, count = 2}, name = "meat"})
  modules.game_cyclopedia.openItem(MEAT)
  drive.find("OwnValueEdit"):setText("100")
  modules.game_cyclopedia.hide()
  reads("gold", tostring(gold + 200))
  assert(analysers.HuntingAnalyser:getLoot() == gold + 200)
end

open("supplyButton", "wasteAnalyser")
assert(part(tostring(POTION)):getItemCount() == 1)

open("impactButton", "impactAnalyser")
reads("allTimeHigh", "240")
assert(shows("285 (100.0%)") and analysers.ImpactAnalyser.healingTotal > 0)
choose("DPS graph")
assert(not part("graphDpsPanel"):isVisible())

drive.send("onImpactTracker", {kind = 2, amount = 40, element = 1, target = "nodata"})
drive.send("onImpactTracker", {kind = 2, amount = 160, element = 0, target = "cave rat"})
open("damageButton", "damageInputAnalyser")
part("dmgSrc"):childById("rows"):getChildren()[2]:click()
choose("Copy to Clipboard")
assert(g_window.clipboardText():find("\tCave Rat 160 %(80.0%%%)\n\tNodata 40 %(20.0%%%)\nNodata\n\tFire 40 %(20.0%%%)$"))

open("xpButton", "xpAnalyser")
world:addExperience("Rowan", -500)
world:addExperience("Rowan", 70)
drive.pause(1000)
reads("xpGain", "400")

open("bossButton", "bossCooldowns")
local function firstBoss() return part("bosses"):getChildren()[1]:childById("bossName"):getText() end
assert(firstBoss() == "Old Whiskers" and shows("1d 01h 59min"))
local cooldowns = analysers.BossCooldown
local name, ends = cooldowns:hasCooldown(cooldowns.cooldown[1].bossId)
assert(name == "Old Whiskers" and ends > os.time())
assert(cooldowns:getCooldown(cooldowns.cooldown[2].bossId) == "1d 01h 59min")
local stood = player:getPosition()
drive.click(part("searchText"))
drive.write("was")
assert(not shows("Grimtooth") and player:getPosition().x == stood.x and player:getPosition().y == stood.y)
drive.press("Escape")
choose("Sort by cooldown")
drive.pause(90000)
assert(firstBoss() == "Grimtooth" and shows("No Cooldown"))

open("dropButton", "lootTracker")
assert(shows(tostring(gold)) and not shows("Old Whiskers"))
assert((part("hint"):getText():find("cyclopedia") ~= nil) == (version > 860), "860 has no cyclopedia")
drive.send("onKillTracker", {monsterName = "a {rat", outfit = {type = 21}, droppedItems = {{id = GOLD, count = 7}}})
assert(shows("(7)") and drive.findText("Valuable loot: gold coin dropped by a rat!"))
analysers.managerDropTracker(MEAT, true)
drive.click(part("ItemPanel_" .. MEAT), "right")
drive.choose("Remove")
assert(not analysers.isInDropTracker(MEAT))
drive.click(part("ItemPanel_" .. GOLD), "right")
drive.choose("Remove All")
drive.clickText("No")
assert(analysers.isInDropTracker(GOLD))

-- What is worth enough is tracked for two minutes, and its rows last less.
local tracker = analysers.DropTrackerAnalyser
drive.click(part("contextMenuButton"))
answer("1")
tracker:reset(true)
drive.send("onKillTracker", {monsterName = "rat", outfit = {type = 21}, droppedItems = {{id = MEAT, count = 3}}})
assert(shows("(3)") and tracker.trackedItems[MEAT].dropCount == 3 and not analysers.isInDropTracker(MEAT))
drive.pause(47000)
assert(not shows("(3)") and shows("Meat"))
drive.pause(75000)
assert(not shows("Meat") and shows("Gold Coin"))
drive.restart()
