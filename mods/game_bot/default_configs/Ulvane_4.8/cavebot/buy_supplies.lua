-- Waypoint "buysupplies": buys each item of "Supply Settings" up to its maximum.   Sela   or   Sela,300 (a pause each)

local MOST_AT_ONCE = 100

local log, complain = CaveBot.Reporters("BuySupplies")

-- A supply that this trader sells and that is short, and how many are missing.
local function nextPurchase()
  local supplies = Supplies.getItemsData()
  for _, offer in ipairs(NPC.getBuyItems()) do
    local supply = supplies[tostring(offer.id)]
    local missing = supply and supply.max - player:getItemsCount(offer.id) or 0
    if missing > 0 then return offer.id, missing end
  end
end

local function buySupplies(value, retries)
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
    CaveBot.delay(2 * CaveBot.TalkDelay())
    return "retry"
  end

  local id, missing = nextPurchase()
  if not id then return log("bought everything, proceeding", true) end
  local count = math.min(missing, MOST_AT_ONCE)
  NPC.buy(id, count)
  -- Until the goods have come, they would still count as missing and be bought again.
  CaveBot.delay(CaveBot.Config.get("ping") + ping())
  return log("bought " .. count .. "x " .. id, "retry")
end

CaveBot.Extensions.BuySupplies = {
  setup = function()
    CaveBot.registerAction("BuySupplies", "#C300FF", buySupplies)
    CaveBot.Editor.registerAction("buysupplies", "buy supplies", {
      value = "NPC name", title = "Buy Supplies", description = "NPC Name, delay(in ms, optional)",
    })
  end,
}
