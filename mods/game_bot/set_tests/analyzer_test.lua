-- A hunt with the analyser's windows open.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Rowan")
local world, player = drive.world(), me.player
local GOLD, AXE, POTION, BACKPACK = 3031, 3290, 268, 2854
local isOld = g_session.getClientVersion() == 860

world:give("Rowan", {id = BACKPACK, contents = {{id = POTION, count = 25}}}, InventorySlotBack)
drive.pause(100)
g_session.openContainer(player:getInventoryItem(InventorySlotBack))
g_files.write("/bot/Ulvane_4.8/targetbot_configs/test.json",
  json.encode({targeting = {}, looting = {items = {{id = GOLD}}, containers = {{id = BACKPACK}}}}))
me.run("storage._configs.targetbot_configs.selected = 'test'")
me.load()
local run = me.run
local function tell(mode, text) drive.send("onTextMessage", {mode = mode, text = text}) end

-- Opens a window by its button, and sets it on the map where there is room for all.
modules.game_bot.botWindow:close()
drive.click("botAnalyzersButton")
local main, placed = drive.find("MainAnalyzerWindow"), 0
local function float(window)
  window:setParent(modules.game_interface.gameRootPanel)
  window:setPosition({x = 4 + placed % 5 * 180, y = 40 + math.floor(placed / 5) * 310})
  placed = placed + 1
  drive.pause()
  return window
end
float(main):setHeight(282) -- a full column may have shortened it
local pages = run("return Ulvane.Hunt.pages")
for _, id in ipairs({"HuntingAnalyzer", "LootAnalyzer", "SupplyAnalyzer", "ImpactAnalyzer", "XPAnalyzer", "PartyHunt",
                     "DropTracker", "Stats", "BossTracker"}) do
  drive.click(main.contentsPanel:childById(id))
  assert(float(pages[id]:getParent()):isVisible(), id)
end
local function figure(page, caption) return assert(drive.findText(caption, pages[page]), caption):getParent().right:getText() end

for code, text in pairs({
  ["format_thousand(-1234567)"] = "-1.234.567", ["format_thousand(999, true)"] = "999", ["format_thousand(123456, true)"] = "123,456",
  ["niceTimeFormat(7509, true)"] = "02:05:09", ["newTimeFormat(18420)"] = "05h 07min", ["smallNumbers(2500000)"] = "2.5kk",
  ["(bottingLabels(0, 0, -1599))"] = "-1.5k", ["Ulvane.Hunt.countText(10500)"] = "10k",
}) do assert(run("return " .. code) == text, code) end

-- A tracked axe counts only itself and its plural.
drive.clickText("Add item to track drops")
pages.DropTracker:lastChild():childById("item"):setItemId(AXE)
tell(MessageModes.Loot, "Loot of a wolf: 2 gold coins, a hand axe, {3290|2 axes}.")
tell(MessageModes.Loot, "Loot of a wolf: an axe.")
assert(me.storage.analyzers.trackedLoot[tostring(AXE)] == 3 and run("return Analyzer.getKillsAmount('wolf')") == 2)
local line = modules.game_console.getTab("Ulvane Loot").tabPanel.consoleBuffer:lastChild():getText()
assert(line:find("^%d%d:%d%d Loot of a wolf: an axe %- %(7gp%)$"), line)

-- A kill, and what he takes: a new stack, more on it, and another item.
local wolf = me.addMonster("Wolf", 1, 0)
drive.pause(1000)
world:slay(wolf:getId(), "Rowan")
for _, item in ipairs({{id = GOLD, count = 30}, {id = GOLD, count = 12}, {id = AXE}}) do
  world:place(me.at(0, 1), item)
  drive.pause(300)
  local bag = run("return getContainerByItem(2854)")
  g_session.move(g_world.getTile(me.at(0, 1)):getTopMoveThing(), bag:getSlotPosition(0), item.count or 1)
  drive.pause(300)
