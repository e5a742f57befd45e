-- Waypoint "imbuing": uses a shrine on each of the listed items.   3276,3360   or   name
-- With "name" the items are the keys of AutoImbueTable[the character's name], which a script of your own defines.

local SHRINES = {[25060] = true, [25061] = true, [25182] = true, [25183] = true}

local currentIndex, shrine, tookOff = 1, nil, false
local hasOpenedBackpack = false
local worn = nil  -- the items by their slots, since the game was first asked to equip something

-- The equipment manager would put back on what is taken off here. Its switch is stored, and so is the note that it has
-- to be switched on again: the set may end in the middle of the job.
keepByCharacter("storage.caveBotImbuing")
local function begin()
  storage.caveBotImbuing = true
  EquipManager.setOff()
end

local function wornItems()
  local items = {}
  for slot = InventorySlotFirst, InventorySlotLast do items[slot] = getSlot(slot) end
  return items
end

local function isSame(a, b) return a and b and a:getId() == b:getId() and a:getTier() == b:getTier() end

-- The equipment manager waits for the answer: whatever is equipped twice is taken off.
local function putBackOn()
  for slot, item in pairs(worn or {}) do
    if not isSame(getSlot(slot), item) then
      g_session.equipItem(item:getId(), item:getTier())
      EquipManager.delay = now + 1000
    end
  end
end

local function finish(text, result)
  if text then warn("CaveBot[Imbuing] " .. text) end
  EquipManager.setOn()
  putBackOn()
  currentIndex, shrine, tookOff, storage.caveBotImbuing = 1, nil, false, nil
  hasOpenedBackpack, worn = false, nil
  return result
end

local function itemIds(value)
  local ids = {}
  if value == "name" then
    for id in pairs(AutoImbueTable[name()]) do table.insert(ids, tonumber(id)) end
    table.sort(ids)
    return ids
  end
  for _, field in ipairs(CaveBot.Fields(value)) do
    local id = tonumber(field)
    if id and not table.find(ids, id) then table.insert(ids, id) end
  end
  return ids
end

local function lookForShrine()
  for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
    for _, item in ipairs(tile:getItems()) do
      if SHRINES[item:getId()] then shrine = {item = item, position = tile:getPosition()} end
    end
  end
end

-- The item is in no open container. Out of a closed bag within the backpack the game can only equip it.
local function fetch(id)
  if not hasOpenedBackpack then
    hasOpenedBackpack = true
    if Carried.openBackpack() then return delay(1000) end
  end
  if tookOff then
    warn("CaveBot[Imbuing] item not found! skipping: " .. id)
    currentIndex = currentIndex + 1
  else
    worn = worn or wornItems()
    g_session.equipItem(id, Carried.highestTier(id) or 0)
    delay(1000)
  end
  tookOff = not tookOff
end

local function useShrineOn(item)
  if not CaveBot.MatchPosition(shrine.position, 1) then
    CaveBot.GoTo(shrine.position, 1)
    return delay(200)
  end
  useWith(shrine.item, item)
  currentIndex = currentIndex + 1
  warn("CaveBot[Imbuing] Using shrine on item: " .. item:getId())
  delay(4000)
end

local function imbue(value)
  if #CaveBot.Fields(value) == 0 then return finish("no items added, proceeding", false) end
  begin()
  local id = itemIds(value)[currentIndex]
  if not id then return finish("used shrine on all items, proceeding", true) end
  lookForShrine()
  if not shrine then return finish("shrine not found! proceeding", false) end

  local item = findItem(id)
  if item then
    tookOff = false
    useShrineOn(item)
  else
    fetch(id)
  end
  return "retry"
end

local function finishOnError(value)
  local works, result = pcall(imbue, value)
  if not works then finish() end
  assert(works, result)
  return result
end

local function finishWhenLeft()
  if not storage.caveBotImbuing then return end
  local row = CaveBot.isOn() and CaveBot.currentRow()
  if not row or row.action ~= "imbuing" then finish() end
end

CaveBot.Extensions.Imbuing = {
  setup = function()
    CaveBot.registerAction("imbuing", "red", finishOnError)
    CaveBot.Editor.registerAction("imbuing", "imbuing", {
      value = "name", title = "Auto Imbuing",
      description = "insert below item ids to be imbued, separated by comma\nor 'name' to load from file",
    })
    macro(500, finishWhenLeft)
  end,
}
