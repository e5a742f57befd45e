-- Waypoint "withdraw": takes an item from a depot box or the inbox until the character carries so many.
-- Source, item, amount:   3,268,100   or   inbox,268,100

local log = CaveBot.Reporters("Withdraw")

local function withdraw(value, retries)
  local fields = CaveBot.Fields(value)
  if #fields ~= 3 then return log("incorrect data! skipping", false) end
  local boxNumber, id, amount = tonumber(fields[1]), tonumber(fields[2]), tonumber(fields[3])
  if not id or not amount then return log("incorrect id or amount! skipping", false) end

  local function finish(text)
    CaveBot.CloseDepotContainers()
    return log(text .. ", proceeding", true)
  end
  if retries > 100 then return finish("actions limit reached") end
  if Carried.count(id) >= amount then return finish("enough items") end

  statusMessage("[Withdraw] withdrawing item: " .. id .. " x" .. amount)
  if CaveBot.WithdrawItem(id, amount, boxNumber) == false then return finish("no capacity for more") end
  CaveBot.PingDelay()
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
