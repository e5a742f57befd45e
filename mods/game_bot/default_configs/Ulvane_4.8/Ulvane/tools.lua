-- Exchanges full stacks of coins, and advertises on the trade channel.

local Forms, Bags = Ulvane.Forms, Ulvane.Bags

local DEFAULT_COINS = {3031, 3035}
local CONVERTERS = Bags.idSet({26378, 31181, 32071, 25719})
local SELF_AIMING_CONVERTER = 31181
local FULL_STACK = 100
local DEFAULT_MESSAGE = "I'm using QNClient Solvance!"

local function isFullStack(item) return item:getCount() == FULL_STACK end

Ulvane.exchangedAt = 0
local function exchange(coins)
  Ulvane.exchangedAt = now
  local converter = Bags.findItem(CONVERTERS, Carried.includes)
  if converter and converter:getId() == SELF_AIMING_CONVERTER then
    use(converter)
  elseif converter then
    useWith(converter, coins)
  elseif coins:isMultiUse() then
    useWith(coins, coins)
  else
    use(coins)
  end
end

if type(storage.moneyItems) ~= "table" then storage.moneyItems = DEFAULT_COINS end

setDefaultTab("Tools")
-- On for a new character: stacks of gold would fill his bag within hours, and then he takes no more loot or food.
if storage._macros["Exchange money"] == nil then storage._macros["Exchange money"] = true end
macro(1000, "Exchange money", function()
  local coins = Bags.findItem(Bags.idSet(storage.moneyItems), Carried.includes, isFullStack)
  if coins then exchange(coins) end
end)
Forms.itemList(storage, "moneyItems")
UI.Separator()

keepByCharacter("storage.autoTradeMessage")
macro(60000, "Send message on trade", function()
  local channel = getChannelId("advertising") or getChannelId("trade")
  if channel and storage.autoTradeMessage ~= "" then sayChannel(channel, storage.autoTradeMessage) end
end)
UI.TextEdit(storage.autoTradeMessage or DEFAULT_MESSAGE, function(_, text) storage.autoTradeMessage = text end)
UI.Separator()
