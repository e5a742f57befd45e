-- The player reads every page about his character.
local PLATE, FIRE_BLADE, EMBER_BOOTS = 3369, 3276, 23544
drive.atVersions(1332, 1525)
drive.enterGame("Rowan")
local world = drive.world()
world:keepPeace()

local function open(...)
  modules.game_cyclopedia.show("character")
  for _, title in ipairs({...}) do drive.clickText(title, "OptionsBase") end
end
local function shows(text) return drive.findText(text, "pages") end
--- Beside a caption.
local function valueOf(caption) return shows(caption):getParent().value:getText() end

world:give("Rowan", PLATE, InventorySlotBody)
world:give("Rowan", FIRE_BLADE, InventorySlotLeft)
world:give("Rowan", EMBER_BOOTS, InventorySlotFeet)
drive.pause()
open()
assert(drive.find("pages"):descendantById("slot4"):getItemId() == PLATE and shows("Vocation: Knight"))
drive.pause()
assert(shows("Loyalty Title: Friend of Alderbrook"))
drive.click("CharacterButton")
assert(drive.find("outfitPanel"):isVisible() and not drive.find("pages"):descendantById("inventoryPanel"):isVisible())

open("General Stats")
assert(valueOf("Level:") == "20" and valueOf("Stamina:") == "42:00" and valueOf("XP Gain Rate:") == "150%")
assert(valueOf("Sword Fighting:") == tostring(g_session.getLocalPlayer():getSkillLevel(2)))
assert(valueOf("Account Status:") == "Premium" and #drive.find("ListBadge"):getChildren() == 3)

if drive.version == 1332 then
  assert(not drive.findText("Offence Stats"))
  drive.clickText("Combat Stats")
  assert(valueOf("Attack Value:") == "39" and valueOf("Converted Damage:") == "30%" and valueOf("Fire:") == "+8.00%")
  drive.send("onCharacterCombatStats", {reductions = {{element = 1, value = -501}}, forgeSkills = {{skill = 14, value = 150}}})
  assert(valueOf("Fire:") == "-5.00%" and valueOf("Ruse:") == "1.50%" and valueOf("Life Leech:") == "0%")
else
  assert(not drive.findText("Combat Stats"))
  drive.clickText("Offence Stats")
  assert(valueOf("Attack Value:") == "39" and valueOf("Converted Damage:") == "+ 30%")
  drive.clickText("Defence Stats")
  assert(valueOf("Armour Value:") == "18" and valueOf("     Fire:") == "+8.00%")
  drive.clickText("Misc. Stats")
  drive.send("onCyclopediaCharacterMiscStats", {haveBlesses = 2, totalBlesses = 8, activeFoods = {{id = 3584, duration = 150}}})
  assert(valueOf("Blessings:") == "2/8" and shows("2m30") and not shows("Active Concoctions"))
end

drive.clickText("Achievements")
assert(not drive.findText("Character Stats") and not shows("Apprentice"))
drive.clickText("Locked")
assert(shows("Apprentice"))
drive.click(drive.find("CharacterAchievements").sort)
drive.choose("By Grade")
assert(shows("Living Legend") and not shows("Apprentice"))

drive.clickText("Item Summary")
drive.send("onCharacterItems", {
  inventory = {{itemId = PLATE, amount = 1}, {itemId = 3584, amount = 7}},
  depot = {{itemId = 3584, amount = 1000}, {itemId = FIRE_BLADE, amount = 1, tier = 2}},
})
local summary = drive.find("CharacterItems")
assert(shows("7") and not shows("fire blade"))
drive.click(summary.filters.depot)
assert(shows("1,007") and shows("fire blade"))
drive.click(summary.search)
drive.write("BLA")
assert(shows("fire blade") and not shows("pear"))
drive.click(summary.listFilter.grid)
assert(summary.gridBase:descendantById("item"):getItemId() == FIRE_BLADE and not summary.ListBase:isVisible())
open("Item Summary")
assert(shows("dragon scale mail") and shows("gold coin"))
drive.click(drive.find("CharacterItems").filters.inventory)
drive.click(drive.find("CharacterItems").filters.depot)
assert(shows("fire blade") and not shows("dragon scale mail"))

drive.clickText("Appearances")
assert(shows("Citizen"))
drive.clickText("Familiars")
assert(shows("Ember") and not shows("Citizen"))
drive.clickText("Appearances")  -- asks anew
drive.pause()
assert(shows("Ember"), "the answer has chosen other appearances")
world:moveTo("Rowan", {x = 1100, y = 1080, z = 7})  -- the priest never strays out of earshot
g_session.talk("hi")
g_session.talk("bless")
drive.pause(1000)
world:runScript('Game.getPlayer("Rowan"):setStored(693690, os.time() + 5430)')  -- a boost
drive.clickText("Store Summary")
drive.clickText("Store Summary")
assert(valueOf("Time left from the store:") == "01:30" and #drive.find("Blessings").PurchasedHouseItems:getChildren() == 5)
assert(valueOf("Fire of the Suns") == "x1")
drive.clickText("Character Titles")
assert(drive.find("CharacterTitles"):isVisible() and not drive.find("StoreSummary"):isVisible())

world:setHealth("Rowan", 0)
drive.pause()
drive.logOut()
drive.enterGame("Rowan")
open("Battle Results")
assert(shows("Died at level 20."))
local asked = drive.requests("requestCharacterInfo")
assert(asked[#asked].extra1 == 23 and asked[#asked].extra2 == 1)
