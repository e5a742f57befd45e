-- Waypoint "depositor": stashes the loot in the depot.   no   or   yes (also from the bags inside the loot bags)

local FIRST_SUPPORTED_VERSION = 960
local AFTER_ANSWER = 100  -- ms
local SLOT_OF_STACKABLES, SLOT_OF_OTHERS = 1, 0  -- in the depot chest, where "Stashing Settings" name no box

local log, complain = CaveBot.Reporters("Depositor")

local lootIds = nil  -- read once for a job
local hasClosedLootContainers = false

local DESTINATIONS = {backTrainers = "toTrainers", backOffline = "toOfflineTraining"}

-- What the player has ordered for the next visit to the town.
function CaveBot.ObeyControlPanel()
  local flags = storage.caveBot or {}
  if flags.backStop then
    flags.backStop = false
    return CaveBot.setOff()
  end
  for flag, label in pairs(DESTINATIONS) do
    if flags[flag] then
      flags[flag] = false
      if not CaveBot.gotoLabel(label) then
        warn('CaveBot: the route has no label "' .. label .. '", so the character stays in town.')
        CaveBot.setOff()
      end
      return
    end
  end
end

local function finish(result)
  lootIds, hasClosedLootContainers = nil, false
  CaveBot.CloseDepotContainers()
  CaveBot.ObeyControlPanel()
  return result
end

-- The target engine opens them again, from the outermost one.
local function closeLootContainers()
  CaveBot.CloseAllLootContainers()
  delay(3000)
end

local function openNextBackpack()
  for _, container in ipairs(CaveBot.GetOpenedLootContainers(true)) do
    local backpack = CaveBot.FindItemIn(container, container:getContainerItem():getId())
    if backpack then
      g_session.openContainer(backpack, container)
      delay(100)
      return "retry"
    end
  end
  log("all items stashed, no backpack to open next, proceeding")
  closeLootContainers()
  return finish(true)
end

local function stash(item, count, chest)
  local slot = getStashingIndex(item:getId()) or (item:isStackable() and SLOT_OF_STACKABLES or SLOT_OF_OTHERS)
  statusMessage("[Depositer] stashing item: " .. item:getId() .. " to depot: " .. slot + 1)
  CaveBot.StashItem(item, slot, chest, count)
  -- Until it has gone, it would be moved again.
  delay(ping() + AFTER_ANSWER)
end

local function deposit(value, retries)
  if g_session.getClientVersion() < FIRST_SUPPORTED_VERSION then
    return finish(complain("unsupported Quend version, will be added in near future", false))
  end
  if retries == 0 then lootIds, hasClosedLootContainers = nil, false end
  lootIds = lootIds or CaveBot.GetLootItems()
  if not CaveBot.IsLooting() then return finish(log("no items in loot list. Wrong TargetBot Config? Proceeding", true)) end
  delay(70)

  local item, count = CaveBot.FindLootItem(lootIds)
  if value:lower() == "yes" then
    if not hasClosedLootContainers then
      hasClosedLootContainers = true
      closeLootContainers()
      return "retry"
    end
    if not item then return openNextBackpack() end
  end
  if retries == 0 and not item then
    if not Carried.openBackpack() then return finish(log("no items to stash, proceeding", true)) end
    delay(ping() + AFTER_ANSWER)
    return "retry"
  end
  if retries > 400 then return finish(log("Depositor actions limit reached, proceeding", true)) end

  if not CaveBot.ReachAndOpenDepot() then return "retry" end
  CaveBot.PingDelay(2)
  local chest = getContainerByName("Depot chest")
  if not chest then return "retry" end
  if not item then return finish(true) end
  stash(item, count, chest)
  return "retry"
end

CaveBot.Extensions.Depositor = {
  setup = function()
    local isSupported = g_session.getClientVersion() >= FIRST_SUPPORTED_VERSION
    CaveBot.registerAction("depositor", "#002FFF", deposit)
    CaveBot.Editor.registerAction("depositor", "depositor", {
      value = "no", title = "Depositor", validation = "(yes|Yes|YES|no|No|NO)",
      description = isSupported and "No - just deposit \n Yes - also reopen loot containers" or
                    "currently not supported, will be added in near future",
    })
  end,
}
