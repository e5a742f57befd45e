-- The table of windows.lua, which explains its columns. A new window of the client gets a row here.

local GOLD, BAG, SWORD, FIRE_BLADE, HELMET, LETTER, MARKET, STASH = 3031, 2853, 3264, 3276, 3375, 2814, 12903, 12904
local FREE_SLOT = "1.13"
local PARTY_HUNT = [[
Session data: From 2026-01-09, 20:00:00 to 2026-01-09, 21:05:00
Session: 01:05h
Loot Type: Market
Loot: 5,000
Supplies: 3,000
Balance: 2,000
Rowan (Leader)
	Loot: 5,000
	Supplies: 1,000
	Balance: 4,000
	Damage: 41,200
	Healing: 9,300
Mira
	Loot: 0
	Supplies: 2,000
	Balance: -2,000
	Damage: 58,750
	Healing: 2,100
]]

local function world() return drive.world() end
local function me() return g_session.getCharacterName() end
local function at(x, y) return {x = x, y = y, z = 7} end
local function beside(dx, dy)
  local square = g_session.getLocalPlayer():getPosition()
  return {x = square.x + dx, y = square.y + (dy or 0), z = square.z}
end
local function goTo(x, y)
  world():moveTo(me(), at(x, y))
  drive.pause(500)
end
local function goToStreet() goTo(1110, 1090) end
-- Until the client has heard of a thing that the test has put on a square.
local function awaitThing(square, id)
  assert(drive.waitFor(function() return g_world.getTile(square):getTopUseThing():getId() == id end), "no such thing is there")
end
local function use(square)
  g_session.use(g_world.getTile(square):getTopUseThing())
  drive.pause(100)
end
local function worn(slot) return drive.find("inventoryWindow").onPanel[slot].item end
local function part(window, id) return window:descendantById(id) or error("there is no " .. id) end
local function menu(what, entry, ...)
  drive.click(what, "right")
  drive.choose(tr(entry, ...))
end
local function titleMenu(window, entry)
  drive.click(part(window, "contextMenuButton"))
  drive.choose(tr(entry))
end

-- Ways to open that many share

local function click(id)
  return function(parent)
    local button = parent and part(parent, id) or drive.find(id) or error("there is no " .. id)
    local list = button:getParent()
    if list.ensureChildVisible then list:ensureChildVisible(button) end
    drive.pause()
    drive.click(button)
  end
end
local function clickAndWrite(id, text)
  return function(parent)
    click(id)(parent)
    drive.write(text)
  end
end
local function clickText(text) return function(parent) drive.clickText(tr(text), parent) end end
local function press(key) return function() drive.press(key) end end
local function slotMenu(entry) return function() menu(FREE_SLOT, entry) end end
local function clearSlot()
  if not g_session.isOnline() then return end
  drive.click(FREE_SLOT, "right")
  if drive.findText(tr("Clear Action"), drive.menu()) then drive.choose(tr("Clear Action")) else drive.press("Escape") end
end
local function nothing() end

local function closeContainers()
  for _, container in pairs(g_session.getOpenContainers()) do g_session.closeContainer(container) end
  drive.pause()
end

local function useInLocker(id)
  closeContainers()
  goTo(1076, 1088)
  use(at(1076, 1087))
  assert(drive.waitFor(function() return g_session.getContainer(0) end), "the locker does not open")
  for _, item in ipairs(g_session.getContainer(0):getItems()) do
    if item:getId() == id then g_session.use(item) end
  end
end

local function leaveLocker()
  drive.press("Escape")
  closeContainers()
end

local function slay(race)
  world():slay(world():addMonster(race, beside(1)), me())
  drive.pause(1100)
end

--- With so many Instant Reward Accesses.
local function clickRewardWith(accesses)
  local kind = ResourceTypes.DAILYREWARD_STREAK
  world():setBalance(me(), kind, accesses)
  drive.waitFor(function() return g_session.getLocalPlayer():getResourceBalance(kind) == accesses end)
  drive.click("rewardButton1")
end

local function greet(name, x, y, word)
  goTo(x, y)
  for _, creature in ipairs(g_world.getSpectators(at(x, y), false)) do
    if creature:getName() == name then world():moveTo(me(), creature:getPosition()) end
  end
  g_session.talk("hi")
  drive.pause(100)
  g_session.talkInChannel(MessageModes.NpcTo, 0, word)
