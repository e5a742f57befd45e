-- How this set loots: by distance, as the extras say. The work is done in looter.lua.

local habits = {triesForOpening = 1, hasTwoLists = true}

function habits.mayQueue(creature) return not isInPz() end -- whether it goes for the body of this monster

-- The farthest first.
function habits.arrange(queue)
  for _, entry in ipairs(queue) do entry.dist = distanceFromPlayer(entry.pos) end
  table.sort(queue, function(a, b) return a.dist > b.dist end)
end

function habits.current(queue)
  if not storage.extras.lootLast then return queue[1] end
  habits.arrange(queue) -- he may have been led on
  return queue[#queue]
end

function habits.maxDistance() return storage.extras.looting or 40 end
function habits.openingWait() return storage.extras.lootDelay or 200 end
function habits.hasRoom(container) return container:hasPages() or not containerIsFull(container) end

-- With "every item" on, the list names the items to leave.
function habits.isWanted(item, isListed, everyItem)
  if everyItem then return not isListed end
  return isListed
end

function habits.itemsTitle(everyItem) return everyItem and "Items to ignore" or "Items to loot" end

local Looting = {habits = habits}
TargetBot.Looting = Looting
dofile("/targetbot/looting_panel.lua")
dofile("/targetbot/looter.lua")

-- For scripts of your own: the ids of both lists.
local rebuildTypes = Looting.updateItemsAndContainers
function Looting.updateItemsAndContainers()
  rebuildTypes()
  Ulvane.lootItems, Ulvane.lootConainers = Looting.settings.itemIds, Looting.settings.containerIds
end
