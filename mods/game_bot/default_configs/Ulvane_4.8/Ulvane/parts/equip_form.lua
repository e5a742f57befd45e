-- The part of the equipment window in which one rule is written: nine slots, two conditions and a name.

local Forms, Equipment = Ulvane.Forms, Ulvane.Equipment

local ALONE, RELATIONS = "-", {"-", "and", "or"}
local RIGHT_BUTTON, WHEEL_UP = 2, 1

-- Slots. One that is to be emptied is checked; one that holds an item is on.

local function showInSlot(slot, value)
  slot:setItemId(type(value) == "number" and value or 0)
  slot:setChecked(value == true)
end

local function setUpSlot(slot)
  slot.onItemChange = function()
    slot:setOn(Ulvane.isItemId(slot:getItemId()))
    if slot:isOn() then slot:setChecked(false) end
  end
  slot.onMousePress = function(_, _, button)
    if button ~= RIGHT_BUTTON then return false end
    showInSlot(slot, not slot:isChecked())
    return true
  end
end

-- Conditions

local function createSelector(widget)
  local selector, ui = {widget = widget}, Forms.parts(widget)

  function selector.show(kind, value)
    local condition = Equipment.conditions[kind]
    selector.kind = kind
    ui.description:setText(condition.text)
    ui.spinbox:setVisible(condition.input == "number")
    ui.spinbox:setValue(type(value) == "number" and value or 0)
    ui.text:setVisible(condition.input == "string")
    ui.text:setText(type(value) == "string" and value or "")
  end

  -- Gives whether it is filled in, and its value.
  function selector.read()
    local condition = Equipment.conditions[selector.kind]
    if selector.kind == 1 then return true, nil end
    if condition.input ~= "string" then return true, ui.spinbox:getValue() end
    if ui.text:getText() ~= "" then return true, ui.text:getText() end
    warn(condition.complaint)
    return false
  end

  -- As it is in the field, filled in or not.
  function selector.draft()
    if Equipment.conditions[selector.kind].input == "string" then return ui.text:getText() end
    return ui.spinbox:getValue()
  end

  return selector
end

local function stepped(kind, step) return (kind + step - 1) % #Equipment.conditions + 1 end

-- The two selectors never hold the same kind: a visible one's kind is skipped, a hidden one is changed.
local function offerSteps(selector, other)
  local function go(step)
    local kind = stepped(selector.kind, step)
    if kind == other.kind then
      if other.widget:isShown() then kind = stepped(kind, step) else other.show(stepped(kind, step)) end
    end
    selector.show(kind)
    return true
  end
  local ui = Forms.parts(selector.widget)
  ui.pre.onClick = function() go(-1) end
  ui.nex.onClick = function() go(1) end
  ui.description.onMouseWheel = function(_, _, direction) return go(direction == WHEEL_UP and 1 or -1) end
end

function Ulvane.createEquipForm(ui)
  local form = {}
  local main, second = createSelector(ui.condition), createSelector(ui.optionalCondition)
  offerSteps(main, second)
  offerSteps(second, main)
  for _, position in ipairs(Equipment.positions) do setUpSlot(ui[position.id]) end

  local function relation() return ui.useSecondCondition:getCurrentOption().text end
  local function showSecond() second.widget:setVisible(relation() ~= ALONE) end
  for _, text in ipairs(RELATIONS) do ui.useSecondCondition:addOption(text) end
  ui.useSecondCondition.onOptionChange = showSecond

  ui.cloneEq.onClick = function()
    for _, position in ipairs(Equipment.positions) do
      local worn = getSlot(position.slot)
      showInSlot(ui[position.id], worn and worn:getId())
    end
  end

  function form.showItems(data)
    for i, position in ipairs(Equipment.positions) do showInSlot(ui[position.id], data[i]) end
  end

  function form.show(rule)
    form.showItems(rule.data)
    main.show(rule.mainCondition, rule.mainValue)
    second.show(Equipment.conditions[rule.optionalCondition] and rule.optionalCondition or 2, rule.optValue)
    ui.useSecondCondition:setCurrentOption(rule.relation)
    showSecond()
    ui.profileName:setText(rule.name)
  end

  function form.clear() form.show({name = "", data = {}, mainCondition = 1, optionalCondition = 2, relation = ALONE}) end

  -- What `form.show` brings back, also half a rule.
  function form.draft()
    local rule = {name = ui.profileName:getText(), data = {}, enabled = true, relation = relation(),
                  mainCondition = main.kind, mainValue = main.draft(), optionalCondition = second.kind,
                  optValue = second.draft()}
    for i, position in ipairs(Equipment.positions) do
      rule.data[i] = ui[position.id]:isChecked() or getInactiveItemId(ui[position.id]:getItemId())
    end
    return rule
  end

  -- Warns and gives nothing while something is missing.
  function form.read()
    local rule = form.draft()
    if rule.name == "" then return warn("Please fill profile name!") end
    rule.mainValue, rule.optValue = nil, nil
    local isFilled
    isFilled, rule.mainValue = main.read()
    if isFilled and rule.relation ~= ALONE then isFilled, rule.optValue = second.read() end
    return isFilled and rule or nil
  end

  return form
end
