-- Waypoint "dpwithdraw": empties a depot box into a backpack, and into those inside it.
-- Box, the backpack's name, its id, optionally the capacity that is to stay free:   1, shopping bag, 21411, 300

local DEFAULT_FREE_CAPACITY = 200

local log, complain = CaveBot.Reporters("DepotWithdraw")

local function findWindows(destinationName)
  local destination, box
  for _, container in ipairs(CaveBot.Containers()) do
    if container:getName():lower() == destinationName then
      destination = container
    elseif CaveBot.IsNamed(container, "depot box") then
      box = container
    end
  end
  return destination, box
end

local function withdrawBox(value, retries)
  if retries > 600 then return log("actions limit reached, proceeding", false) end
  delay(70)
  local fields = CaveBot.Fields(value)
  local boxNumber, backpackId = tonumber(fields[1]), tonumber(fields[3])
  if #fields > 4 or not boxNumber or not backpackId then return complain("incorrect value!", false) end

  if freecap() < (tonumber(fields[4]) or DEFAULT_FREE_CAPACITY) then
    CaveBot.CloseDepotContainers()
    return log("cap limit reached, proceeding", false)
  end
  local destination, box = findWindows(fields[2]:lower())
  if not destination then return log("container not found!", false) end

  local nextBackpack = containerIsFull(destination) and CaveBot.FindItemIn(destination, backpackId)
  if nextBackpack then
    g_session.openContainer(nextBackpack, destination)
    return "retry"
  end
  if box and box:getItemsCount() == 0 then
    g_session.closeContainer(box)
    return log("all items withdrawn", true)
  end
  if containerIsFull(destination) then return log("loot containers full!", false) end
  if not CaveBot.OpenDepotBox(boxNumber) then return "retry" end

  CaveBot.PingDelay(2)
  local item = box and box:getItems()[1]
  if item then
    statusMessage("[D_Withdraw] witdhrawing item: " .. item:getId())
    CaveBot.MoveInto(item, destination)
  end
  return "retry"
end

CaveBot.Extensions.DWithdraw = {
  setup = function()
    CaveBot.registerAction("dpwithdraw", "#002FFF", withdrawBox)
    CaveBot.Editor.registerAction("dpwithdraw", "dpwithdraw", {
      value = "1, shopping bag, 21411", title = "Loot Withdraw",
      description = "insert index, destination container name and it's ID",
    })
  end,
}
