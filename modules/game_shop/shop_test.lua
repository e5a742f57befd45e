-- The player buys and gives in the shop, which the world's own script answers.
local player = drive.enterGame(drive.restarted and "Rowan of Ash" or "Rowan")
local world = drive.world()

local function window() return drive.find("shopWindow") end
local function category(...)
  for _, title in ipairs({...}) do drive.clickText(title, "categoriesList") end
end
local function details() return drive.find("offerDetails") end
--- Clicks away what the server says.
local function read(text)
  assert(drive.waitFor(function() return drive.findText(text) end, 2000), text)
  drive.clickText("Ok")
end
local function buy(question, outcome, button)
  button = drive.find(button or "buyButton")
  assert(drive.waitFor(function() return button:isEnabled() end), "the last payment stays open")
  drive.click(button)
  assert(drive.findText(question), question)
  drive.press("Enter")
  read(outcome)
end
local function serverSays(text)
  local message = {action = "msg", data = {type = "info", msg = text, close = true}}
  drive.send("onExtendedOpcode", {extendedOpcode = 201, text = json.encode(message)})
end
local function balance()
  drive.pause(1000)
  return window():descendantById("balance"):getText()
end
local function carried(id)
  g_session.use(player:getInventoryItem(InventorySlotBack))
  drive.pause()
  return player:getItemsCount(id)
end
local function search(text)
  drive.click("searchText")
  drive.write(text)
  drive.press("Enter")
end

if drive.restarted then
  modules.game_shop.show()
  assert(balance() == drive.restarted.balance)
  return
end

modules.game_mainpanel.toggleStore()
assert(balance() == "25,000" and not drive.find("secondBalance"):isVisible())
assert(details().name:getText() == "30 Days of Premium Time" and drive.find("offerDescription"):getText():find("premium"))
drive.shot("shop.png")

-- Two packs in one row
category("Consumables")
drive.shot("shop-blessings.png")
category("Potions")
world:setLevel("Rowan", 27)
drive.shot("shop-potions.png")
buy("Do you want to buy 300x Mana Potion for 12 points?", "You've bought Mana Potion!", "secondBuyButton")
assert(balance() == "24,988" and carried(268) == 305)
buy("Do you want to buy 125x Mana Potion for 6 points?", "This item is too heavy for you!")
assert(balance() == "24,988")

category("Cosmetics")
drive.shot("shop-mounts.png")
buy("Do you want to buy Snow Charger for 600 points?", "You've bought Snow Charger!")
buy("Do you want to buy Snow Charger for 600 points?", "You already have this mount.")
category("Outfits")
drive.shot("shop-outfits.png")

search("royal (")
assert(drive.find("noOffers"):isVisible())
search("ROYAL s")
assert(details().name:getText() == "Royal Smith" and drive.find("offerDescription"):getText():find("Royal Smith"))
buy("Do you want to buy Royal Smith for 1,110 points?", "You've bought Royal Smith!")
category("Boosts")
assert(not drive.findText("Search Results"))

