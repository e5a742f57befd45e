-- Rowan offers Mira a full bag, and she answers with a sword.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local world, worn = drive.world(), drive.find("inventoryWindow").onPanel
local BAG, SWORD, HAM, AMMO_SLOT, RIGHT_HAND = 2853, 3265, 3582, 10, 5
world:keepPeace()
local mira = drive.join("Mira")
local here = player:getPosition()
local there = {x = here.x + 1, y = here.y, z = here.z}
world:moveTo("Mira", there)
local function last(request) local all = drive.requests(request); return all[#all] end

local function offerBoth()
  world:give("Rowan", {id = BAG, contents = {{id = HAM, count = 9}, {id = 3003}, {id = 3457}, {id = 2920}, {id = 266}}}, AMMO_SLOT)
  world:give("Mira", SWORD, RIGHT_HAND)
  drive.pause()
  drive.click(worn.tools.item, "right")
  drive.choose("Trade with ...")
  drive.click(there)
  assert(#drive.find("ownTradeContainer"):getChildren() == 6 and not drive.find("acceptButton"):isEnabled())
  mira.send("offerTrade", {item = {pos = {x = 65535, y = RIGHT_HAND, z = 0}, itemId = SWORD}, creature = player:getId()})
  assert(drive.find("counterTradeLabel"):getText() == "Mira" and drive.find("tradeItem"):getItemId() == SWORD)
end

offerBoth()
-- Whatever opens beside it, the trade stays in sight and can be answered.
local skills = drive.find("skillWindow")
if not skills:isVisible() then modules.game_skills.toggle() end
drive.pause(100)
assert(skills:isVisible() and skills:getY() + skills:getHeight() <= rootWidget:getHeight())
assert(drive.find("acceptButton"):isVisible() and drive.find("acceptButton"):getY() < rootWidget:getHeight() - 20)
drive.click(drive.find("ownTradeContainer"):getChildren()[2])
assert(not last("inspectTradeItem").counterOffer and last("inspectTradeItem").index == 1)
drive.click(drive.find("counterTradeContainer"):getChildren()[1])
assert(last("inspectTradeItem").counterOffer and last("inspectTradeItem").index == 0)
drive.shot("player-trade.png")
drive.click("acceptButton")
assert(player:getInventoryCount(SWORD) == 0)
mira.send("acceptTrade")
assert(not drive.find("tradeWindow") and player:getInventoryCount(SWORD) == 1 and not player:getInventoryItem(AMMO_SLOT))

-- A change of language loads all modules anew: an open trade is still there, an ended one is not.
local function speak(language)
  modules.client_locales.selectFirstLocale(language)
  drive.pause(100)
  worn = drive.find("inventoryWindow").onPanel
end
offerBoth()
speak("de")
assert(#drive.find("ownTradeContainer"):getChildren() == 6 and drive.find("acceptButton"):isEnabled())
drive.click(drive.find("tradeWindow").closeButton)
assert(not drive.find("tradeWindow") and #mira.heard("onGameCloseTrade") == 2)
speak("en")
assert(not drive.find("tradeWindow"))

-- What was shown cannot be changed behind the other's back.
offerBoth()
mira.send("move", {thing = {pos = {x = 65535, y = RIGHT_HAND, z = 0}, itemId = SWORD}, toPos = there, count = 1})
assert(not drive.find("tradeWindow"))

drive.send("onGameCounterTrade", {name = "Mira", items = {{id = SWORD}, {id = HAM}}})
drive.send("onGameCounterTrade", {name = "Mira", items = {}})
assert(#drive.find("counterTradeContainer"):getChildren() == 0 and not drive.find("acceptButton"):isEnabled())
drive.logOut()
assert(not drive.find("tradeWindow") and #drive.requests("rejectTrade") == 1)
