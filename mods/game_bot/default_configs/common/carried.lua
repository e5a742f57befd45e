-- Whether the character carries an open container. The game does not say where one is: what could be a depot or a bag
-- that stands beside him, or lie in one, does not count.

local function isWorn(id)
  for slot = InventorySlotFirst, InventorySlotLast do
    local item = getSlot(slot)
    if item and item:getId() == id then return true end
  end
end

local function isBeside(test)
  for x = -1, 1 do
    for y = -1, 1 do
      local tile = g_world.getTile({x = posx() + x, y = posy() + y, z = posz()})
      for _, item in ipairs(tile and tile:getItems() or {}) do
        if test(item) then return true end
      end
    end
  end
end

function isCarried(container)
  local name = container:getName():lower()
  if container.lootContainer or name:find("depot", 1, true) or name:find("locker", 1, true) or name:find("inbox", 1, true) then
    return false
  end
  if container:hasParent() then return not isBeside(function(item) return item:isContainer() end) end
  local id = container:getContainerItem():getId()
  return isWorn(id) and not isBeside(function(item) return item:getId() == id end)
end
