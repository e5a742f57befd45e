-- Waypoint "inwithdraw": takes an item from the inbox until the character carries so many.   268,100

local log, complain = CaveBot.Reporters("InboxWithdraw")

local function withdrawFromInbox(value, retries)
  local fields = CaveBot.Fields(value)
  local id, amount = tonumber(fields[1]), tonumber(fields[2])
  if #fields ~= 2 or not id or not amount then return complain("incorrect withdraw value", false) end
  local missing = amount - Carried.count(id)
  if missing <= 0 then
    CaveBot.CloseDepotContainers()  -- the next row looks from the first page on
    return log("enough items, proceeding", true)
  end
  if retries > 400 then return log("actions limit reached, proceeding", true) end

  local inbox = getContainerByName("your inbox")
  delay(100)
  if not inbox then
    CaveBot.ReachAndOpenInbox()
    return "retry"
  end

  local item, isTurning = CaveBot.FindItemIn(inbox, id)
  if isTurning then return "retry" end
  local destination, isOpening = CaveBot.FindDestination()
  if isOpening then return "retry" end
  if not item or not destination then g_session.closeContainer(inbox) end
  if not item then return complain("not enough items in inbox container, proceeding", true) end
  if not destination then return log("couldn't find proper destination container, skipping", false) end
  CaveBot.PingDelay(2)
  if CaveBot.TakeInto(item, destination, missing) == false then return log("no capacity for more, proceeding", true) end
  return "retry"
end

CaveBot.Extensions.InWithdraw = {
  setup = function()
    CaveBot.registerAction("inwithdraw", "#002FFF", withdrawFromInbox)
    CaveBot.Editor.registerAction("inwithdraw", "in withdraw", {
      value = "id,amount", title = "Withdraw Items", description = "insert item id and amount",
    })
  end,
}
