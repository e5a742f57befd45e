-- The window of new_healer.lua: whom to heal, from when on, and by what.

local Forms = Ulvane.Forms

local VOCATIONS = {"knights", "paladins", "druids", "sorcerers", "monks"}
local GROUPS = {"friends", "party", "guild"}
local LARGEST_COUNT = 10
local NORMAL_COLOR, WARNING_COLOR, ENABLED_COLOR = "#dfdfdf", "#d9321f", "#98BF64"

local function showWarning(title, text)
  title:setColor(text and WARNING_COLOR or NORMAL_COLOR)
  title:setTooltip(text and "! WARNING ! \n" .. text or "")
end

local function warnIfNone(title, isAnyOn) showWarning(title, not isAnyOn and "No category selected!") end

-- A box of switches. Its title warns while none is on, or with what `objection` gives.
local function setUpSwitches(box, keys, conditions, objection)
  local function validate()
    local text = objection and objection()
    if text then return showWarning(box.title, text) end
    local isAnyOn = false
    for _, key in ipairs(keys) do isAnyOn = isAnyOn or conditions[key] end
    warnIfNone(box.title, isAnyOn)
  end
  for _, key in ipairs(keys) do Forms.bindCheck(box:childById(key), conditions, key, validate) end
  validate()
end

local function capitalised(text)
  local words = {}
  for word in text:gmatch("%S+") do words[#words + 1] = word:gsub("^.", string.upper) end
  return table.concat(words, " ")
end

local function setUpCustomList(ui, players)
  local function addRow(name)
    local row = UI.createWidget("HealerPlayerEntry", ui.playerList)
    row:setText("[" .. players[name] .. "%]  " .. name)
    row.remove.onClick = function()
      players[name] = nil
      row:destroy()
    end
  end
  for name in pairs(players) do addRow(name) end

  local function showForm(on)
    ui.playerName:setText("")
    ui.playerHealth:setText("1")
    ui.addPanel:setVisible(on)
    ui.listPanel:setVisible(not on)
    return true
  end
  showForm(false)
  ui.playerList.onDoubleClick = function() return showForm(true) end

  ui.addPlayer.onClick = function()
    local name, health = capitalised(ui.playerName:getText()), Forms.numberIn(ui.playerHealth)
    showForm(false)
    if not health then return warn("[Friend Healer] Please enter health percent value!") end
    if name == "" then return warn("[Friend Healer] Please enter friend name to be added!") end
    if Ulvane.namedEntry(players, name) then return warn("[Friend Healer] Player already added to custom list.") end
    players[name] = math.max(1, math.min(health, 100))
    addRow(name)
  end
end

local function addSetting(setting, box)
  local ui = Forms.parts(UI.createWidget(setting.type, box))
  if setting.type == "HealItem" then
    ui.text:setText(setting.text)
    return Forms.bindItem(ui.item, setting, "value")
  end
  local isCount = setting.text:find("Range") or setting.text:find("Mas Res")
  local function showValue() ui.text:setText(setting.text .. setting.value .. (isCount and "" or "%")) end
  if isCount then ui.scroll:setMaximum(LARGEST_COUNT) end
  Forms.bindValue(ui.scroll, setting, "value", showValue)
  showValue()
end

local function offerFormula(row, action)
  row:setTooltip("Double click to set spell formula.")
  row.onTextChange = function(_, text) action.name = text end
  Forms.onDoubleClick(row, function()
    Forms.showSoon(UI.SinglelineEditorWindow(row:getText(),
      {title = "Custom Spell", description = "Enter below formula for a custom healing spell"},
      function(text) row:setText(text) end))
  end)
end

local function setUpPriorities(box, actions)
  local function update()
    local isAnyOn = false
    for place, row in ipairs(box.list:getChildren()) do
      isAnyOn = isAnyOn or actions[place].enabled
      row:setColor(actions[place].enabled and ENABLED_COLOR or NORMAL_COLOR)
      row.up:setEnabled(place > 1)
      row.down:setEnabled(place < #actions)
    end
    warnIfNone(box.title, isAnyOn)
  end
  for _, action in ipairs(actions) do
    local row = UI.createWidget("PriorityEntry", box.list)
    row:setText(action.name)
    Forms.bindCheck(row:childById("enabled"), action, "enabled", update)
    for id, step in pairs({up = -1, down = 1}) do
      row[id].onClick = function()
        Forms.moveRow(row, actions, step)
        update()
      end
    end
    if action.custom then offerFormula(row, action) end
  end
  update()
end

function Ulvane.createHealerWindow(config)
  local window = Forms.window("FriendHealer")
  local ui = Forms.parts(window)
  setUpCustomList(ui, config.customPlayers)
  setUpSwitches(ui.vocations, VOCATIONS, config.conditions, function()
    return not storage.extras.checkPlayer and "Turn on check players in extras to use this feature!"
  end)
  setUpSwitches(ui.groups, GROUPS, config.conditions)
  for _, setting in ipairs(config.settings) do addSetting(setting, ui.settingRows) end
  setUpPriorities(ui.priority, config.priorities)
  return window
end
