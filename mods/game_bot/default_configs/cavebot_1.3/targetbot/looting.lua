-- How this set loots: the nearest corpse first. The work is done in looter.lua.

local habits = {triesForOpening = 10}

function habits.mayQueue(creature) return true end -- whether it goes for the body of this monster
function habits.arrange(queue) end

function habits.current(queue)
  local here, nearest, least = pos(), nil, math.huge
  for _, entry in ipairs(queue) do
    local distance = getDistanceBetween(here, entry.pos)
    if distance < least then nearest, least = entry, distance end
  end
  return nearest
end

function habits.maxDistance() return 20 end
function habits.openingWait() return 1000 end
function habits.hasRoom(container) return container:getItemsCount() < container:getCapacity() end
function habits.isWanted(item, isListed, everyItem) return isListed or everyItem end
function habits.itemsTitle(everyItem) return "Items to loot" end

TargetBot.Looting = {habits = habits}
dofile("/targetbot/looting_panel.lua")
dofile("/targetbot/looter.lua")
