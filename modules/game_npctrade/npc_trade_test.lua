-- The player and a script trade with Hild, in the window of either version.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local world, trade = drive.world(), modules.game_npctrade
local GOLD, ORE, IRON_BAR, BACKPACK, SWORD, TOKEN = 3031, 3045, 3047, 2854, 3264, 22721
world:keepPeace()
world:moveTo("Rowan", {x = 1120, y = 1088, z = 7})
world:give("Rowan", {id = ORE, count = 7})
drive.pause()

local function say(text) drive.write(text); drive.press("Enter") end
local function last(request) local all = drive.requests(request); return all[#all] end
local function carried(id) return player:getInventoryCount(id) end
local function gold() return world:balanceOf("Rowan", 0) + world:balanceOf("Rowan", 1) end
local function shown(id) return drive.find("npcWindow"):descendantById(id) end
local function pay(id)
  assert(drive.waitFor(function() return shown(id):isEnabled() end), id)
  drive.click(shown(id))
end
local function clickText(text) drive.clickText(text, "npcWindow") end
local function grouped(number) return modules.game_market.convertGold(number) end
local before = gold()

if drive.version == 860 then
  say("hi")
  say("trade")
  assert(drive.waitFor(trade.isTrading))
  drive.click(shown("searchText"))
  drive.write("IRON B")
  local box = assert(drive.findText("iron bar\n7.00 oz\n120 gold"))
  drive.click(box.item, "right")
  drive.choose("Look")
  assert(last("inspectNpcItem").item.id == IRON_BAR)
  drive.click(box)
  drive.click(shown("quantityScroll").incrementButton)
  pay("tradeButton")
  assert(carried(IRON_BAR) == 2 and gold() == before - 240 and carried(GOLD) == 0)
  drive.click(shown("buyWithBackpack"))
  assert(shown("price"):getText() == "260 gold")
  pay("tradeButton")
  assert(carried(IRON_BAR) == 4 and carried(BACKPACK) == 2 and shown("money"):getText() == grouped(before - 500) .. " gold")
  drive.click(shown("searchText").clearButton)
  drive.shot("npc-legacy-buy.png")
  drive.click(shown("ignoreCapacity"))
  drive.clickText("great sword\n80.00 oz\n950 gold")
  shown("quantityScroll"):setValue(13)
  drive.equal(shown("weight"):getText(), "1,040.00 oz")

  drive.click(shown("sellTab"))
  drive.clickText("copper ore\n6.00 oz\n30 gold")
  assert(not shown("tradeButton"):isEnabled())
  drive.clickText("iron ore\n6.00 oz\n40 gold")
  assert(shown("price"):getText() == "280 gold")
  assert(shown("sellAllButton"):getTooltip() == "7 iron ore (280 gold)\n4 iron bar (240 gold)\nTotal: 520 gold")
  drive.shot("npc-legacy-sell.png")
  drive.click(shown("quantityScroll").decrementButton)
  pay("tradeButton")
  assert(carried(ORE) == 1)
  drive.click(shown("searchText"))
  drive.write("iron ore")
  pay("sellAllButton")
  assert(carried(ORE) == 0 and carried(IRON_BAR) == 4, "he sells what he sees")
  drive.click(shown("searchText").clearButton)
  pay("sellAllButton")
  assert(carried(ORE) == 0 and carried(IRON_BAR) == 0 and carried(SWORD) == 1 and gold() == before + 20)
  drive.press("Escape")
  assert(not trade.isTrading() and last("closeNpcTrade"))
  say("trade")
else
  say("hi")
  assert(drive.waitFor("npcWindow") and not trade.isTrading())
  local window = drive.find("npcWindow")
  g_session.talk("name")  -- as in "Local Chat"
  drive.pause()
  drive.equal(shown("consoleBuffer"):lastChild():getText(), "Rowan: name")
  local from, x = drive.pointOf("creatureOutfit"), window:getX()
  drive.drag(from, {x = from.x - 60, y = from.y - 20})
  assert(window:getX() == x - 60)
  drive.click(trade.findWidget(".inputConsole"))
  say("#y {iron} [text-event]x[/text-event]")  -- neither a yell nor markup
  assert(last("talkPrivately").text == "#y {iron} [text-event]x[/text-event]")
  local talk = shown("consoleBuffer")
  local lines = talk:getLines()
  drive.equal(lines[#lines]:getText(), "Rowan: #y iron [text-event]x[/text-event]")
  local said = #drive.requests("talkPrivately")
  drive.doubleClick(talk:pointOf(#lines, 12))
  assert(last("talkPrivately").text == "iron")
  drive.doubleClick(drive.findText("yes", "npcWindow"))
  drive.equal(#drive.requests("talkPrivately"), said + 2)  -- each word once
  drive.drag(talk:pointOf(#lines, 1), talk:pointOf(#lines, 6))
  drive.press("Ctrl+C")
  drive.equal(g_window.clipboardText(), "Rowan")
  drive.shot("npc-talk.png")

  clickText("trade")
  assert(trade.isTrading() and #trade.tradeItems > 40 and #trade.getSellItems() > 90)
  -- A click into the window takes the keys from a search, and leaves them where he talks.
  local chat, line = modules.game_console.getConsole(), trade.findWidget(".inputConsole")
  drive.click(chat)
  drive.click(shown("consoleScrollBar"))
  drive.write("a")
  drive.click(trade.findWidget(".tradeSearchInput"))
  drive.click(shown("tradeListScroll"))
  drive.write("b")
  drive.equal(chat:getText(), "ab")
  drive.press("Ctrl+A")
  for _ = 1, 2 do  -- also where letters walk
    drive.click(line)
    drive.write("my ")
    local stood = player:getPosition().x
    drive.press("Left")
    assert(drive.waitFor(function() return player:getPosition().x < stood end))
    drive.click(shown("creatureOutfit"))
    drive.write("pad")
    drive.equal(line:getText(), "my pad")
    line:setText("")
    clickText(trade.chatMode)
  end
  for _ = 1, 5 do drive.wheel(shown("tradeListScroll"), 2) end
  drive.click(shown("optionsButton"))
  drive.choose("Sort by Price")
  assert(trade.tradeItems[1].price < trade.tradeItems[40].price)
  drive.shot("npc-buy.png")
  drive.click(shown("optionsButton"))
  drive.choose("Buy with Backpack")
  assert(not drive.menu())
  drive.click(trade.findWidget(".tradeSearchInput"))
  drive.write("iron b")
  clickText("iron bar")
  drive.click(trade.findWidget(".amount"))
  drive.press("Ctrl+A")
  drive.write("0")
  assert(trade.amount == 0 and not shown("toggleButton"):isEnabled())
  drive.write("5")
  assert(trade.amount == 5)
  drive.press("Ctrl+A")
  drive.write("1a2")
  assert(trade.amount == 12 and shown("totalPrice"):getText() == "1,460")
  pay("toggleButton")
  assert(carried(IRON_BAR) == 12 and carried(BACKPACK) == 2 and gold() == before - 1460)

  drive.click(trade.findWidget(".tradeSearchInput").clearButton)
  drive.click(shown("tabSell"))
  assert(trade.selectedItem.name == "iron bar" and trade.amount == 12)
  drive.shot("npc-sell.png")
  pay("toggleButton")
  assert(carried(IRON_BAR) == 0 and trade.amount == 0 and not shown("toggleButton"):isEnabled())
  clickText("iron ore")
  assert(trade.amount == 7)
  pay("toggleButton")
  local window = drive.find("npcWindow")
  drive.drag({x = window:getX() + 100, y = window:getY() + 8}, {x = window:getX() + 60, y = window:getY() + 48})
  local x, y = window:getX(), window:getY()
  clickText("bye")
  assert(not drive.find("npcWindow") and #trade.getBuyItems() == 0)
  drive.pause(200)
  say("hi")
  window = drive.find("npcWindow")
  assert(window:getX() == x and window:getY() == y, "it is not where he has dragged it")
  drive.press("Escape")
  assert(not drive.find("npcWindow"))

  -- A begun line stays where it was begun. Her window gets the keys by a click, until he asks for a friend.
  local function talk()
    for _, creature in ipairs(g_world.getSpectators(player:getPosition(), false)) do
      if creature:getName() == "Hild" then drive.click(creature:getPosition(), "right") end
    end
    drive.choose("Talk")
  end
  local function heard(receiver, text)
    drive.equal(last("talkPrivately").receiver .. ": " .. last("talkPrivately").text, receiver .. ": " .. text)
  end
  drive.press("Ctrl+H")
  drive.write("Thanks ")
  talk()
  say("all")
  drive.equal(last("talkInChannel").text, "Thanks all")
  drive.click(trade.findWidget(".inputConsole"))
  say("name")
  heard("NPCs", "name")
  drive.press("Ctrl+O")
  say("Mira")
  say("I am at the forge")
  heard("Mira", "I am at the forge")
  drive.press("Escape")
  assert(not drive.find("npcWindow"))

  -- Who walks by letters writes to her after Enter, and walks on.
  drive.click("toggleChat")
  talk()
  for _, isOneLine in ipairs({true, false}) do
    modules.client_options.setOption("returnDisablesChat", isOneLine)
    drive.press("Enter")
    say("name")
    heard("NPCs", "name")
    drive.equal(modules.game_console.isChatEnabled(), not isOneLine)
  end
  drive.press("Escape")  -- her window lies on top
  assert(not drive.find("npcWindow") and modules.game_console.isChatEnabled())
  drive.press("Escape")
  assert(not modules.game_console.isChatEnabled())
  drive.click("toggleChat")
  drive.press("Ctrl+E")
  drive.press("Ctrl+H")
  drive.press("Ctrl+E")
  say("hi")
  say("trade")
end

-- A script
assert(drive.waitFor(trade.isTrading))
world:give("Rowan", {id = ORE, count = 5})
world:give("Rowan", {id = IRON_BAR, count = 2})
world:give("Rowan", SWORD)
drive.pause(600)  -- sooner it would be the second press of a double click
modules.client_locales.selectFirstLocale("de")  -- loads all modules anew, and the trade goes on
drive.pause(100)
trade = modules.game_npctrade
assert(trade.isTrading())
if drive.version == 1525 then
  clickText("no")
  assert(trade.creatureName == "Hild" and last("talkPrivately").text == "no")
end
assert(trade.getSellQuantity(ORE) == 5 and trade.getSellQuantity(SWORD) == 1)
assert(trade.canTradeItem(IRON_BAR) and trade.canTradeItem(trade.getBuyItems()[1]) and not trade.canTradeItem(GOLD))
assert(trade.getSellQuantity(trade.getSellItems()[1].ptr) == 5)
trade.sellAll(true, {"yes", IRON_BAR})
drive.pause(4000)
assert(carried(ORE) == 0 and carried(IRON_BAR) == 2 and carried(SWORD) == 1)
trade.closeNpcTrade()
drive.pause()
assert(not trade.isTrading())

-- Going away ends a trade, and the next character finds nothing of it.
say("trade")
assert(drive.waitFor(trade.isTrading))
if drive.version == 860 then
  drive.click(shown("ignoreCapacity"))
else
  modules.game_interface.setupViewMode(2)
  drive.pause()
  drive.click("extendedViewHide")
  drive.click(trade.findWidget(".inputConsole"))
  drive.write("lets ")
end
world:moveTo("Rowan", {x = 1068, y = 1106, z = 7})
assert(drive.waitFor(function() return not trade.isTrading() end))

if drive.version == 1525 then
  say("go")
  assert(last("talkPrivately").text == "lets go")
  modules.game_interface.setupViewMode(0)
  drive.pause(1000)

  -- Tobin takes tokens, and closing his window tells him so.
  world:moveTo("Rowan", {x = 1125, y = 1112, z = 7})
  world:give("Rowan", {id = TOKEN, count = 50})
  say("hi")
  say("trade")
  assert(trade.findWidget(".tradeCurrencyName"):getText() == "Tavern Token" and trade.getPlayerMoney() == 50)
  local price = trade.totalPrice
  pay("toggleButton")
  assert(price > 0 and carried(TOKEN) == 50 - price)
  drive.shot("npc-tokens.png")
  drive.press("Escape")
  assert(not drive.find("npcWindow") and last("closeNpcChannel"))
end

-- The bank
world:moveTo("Rowan", {x = 1068, y = 1106, z = 7})
before = gold()
for _, words in ipairs({"hi", "deposit all", "yes", "withdraw", "10250", "yes", "transfer", "100", "mira", "yes"}) do say(words) end
assert(player:getResourceBalance(1) == 10250 and gold() == before - 100)
drive.logOut()
assert(#trade.getSellItems() == 0 and trade.getSellQuantity(IRON_BAR) == 0)
assert(drive.version ~= 860 or not shown("ignoreCapacity"):isChecked())
assert(drive.enterGame("Mira"):getResourceBalance(0) == 50100)
