-- Waypoint "sellall":   Marga   or   Marga,yes,3577 (slowly, and never item 3577). The sell exceptions always hold.

local log = CaveBot.Reporters("SellAll")

local MOST_TRIES = 10  -- without a sale
local MOST_AT_ONCE = 100

local capacityBeforeSelling, triesInVain = nil, 0

-- The value's fields, those that are numbers as numbers, and then the sell exceptions.
local function exceptionsOf(fields)
  local list = {}
  for i, field in ipairs(fields) do list[i] = tonumber(field) or field end
  for _, entry in ipairs(storage.cavebotSell or {}) do
    local id = type(entry) == "table" and entry.id or entry
    if not table.find(list, id) then table.insert(list, id) end
  end
  return list
end

-- Of what he eats he keeps some.
local function sellSpareFood(exceptions)
  local isFood, spare = CaveBot.FoodToSpare()
  for id in pairs(isFood) do
    local count = table.find(exceptions, id) and 0 or math.min(spare, NPC.getSellQuantity(id), MOST_AT_ONCE)
    if count > 0 then NPC.sell(id, count) end
    spare = spare - count
  end
end

local function sellAll(value, retries)
  if retries == 0 then capacityBeforeSelling, triesInVain = nil, 0 end
  if retries == 0 and CaveBot.EndTrade() then return "retry" end
  local fields = CaveBot.Fields(value)
  local trader, isSlow = fields[1], CaveBot.HasWord(fields, "yes")
  if not getCreatureByName(trader) then return log("NPC not found! skipping", false) end
  if triesInVain > MOST_TRIES then return log("can't sell, skipping", false) end
  if freecap() == capacityBeforeSelling then return log("Sold everything, proceeding", true) end

  triesInVain = triesInVain + 1
  delay(800 + ping())
  if not CaveBot.ReachNPC(trader) then return "retry" end
  if not NPC.isTrading() then
    CaveBot.OpenNpcTrade()
    delay((2 + retries % 3) * CaveBot.TalkDelay()) -- a second greeting may begin a slow trader's talk anew
    return "retry"
  end

  capacityBeforeSelling, triesInVain = freecap(), 0
  local exceptions = exceptionsOf(fields)
  sellSpareFood(exceptions)
  for _, id in ipairs(CaveBot.NeededItems()) do table.insert(exceptions, id) end
  modules.game_npctrade.sellAll(isSlow, exceptions)
  return log(isSlow and "Sold All with delay" or "Sold All without delay", "retry")
end

local function stopSelling() modules.game_npctrade.stopSelling() end

CaveBot.Extensions.SellAll = {
  onConfigChange = stopSelling,  -- also when the route is switched off
  setup = function()
    CaveBot.registerAction("SellAll", "#C300FF", sellAll)
    CaveBot.Editor.registerAction("sellall", "sell all", {
      value = "NPC", title = "Sell All",
      description = "NPC Name, 'yes' if sell with delay, exceptions: id separated by comma",
    })
    onSetEnd(stopSelling)
  end,
}
