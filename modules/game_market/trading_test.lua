-- Two players trade on the market, and one of them looks after his offers.
drive.atVersions(1525)
drive.enterGame("Rowan")
local MARKET, SWORD = 12903, 3264
local market = modules.game_market
drive.world():moveTo("Rowan", {x = 1076, y = 1088, z = 7})
drive.pause(300)

local function enter()
  drive.click({x = 1076, y = 1087, z = 7}, "Ctrl")
  for _, slot in ipairs(drive.find("container0").contentsPanel:getChildren()) do
    if slot:getItemId() == MARKET then drive.click(slot, "Ctrl") end
  end
  assert(drive.waitFor("marketWindow"))
end
local function choose(name)
  drive.click("searchText")
  drive.press("Ctrl+A")
  drive.write(name)
  drive.click("itemList")
  drive.press("End")
  assert(drive.find("selectedName"):getText() == name)
end
local function text(id) return drive.find(id):getText() end
--- What the selected row of a list says in a cell.
local function cell(list, id)
  for _, row in ipairs((type(list) == "string" and drive.find(list) or list).viewport:getChildren()) do
    if row:isChecked() then return row:childById(id):getText() end
  end
end
local function more(bar, times)
  for _ = 1, times do drive.click(drive.find(bar).incrementButton) end
end
local function offer(kind, price, steps)
  drive.click(kind)
  drive.click("piecePriceCreate")
  drive.write(price)
  more("amountCreateScrollBar", steps)
end
local function dismiss(message)
  assert(drive.findText(message), message)
  drive.press("Enter")
end

if drive.restarted then
  enter()
  assert(market.getDepotItemCount(SWORD) == drive.restarted.swords, "also what came while he was away")
  choose("sword")
  drive.equal(cell("buyOffersList", "amount"), "1")
  return
end

local mira = drive.join("Mira")
drive.world():moveTo("Mira", {x = 1080, y = 1088, z = 7})
local function miraAccepts(itemId, action, amount)
  mira.forget()
  mira.send("browseMarket", {kind = 3, itemId = itemId})
  for _, each in ipairs(mira.heard("onMarketReadOffer")) do
    if each.action == action and each.playerName == "Rowan" then
      return mira.send("acceptMarketOffer", {timestamp = each.timestamp, counter = each.counter, amount = amount})
    end
  end
  error("Mira finds no offer")
end

-- He offers, she accepts a part
enter()
local money = market.getTotalMoney()
choose("sword")
offer("createOfferSell", "1a00", 5)
drive.equal({text("createOfferAmount"), text("feeAmount"), text("profitAmount")}, {"Amount: 2", "20", "+180"})
drive.click("createButton")
drive.pause(600)
assert(drive.find("sellOffersList"):getCount() == 1 and drive.find("selectedItem"):getItemCount() == 0)
offer("createOfferBuy", "45", 2)
drive.click("piecePriceCreate")
drive.write("50")
drive.equal(text("profitAmount"), "+170", "the amount outlasts a new price")
drive.click("createButton")
drive.pause(600)
drive.equal(market.getTotalMoney(), money - 190)
drive.click("sellAcceptButton")
dismiss("You cannot accept your own offer.")
miraAccepts(SWORD, 1, 1)
miraAccepts(SWORD, 0, 1)
assert(market.getTotalMoney() == money - 90 and drive.findText(market.convertGold(money - 90), "moneyPanel"))
drive.equal(mira.heard("onMarketReadOffer")[3].amount, 2)

-- She offers, he accepts a part
mira.send("createMarketOffer", {type = 1, itemId = 236, amount = 30, price = 10})
mira.send("createMarketOffer", {type = 0, itemId = 236, amount = 4, price = 200, anonymous = 1})
choose("strong health potion")
assert(drive.findText("Mira", "sellOffersList") and cell("buyOffersList", "name") == "Anonymous")
more("amountSellScrollBar", 9)
drive.equal(text("totalValue"), "100")
drive.click("sellAcceptButton")
assert(cell("sellOffersList", "amount") == "20" and drive.find("sellOffersList"):getCount() == 41)
more("amountBuyScrollBar", 9)
drive.pause(600)
drive.click("buyAcceptButton")
assert(cell("buyOffersList", "amount") == "0" and not drive.find("buyAcceptButton"):isEnabled(), "hers is used up")
assert(drive.find("selectedItem"):getItemCount() == 126 and market.getTotalMoney() == money + 610)

-- What she takes back goes from his list as soon as he tries to buy it
mira.forget()
mira.send("browseMarket", {kind = 3, itemId = 236})
for _, each in ipairs(mira.heard("onMarketReadOffer")) do
  if each.playerName == "Mira" then mira.send("cancelMarketOffer", {timestamp = each.timestamp, counter = each.counter}) end
end
drive.pause(600)
drive.click("sellAcceptButton")
dismiss("This offer does not exist any more.")
assert(drive.find("sellOffersList"):getCount() == 40 and not drive.find("sellAcceptButton"):isEnabled())

-- The world checks what a client would not send
for _, wrong in ipairs({{type = 1, itemId = SWORD, amount = 9, price = 5}, {type = 0, itemId = SWORD, amount = 1, price = 1e9},
                        {type = 0, itemId = SWORD, amount = 0, price = 5}, {type = 1, itemId = 22118, amount = 30, price = 5}}) do
  mira.forget()
  mira.send("createMarketOffer", wrong)
  assert(mira.heard("onTextMessage")[1].mode == 40 and #mira.heard("onMarketEnter") == 0)
end

-- Coins go by 25
choose("transferable coin")
more("amountSellScrollBar", 1)
local bought = tonumber(text("amountSell"))
drive.pause(600)
drive.click("sellAcceptButton")
drive.equal(bought % 25, 0)
drive.equal(market.getTransferableQuendCoins(), 25000 + bought)
offer("createOfferSell", "500", 1)
drive.shot("market-coins.png")
drive.pause(600)
drive.click("createButton")
drive.equal(drive.find("selectedItem"):getItemCount(), 24950 + bought)
drive.pause(600)
assert(drive.findText("500", "sellOffersList"))

-- His own offers
drive.click("myOffers")
local page = drive.find("MarketHistory")
local own = page.currentOffers.sellOffersList
assert(text("marketWindow") == "My Offers" and drive.findText("Sell Offers (18):"))
drive.shot("market-own.png")
drive.click("sellCancelOffer")
assert(drive.findText("Sell Offers (17):") and market.getTransferableQuendCoins() == 25000 + bought)
drive.pause(600)
drive.click(own)
drive.press("End")
local cancelled = cell(own, "name")
drive.click("sellCancelOffer")
drive.click("historyButton")
local past = page.offerHistory.sellOffersList
drive.equal({cell(past, "name"), cell(past, "status")}, {cancelled, "Cancelled"})
drive.shot("market-history.png")
drive.clickText("Market", page)
assert(drive.find("sellOffersList"):getCount() > 0 and not drive.findText("500", "sellOffersList"), "without the offer that he has cancelled")

-- Far from a locker he can only look
drive.world():moveTo("Rowan", {x = 1078, y = 1089, z = 7})
drive.pause(600)
drive.click("buyAcceptButton")
dismiss("You have to stand at a locker for that.")
offer("createOfferSell", "500", 1)
drive.pause(600)
drive.click("createButton")
dismiss("You have to stand at a locker for that.")
drive.equal({text("piecePriceCreate"), text("createOfferAmount")}, {"500", "Amount: 50"})
drive.press("Escape")
drive.logOut()
miraAccepts(SWORD, 0, 1)
mira.leave()
drive.restart({swords = 2})
