-- Purchases and gifts. The stored balance decides, since the cached one may be five minutes old, and each payment is one
-- transaction with what it pays for.

local NOT_ENOUGH = "You don't have enough points!"
local NO_TARGET = "Target player not found!"
local OWN_ACCOUNT = "You can't transfer coins to yourself."
local FAILED = "Something went wrong, try again or contact server admin!"

local REFRESH_MILLISECONDS = 1000  -- by then the history's rows are written
local LARGEST_AMOUNT = 2 ^ 53

--- Adds to a stored balance. False when the account has no row, or the balance would fall below 0; nil after a failure.
local function addToBalance(account, currency, amount)
  local column = currency.column
  local changed = db.execute(("UPDATE %s SET %s = %s + ? WHERE %s = ? AND %s + ? >= 0"):format(
                               ACCOUNTS_TABLE, column, column, ACCOUNT_ID_COLUMN, column), amount, account, amount)
  return changed and changed > 0
end

--- Gives the refusal, if there is one.
local function debit(account, currency, amount)
  if currency == SECOND_CURRENCY and not SECOND_CURRENCY_ENABLED then return NOT_ENOUGH end
  local isTaken = addToBalance(account, currency, -amount)
  if isTaken then return end
  currency.cache[account] = nil  -- it may have promised more
  return isTaken == nil and FAILED or NOT_ENOUGH
end

--- Runs the steps, and undoes their statements when they give a refusal. Gives that.
local function allOrNothing(steps)
  local refusal
  local hasRun, failure = pcall(db.transaction, function()
    refusal = steps()
    return not refusal
  end)
  if hasRun then return refusal end
  print("The shop failed: " .. tostring(failure))
  return FAILED
end

--- Follows a change of a stored balance in its cache and in the history.
local function record(account, playerId, currency, amount, title, count, counterpart)
  local cached = currency.cache[account]
  if cached and cached.points + amount >= 0 then
    cached.points, cached.time = cached.points + amount, os.time()
  else
    currency.cache[account] = nil
  end
  db.executeLater("INSERT INTO shop_history VALUES (NULL, ?, ?, NOW(), ?, ?, ?, ?, ?)", account, playerId, title, amount,
                  currency.costSecond, count, counterpart)
end

local function refreshSoon(playerId)
  Game.callLater(REFRESH_MILLISECONDS, function() updatePlayerShopData(playerId) end)
end

-- Purchases -----------------------------------------------------------------------------------------------------------

local function matchingRow(rows, request)
  for _, row in ipairs(rows) do
    if row.name == request.name and row.price == request.price and row.count == request.count then return row end
  end
end

function gameShopPurchase(player, offer)
  local rows = GAME_SHOP.offers[offer.parent]
  if not rows or not isCategoryVisible(player, offer.parent) then
    return errorMsg(player, "Something went wrong, try again or contact server admin [#1]!")
  end
  local row = matchingRow(rows, offer)
  if not row then return errorMsg(player, "Something went wrong, try again or contact server admin [#3]!") end

  local account, currency = player:getAccountId(), row.isSecondPrice and SECOND_CURRENCY or FIRST_CURRENCY
  local wanted = {parent = row.parent, name = row.name, count = row.count, serverId = row.serverId, ids = row.ids,
                  nick = offer.nick}
  -- The price first: that can be undone, and a delivery cannot.
  local refusal = allOrNothing(function() return debit(account, currency, row.price) or finalizePurchase(player, wanted) end)
  if refusal then return errorMsg(player, refusal) end

  player:save()  -- what is paid for outlasts a crash of the server, as its price does
  record(account, player:getId(), currency, -row.price, row.name, row.count or 0)
  refreshSoon(player:getId())
  infoMsg(player, "You've bought " .. row.name .. "!", true)
end

-- Gifts ---------------------------------------------------------------------------------------------------------------

local function isAmount(value)
  return type(value) == "number" and value >= 0 and value < LARGEST_AMOUNT and value == math.floor(value)
end

--- The row of the character, or nil and the refusal.
local function findReceiver(player, target)
  if target:lower() == player:getName():lower() then return nil, OWN_ACCOUNT end
  local receiver = (db.query("SELECT id, account_id FROM players WHERE name = ?", target) or {})[1]
  if not receiver then return nil, NO_TARGET end
  if receiver.account_id == player:getAccountId() then return nil, OWN_ACCOUNT end
  return receiver
end

function gameShopTransferCoins(player, transfer)
  local target = transfer.target
  if type(target) ~= "string" then return errorMsg(player, NO_TARGET) end
  if not isAmount(transfer.amount) or not isAmount(transfer.amountSecond) then return end
  local gifts = {}
  for _, gift in ipairs({{currency = FIRST_CURRENCY, amount = transfer.amount, unit = "Quend coins"},
                         {currency = SECOND_CURRENCY, amount = transfer.amountSecond, unit = "Task points"}}) do
    if gift.amount > 0 then table.insert(gifts, gift) end
  end
  if #gifts == 0 then return errorMsg(player, "Choose how much you want to give!") end

  local account, receiver = player:getAccountId(), nil
  local refusal = allOrNothing(function()
    local refusal
    for _, gift in ipairs(gifts) do refusal = refusal or debit(account, gift.currency, gift.amount) end
    if not refusal then receiver, refusal = findReceiver(player, target) end
    if refusal then return refusal end
    for _, gift in ipairs(gifts) do
      if not addToBalance(receiver.account_id, gift.currency, gift.amount) then return NO_TARGET end
    end
  end)
  if refusal then return errorMsg(player, refusal) end

  local title = "Coin Transfer from " .. player:getName() .. " to " .. getValid(target:lower())
  local sent = {}
  for place, gift in ipairs(gifts) do
    record(account, player:getId(), gift.currency, -gift.amount, title, 1, target)
    record(receiver.account_id, receiver.id, gift.currency, gift.amount, title, 1, player:getName())
    sent[place] = ("%d %s "):format(gift.amount, gift.unit)
  end
  refreshSoon(player:getId())
  if Game.getPlayer(receiver.id) then refreshSoon(receiver.id) end
  infoMsg(player, "You've sent " .. table.concat(sent, " and ") .. " to " .. target .. "!", true)
end
