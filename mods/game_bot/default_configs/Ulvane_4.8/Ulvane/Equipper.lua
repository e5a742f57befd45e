-- Changes what the character wears, by the rules whose conditions hold. For each slot the first one counts.

dofile("/Ulvane/parts/equip_conditions.lua")
dofile("/Ulvane/parts/equip_form.lua")
dofile("/Ulvane/parts/equip_window.lua")

local Forms, Bags, Equipment = Ulvane.Forms, Ulvane.Bags, Ulvane.Equipment

local EQUIPS_BY_ID_FROM = 910 -- the client's version
local PAUSE, LONGEST_WAIT = 200, 2000

local function isValid(rule)
  return type(rule) == "table" and type(rule.name) == "string" and type(rule.data) == "table" and
    Equipment.conditions[rule.mainCondition] ~= nil
end

local config = toolSettings("storage.EquipperPanel", {enabled = false, bosses = {}, rules = {}})
for i = #config.rules, 1, -1 do
  if not isValid(config.rules[i]) then table.remove(config.rules, i) end
end

setDefaultTab("HP")
Forms.toolPanel("EquipperPanel", "EQ Manager", config, Ulvane.createEquipWindow(config))

local function equipsById() return g_session.getClientVersion() >= EQUIPS_BY_ID_FROM end

function Equipment.takeOff(item)
  -- Equipping what is worn takes it off.
  if equipsById() then return g_session.equipItem(item:getId(), item:getTier()) end
  local bag = Bags.findStorage()
  if bag then Bags.moveInto(item, bag) else Carried.openBackpack() end
end

local function isAtHand(id)
  if equipsById() then return Carried.has(id) end
  return findItem(id) or Carried.bringToSight({[id] = true})
end

local function putOn(id, slot)
  if not equipsById() then return moveToSlot(id, slot) end
  g_session.equipItem(id, Carried.highestTier(id) or 0)
end

local function wornIds()
  local ids = {}
  for _, position in ipairs(Equipment.positions) do
    local item = getSlot(position.slot)
    if item then ids[item:getId()] = true end
  end
  return ids
end

local function isAmong(worn, id) return worn[id] or worn[getActiveItemId(id)] or worn[getInactiveItemId(id)] end

-- The slot in which a change was asked for, what it held, and until when that is waited for.
local awaited

local function isWaiting()
  if awaited and (now > awaited.till or getSlot(awaited.slot) ~= awaited.item) then awaited = nil end
  return awaited ~= nil
end

local function await(slot)
  awaited = {slot = slot, item = getSlot(slot), till = now + LONGEST_WAIT}
  delay(PAUSE)
end

local OTHER_HAND = {["left-hand"] = "right-hand", ["right-hand"] = "left-hand"}

local BOWS = {7, 9} -- types of weapons

-- Some weapons do, but a quiver may hang beside a bow.
local function needsBothHands(id, beside)
  local item = g_world.createItem(id)
  local kind = item and item:getThingType()
  local isBow = kind and table.contains(BOWS, kind:getWeaponType())
  return kind and kind:isTwoHanded() and not (isBow and g_world.createItem(beside):isContainer())
end

-- Whether what is in the other hand, and is to stay there, leaves no room for this item.
local function isBarred(position, id, taken)
  for _, other in ipairs(Equipment.positions) do
    local held = other.id == OTHER_HAND[position.id] and taken[other.id] and getSlot(other.slot)
    if held and (needsBothHands(id, held:getId()) or needsBothHands(held:getId(), id)) then return true end
  end
end

-- One step towards what the rule wants, but for the parts of the body that are `taken`. Gives true when there was one.
local function apply(rule, worn, taken)
  for i, position in ipairs(Equipment.positions) do
    if rule.data[i] == true and getSlot(position.slot) and not taken[position.id] then
      await(position.slot)
      Equipment.takeOff(getSlot(position.slot))
      return true
    end
  end
  for i, position in ipairs(Equipment.positions) do
    local id = rule.data[i]
    local isMissing = Ulvane.isItemId(id) and not isAmong(worn, id)
    if isMissing and not (taken[position.id] or isBarred(position, id, taken)) and isAtHand(id) then
      await(position.slot)
      putOn(id, position.slot)
      return true
    end
  end
end

EquipManager = macro(50, function()
  if not config.enabled or isWaiting() then return end
  local worn, taken = wornIds(), {}
  for _, rule in ipairs(config.rules) do
    if rule.enabled and Equipment.holds(rule) then
      if apply(rule, worn, taken) then return end
      for i, position in ipairs(Equipment.positions) do
        local wanted = rule.data[i]
        -- What he has run out of leaves its place to the next rule.
        if wanted == true or Ulvane.isItemId(wanted) and isAmong(worn, wanted) then taken[position.id] = true end
      end
    end
  end
end)
