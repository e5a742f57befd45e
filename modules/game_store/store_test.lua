-- The player browses the store, buys, renames his character and gives coins away.
drive.atVersions(1525, 1332)
local player = drive.enterGame("Rowan")
local world = drive.world()

local function window() return drive.find("storeWindow") end
local function details() return drive.find("productDetails") end
local function coins() return drive.find("lblQuendCoins"):getText() .. " " .. drive.find("lblQuendTransfer"):getText() end
local function category(name) drive.clickText(name, "listCategory") end
local function buyButton(place) return details().StackOffers:getChildren()[place or 1].btnBuy end
local function description()
  local lines = {}
  for place, line in ipairs(drive.find("descriptionScrollArea"):getChildren()) do lines[place] = line.text:getText() end
  return table.concat(lines, "|")
end
local function acknowledge(status)
  assert(drive.findText(status), status)
  drive.click("buttonAnimation")
  drive.pause(1200)
  drive.shot("store-status.png")
  drive.pause(800)
  assert(window():isVisible() and not drive.find("buttonAnimation"))
end
local function banner()
  assert(drive.waitFor(function() return (drive.find("HomeImagen"):getImageSource() or ""):find("/downloads/") end))
  return drive.find("HomeImagen"):getImageSource()
end

g_session.use(player:getInventoryItem(InventorySlotPurse))
drive.pause()
local gifts = g_session.getContainer(0):getSize()

modules.game_mainpanel.toggleStore()
assert(coins() == "75,000 (Including: 25,000")
local first = banner()
drive.click("nextImagen")
assert(banner() ~= first)
drive.click("prevImagen")
assert(banner() == first)
drive.shot("store-home.png")

-- A product of the home page leads to its list.
drive.clickText("Strong Mana Potion", "HomeProductos")
assert(details().lblName:getText() == "Strong Mana Potion" and description():find("will be sent to your Store inbox"))
category("Consumables")
drive.shot("store-potions.png")
drive.click(buyButton(2))
assert(drive.findText('Do you want to buy the product "Health Potion" for 11 regular coins?'))
drive.shot("store-confirmation.png")
drive.press("Enter")
acknowledge("You have purchased 300x Health Potion for 11 coins.")
assert(coins() == "74,989 (Including: 25,000")
assert(g_session.getContainer(0):getSize() == gifts + 3)

-- He goes on where he was. A late answer waits until he has done with the next question or gift, and leaves the store
-- open.
for _, button in ipairs({buyButton(2), drive.find("transferPoints")}) do
  drive.click(button)
  drive.send("onParseStoreGetPurchaseStatus", {text = "It took a while."})
  drive.pause()
  assert(not drive.findText("It took a while."))
  drive.press("Escape")
  drive.pause(300)
  drive.click("buttonAnimation")
  drive.pause(2000)
  assert(window():isVisible() and not drive.find("buttonAnimation"))
end
assert(#drive.requests("buyStoreOffer") == 1 and details().lblName:getText() == "Health Potion")

-- What he owns goes dark, and says why.
category("Cosmetics")
drive.click(buyButton())
drive.clickText("Buy")
acknowledge("You have purchased Unicorn for 870 coins.")
assert(not buyButton():isEnabled() and description():find("currently not available"))

-- When it is no longer sold, nothing else takes its place.
drive.send("onParseStoreCreateProducts", {offers = {{id = 1, name = "Dearer", price = 900}}})
assert(drive.findText("Dearer", "listProduct") and details().lblName:getText() == "")

-- What has run out meanwhile can be bought again.
category("Boosts")
drive.click(buyButton())
drive.press("Enter")
drive.press("Escape")
assert(not window():isVisible())
modules.game_store.show()
drive.pause()
assert(details().lblName:getText() == "XP Boost" and not buyButton():isEnabled())
drive.press("Escape")
drive.pause(3601 * 1000)
modules.game_store.show()
drive.pause()
assert(buyButton():isEnabled())
category("Cosmetics")
drive.move("tooltipOverlay")
drive.pause(1000)
drive.shot("store-mounts.png")

drive.click("SearchEdit")
drive.write("name CH")
drive.press("Enter")
assert(buyButton():getText() == "Configurable")
drive.click(buyButton())
drive.write("mira")
drive.press("Enter")
assert(drive.findText("This name is taken."))
drive.clickText("Ok")
for _ = 1, 4 do drive.press("Backspace") end
drive.write("Rowan of Ash")
drive.press("Enter")
acknowledge("You have purchased Character Name Change for 250 coins.")

drive.click("transferPoints")
drive.write(" Pip ")
drive.click(drive.find("amountBar").incrementButton)
assert(drive.find("transferPointsWindow").amount:getText() == "50")
drive.find("amountBar"):setValue(38)
assert(drive.find("transferPointsWindow").amount:getText() == "50")
local transferable = drive.world():balanceOf("Rowan", 91)
drive.world():setBalance("Rowan", 91, 30) -- another character has spent them
drive.pause()
assert(drive.find("giftable"):getText() == "30" and drive.find("amountBar"):getValue() == 25)
drive.world():setBalance("Rowan", 91, transferable)
drive.pause()
drive.find("amountBar"):setValue(50)
drive.shot("store-transfer.png")
drive.press("Enter")
assert(#drive.requests("transferCoins") == 0)
drive.clickText("Yes")
assert(not drive.findText("Purchase Complete"))
acknowledge("You have transferred 50 coins to Pip.")
assert(coins() == "73,789 (Including: 24,950")

for _ = 1, 12 do g_session.transferCoins("Pip", 25) end
drive.pause()
drive.press("Escape")
category("Consumables")
drive.click(buyButton())
drive.press("Enter")
drive.pause()
drive.press("Escape")
assert(not drive.find("buttonAnimation") and not window():isVisible(), "he cannot go on playing")
modules.game_store.show()
drive.clickText("History", window())
drive.shot("store-history.png")
drive.click("btnNextPage")
assert(drive.findText("Page 2/2") and drive.findText("300x Health Potion"))
drive.clickText("History", window())
assert(drive.find("panelItem"):isVisible())

-- An error frees the categories; a picture's name leads nowhere else.
g_session.requestStoreOffers("None such")
drive.clickText("Ok")
drive.send("onParseStoreCreateHome", {banners = {{image = "../accounts.json"}}})
assert(drive.find("HomeImagen"):getImageSource():find("dynamic%-image%-error"))

-- The next game begins anew.
drive.logOut()
world:runScript("db.execute('UPDATE accounts SET coins = 0, points = 6')")
drive.enterGame("Rowan of Ash")
assert(not window())
modules.game_store.show()
drive.pause()
category("Consumables")
assert(coins() == "6 (Including: 6" and buyButton(1):isEnabled() and not buyButton(2):isEnabled())
g_session.buyStoreOffer(drive.requests("buyStoreOffer")[1].offerId, 0)
drive.pause()
assert(drive.findText("You do not have enough coins.") and coins() == "6 (Including: 6")
