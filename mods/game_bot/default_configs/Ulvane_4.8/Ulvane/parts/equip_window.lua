-- The window of Equipper.lua: the rules in their order, the form for one of them, and the bosses.

local Forms, Equipment = Ulvane.Forms, Ulvane.Equipment

-- Gives a function that shows the rules in the bosses' place again.
local function setUpBosses(ui, bosses)
  local function addRow(name)
    local row = UI.createWidget("BossLabel", ui.bossRows)
    row:setText(name)
    row.remove.onClick = function() Forms.removeRow(row, bosses) end
  end
  for _, name in ipairs(bosses) do addRow(name) end

  ui.addBoss.onClick = function()
    local name = ui.bossName:getText()
    if name == "" then return warn("[Equipped] Please enter boss name!") end
    if Equipment.isBoss(name) then return warn("[Equipper] Boss already added!") end
    table.insert(bosses, name)
    addRow(name)
    ui.bossName:setText("")
  end

  local function showBosses(on)
    ui.bossPanel:setVisible(on)
    ui.listPanel:setVisible(not on)
    ui.bossList:setText(on and "Rule List" or "Boss List")
  end
  ui.bossList.onClick = function() showBosses(ui.listPanel:isShown()) end
  return function()
    showBosses(false)
    ui.bossName:setText("")
  end
end

local function placeOf(rules, name)
  for place, rule in ipairs(rules) do
    if rule.name == name then return place end
  end
end

function Ulvane.createEquipWindow(config)
  local reset
  local window = Forms.window("EquipWindow", function() reset() end)
  local ui, rules = Forms.parts(window), config.rules
  local form, list = Ulvane.createEquipForm(ui), ui.ruleRows
  local hideBosses = setUpBosses(ui, config.bosses)
  local updateMoveButtons = Forms.moveButtons(list, ui.up, ui.down, function() return rules end)
  local isRuleOpened = false
  local draft -- the form as it was before the pointer came to a rule

  local function explainSaving()
    local name = ui.profileName:getText()
    local replaces = placeOf(rules, name) ~= nil
    ui.add:setText(replaces and "Overwrite" or "Add Rule")
    ui.add:setTooltip((replaces and "Overwrite existing rule named: " or "Add new rule to the list: ") .. name:lower())
  end

  function reset()
    isRuleOpened, draft = false, nil
    form.clear()
    hideBosses()
    explainSaving()
  end

  local function preview(rule, isHovered)
    if isRuleOpened then return end
    if isHovered then
      draft = draft or form.draft()
      form.showItems(rule.data)
      ui.profileName:setText("")
    elseif draft then
      form.show(draft)
      draft = nil
    end
  end

  local function addRow(rule)
    local row = UI.createWidget("BotRuleRow", list)
    row:setText(rule.name)
    Forms.bindCheck(row:childById("enabled"), rule, "enabled")
    row.onHoverChange = function(_, isHovered) preview(rule, isHovered) end
    Forms.onDoubleClick(row, function()
      isRuleOpened = true
      form.show(rule)
    end)
    row.remove.onClick = function()
      list:focusChild(nil)
      Forms.removeRow(row, rules)
      updateMoveButtons()
      explainSaving()
    end
  end

  local function refresh()
    list:destroyChildren()
    for _, rule in ipairs(rules) do addRow(rule) end
    updateMoveButtons()
    reset()
  end

  ui.profileName.onTextChange = explainSaving
  ui.default.onClick = function() reset() end
  ui.add.onClick = function()
    local rule = form.read()
    if not rule then return end
    rules[placeOf(rules, rule.name) or #rules + 1] = rule
    refresh()
  end

  refresh()
  return window
end
