-- Waypoint "buysupplies": buys what "Supply Settings" lists.   Sela   or   Sela,300 (a pause each)

local MOST_AT_ONCE = 100
local LONGEST_WAIT = 3000  -- ms for the goods
local MOST_UNSEEN = 2  -- purchases of which nothing arrives

local log, complain = CaveBot.Reporters("BuySupplies")

-- How many times `each` fits into what there is.
local function times(available, each) return each > 0 and math.floor(available / each) or MOST_AT_ONCE end

-- A supply that this trader sells and that is short, and how many of it he can pay and carry. When there is none, one of
-- which he can have nothing, and what he lacks for it.
local function nextPurchase()
  local supplies, refused, lacking = Supplies.getItemsData(), nil, nil
  for _, offer in ipairs(NPC.getBuyItems()) do
    local supply = supplies[tostring(offer.id)]
    local missing = supply and Supplies.fullStock(supply) - Carried.count(offer.id) or 0
    if missing > 0 then
      local payable = times(modules.game_npctrade.getPlayerMoney(), offer.price)
      local count = math.min(missing, MOST_AT_ONCE, payable, times(freecap(), offer.weight))
      if count > 0 then return offer.id, count end
      if not refused then refused, lacking = offer.id, payable == 0 and "money" or "capacity" end
    end
  end
  return refused, 0, lacking
end

-- The purchase before this one, with how many were carried then, and how many in a row have not arrived.
local last, unseen = nil, 0

local function noteArrival()
  if not last then return end
  local arrived = Carried.count(last.id) - last.carried
  unseen = arrived > 0 and 0 or unseen + 1
  if arrived > 0 then log("bought " .. arrived .. "x " .. last.id) end
  last = nil
end

local function buySupplies(value, retries)
  if retries == 0 then last, unseen = nil, 0 end
  if retries == 0 and CaveBot.EndTrade() then return "retry" end
  local fields = CaveBot.Fields(value)
  if #fields < 1 or #fields > 2 then return complain("incorrect BuySupplies value", false) end
  local trader, pause = fields[1], tonumber(fields[2])
  if not getCreatureByName(trader) then return log("NPC not found", false) end
  if pause then
    delay(pause)
  elseif fields[2] then
    complain("incorrect delay values!")
  end
  if retries > 50 then return log("Too many tries, can't buy", false) end
  if not CaveBot.ReachNPC(trader) then return "retry" end

  if not NPC.isTrading() then
    CaveBot.OpenNpcTrade()
    CaveBot.delay((2 + retries % 3) * CaveBot.TalkDelay()) -- a second greeting may begin a slow trader's talk anew
    return "retry"
  end

  if last and Carried.count(last.id) <= last.carried and now - last.time < LONGEST_WAIT then
    CaveBot.delay(200)
    return "retry"
  end
  noteArrival()
  local id, count, lacking = nextPurchase()
  if not id then return log("bought everything, proceeding", true) end
  if count == 0 then return complain("no " .. lacking .. " is left for item " .. id .. ", proceeding", true) end
  if unseen == MOST_UNSEEN then return complain("nothing arrives. Has he room and money left?", false) end
  last = {id = id, carried = Carried.count(id), time = now}
  NPC.buy(id, count)
  -- Until the goods have come, they would still count as missing and be bought again.
  CaveBot.delay(CaveBot.Config.get("ping") + ping())
  return "retry"
end

CaveBot.Extensions.BuySupplies = {
  setup = function()
    CaveBot.registerAction("BuySupplies", "#C300FF", buySupplies)
    CaveBot.Editor.registerAction("buysupplies", "buy supplies", {
      value = "NPC name", title = "Buy Supplies", description = "NPC Name, delay(in ms, optional)",
    })
  end,
}
