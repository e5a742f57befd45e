-- The player looks up items and says what they are worth to him.
local PEAR = 3584
local player = drive.enterGame("Rowan", 1525)
drive.world():keepPeace()
local cyclopedia = modules.game_cyclopedia
local values = cyclopedia.Cyclopedia.Items

local function shown() return drive.find("selectedName"):getText() end
local function result() return drive.find("ResultGoldBase").Value:getText() end
local function isListed(name) return drive.findText(name, "ItemListBase") ~= nil end
local function lines(id)
  local texts = {}
  for _, line in ipairs(drive.find(id).List:getChildren()) do texts[#texts + 1] = line:getText() end
  return table.concat(texts, "|")
end

if drive.restarted then
  cyclopedia.openItem(PEAR)
  assert(result() == "1,250" and drive.find("OwnValueEdit"):getText() == "1250")
  assert(drive.find("MarketCheck"):isChecked() and drive.find("TrackCheck"):isChecked())
  drive.logOut()
  drive.enterGame("Mira", 1525)
  cyclopedia.openItem("pear")
  assert(shown() == "pear" and result() == "2" and not drive.find("TrackCheck"):isChecked())
  return
end

local square = player:getPosition()
square.x = square.x + 1
drive.world():place(square, PEAR)
drive.pause()
drive.click(square, "right")
drive.choose("Cyclopedia")
assert(shown() == "pear" and isListed("spear") and drive.find("SelectedItem").Sprite:getItemId() == PEAR)
assert(lines("SellBase") == "1 gp, Marga\nResidence: Alderbrook|2 gp, Pedlar Quill\nResidence: Various Locations")
assert(lines("BuyBase"):find("^4 gp, Marga") and lines("DetailsBase"):find("Weight: 1.50 oz"))

drive.click("OwnValueEdit")
drive.write("12a50")
assert(drive.find("OwnValueEdit"):getText() == "1250" and result() == "1,250" and values.getCurrentItemValue(PEAR) == 1250)
for _ = 1, 4 do drive.press("Backspace") end
assert(result() == "2")
drive.write("1250")
for _ = 1, 2 do
  drive.click("MarketCheck")
  assert(drive.find("MarketCheck"):isChecked() and not drive.find("NpcBuyCheck"):isChecked())
end
drive.click("TrackCheck")
drive.click("quickLootCheck")
QuickLoot.removeLootList(PEAR)
assert(not drive.find("quickLootCheck"):isChecked(), "it follows the list")
drive.click("quickLootCheck")
assert(values.isInDropTracker(PEAR) and drive.findText("pear", "ItemListBase"):isOn())
drive.clickText("spear", "ItemListBase")
assert(drive.find("OwnValueEdit"):getText() == "" and drive.find("NpcBuyCheck"):isChecked())
assert(not drive.find("TrackCheck"):isChecked() and not drive.find("quickLootCheck"):isChecked())
drive.press("Down")
assert(shown() == "pear" and drive.find("quickLootCheck"):isChecked())

-- The last category is that of all weapons.
drive.clickText("Armours")
drive.press("Down")
assert(isListed("amulet of life") and not drive.find("H2Button"):isEnabled())
drive.press("End")
local bar = drive.find("ItemListBase").List:descendantById("scrollBar")
bar:setValue(bar:getMaximum())
drive.click("H2Button")
assert(bar:getMaximum() > 0 and bar:getValue() == 0)
drive.click("ItemFilter")
drive.choose("Class 3")
assert(isListed("dragon slayer") and not isListed("shadow blade") and not isListed("war axe"))
drive.clickText("dragon slayer")
assert(lines("DetailsBase"):find("Attack: 44.*Classification: 3$"))
drive.click("LevelButton")
assert(not isListed("dragon slayer"))

drive.click("CategoryList")
assert(drive.find("LevelButton"):isChecked() and not drive.find("H2Button"):isChecked())
drive.click("LevelButton")
drive.click("SearchEdit")
drive.write("Pea")
assert(isListed("pear") and isListed("black pearl"), "hits come while he types")
drive.write("r")
assert(shown() == "pear" and drive.findText("spear"):getRect().y < drive.findText("white pearl"):getRect().y)
drive.write("l")
assert(shown() == "white pearl" and isListed("black pearl") and result() == "180")
drive.restart()
