-- The window of AttackBot.lua. Its rules act at once; they are stored in the profile when it hides.

local Forms, Attacks = Ulvane.Forms, Ulvane.Attacks

local OLD_ANY_NAMES = "monster names" -- rules of former days hold it for "all"

-- What an empty form shows.
local BLANK = {category = 1, mana = 1, count = 1, minHp = 0, maxHp = 100, cooldown = 1, itemId = 0,
               creatures = "", spell = "", orMore = true}

-- Ids of controls, and the keys that they show: of a rule, and of the profile.
local NUMBER_FIELDS = {manaPercent = "mana", creatures = "count", minHp = "minHp", maxHp = "maxHp", cooldown = "cooldown"}
local SWITCHES = {IgnoreMana = "ignoreMana", Cooldown = "Cooldown", Visible = "Visible", Rotate = "Rotate",
                  PvpMode = "pvpMode", PvpSafe = "PvpSafe", BlackListSafe = "BlackListSafe", Kills = "Kills",
                  Training = "Training"}

local function describe(rule)
  local category = Attacks.categories[rule.category]
  local shape = Attacks.lists[category.list][rule.pattern].text:match(category.list == 1 and "^[^R]*" or "^[^(]*")
  return ("[%s] %d%s %s: %s, %s (%d%%-%d%%)"):format(shape:trim(), rule.count, rule.orMore and "+" or "",
    rule.monsters == true and "Any Creatures" or "Creatures", category.isRune and "rune " .. rule.itemId or rule.spell,
    category.text:match("^%S+"):lower(), rule.minHp, rule.maxHp)
end

local function wrapped(number, count) return (number - 1) % count + 1 end

-- What suits most: runes that burst into a ball or fly as far as he sees, and spells that reach some squares.
local FIRST_PATTERNS = {[Attacks.AREA_RUNE] = 3, [Attacks.TARGETED_RUNE] = 7, [Attacks.EMPOWERMENT] = 7}

local function firstPattern(category) return FIRST_PATTERNS[category] or Ulvane.isMelee() and 1 or 3 end

-- The fields in which one rule is written: `show(rule)`, and `read()`, which warns and gives nothing for half a rule.
local function createForm(ui)
  local form, category, pattern = {}, 1, 1

  local function choose(newCategory, newPattern)
    category = wrapped(newCategory, #Attacks.categories)
    local kind = Attacks.categories[category]
    pattern = wrapped(newPattern or firstPattern(category), #Attacks.lists[kind.list])
    ui.category.description:setText(kind.text)
    ui.range.description:setText(Attacks.lists[kind.list][pattern].text)
    ui.itemId:setVisible(kind.isRune == true)
    ui.spellName:setVisible(not kind.isRune)
  end

  for prefix, step in pairs({previous = -1, next = 1}) do
    ui[prefix .. "Category"].onClick = function() choose(category + step) end
    ui[prefix .. "Range"].onClick = function() choose(category, pattern + step) end
  end

  function form.show(rule)
    for id, key in pairs(NUMBER_FIELDS) do ui[id]:setValue(rule[key]) end
    ui.itemId:setItemId(rule.itemId or 0)
    ui.spellName:setText(rule.spell or "")
    ui.monsters:setText(rule.creatures ~= OLD_ANY_NAMES and rule.creatures or "")
    ui.orMore:setChecked(rule.orMore == true)
    choose(rule.category, rule.pattern)
  end

  function form.read()
    local kind, id, spell = Attacks.categories[category], ui.itemId:getItemId(), ui.spellName:getText()
    if kind.isRune and not Ulvane.isItemId(id) then return warn("[AttackBot]: please fill item ID!") end
    if not kind.isRune and spell == "" then return warn("[AttackBot]: please fill spell words!") end
    if not kind.isRune then Ulvane.checkWords("AttackBot", spell) end
    local names = ui.monsters:getText():lower()
    local isAny = names == "" or names == "*"
    local rule = {
      category = category, patternCategory = kind.list, pattern = pattern, spell = spell, itemId = kind.isRune and id or 0,
      creatures = names, monsters = isAny or names:split(","), tooltip = not isAny and names,
      orMore = ui.orMore:isChecked(), enabled = true,
    }
    for field, key in pairs(NUMBER_FIELDS) do rule[key] = ui[field]:getValue() end
    rule.description = describe(rule)
    return rule
  end

  return form
end

local function createRow(rule, list)
  local row = UI.createWidget("AttackEntry", list)
  local ui, isRune = Forms.parts(row), (rule.itemId or 0) > 0
  row:setText(rule.description)
  if rule.tooltip then row:setTooltip(rule.tooltip) end
  ui.spell:setVisible(not isRune)
  ui.id:setItemId(rule.itemId or 0)
  Forms.bindCheck(ui.enabled, rule, "enabled")
  return row
end

local function copyOf(list)
  local copy = {}
  for i, element in ipairs(list) do copy[i] = element end
  return copy
end

-- Gives {window =, rules =, loadSettings = function(profile)}.
function Ulvane.createAttackWindow(profiles)
  local editor, onHide = {rules = {}}, nil
  editor.window = Forms.window("AttackBotWindow", function() onHide() end)
  local ui = Forms.parts(editor.window)
  local form, list = createForm(ui), ui.entryList
  local showRules = Forms.twoPages(ui.settings, {ui.mainPanel, ui.shooterLabel}, {ui.settingsPanel, ui.settingsLabel})
  local updateMoveButtons = Forms.moveButtons(list, ui.up, ui.down, function() return editor.rules end)
  local opened -- the rule that is being edited in the form, and its index in the list
  local shown -- the profile whose rules are in the list
  local insert

  local function resetFields() form.show(BLANK) end

  local function putBack()
    if opened then insert(opened.rule, math.min(opened.place, #editor.rules + 1)) end
    opened = nil
  end

  local function remove(row)
    list:focusChild(nil)
    Forms.removeRow(row, editor.rules)
    updateMoveButtons()
  end

  function insert(rule, place)
    local row = createRow(rule, list)
    table.insert(editor.rules, place, rule)
    list:moveChild(row, place)
    updateMoveButtons()
    row.remove.onClick = function() remove(row) end
    Forms.onDoubleClick(row, function()
      putBack()
      opened = {rule = rule, place = list:childPosition(row)}
      form.show(rule)
      remove(row)
    end)
  end

  ui.addEntry.onClick = function()
    local rule = form.read()
    if not rule then return end
    local place = math.min(opened and opened.place or math.huge, #editor.rules + 1)
    opened = nil
    insert(rule, place)
    resetFields()
  end

  local function keepRules()
    if opened then resetFields() end
    putBack()
    if shown then shown.attackTable = copyOf(editor.rules) end
  end

  function onHide()
    keepRules()
    showRules()
    resetFields()
    profiles.save()
  end

  local function refreshAttacks(rules)
    editor.rules, opened = {}, nil
    list:destroyChildren()
    updateMoveButtons()
    for place, rule in ipairs(rules) do insert(rule, place) end
  end

  -- What is being written for a new rule stays in the form.
  function editor.loadSettings(profile)
    if shown then keepRules() else resetFields() end
    shown = profile
    refreshAttacks(profile.attackTable)
    Forms.bindText(ui.profileName, profile, "name", profiles.showName)
    for id, key in pairs(SWITCHES) do Forms.bindCheck(ui[id], profile, key) end
    for _, key in ipairs({"AntiRsRange", "KillsAmount"}) do Forms.bindValue(ui[key], profile, key) end
  end

  return editor
end
