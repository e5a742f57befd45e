-- "Auto equip" keeps worn what its rows name.

dofile("/carried.lua")

local PAUSE = 1000

-- Items that have another id while they are worn.
local WORN_IDS = {
  [3049] = 3086, [3050] = 3087, [3051] = 3088, [3052] = 3089, [3053] = 3090, [3091] = 3094, [3092] = 3095,
  [3093] = 3096, [3097] = 3099, [3098] = 3100, [16114] = 16264, [23531] = 23532, [23533] = 23534, [23544] = 23528,
  [23529] = 23530, [30343] = 30342, [30344] = 30345, [30403] = 30402, [31621] = 31616, [32621] = 32635,
}
local STAYS_WORN = 23528 -- has no way back to its unworn id

local unwornIds = {}
for unworn, worn in pairs(WORN_IDS) do
  if worn ~= STAYS_WORN then unwornIds[worn] = unworn end
end

function getActiveItemId(id) return id and (WORN_IDS[id] or id) or false end
function getInactiveItemId(id) return id and (unwornIds[id] or id) or false end

local function find(ids)
  for _, container in pairs(getContainers()) do
    for _, item in ipairs(container:getItems()) do
      if ids[getInactiveItemId(item:getId())] then return item end
    end
  end
end

-- Of two rows for one slot, the first counts whose item he has. Where `isTaken(slot)`, another tool decides.
function keepWorn(rows, isTaken)
  macro(250, function()
    local isFilled = {}
    for _, row in ipairs(rows) do
      local slot = math.max(InventorySlotFirst, row.slot) -- until one is chosen, the box shows the first
      if row.on and not isFilled[slot] and not (isTaken and isTaken(slot)) then
        local ids = {[getInactiveItemId(row.item1)] = true, [getInactiveItemId(row.item2)] = true}
        local worn, item = getSlot(slot), find(ids)
        if worn and ids[getInactiveItemId(worn:getId())] then
          isFilled[slot] = true
        elseif item then
          moveToSlot(item, slot)
          return delay(PAUSE)
        else
          Carried.bringToSight(ids)
        end
      end
    end
  end)
end