end

local function befriend(name)
  g_session.addVip(name)
  drive.pause(100)
end

local function showLogin()
  if drive.find("charactersWindow") and drive.find("charactersWindow"):isVisible() then return drive.press("Escape") end
  EnterGame.show()
end

local function logInAs(account, port)
  drive.find("serverPortTextEdit"):setText(tostring(port))
  drive.find("accountNameTextEdit"):setText(account)
  drive.find("accountPasswordTextEdit"):setText("practice")
  drive.press("Enter")
end

local function offerService(name, path) drive.distribute("services:\n  " .. name .. ": http://127.0.0.1:7172/" .. path) end
local function endServices() drive.distribute("services:\n  status:\n  createAccount:") end

local partner  -- of a trade

local rows = {
  -- Before the game
  {name = "login", id = "enterGame", kind = "login", stays = true, close = nothing, open = showLogin},
  {name = "server-list", id = "serverListWindow", parent = "login", confirm = "Select",
   open = function() ServerList.show() drive.find("serverList"):focus() end},
  {name = "add-server", id = "addServerWindow", parent = "server-list", confirm = "Add", open = click("buttonAdd")},
  {name = "characters", id = "charactersWindow", parent = "login", open = function() logInAs("practice", world():getPort()) end},
  {name = "waiting", id = "waitingWindow", parent = "characters", open = function()
    world():setConditions({places = 0, waitSeconds = 60})
    drive.press("Enter")
  end, abandon = function() world():setConditions({}) end},
  {name = "token", parent = "login", from = 1281, open = function()
    drive.find("clientComboBox"):setCurrentOption(tostring(drive.version))
    EnterGame.setHttpLogin(true)
    logInAs("guarded", world():getWebPort())
    assert(drive.waitFor("tokenEdit"))
    drive.write(world():token())
  end, abandon = function()
    drive.find("serverPortTextEdit"):setText(tostring(world():getPort()))
    drive.find("clientComboBox"):setCurrentOption("860")
    EnterGame.setHttpLogin(false)
  end},
  {name = "account-wizard", id = "createAccountWindow", parent = "login", abandon = endServices, open = function()
    offerService("createAccount", "create-account")
    drive.find("btnCreateNewAccount"):click()  -- it is shown only after a start with the service
  end},
  {name = "calendar", id = "calendarWindow", parent = "login", abandon = endServices, open = function()
    offerService("status", "status")
    EnterGame.postEventScheduler()
    drive.clickText("Harvest", "activeScheduleEvent")
  end},
  {name = "languages", id = "localesWindow", parent = "login", ownKeys = true,
   open = function() modules.client_locales.createWindow() end},

  -- The side columns
  {name = "skills", id = "skillWindow", kind = "side", open = click("skillsButton")},
  {name = "battle", id = "battleWindow", kind = "side", open = click("battleButton")},
  {name = "battle-name", id = "changeListNameWindow", parent = "battle", open = function(list)
    menu(part(list, "miniwindowTitle"), "Edit Name")
  end},
  {name = "friends", id = "vipWindow", kind = "side", open = function()
    drive.click("vipListButton")
    if not drive.findText("Tam", "vipWindow") then befriend("Tam") end
  end},
  {name = "add-friend", id = "addVipWindow", parent = "friends", open = function(list) titleMenu(list, "Add new VIP") end},
  {name = "edit-friend", id = "editVipWindow", parent = "friends", open = function(list)
    menu(drive.findText("Tam", list), "Edit %s", "Tam")
  end},
  {name = "add-group", id = "addGroupWindow", parent = "friends", from = 1200, open = function(list)
    titleMenu(list, "Add new group")
  end},
  {name = "container", id = "container0", kind = "side", open = function() drive.click(worn("backpack"), "Ctrl") end},
  {name = "spells", id = "spelllistWindow", from = 870, open = click("spelllistButton")},
  {name = "unjustified-points", id = "unjustifiedPointsWindow", kind = "side", from = 1053, open = click("unjustifiedPointsButton")},
  {name = "imbuement-tracker", id = "imbuementTracker", kind = "side", from = 1100, open = click("imbuementTrackerButton")},
  {name = "prey-tracker", id = "preyTracker", kind = "side", from = 1100, to = 1511, open = click("preyTrackerButton")},
  {name = "kill-tracker", id = "taskBoardKillTracker", kind = "side", from = 1512, character = "Linnet",
   open = click("taskboardTrackerButton")},
  {name = "quest-tracker", id = "questTrackerWindow", kind = "side", from = 1280, open = click("QuestLogTracker")},
  {name = "bestiary-tracker", id = "bestiaryTracker", kind = "side", from = 1310, open = click("trackerButton")},
  {name = "bosstiary-tracker", id = "bosstiaryTracker", kind = "side", from = 1320, open = click("bosstiarytrackerButton")},
  {name = "bot", id = "botWindow", kind = "side", open = click("botButton")},
  {name = "bot-sets", id = "botEditWindow", parent = "bot", open = click("editConfig")},
  {name = "player-trade", id = "tradeWindow", kind = "side", open = function()
    goToStreet()
    partner = drive.join("Wren")
    world():moveTo("Wren", beside(1))
    world():give("Wren", FIRE_BLADE, InventorySlotAmmo)
    world():give(me(), {id = BAG, contents = {{id = GOLD, count = 90}, {id = SWORD}}}, InventorySlotAmmo)
    assert(drive.waitFor(function() return worn("tools"):getItemId() == BAG end))
    drive.pause(100)
    menu(worn("tools"), "Trade with ...")
    drive.click(beside(1))
    partner.send("offerTrade", {item = {pos = {x = 65535, y = InventorySlotAmmo, z = 0}, itemId = FIRE_BLADE},
                                creature = g_session.getLocalPlayer():getId()})
  end, abandon = function() partner.leave() end},
  {name = "analysers", id = "analyserSelector", kind = "side", open = click("analyzerButton")},
  {name = "loot-splitter", id = "lootSplitterWindow", parent = "analysers", open = function(selector)
    click("lootSplitterButton")(selector)
    drive.find("huntLogContent"):setText(PARTY_HUNT)
    drive.click("generateButton")
  end},
  {name = "loot-splitter-options", id = "lootSplitterOptions", parent = "loot-splitter", confirm = "Apply",
   open = click("advancedButton")},

  -- Chat and reports
  {name = "channels", id = "channelsWindow", confirm = "Open", open = click("channelsButton")},
  {name = "invite", id = "inviteNameWindow", open = function()
    g_session.openOwnChannel()
    assert(drive.waitFor(modules.game_console.getOwnPrivateTab))
    menu(modules.game_console.getOwnPrivateTab(), "Invite player")
    drive.write("Mira")
  end},
  {name = "ignore-list", id = "communicationWindow", ownKeys = true, open = click("ignoreButton")},
  {name = "report", id = "violationWindow", to = 860, ownKeys = true, open = press("Ctrl+R")},
  {name = "locate", id = "locateWindow", from = 1100, open = click("exivaOption")},
  {name = "bug-report", id = "bugReportWindow", open = press("Ctrl+Z")},

  -- Keys and options
  {name = "options", id = "optionsWindow", anyTime = true, open = click("optionsMainButton")},
  {name = "hotkeys", id = "hotkeysWindow", open = press("Ctrl+K")},
  {name = "add-hotkey", id = "assignWindow", parent = "hotkeys", ownKeys = true,
   open = click("addHotkeyButton"), close = clickText("Cancel")},
  {name = "assign-spell", id = "assignSpellWindow", open = slotMenu("Assign Spell"), abandon = clearSlot},
  {name = "assign-text", id = "assignTextWindow", open = slotMenu("Assign Text")},
  {name = "assign-passive", id = "assignPassiveWindow", from = 1310, abandon = clearSlot,
   open = slotMenu("Assign Passive Ability")},
  {name = "assign-object", id = "assignObjectWindow", abandon = clearSlot, open = function()
    menu(FREE_SLOT, "Assign Object")
    drive.click(worn("backpack"))
  end},
  {name = "assign-hotkey", id = "assignHotkeyWindow", open = slotMenu("Assign Hotkey")},
  {name = "shaders", id = "shadersWindow", ownKeys = true, open = press("Ctrl+Y"), close = press("Ctrl+Y")},
  {name = "exit", confirm = "Yes", open = click("logoutButton")},
  {name = "terminal", id = "terminalWindow", anyTime = true, open = press("Ctrl+T")},
  {name = "statistics", id = "debugInfoWindow", anyTime = true, open = press("Ctrl+Alt+D")},
  {name = "sound-debug", id = "soundDebugWindow", anyTime = true, ownKeys = true,
   open = press("Ctrl+Alt+S"), close = press("Ctrl+Alt+S")},
  {name = "layout-editor", id = "qnuiEditor", anyTime = true, ownKeys = true, open = press("Ctrl+Alt+U")},

  -- Things and citizens
  {name = "outfit", id = "outfitWindow", open = function() g_session.requestOutfit() end},
  {name = "item-selector", id = "itemSelector", open = function()
    local slot = g_widgets.createWidget("Item")
    slot:setItemId(GOLD)
    modules.game_itemselector.show(slot)
  end},
  {name = "text-dialog", anyTime = true, open = function()
    modules.client_textedit.show("Wolves", {title = "Creature", description = "The name of a creature to attack."}, nothing)
  end},
  {name = "map-mark", id = "minimapMarkWindow", open = function() menu("minimap", "Create mark") end,
   abandon = function()
    if g_session.isOnline() then drive.find("minimap"):removeFlag(beside(0)) end
  end},
  {name = "count", id = "countWindow", open = function()
    goToStreet()
    world():place(beside(0, 1), {id = GOLD, count = 50})
    awaitThing(beside(0, 1), GOLD)
    drive.drag(beside(0, 1), beside(-1))
  end},
  {name = "letter", id = "textWindow", ownKeys = true, open = function()
    goToStreet()
    world():place(beside(0, -1), LETTER)
    awaitThing(beside(0, -1), LETTER)
    use(beside(0, -1))
  end},
  {name = "trader", id = "npcWindow", ownKeys = true, open = function() greet("Hild", 1120, 1088, "trade") end, close = function()
    g_session.talkInChannel(MessageModes.NpcTo, 0, "bye")
    goToStreet()
  end},
  {name = "server-question", id = "modalDialog", confirm = "Go", comesByItself = true, open = function()
    greet("Brother Anselm", 1099, 1079, "trip")
    drive.waitFor("modalDialog")
    drive.look()
  end},
  {name = "soul-pit", id = "soulsealWindow", from = 1512, confirm = "Fight", open = function()
    goTo(1107, 1091)
    drive.click(at(1107, 1090), "Ctrl")
    drive.click(beside(0))
  end},
  {name = "offline-training", id = "offlineTrainingWindow", from = 1524, open = function()
    goTo(1097, 1092)
    use(at(1097, 1091))
  end},
  {name = "inspect", id = "inspectWindow", from = 1281, open = function() menu(worn("backpack"), "Inspect") end},
  {name = "quick-loot", id = "quicklootWindow", from = 1332, open = function() menu(worn("backpack"), "Manage Loot Containers") end},
  {name = "stash", id = "stashWindow", from = 1180, open = function() useInLocker(STASH) end, close = leaveLocker},
  {name = "stash-amount", id = "stashSelectAmount", parent = "stash", character = "Rowan", open = function(stash)
    drive.click(stash.itemsPanel.viewport:getChildren()[1])
  end},
  {name = "market", id = "marketWindow", from = 940, close = leaveLocker, open = function()
    useInLocker(MARKET)
    assert(drive.waitFor("marketWindow"))
    if not part(drive.find("marketWindow"), "searchText"):isVisible() then return end  -- it was left at another page
    drive.click(part(drive.find("marketWindow"), "searchText"))
    drive.write("sword")
    drive.click(part(drive.find("marketWindow"), "itemList"))
    drive.press("End")
  end},
  {name = "market-own-offers", kind = "page", parent = "market", open = function(market)
    if part(market, "myOffers"):isVisible() then drive.click(part(market, "myOffers")) end
  end},

  -- Things to do and to read
  {name = "quest-log", id = "questLogWindow", open = click("questLogButton")},
  {name = "kill-tasks", id = "tasksWindow", open = click("taskButton")},
  {name = "prey", id = "preyWindow", from = 1100, open = click("preyButton")},
  {name = "task-board", id = "taskBoardWindow", from = 1512, character = "Linnet", open = click("taskHuntButton")},
  {name = "preferred-list", id = "preferredWindow", parent = "task-board", open = function(board)
    drive.click(part(board, "tabDaily"))
    drive.pause(100)
    drive.click(part(board, "preferredListButton"))
  end},
  {name = "highscores", id = "highscoreWindow", from = 1310, confirm = "Submit", open = click("highscore")},
  {name = "compendium", id = "compendiumWindow", from = 1310, open = click("compendiumButton")},
  {name = "blessings", id = "blessingsWindow", from = 1000, open = function()
    drive.click(modules.game_inventory.getButtonBlessings())
  end},
  {name = "blessing-history", kind = "page", parent = "blessings", open = click("blessingHistoryButton")},
  {name = "reward-wall", id = "rewardWallWindow", from = 1141, open = click("rewardWall")},
  {name = "reward-access", parent = "reward-wall", open = function() clickRewardWith(0) end},
  {name = "reward-choice", id = "pickRewardWindow", parent = "reward-wall", open = function() clickRewardWith(1) end},
  {name = "reward-history", kind = "page", parent = "reward-wall", open = click("historyButton")},
  {name = "cyclopedia", id = "cyclopediaWindow", from = 1310, open = click("CyclopediaButton")},

  -- Shops
  {name = "shop", id = "shopWindow", to = 1079, open = click("Store shop")},
  {name = "shop-gift", id = "giftCoinsWindow", parent = "shop", confirm = "Send",
   open = clickAndWrite("giftButton", "Pip"), abandon = function()
    local answer = drive.findText("Store Error")  -- it outlives the game
    if answer then answer:getParent():destroy() end
  end},
  {name = "shop-name", id = "changeNameWindow", parent = "shop", ownKeys = true, open = function()
    drive.clickText("Extras", "categoriesList")
    drive.click("buyButton")
    drive.press("Enter")
  end},
  {name = "shop-history", kind = "page", parent = "shop", open = click("historyButton")},
  {name = "store", id = "storeWindow", from = 1080, confirm = "Search", open = click("Store shop")},
  {name = "store-offers", kind = "page", parent = "store", open = function(store)
    local function category() return drive.findText("Consumables", "listCategory"):getParent() end
    drive.waitFor(function() return category():isEnabled() end)
    drive.click(category())
    assert(drive.waitFor(function() return store:descendantById("btnBuy") end), "the store has no offers")
  end},
  {name = "store-purchase", parent = "store-offers", confirm = "Buy", open = click("btnBuy")},
  {name = "store-transfer", id = "transferPointsWindow", parent = "store", open = clickAndWrite("transferPoints", "Pip")},
  {name = "store-name", id = "storeNameWindow", parent = "store", ownKeys = true, open = function(store)
    part(store, "SearchEdit"):setText("")
    clickAndWrite("SearchEdit", "name ch")(store)
    drive.press("Enter")
    drive.waitFor(function() return drive.findText(tr("Configurable"), store) end)
    drive.click(part(store, "btnBuy"))
  end},
  {name = "store-history", kind = "page", parent = "store", open = clickText("History")},

  -- For the game master, who also carries the means for better gear
  {name = "rule-violation", id = "ruleViolationWindow", character = "Warden", open = press("Ctrl+U")},
  {name = "proficiency", id = "proficiencyWindow", from = 1510, character = "Warden", open = click("ProficiencyButton")},
  {name = "forge", id = "forgeWindow", from = 1332, character = "Warden", open = click("ForgeButton")},
  {name = "imbuing-altar", id = "imbuingWindow", from = 1100, to = 1509, character = "Warden", open = function()
    world():give(me(), HELMET, InventorySlotHead)
    goTo(1104, 1078)
    drive.click(at(1104, 1077), "Ctrl")
    drive.click(worn("helmet"))
  end},
  {name = "imbuing", id = "imbuingWindow", from = 1510, character = "Warden", open = function()
    world():give(me(), SWORD, InventorySlotLeft)
    goTo(1095, 1078)
    use(at(1095, 1077))
  end},
  {name = "imbuing-item", kind = "page", parent = "imbuing", open = function(shrine)
    drive.click(part(shrine, "selectItemButton"))
    drive.click(worn("sword"))
  end},

  -- For a beginner. It cannot be dismissed: it ends with his choice, or with the game.
  {name = "tutorial", id = "tutorialWindow", from = 1521, character = "Tam", ownKeys = true, open = function()
    greet("Brother Anselm", 1099, 1079, "vocation")
  end, close = function()
    drive.logOut()
    drive.enterGame("Tam")
  end},

  -- The world only says so, and he loses nothing. Either key ends the game.
  {name = "death", id = "deathWindow", character = "Rowan", ownKeys = true, open = function()
    drive.send("onDeath", {kind = 0, penalty = 100})
  end, close = function()
    drive.press("Escape")
    assert(drive.waitFor(function() return not g_session.isOnline() end))
    drive.enterGame("Rowan")
  end},

  -- For one who is promoted
  {name = "wheel", id = "wheelWindow", from = 1310, character = "Aldric", open = function()
    goTo(1099, 1081)  -- it is changed only in a temple
    drive.click("wheelButton")
  end},
  {name = "wheel-gems", kind = "page", parent = "wheel", open = function(wheel) drive.click(wheel.optionsTabBar.gemMenu) end},
  {name = "wheel-fragments", kind = "page", parent = "wheel", open = function(wheel)
    drive.click(wheel.optionsTabBar.fragmentMenu)
  end},
  {name = "wheel-presets", kind = "page", parent = "wheel", open = function(wheel)
    drive.click(wheel.optionsTabBar.wheelMenu)
    drive.click(part(wheel, "managePresetsButton"))
  end},
  {name = "wheel-new-preset", id = "newPresetWindow", parent = "wheel-presets", open = click("newPreset")},
  {name = "wheel-rename-preset", id = "renamePresetWindow", parent = "wheel-presets", open = click("renamePreset")},
}

