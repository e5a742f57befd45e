-- The player finds his way through the market's items: categories, search, filters, keys, details.
drive.atVersions(860, 1525)
drive.enterGame("Rowan")
local CHEST, INBOX, MARKET, LOCKER = 3502, 12902, 12903, {x = 1076, y = 1087, z = 7}
drive.world():moveTo("Rowan", {x = 1076, y = 1088, z = 7})
drive.pause(300)

local function slotWith(id)
  for _, slot in ipairs(drive.find("container0").contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end
drive.click(LOCKER, "Ctrl")
assert(g_session.getContainer(0):getName() == "Locker" and slotWith(CHEST) and slotWith(INBOX))
if drive.version == 860 then
  assert(not slotWith(MARKET))
  return
end
drive.click(slotWith(MARKET), "Ctrl")
assert(drive.waitFor("marketWindow"))

local items, categories = drive.find("itemList"), drive.find("category")
local function selected() return drive.find("selectedName"):getText() end
local function lastBrowse()
  local all = drive.requests("browseMarket")
  return all[#all].itemId .. "/" .. all[#all].tier
end
local function category(label)
  drive.click(categories)
  drive.press("Home")
  for _ = 1, categories:getCount() do
    local row = drive.findText(label, categories)
    if row and row:isChecked() then return end
    drive.press("Down")
  end
  error("no category " .. label)
end
local function pick(box, option)
  drive.click(box)
  drive.choose(option)
end

-- The search has the keys at once
drive.write("STRONG H ")
assert(items:getCount() == 1)
drive.clickText("strong health potion", items)
assert(lastBrowse() == "236/0" and drive.find("selectedItem"):getItemCount() == 120)
local offers = drive.find("sellOffersList")
assert(offers:getCount() == 40 and offers:getSelectedIndex() == 1)
drive.shot("market.png")
for _ = 1, 15 do drive.wheel(offers, "down") end
drive.click(offers)
assert(offers:getSelectedIndex() > 33)
drive.press("End")
assert(offers:getSelectedIndex() == 40)

-- Categories
category("Potions")
assert(drive.find("searchText"):getText() == "" and offers:getCount() == 0 and drive.find("getPotionsButton"):isVisible())
assert(not drive.find("oneButton"):isEnabled() and not drive.find("classFilter"):isEnabled())
category("Weapons: Swords")
local swords = items:getCount()
assert(not drive.find("getPotionsButton"):isVisible())

-- Filters
drive.click("twoButton")
local twoHanded = items:getCount()
assert(drive.findText("great sword", items) and not drive.findText("bright blade", items))
drive.click("oneButton")
assert(items:getCount() == swords - twoHanded and not drive.find("twoButton"):isChecked())
pick("classFilter", "Class 4")
drive.clickText("blade of dawn", items)
local asked = #drive.requests("browseMarket")
drive.click("vocButton")
assert(selected() == "blade of dawn", "it stays selected while it passes")
assert(#drive.requests("browseMarket") == asked, "and its offers stay")
drive.click("levelButton")
assert(items:getCount() == 0 and drive.find("selectedItem"):getItemId() == 0)
drive.click("levelButton")
pick("classFilter", "All")
drive.click("lockerOnly")
assert(items:getCount() == 3 and drive.findText("fire blade\nTier 2", items))
pick("tierFilter", "Tier 2")
assert(items:getCount() == 1)
drive.clickText("fire blade\nTier 2", items)
assert(lastBrowse() == "3276/2")
drive.click("lockerOnly")
pick("tierFilter", "Tier 0")
drive.clickText("Weapons: Swords", categories)
drive.press("Down")  -- wands
assert(items:getCount() == 0 and drive.find("oneButton"):isChecked(), "none for a knight")
drive.click("vocButton")
assert(drive.findText("hazel rod", items) and not drive.findText("archmage's staff", items))

-- Keys and details
category("Armours")
assert(not drive.find("oneButton"):isChecked())
drive.clickText("blue dress", items)
drive.press("Up")
assert(selected() == "armour of dawn" and lastBrowse() == "3390/0")
drive.click("detailsButton")
assert(drive.findText("Vocation: knights, paladins", "detailsList"))
assert(drive.findText("Number of Transactions: 2", "statisticsList"))
drive.shot("market-details.png")
drive.click("marketButton")

-- Leaving
category("Potions")
drive.click("getPotionsButton")
assert(not modules.game_market.isOpen())
drive.press("Escape")
drive.click(slotWith(MARKET), "Ctrl")
assert(modules.game_market.isOpen() and items:getCount() == 0)
drive.press("Escape")
assert(not modules.game_market.isOpen() and #drive.requests("leaveMarket") == 0)
drive.click(slotWith(MARKET), "Ctrl")
drive.clickText("Close", "marketWindow")
assert(not modules.game_market.isOpen() and #drive.requests("leaveMarket") == 1)
