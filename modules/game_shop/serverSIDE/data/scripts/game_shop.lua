-- The shop inside the game server: its settings, the balances, and the requests of the client's shop window.
-- The files beside this one hold the catalogue, the name rules, the deliveries and the payments.

DONATION_URL = settings.DONATION_URL or "http://127.0.0.1:7172/coins"
SECOND_CURRENCY_ENABLED = settings.SECOND_CURRENCY_ENABLED == true
ACCOUNTS_TABLE = settings.ACCOUNTS_TABLE or "accounts"
-- Its columns, where the web portal names them otherwise.
ACCOUNT_ID_COLUMN = settings.ACCOUNT_ID_COLUMN or "id"
POINTS_COLUMN = settings.POINTS_COLUMN or "points"
SECOND_POINTS_COLUMN = settings.SECOND_POINTS_COLUMN or "points_second"

ExtendedOPCodes = {CODE_GAMESHOP = 201}

GlobalStorage = GlobalStorage or {}
GlobalStorage.GameShopRefreshCount = 89412  -- reads -1 until the balances are pushed

local CACHE_SECONDS = 300
local PUSH_MILLISECONDS = 10000
local HISTORY_LENGTH = 50

-- By account id: {points =, time =}
pointsCache, secondPointsCache = {}, {}

FIRST_CURRENCY = {column = POINTS_COLUMN, cache = pointsCache, costSecond = 0}
SECOND_CURRENCY = {column = SECOND_POINTS_COLUMN, cache = secondPointsCache, costSecond = 1}

local function send(player, action, data)
  player:sendExtendedOpcode(ExtendedOPCodes.CODE_GAMESHOP, json.encode({action = action, data = data}))
end

function errorMsg(player, msg) send(player, "msg", {type = "error", msg = msg}) end
function infoMsg(player, msg, close) send(player, "msg", {type = "info", msg = msg, close = close or false}) end

--- A player, or the one with this id while he is online.
local function online(player)
  if type(player) == "number" then return Game.getPlayer(player) end
  return player
end

-- Balances ------------------------------------------------------------------------------------------------------------

local function readBalances(account)
  local rows = db.query(("SELECT %s AS first, %s AS second FROM %s WHERE %s = ?"):format(
                          POINTS_COLUMN, SECOND_POINTS_COLUMN, ACCOUNTS_TABLE, ACCOUNT_ID_COLUMN), account)
  local row = rows and rows[1]
  if not row then return end
  pointsCache[account] = {points = row.first or 0, time = os.time()}
  if SECOND_CURRENCY_ENABLED then secondPointsCache[account] = {points = row.second or 0, time = os.time()} end
end

local function cachedBalance(player, cache)
  local account = player:getAccountId()
  if not cache[account] or cache[account].time <= os.time() - CACHE_SECONDS then
    cache[account] = nil
    readBalances(account)
  end
  return cache[account] and cache[account].points or 0
end

function getPoints(player) return cachedBalance(player, pointsCache) end
function getSecondCurrency(player) return SECOND_CURRENCY_ENABLED and cachedBalance(player, secondPointsCache) or -1 end

function gameShopUpdatePoints(player)
  player = online(player)
  if player then send(player, "points", {points = getPoints(player), secondPoints = getSecondCurrency(player)}) end
end

function gameShopUpdatePointsAndRemovePlayer(player)
  player = online(player)
  if not player then return end
  gameShopUpdatePoints(player)
  local id = player:getId()
  Game.callLater(500, function()
    if online(id) then online(id):remove() end
  end)
end

function refreshPlayersPoints()
  Game.callLater(PUSH_MILLISECONDS, refreshPlayersPoints)
  for _, player in ipairs(Game.getPlayers()) do
    if player:isConnected() then gameShopUpdatePoints(player) end
  end
end

-- History -------------------------------------------------------------------------------------------------------------