-- Families of windows that differ in a word. Each stands behind its parent.

local function addBehind(parent, row)
  row.parent = parent
  local place = #rows
  while rows[place].name ~= parent and rows[place].parent ~= parent do place = place - 1 end
  table.insert(rows, place + 1, row)
end

for _, analyser in ipairs {{"hunting", "huntingSessionAnalyser"}, {"loot", "lootAnalyser"}, {"supply", "wasteAnalyser"},
                           {"impact", "impactAnalyser"}, {"damage", "damageInputAnalyser"}, {"xp", "xpAnalyser"},
                           {"drop", "lootTracker"}, {"party", "partyHuntAnalyser"}, {"boss", "bossCooldowns"}} do
  addBehind("analysers", {name = "analyser-" .. analyser[1], id = analyser[2], kind = "side", open = function(selector)
    click(analyser[1] .. "Button")(selector)
    goToStreet()
    slay("Wolf")
  end})
end
addBehind("analyser-loot", {name = "analyser-target", id = "analyserTargetWindow", open = function(analyser)
  titleMenu(analyser, "Set Loot Per Hour Target")
end})

for _, tab in ipairs {"items", "bestiary", "charms", "map", "houses", "character", "bosstiary", "bossSlot", "magicalArchives"} do
  addBehind("cyclopedia", {name = "cyclopedia-" .. tab, kind = "page", open = function()
    drive.click(part(drive.find("buttonSelection"), tab))
  end})
