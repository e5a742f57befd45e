-- `Ulvane.Equipment`: what the rules of Equipper.lua are made of. Rules store places in both lists: add only at the end.

local Equipment = {}
Ulvane.Equipment = Equipment

-- `id` is that of the slot in the window.
Equipment.positions = {
  {id = "head", slot = InventorySlotHead},
  {id = "body", slot = InventorySlotBody},
  {id = "legs", slot = InventorySlotLeg},
  {id = "feet", slot = InventorySlotFeet},
  {id = "neck", slot = InventorySlotNeck},
  {id = "left-hand", slot = InventorySlotLeft},
  {id = "right-hand", slot = InventorySlotRight},
  {id = "finger", slot = InventorySlotFinger},
  {id = "ammo", slot = InventorySlotAmmo},
}

local function isTarget(name) return target() ~= nil and target():getName():lower() == name:lower() end

function Equipment.isBoss(name)
  for _, boss in ipairs(storage.EquipperPanel.bosses) do
    if boss:lower() == name:lower() then return true end
  end
  return false
end

-- The keys that have gone down without writing anything.
local held = {}
onKeyDown(function(keys) held[keys:lower()] = true end)

local function isHeld(key)
  if not g_keyboard.isKeyPressed(key) then held[key:lower()] = nil end
  return held[key:lower()] == true
end

local function plain(text, test) return {text = text, test = test} end
local function numbered(text, test) return {text = text, test = test, input = "number"} end
local function named(text, test, complaint) return {text = text, test = test, input = "string", complaint = complaint} end
local function above(text, read) return numbered(text, function(value) return read() > value end) end
local function below(text, read) return numbered(text, function(value) return read() < value end) end

Equipment.conditions = {
  plain("Item is available and not worn.", function() return true end),
  above("Monsters around is more than: ", getMonsters),
  below("Monsters around is less than: ", getMonsters),
  below("Health percent is below:", hppercent),
  above("Health percent is above:", hppercent),
  below("Mana percent is below:", manapercent),
  above("Mana percent is above:", manapercent),
  named("Target name is:", isTarget, "[Ulvane Equipper] Please fill the name of the creature."),
  named("Hotkey is being pressed:", isHeld, "[Ulvane Equipper] Please set correct hotkey."),
  plain("Player is paralyzed", function() return isParalyzed() end),
  plain("Player is in protection zone", function() return isInPz() end),
  above("Players around is more than:", getPlayers),
  below("Players around is less than:", getPlayers),
  numbered("TargetBot Danger is Above:", function(value) return TargetBot.isOn() and TargetBot.Danger() > value end),
  numbered("Blacklist player in range (sqm)", isBlackListedPlayerInRange),
  plain("Target is Boss", function() return target() and Equipment.isBoss(target():getName()) end),
  plain("Player is NOT in protection zone", function() return not isInPz() end),
  plain("CaveBot is ON, TargetBot is OFF", function() return CaveBot.isOn() and not TargetBot.isOn() end),
}

local function passes(kind, value)
  local condition = Equipment.conditions[kind]
  if not condition or condition.input and type(value) ~= condition.input then return false end
  return condition.test(value)
end

function Equipment.holds(rule)
  local first = passes(rule.mainCondition, rule.mainValue)
  if rule.relation == "and" then return first and passes(rule.optionalCondition, rule.optValue) end
  if rule.relation == "or" then return first or passes(rule.optionalCondition, rule.optValue) end
  return rule.relation == "-" and first
end
