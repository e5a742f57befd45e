-- The panel and the window of combo.lua.

local Forms = Ulvane.Forms
local config = storage.combobot

-- For each kind of control: the ids, and the settings that they show.
local CONTROLS = {
  [Forms.bindCheck] = {
    onSayToggle = "onSayEnabled", onShootToggle = "onShootEnabled", onCastToggle = "onCastEnabled",
    attackSpellToggle = "attackSpellEnabled", attackItemToggle = "attackItemEnabled",
    attackLeaderTargetToggle = "attackLeaderTargetEnabled", followLeaderToggle = "followLeaderEnabled",
  },
  [Forms.bindText] = {
    onSayLeader = "sayLeader", onShootLeader = "shootLeader", onCastLeader = "castLeader", onSayPhrase = "sayPhrase",
    attackSpell = "spell", botServerLeader = "serverLeader",
  },
  [Forms.bindSwitch] = {
    commandsToggle = "commandsEnabled", botServerToggle = "serverEnabled", Triggers = "serverTriggers",
    targetServerLeaderToggle = "serverLeaderTarget",
  },
  [Forms.bindChoice] = {attackLeaderTarget = "attack", followLeader = "follow"},
  [Forms.bindItem] = {attackItem = "item"},
}
-- The first option is what a new record's empty setting shows, and does nothing either.
local OPTIONS = {
  attackLeaderTarget = {"NOBODY", "LEADER TARGET", "SERVER LEADER TARGET", "COMMAND TARGET"},
  followLeader = {"NOBODY", "LEADER", "LEADER TARGET", "SERVER LEADER", "SERVER LEADER TARGET"},
}

local window = Forms.window("ComboWindow")
local ui = Forms.parts(window)

for id, options in pairs(OPTIONS) do
  for _, option in ipairs(options) do ui[id]:addOption(option) end
end
for bind, keys in pairs(CONTROLS) do
  for id, key in pairs(keys) do bind(ui[id], config, key) end
end
ui.partyButton.onClick = function() Ulvane.askToJoinParty() end

Forms.toolPanel("combobot", tr("ComboBot"), config, window).settings:setId("combos")