end
assert(run("return Analyzer.getLootedAmount('Gold Coin')") == 42 and run("return Analyzer.getLootedAmount(3290)") == 1)
-- Exchanged money is not looted again.
world:place(me.at(0, 1), {id = GOLD, count = 100})
drive.pause(300)
g_session.move(g_world.getTile(me.at(0, 1)):getTopMoveThing(), run("return getContainerByItem(2854)"):getSlotPosition(0), 100)
drive.pause(1500)
assert(run("return itemAmount(3035) == 1 and Analyzer.getLootedAmount(3035) == 0"))

for _ = 1, 3 do
  g_session.useInventoryItemWith(POTION, player)
  drive.pause(1100)
end
for _, hit in ipairs({"300 hitpoints due to an attack by a dragon lord.", "100 hitpoints due to an attack by an orc."}) do
  tell(22, "You lose " .. hit)
end
tell(23, "You heal yourself for 120 hitpoints.")
drive.pause(1200)
assert(figure("LootAnalyzer", "Gold Value:") == "149" and figure("HuntingAnalyzer", "Healing:") == "120")
assert(run("return Analyzer.getTotalWaste() == 2 * SupplyPrices['mana potion']"), "the first use only tells how many there are")
assert(figure("ImpactAnalyzer", "Dragon Lord: ") == "75%" and figure("ImpactAnalyzer", "Max-HPS:") == "120")
assert(run("return Analyzer.getXpGained()") > 0 and figure("XPAnalyzer", "Next Level:") ~= "-")
assert(run("return Analyzer.getCaveBotStats().roundSupplies[268]") == 2)

-- A boss's rest counts down without the channel.
world:slay(me.addMonster("Grimtooth", 0, -1):getId(), "Rowan")
drive.pause(125000)
assert(pages.BossTracker:childById("Grimtooth").cooldown:getText() == "25h 57min")
drive.shot("bot-analyzers.png")
me.type(pages.BossTracker.search, "ETZ")
assert(not pages.BossTracker:childById("Grimtooth"):isVisible())
drive.click(pages.BossTracker:getParent().closeButton) -- it lies over the toolbar

-- His own price frames the slot where the game does not, and only while the set runs.
drive.click(main.contentsPanel.Settings)
local settings = rootWidget.FeaturesWindow
settings.ID:setItemId(AXE)
me.type(settings.NewPrice, "15000")
drive.click(settings.addItem)
drive.pause(50)
assert(drive.findText("[axe] = 15.0k gp", settings))
drive.shot("bot-prices.png")
drive.click(settings.closeButton)
collectgarbage()
local slot = run("return getContainerByItem(2854).itemsPanel:childAt(1)")
local function isFramed() return slot:getImageSource():find("rarity_blue") ~= nil end
assert(slot:getItemId() == AXE and isFramed() == isOld)
main:setPosition({x = 400, y = 300})
drive.pause()
drive.click(slot, "right")
assert(drive.menu())
assert((drive.findText("Price:", drive.menu()) ~= nil) == isOld)
drive.press("Escape")

drive.click(main.contentsPanel.ResetSession)
drive.pause(600)
assert(figure("LootAnalyzer", "Gold Value:") == "0" and drive.findText("None", pages.HuntingAnalyzer) and me.storage.bestHeal == 120)

drive.click(me.sets.part("enableButton"))
assert(not isFramed() and not drive.find("botAnalyzersButton") and not drive.find("MainAnalyzerWindow"))
me.load()
assert(drive.find("DropTracker"):descendantById(tostring(AXE)).drops:getText() == "Loot Drops: 3")
assert(not drive.find("DropTracker"):isVisible())

-- In a full column a window makes room, and does not open below the screen.
local impact = drive.find("ImpactAnalyzerWindow")
impact:setParent(modules.game_interface.getRightPanel())
run("Ulvane.Hunt.buttons.ImpactAnalyzer.onClick()")
drive.pause(100)
assert(impact:isVisible() and impact:getY() + impact:getHeight() <= rootWidget:getHeight())
