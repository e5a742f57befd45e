-- All characters of a settings profile share the rules and lists of this set. What stands here is each one's own. A new
-- character begins as the set does at its very first start.

local PROFILES, EQUIP_ROWS = 5, 4

-- Which profile he uses, and what is on.
local CHOICES = {
  "HealBotConfig.currentHealBotProfile", "HealBotConfig.ConditionPanel.enabled", "AttackBotConfig.currentBotProfile",
  "SuppliesConfig.supplies.currentProfile", "storage.EquipperPanel.enabled", "storage.newHealer.enabled",
  "storage.advancedFriendHealer.enabled", "storage.combobot.enabled", "storage.pushmax.enabled",
  "storage.renameContainers.enabled", "storage.dropper.enabled", "storage.alarms.enabled",
}
for number = 1, PROFILES do
  table.insert(CHOICES, "HealBotConfig.healbot." .. number .. ".enabled")
  table.insert(CHOICES, "AttackBotConfig.AttackBot." .. number .. ".enabled")
end
for number = 1, EQUIP_ROWS do table.insert(CHOICES, "storage.autoEquip." .. number .. ".on") end
for _, place in ipairs(CHOICES) do keepByCharacter(place, true) end

-- At that start he heals himself.
local healing = HealBotConfig.healbot
if type(healing) == "table" and healing[1] and healing[1].enabled == nil then healing[1].enabled = true end

-- When an entry of a shared list gets another name, whoever has chosen it keeps it.
function Ulvane.renameChoice(place, old, new)
  local choices = storage._byCharacter[place]
  for character, choice in pairs(choices) do
    if choice == old then choices[character] = new end
  end
end

-- How far he has come.
local PROGRESS = {
  "storage.caveBotTasker", "storage.analyzers.trackedBoss", "storage.caveBotImbuing",
}
for _, place in ipairs(PROGRESS) do keepByCharacter(place, true) end
