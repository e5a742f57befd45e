-- `Ulvane.Forms` joins the widgets of the tools to the records in which the tools keep their settings.

local Forms = {}
Ulvane.Forms = Forms

-- Gives the record, or a new one, with the defaults in place of what it lacks or holds as another kind of value.
function Forms.withDefaults(record, defaults)
  if type(record) ~= "table" then record = {} end
  for key, default in pairs(defaults) do
    if type(record[key]) ~= type(default) then record[key] = default end
  end
  return record
end

-- The widgets within a widget by their ids, at any depth. Unlike `row.enabled`, this never means a property.
function Forms.parts(widget)
  return setmetatable({}, {__index = function(found, id)
    found[id] = widget:descendantById(id) or false
    return found[id]
  end})
end

-- Windows

-- A hidden window that its close button and Escape hide again. `onHide` also runs when the set ends while the window is
-- open, so that a lost connection loses no rules.
function Forms.window(style, onHide)
  local window = UI.createWidget(style, rootWidget)
  window:hide()
  window.onEscape = function() window:hide() end
  window.closeButton.onClick = window.onEscape
  window.onVisibilityChange = function(_, visible)
    if visible then return end
    UI.finishWriting()
    if onHide then onHide() end
  end
  if onHide then onSetEnd(function() window:hide() end) end
  return window
end

function Forms.show(window)
  window:show()
  window:raise()
  window:focus()
end

-- Shows a dialog a moment later, since the click that opened it may still raise the window behind it.
function Forms.showSoon(dialog)
  schedule(50, function()
    if not dialog:isDestroyed() then Forms.show(dialog) end
  end)
end

-- An empty popup menu, which closes with the game and with the set.
function Forms.menu()
  local menu = g_widgets.createWidget("PopupMenu")
  menu.botWidget = true
  menu:setGameMenu(true)
  return menu
end

-- A button that swaps a window's rules and its settings. Gives a function that shows the rules again.
function Forms.twoPages(button, rulesPage, settingsPage)
  local function turn(toSettings)
    for _, widget in ipairs(rulesPage) do widget:setVisible(not toSettings) end
    for _, widget in ipairs(settingsPage) do widget:setVisible(toSettings) end
    button:setText(toSettings and "Back" or "Settings")
  end
  button.onClick = function() turn(rulesPage[1]:isShown()) end
  turn(false)
  return function() turn(false) end
end

-- Controls. `Forms.bindText(edit, record, key, changed)` shows `record[key]`, stores each change there and then calls
-- `changed(value)`, if given. Binding a control again lets go of its former record.

local function binding(hear, show, read)
  return function(widget, record, key, changed)
    hear(widget, nil)
    show(widget, record[key])
    hear(widget, function()
      record[key] = read(widget)
      if changed then changed(record[key]) end
    end)
  end
end

local function signal(name) return function(widget, handler) widget[name] = handler end end

-- The number in a text field, if it holds one that can be stored: files know no infinity.
function Forms.numberIn(edit)
  local number = tonumber(edit:getText())
  return number and math.abs(number) < math.huge and number or nil
end

local function showText(edit, value) edit:setText(tostring(value or "")) end

Forms.bindText = binding(UI.onWritten, showText, function(edit) return edit:getText() end)
Forms.bindNumber = binding(UI.onWritten, showText, Forms.numberIn)
Forms.bindCheck = binding(signal("onCheckChange"), function(box, on) box:setChecked(on == true) end,
  function(box) return box:isChecked() end)
Forms.bindValue = binding(signal("onValueChange"), function(bar, value) bar:setValue(tonumber(value) or 0) end,
  function(bar) return bar:getValue() end)
Forms.bindItem = binding(signal("onItemChange"), function(box, id) box:setItemId(tonumber(id) or 0) end,
  function(box) return box:getItemId() end)
Forms.bindChoice = binding(signal("onOptionChange"), function(box, text) box:setCurrentOption(text) end,
  function(box) return box:getCurrentOption().text end)

function Forms.bindSwitch(switch, record, key, changed)
  switch:setOn(record[key] == true)
  switch.onClick = function()
    record[key] = not record[key]
    switch:setOn(record[key])
    if changed then changed(record[key]) end
  end
end

-- A grid of items without duplicates, in the current tab or in `parent`.
function Forms.itemList(record, key, parent)
  local grid = UI.Container(function(_, items) record[key] = items end, true, parent)
  grid:setItems(record[key])
  return grid
end

-- A row in the current tab: the switch of `record.enabled`, and a button "Setup" for the window.
function Forms.toolPanel(id, title, record, window, switched)
  local panel = UI.createWidget("BotToolPanel")
  panel:setId(id)
  panel.title:setText(title)
  Forms.bindSwitch(panel.title, record, "enabled", switched)
  panel.settings.onClick = function() Forms.show(window) end
  return panel
end

-- Lists whose rows stand for the records of a table, in its order

-- Swaps a row and its record with the one above (step -1) or below (step 1), where there is one.
function Forms.moveRow(row, records, step)
  if not row then return end
  local list = row:getParent()
  local from = list:childPosition(row)
  local to = from + step
  if not records[to] then return end
  records[from], records[to] = records[to], records[from]
  list:moveChild(row, to)
  list:updateLayout()
  list:ensureChildVisible(row)
end

-- Two quick clicks on a box or a button in the row are no double click on it.
function Forms.onDoubleClick(row, action)
  row.onDoubleClick = function(_, point)
    for _, part in ipairs(row:getChildren()) do
      if not part.phantom and part:containsPoint(point) then return false end
    end
    action()
    return true
  end
end

function Forms.removeRow(row, records)
  table.remove(records, row:getParent():childPosition(row))
  row:destroy()
end

-- Two buttons that move the focused row and are off where it cannot go. Gives a function that looks at them again.
function Forms.moveButtons(list, up, down, getRecords)
  local function update()
    local row = list:getFocusedChild()
    local place = row and list:childPosition(row)
    up:setEnabled(row ~= nil and place > 1)
    down:setEnabled(row ~= nil and place < list:childCount())
  end
  for button, step in pairs({[up] = -1, [down] = 1}) do
    button.onClick = function()
      Forms.moveRow(list:getFocusedChild(), getRecords(), step)
      update()
    end
  end
  list.onChildFocusChange = update
  update()
  return update
end
