-- Waypoint "withdraw": takes an item from a depot box or the inbox until the character carries so many.
-- Source, item, amount:   3,268,100   or   inbox,268,100

local log = CaveBot.Reporters("Withdraw")

local function withdraw(value, retries)
  local fields = CaveBot.Fields(value)
  if #fields ~= 3 then return log("incorrect data! skipping", false) end
  local boxNumber, id, amount = tonumber(fields[1]), tonumber(fields[2]), tonumber(fields[3])
  if not id or not amount then return log("incorrect id or amount! skipping", false) end

  local isOverLimit = retries > 100
  if isOverLimit or CaveBot.CarriedAmount(id) >= amount then
    CaveBot.CloseDepotContainers()
    return log(isOverLimit and "actions limit reached, proceeding" or "enough items, proceeding", true)
  end

  statusMessage("[Withdraw] withdrawing item: " .. id .. " x" .. amount)
  CaveBot.WithdrawItem(id, amount, boxNumber)
  CaveBot.PingDelay()
  -- Until the server has answered, what was taken would still count as missing and be taken again.
  CaveBot.delay(ping())
  return "retry"
end

CaveBot.Extensions.Withdraw = {
  setup = function()
    CaveBot.registerAction("withdraw", "#002FFF", withdraw)
    CaveBot.Editor.registerAction("withdraw", "withdraw", {
      value = "source,id,amount", title = "Withdraw Items", description = "index/inbox, item id and amount",
    })
  end,
}