function gameShopUpdateHistory(player)
  player = online(player)
  if not player then return end
  local entries = {}
  local rows = db.query("SELECT * FROM shop_history WHERE account = ? ORDER BY id DESC LIMIT ?", player:getAccountId(),
                        HISTORY_LENGTH)
  for place, row in ipairs(rows or {}) do
    entries[place] = {date = row.date, price = row.price, isSecondPrice = row.costSecond == 1, name = row.title,
                      count = row.count}
  end
  send(player, "history", entries)
end

function updatePlayerShopData(playerId)
  gameShopUpdatePoints(playerId)
  gameShopUpdateHistory(playerId)
end

-- What is on offer ----------------------------------------------------------------------------------------------------

local BEGINNERS_CATEGORY = "Mirefall Items"
local FOR_BEGINNERS = {[BEGINNERS_CATEGORY] = true, ["Premium Time"] = true, ["Boosts"] = true}

function isCategoryVisible(player, title)
  if player:getVocationId() == 0 then return FOR_BEGINNERS[title] == true end
  return title ~= BEGINNERS_CATEGORY
end

function lookTypeFor(player, ids) return player:getSex() == SEX_FEMALE and ids.female or ids.male end

function gameShopFetch(player)
  gameShopUpdatePoints(player)
  gameShopUpdateHistory(player)

  local categories = {}
  for _, category in ipairs(GAME_SHOP.categories) do
    if isCategoryVisible(player, category.title) then table.insert(categories, category) end
  end
  send(player, "fetchBase", {categories = categories, url = DONATION_URL})

  local sex = player:getSex() == SEX_FEMALE and "female" or "male"
  for _, category in ipairs(categories) do
    local offers = {}
    for place, offer in ipairs(GAME_SHOP.offers[category.title] or {}) do
      offers[place] = {parent = offer.parent, name = offer.name, serverId = offer.serverId,
                       id = offer.ids and offer.ids[sex] or offer.id, price = offer.price,
                       isSecondPrice = offer.isSecondPrice, count = offer.count, categoryId = offer.categoryId}
    end
    if #offers > 0 then send(player, "fetchOffers", {category = category.title, offers = offers}) end
  end
end

function gameShopGetDescription(player, data)
  for _, offer in ipairs(GAME_SHOP.offers[data.category] or {}) do
    if offer.name == data.name then
      return send(player, "fetchDescription", {category = data.category, name = data.name, description = offer.description})
    end
  end
end

-- Events --------------------------------------------------------------------------------------------------------------

local LoginEvent = Game.newEvent("GameShopLogin", "login")
function LoginEvent.onLogin(player)
  player:subscribe("GameShopExtended")
  readBalances(player:getAccountId())
  return true
end
LoginEvent:register()

local LogoutEvent = Game.newEvent("GameShopLogout", "logout")
function LogoutEvent.onLogout(player)
  local account = player:getAccountId()
  pointsCache[account], secondPointsCache[account] = nil, nil
  return true
end
LogoutEvent:register()

local ExtendedEvent = Game.newEvent("GameShopExtended", "extendedopcode")
function ExtendedEvent.onExtendedOpcode(player, opcode, buffer)
  if opcode ~= ExtendedOPCodes.CODE_GAMESHOP then return end
  if not shopInitialized then
    gameShopInitialize()
    if Game.getStored(GlobalStorage.GameShopRefreshCount) == -1 then
      Game.setStored(GlobalStorage.GameShopRefreshCount, 0)
      Game.callLater(PUSH_MILLISECONDS, refreshPlayersPoints)
    end
  end

  local request = json.decodeTable(buffer)
  if not request or type(request.data) ~= "table" then return end
  local handlers = {fetch = gameShopFetch, getDescription = gameShopGetDescription, purchase = gameShopPurchase,
                    transfer = gameShopTransferCoins}
  if handlers[request.action] then handlers[request.action](player, request.data) end
end
ExtendedEvent:register()
