-- The window of HealBot.lua: the two rule lists and the settings of the active profile.

local Forms = Ulvane.Forms

-- The options of the choice boxes, and what a rule stores for them.
local ORIGINS = {
  {"Health Percent", "HP%"}, {"Current Health", "HP"}, {"Mana Percent", "MP%"}, {"Current Mana", "MP"},
  {"Burst Damage", "burst"},
}
local SIGNS = {{"Below", "<"}, {"Above", ">"}, {"Equal To", "="}}
local SWITCHES = {"Visible", "Cooldown", "Interval", "Conditions", "Delay", "MessageDelay"}

local function offer(box, options)
  for _, option in ipairs(options) do box:addOption(option[1], option[2]) end
end

local function clear(...)
  for _, edit in ipairs({...}) do edit:setText("") end
end

local function spellRow(rule, list)
  local row = UI.createWidget("SpellEntry", list)
  row:setText("(MP>" .. rule.cost .. ") " .. rule.origin .. rule.sign .. rule.value .. ": " .. rule.spell)
  return row
end

local function itemRow(rule, list)
  local row = UI.createWidget("ItemEntry", list)
  row:setText(rule.origin .. rule.sign .. rule.value .. ": " .. rule.item)
  row:childById("id"):setItemId(rule.item)
  return row
end

-- What both groups do alike. The ids of a group's controls begin with its kind, "spell" or "item".
local function ruleGroup(widget, kind, createRow, profiles, wake, goesAbove)
  local group, ui = {}, Forms.parts(widget)
  local list, source, condition = ui[kind .. "List"], ui[kind .. "Source"], ui[kind .. "Condition"]
  local function rules() return profiles.active[kind .. "Table"] end

  offer(source, ORIGINS)
  offer(condition, SIGNS)
  ui.MoveUp.onClick = function() Forms.moveRow(list:getFocusedChild(), rules(), -1) end
  ui.MoveDown.onClick = function() Forms.moveRow(list:getFocusedChild(), rules(), 1) end

  local function addRow(rule)
    local row = createRow(rule, list)
    Forms.bindCheck(row:childById("enabled"), rule, "enabled", wake)
    row.remove.onClick = function()
      wake()
      Forms.removeRow(row, rules())
      reindexTable(rules())
    end
    return row
  end

  function group.refresh()
    list:destroyChildren()
    for _, rule in ipairs(rules()) do addRow(rule) end
  end

  function group.add(rule)
    rule.index, rule.enabled = #rules() + 1, true
    rule.origin, rule.sign = source:getCurrentOption().data, condition:getCurrentOption().data
    local place = 1
    while rules()[place] and not goesAbove(rule, rules()[place]) do place = place + 1 end
    table.insert(rules(), place, rule)
    list:moveChild(addRow(rule), place)
    wake()
  end

  return group
end

local function addSpell(ui, spells, wake)
  local words = ui.spellFormula:getText():trim()
  local cost, value = Forms.numberIn(ui.manaCost), Forms.numberIn(ui.spellValue)
  if not cost then
    warn("HealBot: incorrect mana cost value!")
  elseif not value then
    warn("HealBot: incorrect condition value!")
  elseif words == "" then
    return wake()
  else
    Ulvane.checkWords("HealBot", words)
    spells.add({spell = words, cost = cost, value = value})
  end
  clear(ui.spellFormula, ui.spellValue, ui.manaCost)
end

local function addItem(ui, items)
  local id, value = ui.itemId:getItemId(), Forms.numberIn(ui.itemValue)
  if not value then
    warn("HealBot: incorrect trigger value!")
  elseif not Ulvane.isItemId(id) then
    return
  else
    items.add({item = id, value = value})
  end
  ui.itemId:setItemId(0)
  clear(ui.itemValue)
end

-- Gives the window, and the function that shows a profile in it. `goesAbove(new, rule)` tells where a new rule stands.
function Ulvane.createHealWindow(profiles, wake, goesAbove)
  local showRules
  local window = Forms.window("HealWindow", function()
    showRules()
    profiles.save()
  end)
  local ui = Forms.parts(window)
  showRules = Forms.twoPages(ui.settingsButton, {ui.healer}, {ui.settings})

  local spells = ruleGroup(ui.spells, "spell", spellRow, profiles, wake, goesAbove)
  local items = ruleGroup(ui.items, "item", itemRow, profiles, wake, goesAbove)
  ui.addSpell.onClick = function() addSpell(ui, spells, wake) end
  ui.addItem.onClick = function() addItem(ui, items) end
  ui.ResetSettings.onClick = function()
    Forms.showSoon(UI.ConfirmationWindow("Reset Profile", "Do you want to delete all rules and settings of this profile?",
      function() profiles.reset() end))
  end

  return window, function(profile)
    Forms.bindText(ui.Name, profile, "name", profiles.showName)
    for _, key in ipairs(SWITCHES) do Forms.bindCheck(ui[key], profile, key) end
    spells.refresh()
    items.refresh()
    wake()
  end
end