end

for _, tab in ipairs {"fusion", "transfer", "conversion", "history"} do
  addBehind("forge", {name = "forge-" .. tab, kind = "page", open = clickText((tab:gsub("^.", string.upper)))})
end

for _, tab in ipairs {"Daily", "Weekly", "Shop"} do
  addBehind("task-board", {name = "task-board-" .. tab:lower(), kind = "page", open = click("tab" .. tab)})
end

for _, page in ipairs {{"Controls"}, {"Controls", "General Hotkeys"}, {"Interface"}, {"Interface", "HUD"},
                       {"Interface", "Console"}, {"Interface", "Action Bars"}, {"Interface", "Control Buttons"},
                       {"Interface", "HP/MP Circle"}, {"Graphics"}, {"Graphics", "Effects"}, {"Sound"},
                       {"Sound", "Battle Sounds"}, {"Sound", "UI Sounds"}, {"Misc."}, {"Misc.", "Help"},
                       {"Misc.", "Screenshot", from = 1180}} do
  addBehind("options", {name = "options-" .. (page[2] or page[1]):lower():gsub("%W+", "-"):gsub("%-$", ""), kind = "page",
                        from = page.from, open = function() modules.client_options.openOptionsCategory(unpack(page)) end})
end
addBehind("options-general-hotkeys", {name = "edit-key", ownKeys = true, close = clickText("Cancel"),
                                      open = function(options)
  drive.click(part(options, "keybinds").viewport:getChildren()[1].primary.edit)
end})
addBehind("options-general-hotkeys", {name = "add-preset", open = click("add")})

return rows
