-- Waypoint "depositor": stashes the loot in the depot.   no   or   yes (also from the bags inside the loot bags)

local FIRST_SUPPORTED_VERSION = 960
local AFTER_ANSWER = 100  -- ms
local SLOT_OF_STACKABLES, SLOT_OF_OTHERS = 1, 0  -- in the depot chest, where "Stashing Settings" name no box
local MOST_TRIES = 5  -- for a kind of item of which nothing goes into its box

local log, complain = CaveBot.Reporters("Depositor")

local job  -- what is remembered from the waypoint's first run to its last

local function kindOf(container) return container:getContainerItem():getId() end

-- Not the inner bags that the player has opened: what he uses may lie there.
local function mayClose(container)
  return container.isOpenForLoot or job.isThorough and not container:hasParent()
end

-- True when there was one to close.
local function closeLootBags()
  local hasClosed = false
  for _, container in ipairs(CaveBot.GetOpenedLootContainers(true)) do
    if mayClose(container) then
      g_session.closeContainer(container)
      hasClosed = true
    end
  end
  return hasClosed
end

-- What is withdrawn next would go into the loot bags.
local function finish(result)
  closeLootBags()
  CaveBot.CloseDepotContainers()
  CaveBot.ObeyControlPanel()
  return result
end

local function awaitAnswer()
  delay(ping() + AFTER_ANSWER)
  return "retry"
end

local function unopenedBagIn(container, isForLoot)
  for _, item in ipairs(container:getItems()) do
    if isForLoot[item:getId()] and item.openedFor ~= job then return item end
  end
end

-- When no loot is left in sight. With "no" it opens one bag of each kind of which none is open, and with "yes" all of
-- them, each in place of one that is done.
local function openNextBag()
  local open, isForLoot = CaveBot.GetOpenedLootContainers(true), Ulvane.Bags.idSet(CaveBot.GetLootContainers())
  if (job.isThorough or not open[1]) and not job.hasOpenedBackpack then
    job.hasOpenedBackpack = true
    if Carried.openBackpack() then return true end
  end
  if not job.isThorough then
    for _, container in ipairs(open) do isForLoot[kindOf(container)] = nil end
  end
  local bag, done
  for _, container in ipairs(CaveBot.ContainersOutsideDepot()) do
    local inside = unopenedBagIn(container, isForLoot)
    bag = bag or inside
    if not inside and isForLoot[kindOf(container)] and mayClose(container) then done = container end
  end
  if not bag then return false end
  bag.openedFor = job
  if done then g_session.closeContainer(done) end
  TargetBot.Looting.openBag(bag)
  return true
end

local function finishWithoutLoot()
  if job.isThorough and table.size(job.passedOver) == 0 then
    log("all items stashed, no backpack to open next, proceeding")
  elseif not job.lastId then
    log("no items to stash, proceeding")
  end
  return finish(true)
end

-- Whether the tries before this one have moved nothing of this kind.
local function isRefused(item)
  local id = item:getId()
  local carried = player:getInventoryCount(id, item:getTier())
  local isSame = job.lastId == id and job.carried == carried
  job.lastId, job.carried, job.tries = id, carried, isSame and job.tries + 1 or 0
  return job.tries == MOST_TRIES
end

local function stash(item, count, chest)
  local id = item:getId()
  local slot = getStashingIndex(id) or (item:isStackable() and SLOT_OF_STACKABLES or SLOT_OF_OTHERS)
  if isRefused(item) then
    job.passedOver[id] = true
    return complain("depot " .. slot + 1 .. " does not take item " .. id .. ". Is it full? Proceeding", "retry")
  end
  statusMessage("[Depositer] stashing item: " .. id .. " to depot: " .. slot + 1)
  CaveBot.StashItem(item, slot, chest, count)
  return awaitAnswer()  -- until it has gone, it would be moved again
end

local function deposit(value, retries)
  if retries == 0 then job = {isThorough = value:lower() == "yes", passedOver = {}} end
  if g_session.getClientVersion() < FIRST_SUPPORTED_VERSION then
    return finish(complain("unsupported Quend version, will be added in near future", false))
  end
  if not CaveBot.IsLooting() then return finish(log("no items in loot list. Wrong TargetBot Config? Proceeding", true)) end
  if retries > 400 then return finish(log("Depositor actions limit reached, proceeding", true)) end

  -- The hunt may have come to an inner bag. "yes" begins with the outermost.
  job.hasBegun = job.hasBegun or not job.isThorough or not closeLootBags()
  if not job.hasBegun then return awaitAnswer() end

  delay(70)
  local item, count = CaveBot.FindLootItem(job.passedOver)
  if not item then return openNextBag() and awaitAnswer() or finishWithoutLoot() end
  if not CaveBot.ReachAndOpenDepot() then return "retry" end
  CaveBot.PingDelay(2)
  local chest = getContainerByName("Depot chest")
  return chest and stash(item, count, chest) or "retry"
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
