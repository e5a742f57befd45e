-- The window in which one creature rule is written. Its rows are `editorFields` of creature_editor.lua.

local Creature = TargetBot.Creature

-- Each kind of row shows a value and gives a function that reads it back.
local rows = {}

function rows.bar(field, value, content)
  local row = UI.createWidget("TargetBotCreatureEditorScrollBar", content.left)
  local span = field.max - field.min
  local function showValue() row.text:setText(field.title .. ": " .. row.scroll:getValue()) end
  row.scroll:setRange(field.min, field.max)
  row.scroll:setStep(span > 1000 and 100 or span > 100 and 10 or 1)
  row.scroll:setValue(tonumber(value) or Creature.defaults[field.key])
  row.scroll.onValueChange = showValue
  showValue()
  return row, function() return row.scroll:getValue() end
end

function rows.check(field, value, content)
  local row = UI.createWidget("TargetBotCreatureEditorCheckBox", content.right)
  row:setText(field.title)
  row:setOn(value and true or false)
  row.onClick = function() row:setOn(not row:isOn()) end
  return row, function() return row:isOn() end
end

function rows.text(field, value, content)
  local row = UI.createWidget("TargetBotCreatureEditorTextEdit", content.right)
  row.text:setText(field.title)
  row.textEdit:setText(tostring(value or ""))
  return row, function() return row.textEdit:getText() end
end

function rows.item(field, value, content)
  local row = UI.createWidget("TargetBotCreatureEditorItem", content.right)
  row.text:setText(field.title)
  row.item:setItemId(tonumber(value) or 0)
  return row, function() return row.item:getItemId() end
end

local function heightOf(column)
  local height = 0
  for _, row in ipairs(column:getChildren()) do height = height + row:getHeight() + row:getMarginTop() end
  return height
end

-- As high as its rows need, where the screen allows it.
local function fitHeight(window)
  local content = window.content
  local needed = math.max(heightOf(content.left), heightOf(content.right))
  local frame = window:getHeight() - content:getHeight()
  window:setHeight(math.min(frame + needed, rootWidget:getHeight() - 20))
end

-- Starts from `rule`, or from the defaults. On OK the callback gets a new rule, with what has no row here as it was.
function Creature.edit(rule, callback)
  rule = rule or {}
  local window = UI.createWindow("TargetBotCreatureEditorWindow")
  window.name:setText(rule.name or "")
  window.name:focus()

  local readers = {}
  for _, field in ipairs(Creature.editorFields) do
    local value = rule[field.key]
    if value == nil then value = Creature.defaults[field.key] end
    local row, read = rows[field.kind](field, value, window.content)
    row:setId(field.key)
    readers[field.key] = read
  end
  fitHeight(window)

  local function close() window:destroy() end
  window.cancel.onClick = close
  window.onEscape = close
  local function accept()
    local edited = table.copy(rule)
    edited.name = window.name:getText()
    if edited.name == "" then return end
    for key, read in pairs(readers) do edited[key] = read() end
    edited.regex = Creature.compile(edited.name)
    close()
    callback(edited)
  end
  window.ok.onClick = accept
  window.onEnter = accept
end