-- Who plays on is not stopped by an answer that comes late.
drive.press("Escape")
for _ = 1, 2 do drive.press("Down", 100) end
serverSays("Thanks")
drive.pause(1000)
local steps = #drive.requests("walk")
drive.press("Up", 100)
assert(#drive.requests("walk") == steps + 1, "the message has his keys")
drive.clickText("Ok")

-- Those that come while he is asked about the next purchase wait until he has answered, and show one after the other.
drive.click("buyButton")
serverSays("Late")
serverSays("Later")
assert(drive.findText("Purchase Confirmation") and not drive.findText("Late"))
drive.clickText("No")
read("Late")
read("Later")
assert(window():isVisible())

-- A gift
drive.click("giftButton")
drive.write("p")
serverSays("Meanwhile")
drive.write("ip")
drive.find("coinsSlider"):setValue(278)
drive.shot("shop-gift.png")
assert(drive.find("recipient"):getText() == "pip" and not drive.findText("Meanwhile"))
drive.clickText("Cancel", "giftCoinsWindow")
read("Meanwhile")
drive.click("giftButton")
assert(drive.find("recipient"):getText() == "" and drive.find("coinsSlider"):getValue() == 0)
drive.write("nobody")
drive.find("coinsSlider"):setValue(278)
drive.clickText("Send")
drive.clickText("Yes")
read("Target player not found!")
assert(drive.find("recipient"):getText() == "nobody" and drive.find("coinsSlider"):getValue() == 278)
drive.press("Ctrl+A")
drive.write("pip")
drive.clickText("Send")
drive.clickText("Yes")
read("You've sent 278 Quend coins  to pip!")
assert(balance() == "23,000")
drive.click("giftButton")
assert(drive.find("recipient"):getText() == "")
drive.press("Escape")
drive.click("historyButton")
assert(drive.findText("Coin Transfer from Rowan to Pip") and drive.findText("Page 1/1") and drive.findText("-1,110"))
drive.shot("shop-history.png")

-- What makes no sense is dropped, and a picture's name leads nowhere.
drive.expectLog("SHOP json error: ")
local entries = {}
for i = 1, 26 do entries[i] = {date = "today", name = "Entry " .. i, price = i} end
for _, message in ipairs({
  "{", "7", {action = "points", data = {points = "many"}}, {action = "history", data = entries},
  {action = "fetchOffers", data = {category = "Boosts", offers = {
    7, {name = "No price"}, {parent = "Boosts", name = "Odd", id = "../../../images/clienticon", price = 1, count = 1}}}},
}) do
  drive.send("onExtendedOpcode", {extendedOpcode = 201, text = type(message) == "string" and message or json.encode(message)})
end
drive.clickText("Next", "shopWindow")
assert(drive.findText("Page 2/2") and drive.findText("+26") and not drive.findText("Next", "shopWindow"))
category("Boosts")
assert(details().name:getText() == "Odd" and (details().picture.image:getImageSource() or "") == "")

-- Namesakes of two categories are not two packs of one thing.
drive.send("onExtendedOpcode", {extendedOpcode = 201, text = json.encode({action = "fetchOffers", data = {
  category = "Boosts", offers = {{parent = "Boosts", name = "Snow Charger", id = "XP_Boost", price = 1, count = 1}}}})})
search("snow charger")
assert(not drive.find("secondBuyButton"):isVisible())

-- A new name, and all that he had under the old one
category("Extras")
drive.click("buyButton")
assert(drive.findText("Do you want to buy Name Change for 250 points?"))
drive.press("Enter")
drive.write("Rowan")
serverSays("Meanwhile")
drive.press("Ctrl+A")
drive.write("Mira")
drive.press("Enter")
read("Meanwhile")
read("Character name already taken.")
assert(drive.find("newName"):getText() == "Mira")
drive.press("Ctrl+A")
drive.write("Rowan of Ash")
drive.shot("shop-name.png")
drive.press("Enter")
assert(drive.waitFor(function() return drive.findText("You've bought Name Change!") end, 2000))
drive.logOut()
assert(not window())
player = drive.enterGame("Rowan of Ash")
drive.clickText("Ok")
assert(not window(), "he has read it, and plays on")
assert(player:getId() == 1001 and carried(268) == 305)
drive.logOut()

-- On a slow line he writes the next gift while one is on its way.
world:setConditions({delay = 1000})
drive.enterGame("Rowan of Ash")
drive.pause(3000)
for _, name in ipairs({"nobody", "corvin"}) do
  modules.game_shop.show()
  drive.click("giftButton")
  assert(drive.find("recipient"):getText() == "")
  drive.write(name)
  drive.find("coinsSlider"):setValue(1)
  if name == "nobody" then
    drive.clickText("Send")
    drive.clickText("Yes")
  end
end
drive.pause(3000)
assert(drive.find("recipient"):getText() == "corvin")
drive.clickText("Cancel", "giftCoinsWindow")
read("Target player not found!")
drive.logOut()
world:setConditions({delay = 0})

-- A beginner is offered less; with the second currency there are two balances.
world:restartScripts({SECOND_CURRENCY_ENABLED = true})
drive.enterGame("Tam")
modules.game_shop.show()
assert(#drive.find("categoriesList"):getChildren() == 3 and drive.findText("Mirefall Items"))
drive.click("giftButton")
drive.write("Pip")
drive.find("taskPointsSlider"):setValue(20)
drive.shot("shop-gift-second.png")
drive.clickText("Send")
drive.clickText("Yes")
read("You've sent 20 Task points  to Pip!")
assert(balance() == "22,750" and drive.find("secondBalance"):getText() == "480")
drive.restart({balance = "22,750"})
