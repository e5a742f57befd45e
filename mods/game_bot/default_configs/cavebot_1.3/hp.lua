-- The tab "HP": healing, support spells, food, and things to keep worn.

dofile("/turns.lua")
dofile("/auto_equip.lua")
-- One spell, one potion and the meals are on for a new character, so that a hunt does not kill him. Of two rows that match,
-- the one for the lower health or mana counts.
local HEALING_SPELLS = {
  {key = "healing1", default = {on = false, title = "HP%", text = "exura vita", min = 0, max = 50}},
  {key = "healing2", default = {on = true, title = "HP%", text = FirstAid.firstSpell().words, min = 0, max = 80}},
}
local HEALING_ITEMS = {
  {key = "hpitem1", need = "health", default = {on = true, title = "HP%", item = FirstAid.potion, min = 0, max = 50}},
  {key = "hpitem2", need = "health", default = {on = false, title = "HP%", item = 3160, min = 0, max = 50}},
  {key = "manaitem1", need = "mana", default = {on = false, title = "MP%", item = 268, min = 0, max = 50}},
  {key = "manaitem2", need = "mana", default = {on = false, title = "MP%", item = 3157, min = 0, max = 50}},
}
local STANDS_AFTER = 3000 -- ms since his last step
local movedAt = now
onPlayerPositionChange(function() movedAt = now end)

local SUPPORT_SPELLS = {
  {
    key = "manaShield", words = "utamo vita", label = "Mana shield spell:", macro = "mana shield", period = 20,
    isNeeded = function() return not isInPz() and not hasManaShield() and not hasNewManaShield() end,
  },
  {
    key = "hasteSpell", words = "utani hur", label = "Haste spell:", macro = "haste", period = 500,
    isNeeded = function() return now - movedAt < STANDS_AFTER and not isInPz() and not hasHaste() end,
  },
  {
    key = "antiParalyze", words = "utani hur", label = "Anti paralyze spell:", macro = "anti paralyze", period = 100,
    isNeeded = isParalyzed,
  },
}
local SHIELD, CURE = SUPPORT_SPELLS[1], SUPPORT_SPELLS[3]
local FOOD = {3582, 3577, 3585}
local FIRST_EQUIP = {on = false, title = "Auto Equip", item1 = 3052, item2 = 3089, slot = 9}
local NO_EQUIP = {on = false, title = "Auto Equip", item1 = 0, item2 = 0, slot = 0}
local EQUIP_COUNT = 4

local USE_BY_ID_FROM, SUBTYPE_ZERO_FROM = 780, 860
local NO_ITEM = 100

local version = g_session.getClientVersion()

local function settingsOf(rule) return toolSettings("storage." .. rule.key, rule.default) end

-- A bar drawn past the other leaves only the upper end.
local function isInBand(record, value)
  return value <= record.max and (record.min <= value or record.min > record.max)
end

-- The rows that match, that for the lowest health or mana first.
local function matching(records, value)
  local found = {}
  for _, record in ipairs(records) do
    if record.on == true and isInBand(record, value) then
      local place = 1
      while found[place] and found[place].max <= record.max do place = place + 1 end
      table.insert(found, place, record)
    end
  end
  return found
end

-- The target engine, where there is one, spaces spells and item uses.

-- Gives true when it has said them.
local function castSpell(words)
  if TargetBot then return TargetBot.saySpell(words) end
  say(words)
  return true
end

local function useOnSelf(id, subType)
  if TargetBot then return TargetBot.useItem(id, subType, player) end
  local kind = g_world.createItem(id)
  if not (kind and kind:isFluidContainer()) then subType = version >= SUBTYPE_ZERO_FROM and 0 or 1 end
  g_session.useInventoryItemWith(id, player, subType)
end

setDefaultTab("HP")

-- Healing

UI.Label("Healing spells")
local spells = {}
for i, spell in ipairs(HEALING_SPELLS) do
  spells[i] = settingsOf(spell)
  UI.DualScrollPanel(spells[i])
end

macro(20, function()
  for _, record in ipairs(matching(spells, hppercent())) do
    local words = FirstAid.wordsFor(tostring(record.text))
    if words and words ~= "" and Turns.isReady(words) then return castSpell(words) end
  end
end)

UI.Separator()
UI.Label("Mana & health potions/runes")
local items = {health = {}, mana = {}}
for _, supply in ipairs(HEALING_ITEMS) do
  local record = settingsOf(supply)
  table.insert(items[supply.need], record)
  UI.DualScrollItemPanel(record)
end

local function useItemFor(need, value)
  if Turns.isPlayersPotion(need) then return end
  local isNeeded, hasRule = false, {}
  for _, record in ipairs(items[need]) do
    if record.on == true then hasRule[record.item] = true end
  end
  for _, record in ipairs(matching(items[need], value)) do
    if FirstAid.has(record.item) then return useOnSelf(record.item, record.subType) end
    isNeeded = isNeeded or record.item > NO_ITEM
  end
  local potion = isNeeded and FirstAid.potionFor(need, hasRule)
  if potion then useOnSelf(potion, 0) end
end

macro(20, function()
  useItemFor("health", hppercent())
  useItemFor("mana", math.min(100, manapercent()))
end)

-- Whether a row has something left to heal him with.
addReserve(function()
  for _, record in ipairs(spells) do
    local words = record.on == true and FirstAid.wordsFor(tostring(record.text))
    if words and words ~= "" and FirstAid.mayKnow(words) and FirstAid.canPay(words) then return true end
  end
  for _, record in ipairs(items.health) do
    if record.on == true and (FirstAid.has(record.item) or FirstAid.potionFor("health")) then return true end
  end
end)

if version < USE_BY_ID_FROM then UI.Label("In old quend potions & runes work only when you have backpack with them opened") end

-- Support spells

local function wordsOf(spell) return storage[spell.key] or "" end
local function isDue(spell) return spell.switch.isOn() and spell.isNeeded() and Turns.isReady(wordsOf(spell)) end

-- The mana shield goes first. Old games do not tell when they refuse it, so the cure follows at once.
local function cureParalysis()
  if not isDue(SHIELD) then castSpell(wordsOf(CURE)) elseif castSpell(wordsOf(SHIELD)) then say(wordsOf(CURE)) end
end

UI.Separator()
for _, spell in ipairs(SUPPORT_SPELLS) do
  keepByCharacter("storage." .. spell.key)
  UI.Label(spell.label)
  UI.TextEdit(storage[spell.key] or spell.words, function(_, words) storage[spell.key] = words end)
  spell.switch = macro(spell.period, spell.macro, function()
    if not isDue(spell) or spell ~= CURE and isDue(CURE) then return end
    if spell == CURE then cureParalysis() else castSpell(wordsOf(spell)) end
  end)
end

-- Food

UI.Separator()
UI.Label("Eatable items:")
local foodGrid = UI.Container(function(_, items) storage.foodItems = items end, true)
foodGrid:setHeight(35)
if type(storage.foodItems) ~= "table" then storage.foodItems = FOOD end
foodGrid:setItems(storage.foodItems)

if storage._macros["eat food"] == nil then storage._macros["eat food"] = true end
macro(10000, "eat food", function()
  local food = Carried.nextMeal()
  if food then use(findItem(food) or food) end
end)

-- Things to keep worn

UI.Separator()
UI.Label("Auto equip")
local equips = toolSettings("storage.autoEquip")
for i = 1, EQUIP_COUNT do
  UI.TwoItemsAndSlotPanel(toolSettings("storage.autoEquip." .. i, i == 1 and FIRST_EQUIP or NO_EQUIP))
end
keepWorn(equips)
