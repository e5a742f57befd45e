-- Friends, enemies and the black list: their window, and how they look on the screen.

local Forms = Ulvane.Forms

-- The address of your game's character pages, up to where the name begins, and what stands there for a blank.
local CHARACTER_PAGE = {prefix = "", blank = "_"}

local FRIEND, ENEMY = {dress = 88, mark = "#0000FF"}, {dress = 94, mark = "#FF0000"}
local VOCATION_LOOKS = {131, 129, 130, 144, 152} -- knight, paladin, sorcerer, druid, monk
local TABS = {
  {caption = "Friends", key = "friendList", color = "#03C04A"},
  {caption = "Enemies", key = "enemyList", color = "#fc4c4e"},
  {caption = "BlackList", key = "blackList", color = "orange"},
}
local RIGHT_BUTTON = 2

storage.playerList = Forms.withDefaults(storage.playerList, {
  friendList = {}, enemyList = {}, blackList = {}, groupMembers = true, outfits = false, marks = false, highlight = false,
})
local config = storage.playerList

-- On the screen

local function dress(creature, side)
  local outfit = creature:getOutfit()
  outfit.head, outfit.body, outfit.legs, outfit.feet = side.dress, side.dress, side.dress, side.dress
  if side == FRIEND and storage.BOTserver and storage.BOTserver.outfit then
    local vocation = Ulvane.BotServerMembers[creature:getName()]
    if type(vocation) == "number" then outfit.type = VOCATION_LOOKS[vocation > 10 and vocation - 10 or vocation] or outfit.type end
    outfit.addons = 3
  end
  creature:setOutfit(outfit)
end

local function isOther(creature) return creature:isPlayer() and not creature:isLocalPlayer() end

local function checkStatus(creature)
  if not (config.outfits or config.highlight) or not isOther(creature) or g_session.isDead() then return end
  local side = isFriend(creature:getName()) and FRIEND or isEnemy(creature:getName()) and ENEMY
  if side and config.highlight then creature:mark(side.mark) end
  if side and config.outfits then dress(creature, side) end
end

local function refreshStatus()
  for _, creature in ipairs(getSpectators()) do
    if isOther(creature) then
      creature:resetOutfit()
      creature:clearMark()
      checkStatus(creature)
    end
  end
end

local function listsChanged()
  CachedFriends, CachedEnemies = {}, {}
  refreshStatus()
end

refreshStatus()
onCreatureAppear(checkStatus)
onAttackingCreatureChange(function(_, before) if before then checkStatus(before) end end) -- his frame was the target's
onPlayerPositionChange(function(position, before)
  if position and before and position.z ~= before.z then schedule(20, refreshStatus) end
end)

-- The lists

local function openCharacterPage(playerName)
  if CHARACTER_PAGE.prefix == "" then return info("The link has no address yet. Set it in Ulvane/playerlist.lua.") end
  local inAddress = playerName:gsub("[^%w_.~-]", function(character)
    return character == " " and CHARACTER_PAGE.blank or ("%%%02X"):format(character:byte())
  end)
  g_system.openWebAddress(CHARACTER_PAGE.prefix .. inAddress)
end

local function addRow(page, playerName)
  local row = UI.createWidget("PlayerLabel", page.list)
  row:setText(playerName)
  row.remove.onClick = function()
    table.removevalue(page.names, playerName)
    row:destroy()
    listsChanged()
  end
  row.onMouseRelease = function(_, point, button)
    if button ~= RIGHT_BUTTON or rootWidget:widgetAt(point) ~= row then return false end
    local menu = Forms.menu()
    menu:addOption("Check Player", function() openCharacterPage(playerName) end)
    menu:addOption("Copy Name", function() g_window.setClipboardText(playerName) end)
    menu:display(point)
    return true
  end
end

-- Whether the name was new.
local function addName(page, playerName)
  if Ulvane.placeOfName(page.names, playerName) then return false end
  table.insert(page.names, playerName)
  addRow(page, playerName)
  listsChanged()
  return true
end

local function addTypedNames(page)
  local pieces = page.edit:getText():split(",")
  for _, piece in ipairs(pieces[1] and pieces or {""}) do
    local playerName = piece:trim()
    if playerName == "" then
      warn("Ulvane[PlayerList]: Name is missing!")
    else
      if not addName(page, playerName) then warn("Ulvane[PlayerList]: Player " .. playerName .. " is already added!") end
      page.edit:setText("")
    end
  end
end

-- The window

local window = Forms.window("PlayerListWindow")
local ui = Forms.parts(window)
local pages = {}

ui.tmpTabBar:setContentWidget(ui.tmpTabContent)
for _, tab in ipairs(TABS) do
  local panel = g_widgets.createWidget("tPanel")
  local page = {names = config[tab.key], list = panel:childById("list"), edit = panel:childById("name")}
  pages[tab.key] = page
  panel:setId(tab.caption .. "Tab")
  ui.tmpTabBar:addTab(tab.caption, panel):applyAttributes({["$checked"] = {color = tab.color}})
  for _, playerName in ipairs(page.names) do addRow(page, playerName) end
  panel.add.onClick = function() addTypedNames(page) end
end

window.onEnter = function()
  local present = ui.tmpTabBar.currentTabPanel
  for _, page in pairs(pages) do
    if page.edit:getParent() == present then addTypedNames(page) end
  end
end

Forms.bindCheck(ui.Members, config, "groupMembers", function(isOn)
  if isOn then refreshStatus() else listsChanged() end
end)
Forms.bindCheck(ui.Outfit, config, "outfits", refreshStatus)
Forms.bindCheck(ui.NeutralsAreEnemy, config, "marks")
Forms.bindCheck(ui.Highlight, config, "highlight", refreshStatus)
Forms.bindCheck(ui.AutoAdd, config, "autoAdd")

setDefaultTab("Main")
UI.Button("Player Lists", function() Forms.show(window) end)

-- The black list

function addBlackListPlayer(playerName) addName(pages.blackList, playerName) end

onTextMessage(function(mode, text)
  if not (config.autoAdd and Ulvane.isMurderWarning(mode, text)) or CaveBot.isOff() or TargetBot.isOff() then return end
  local victim = text:match("Warning! The murder of (.+) was not justified%.")
  if victim then addBlackListPlayer(victim) end
end)
