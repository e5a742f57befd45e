-- What the bot's script sets reach in the rest of the client is there by the names that they use.
drive.atVersions(860, 1525)
drive.world():keepPeace()
drive.openLogin()
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.doubleClick(drive.findText("Rowan"))
assert(drive.waitFor(g_session.isOnline))
drive.pause(100)
local player = g_session.getLocalPlayer()

local missing = {}
local function has(where, object, names)
  for name in names:gmatch("%S+") do
    if object == nil or object[name] == nil then missing[#missing + 1] = where .. "." .. name end
  end
end

has("_G", _G, [[connect disconnect signalcall scheduleEvent removeEvent G modules rootWidget KeyUnknown g_settings
  determineKeyComboDesc retranslateKeyComboDesc tr print displayErrorBox displayInfoBox displayGeneralBox Directions
  InventorySlotOther InventorySlotPurse InventorySlotFirst InventorySlotLast CreatureTypePlayer CreatureTypeSummonOwn
  CreatureTypeHidden ShieldNone ShieldYellowNoSharedExpBlink ShieldGray GameColorizedLootValue VocationsClient
  Item Creature ThingType Effect Missile Player Monster StaticText]])
has("HTTP", HTTP, "get postJSON download webSocketJSON cancel")
has("string", string, "split trim")
has("table", table, "encodeStringPairList decodeStringPairList isStringPairList isList find dump removevalue")
has("Bit", Bit, "band")
has("PlayerStates", PlayerStates, "Poison PzBlock RedSwords Pz Pigeon Hungry LesserHex NewManaShield")
has("g_settings", g_settings, "getNode setNode getNumber save")
has("g_keyboard", g_keyboard, "isKeyPressed")
has("g_application", g_application, "getVersion isMobile")
has("player", player, "getItemsCount")

for module, names in pairs {
  gamelib = "SpellInfo VocationsClient PlayerStates InventorySlotPurse CreatureTypeSummonOwn ShieldGray",
  client_textedit = "show edit singlelineEditor multilineEditor",
  client_profiles = "ChangedProfile collectiveReload onProfileChange",
  client_terminal = "addLine",
  client_topmenu = "getButton",
  client_entergame = "CharacterList",
  game_mainpanel = "addToggleButton getButton",
  game_buttons = "buttonsWindow",
  game_interface = [[getLeftPanel getRightPanel getMapPanel gameMapPanel getRootPanel gameRootPanel lastManualWalk
    checkAndOpenLeftPanel startUseWith addMenuHook removeMenuHook forceExit]],
  game_walk = "smartWalk",
  game_minimap = "getMiniMapUi",
  game_itemselector = "show",
  game_console = [[channels addTab getTab addText addPrivateText applyMessagePrefixies SpeakTypesSettings consoleTabBar
    isEnabledWASD]],
  game_textmessage = [[displayGameMessage displayStatusMessage displayFailureMessage displayBroadcastMessage
    clearMessages messagesPanel]],
  game_outfit = "ignoreNextOutfitWindow",
  game_cooldown = "isCooldownIconActive isGroupCooldownIconActive",
  game_skills = "skillsWindow",
  game_inventory = "getSlot5",
} do has(module, modules[module], names) end

for style, names in pairs {
  MiniWindow = "setup setupOnStart open close minimize setContentHeight",
  ComboBox = "clear clearOptions addOption setCurrentIndex setCurrentOption setOption getCurrentOption options currentIndex",
  TabBar = "setContentWidget addTab getTab getCurrentTab clearTabs tabs buttonsPanel",
  HorizontalScrollBar = "setRange setStep setValue getValue getMaximum",
  PopupMenu = "addOption addSeparator setGameMenu display",
} do
  local widget = g_widgets.createWidget(style)
  has(style, widget, names)
  widget:destroy()
end
has("minimap", modules.game_minimap.getMiniMapUi(), "autowalk createFlagWindow")
local _, spell = next(modules.gamelib.SpellInfo.Default)
has("spell", spell, "id name words type level mana soul icon clientId group needTarget exhaustion premium vocations")
assert(#missing == 0, table.concat(missing, " "))

-- Widgets that scripts read.
local skills = modules.game_skills.skillsWindow.contentsPanel
assert(skills.level.percent:getPercent() == player:getLevelPercent())
assert(skills.stamina.value:getText():match("^%d+:%d%d$"))
assert(modules.game_buttons.buttonsWindow.contentsPanel.buttons)
assert(modules.game_interface.getMapPanel():getClassName() == "UIGameMap")
assert(modules.game_inventory.getSlot5().item)

local texts = modules.game_textmessage
texts.displayFailureMessage("No way.")
assert(texts.messagesPanel.statusLabel:getText() == "No way.")
assert(texts.messagesPanel.centerTextMessagePanel.highCenterLabel)

local console = modules.game_console
local tab = console.addTab("Loot", true)
console.addText("a gold coin", {}, "Loot")
assert(console.consoleTabBar:getTabPanel(tab).consoleBuffer:lastChild():getText():find("a gold coin"))
g_session.requestChannelList()
assert(drive.waitFor(function() return console.channelsWindow end))
console.channelsWindow.buttonCancel:click()
assert(not console.channelsWindow)

g_session.openContainer(player:getInventoryItem(InventorySlotBack))
drive.pause()
local _, bag = next(g_session.getOpenContainers())
assert(bag.itemsPanel:childCount() == bag:getCapacity())
assert(bag.window.contentsPanel:cellSize().height > 0)
assert(bag.window.contentsPanel:cellSpacing() >= 0)

assert(modules.client_textedit.show("one", {title = "Text"}, function() end).text:getText() == "one")
drive.press("Escape")

-- A trader is told an item's kind.
g_session.buyFromNpc(g_world.createItem(266, 1), 5)
drive.pause()
assert(drive.requests("buyFromNpc")[1].item.id == 266)

-- A script logs in again with the character whose row it focuses.
drive.logOut()
assert(drive.waitFor("charactersWindow"))
local list = rootWidget.charactersWindow.characters
for _, row in ipairs(list:getChildren()) do
  if row:getChildren()[1]:getText():find("Mira") then list:focusChild(row) end
end
modules.client_entergame.CharacterList.doLogin()
assert(drive.waitFor(g_session.isOnline) and g_session.getCharacterName() == "Mira")
