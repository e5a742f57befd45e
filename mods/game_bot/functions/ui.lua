-- `UI`: builders that join a script's own records and callbacks to widgets. Their styles stand in ../ui.

local UI = {}
sandbox.UI = UI

local WINDOW_MARGIN = 20
local FIRST_ITEM_ID = 100  -- a slot with a lower id counts as empty

local function marked(widget)
  widget.botWidget = true
  return widget
end

local function withDefaults(params, defaults)
  params = params or {}
  for name, value in pairs(defaults) do
    if params[name] == nil then params[name] = value end
  end
  return params
end

local function tell(callback, ...)
  if callback then callback(...) end
end

-- Writing

local written  -- {edit =, text =, callback =} of the field in which the player is writing

function UI.finishWriting()
  local last = written
  written = nil
  tell(last and last.callback, last and last.edit, last and last.text)
end
sandbox.onSetEnd(UI.finishWriting)

function UI._notePress(point)
  local edit = written and written.edit
  if edit and (edit:isDestroyed() or not edit:containsPoint(point)) then UI.finishWriting() end
end

-- Calls `callback(edit, text)` for a changed text. What the player types counts once he clicks elsewhere or presses Enter
-- or a key of the set's: half a spell is none. Without a callback the field is let go of.
function UI.onWritten(edit, callback)
  if written and written.edit == edit then UI.finishWriting() end
  edit.onTextChange = callback and function(_, text)
    if written and written.edit == edit then written = nil end
    if not edit:isTyping() then return callback(edit, text) end
    UI.finishWriting()
    written = {edit = edit, text = text, callback = callback}
  end
  edit.onFocusChange = callback and function(_, isFocused)
    if not isFocused and written and written.edit == edit then UI.finishWriting() end
  end
  edit.onKeyPress = callback and function(_, key)
    if key == KeyEnter or key == KeyNumpadEnter then UI.finishWriting() end
    return false
  end
end

-- Single widgets

function UI.createWidget(style, parent)
  return marked(g_widgets.createWidget(style, parent or sandbox.panel) or error(g_widgets.failure(), 2))
end

-- Without a parent it opens where the player has left it, or else in the first column that has room. One that its style
-- hides stands in the right column.
function UI.createMiniWindow(style, parent)
  local window = marked(g_widgets.createWidget(style, parent) or error(g_widgets.failure(), 2))
  if not window.contentsPanel then UI.createWidget("BotWindowContents", window) end
  window:setup()
  if parent then return window end
  if window:isShown() then
    if window:getId() ~= "" and window:getSettings("parentId") then window:setupOnStart() end
    window:hide() -- only one that was hidden opens anew, and gets room
    window:open()
  else
    window:setParent(modules.game_interface.getRightPanel(), true)
  end
  return window
end

-- Over the map, unless its style has a place for it.
local function placeOverMap(window)
  if window:getX() ~= 0 or window:getY() ~= 0 then return end
  local map = modules.game_interface.getMapPanel()
  window:setPosition({x = map:getX() + WINDOW_MARGIN, y = map:getY() + WINDOW_MARGIN})
end

function UI.createWindow(style)
  local window = UI.createWidget(style, rootWidget)
  placeOverMap(window)
  window.onEscape = window.onEscape or function() window:hide() end  -- a script may set its own
  window:show()
  window:raise()
  if sandbox._isPlayerActing() then window:focus() end  -- one that opens by itself leaves him the keys
  return window
end

function UI.Button(text, callback, parent) return sandbox.addButton(nil, text, callback, parent) end
function UI.Label(text, parent) return sandbox.addLabel(nil, text, parent) end
function UI.Separator(parent) return sandbox.addSeparator(nil, parent) end
function UI.TextEdit(text, callback, parent) return sandbox.addTextEdit(nil, text, callback, parent) end
function UI.Config(parent) return sandbox._addPanel("BotConfig", parent) end

-- A grid of items

local ROW_HEIGHT = 32

local function isSameList(a, b)
  if #a ~= #b then return false end
  for i, item in ipairs(a) do
    if item.id ~= b[i].id or item.count ~= b[i].count then return false end
  end
  return true
end

-- An id that the present game data lacks cannot be shown. Its slot keeps it until the player puts something else there.
local function showInSlot(slot, entry)
  local id = entry and tonumber(entry.id) or 0
  local item = id > 0 and id <= 0xFFFF and g_world.createItem(id, entry.count) or nil
  slot.unknown = not item and id >= FIRST_ITEM_ID and {id = id, count = entry.count or 1} or nil
  slot:setItem(item)
  slot:setText(slot.unknown and tostring(id) or "")
end

local function entryOfSlot(slot)
  local item = slot:getItem()
  if not item then return slot.unknown and {id = slot.unknown.id, count = slot.unknown.count} end
  if item:getId() < FIRST_ITEM_ID then return nil end
  return {id = item:getId(), count = item:isStackable() and slot:getItemCount() or slot:getItemSubType()}
end

function UI.Container(callback, unique, parent, widget)
  widget = marked(widget or sandbox._addPanel("BotContainer", parent))
  local area, remembered, isFilling = widget.items, {}, false

  function widget.getItems()
    local list, seen = {}, {}
    for _, slot in ipairs(area:getChildren()) do
      local entry = entryOfSlot(slot)
      if entry and not (unique and seen[entry.id]) then
        seen[entry.id] = true
        list[#list + 1] = entry
      end
    end
    return list
  end

  local function update(slot)
    if isFilling then return end
    slot.unknown = nil
    local list = widget.getItems()
    if not isSameList(list, remembered) then
      remembered = list
      tell(callback, widget, list)
    end
    if not widget:isDestroyed() then widget.setItems(list) end
  end

  -- The slots stay, so that a dialog which edits one of them keeps it.
  function widget.setItems(first, second)
    local list = (first == widget and second or first ~= widget and first) or {}
    for i, entry in ipairs(list) do
      if type(entry) == "number" then list[i] = {id = entry, count = 1} end
    end
    local count = math.ceil(math.max(10, #list + 2) / 5) * 5
    local slots = area:getChildren()
    for i = #slots, count + 1, -1 do slots[i]:destroy() end
    isFilling = true
    for i = 1, count do
      local slot = slots[i] or g_widgets.createWidget("BotItem", area)
      slot.onItemChange = update
      showInSlot(slot, list[i])
    end
    isFilling = false
    remembered = list
    area:updateLayout()
    -- To the row of the last item: a grid of one row would show only empty slots at its very end.
    if widget.scroll then widget.scroll:setValue(math.floor(math.max(0, #list - 1) / 5) * ROW_HEIGHT) end
  end

  widget.setItems({})
  return widget
end

-- Panels that keep a record

local function bindSwitch(switch, params, changed)
  switch:setOn(params.on)
  switch.onClick = function()
    params.on = not params.on
    switch:setOn(params.on)
    changed()
  end
end

local function bindText(edit, params, field, callback)
  edit:setText(params[field])
  UI.onWritten(edit, function(_, text)
    params[field] = text
    tell(callback, edit, params)
  end)
end

-- A switch that names a range of percentages, and the two bars that set it.
local function rangePanel(style, params, callback, parent)
  local panel = sandbox._addPanel(style, parent)
  local function changed() tell(callback, panel, params) end
  local function showRange() panel.title:setText(params.min .. "% <= " .. params.title .. " <= " .. params.max .. "%") end
  bindSwitch(panel.title, params, changed)
  for field, bar in pairs({min = panel.scroll1, max = panel.scroll2}) do
    bar:setValue(params[field])
    bar.onValueChange = function(_, value)
      params[field] = value
      showRange()
      changed()
    end
  end
  showRange()
  return panel, changed
end

function UI.DualScrollPanel(params, callback, parent)
  params = withDefaults(params, {title = "title", text = "", min = 20, max = 80})
  local panel = rangePanel("DualScrollPanel", params, callback, parent)
  bindText(panel.text, params, "text", callback)
end

function UI.DualScrollItemPanel(params, callback, parent)
  params = withDefaults(params, {title = "title", item = 0, subType = 0, min = 20, max = 80})
  local panel, changed = rangePanel("DualScrollItemPanel", params, callback, parent)
  showInSlot(panel.item, {id = params.item, count = params.subType})
  panel.item.onItemChange = function(slot)
    slot:setText("")
    params.item, params.subType = slot:getItemId(), slot:getItemSubType()
    changed()
  end
end

function UI.TwoItemsAndSlotPanel(params, callback, parent)
  params = withDefaults(params, {title = "title", item1 = 0, item2 = 0, slot = 1})
  local panel = sandbox._addPanel("TwoItemsAndSlotPanel", parent)
  local function changed() tell(callback, panel, params) end
  panel.title:setText(params.title)
  bindSwitch(panel.title, params, changed)
  panel.slot:setCurrentIndex(params.slot)
  panel.slot.onOptionChange = function(box)
    params.slot = box.currentIndex
    changed()
  end
  for _, field in ipairs({"item1", "item2"}) do
    showInSlot(panel[field], {id = params[field], count = 1})
    panel[field].onItemChange = function(slot)
      slot:setText("")
      params[field] = slot:getItemId()
      changed()
    end
  end
  return panel
end

-- A row of two widgets, one of which may be no wider than `maxWidth`.
local function row(style, params, parent, left, right, limited)
  local panel = sandbox._addPanel(style, parent)
  panel.left:setText(left or "")
  panel.right:setText(right or "")
  panel:setHeight(params.height)
  panel[limited]:setMaxWidth(params.maxWidth)
  return panel
end

function UI.DualLabel(left, right, params, parent)
  if params ~= nil and type(params) ~= "table" then params, parent = nil, params end
  return row("DualLabelPanel", withDefaults(params, {height = 20, maxWidth = 88}), parent, left, right, "left")
end

function UI.LabelAndTextEdit(params, callback, parent)
  params = withDefaults(params, {left = "", right = "", height = 20, maxWidth = 88})
  local panel = row("LabelAndTextEditPanel", params, parent, params.left, params.right, "left")
  bindText(panel.right, params, "right", callback)
  return panel
end

function UI.SwitchAndButton(params, callbackSwitch, callbackButton, callback, parent)
  params = withDefaults(params, {on = false, left = "", right = "", height = 20, maxWidth = 88})
  local panel = row("SwitchAndButtonPanel", params, parent, params.left, params.right, "right")
  local function run(action)
    if action then action() else sandbox.warn("callback not set!") end
  end
  bindSwitch(panel.left, params, function()
    tell(callback, panel, params)
    run(callbackSwitch)
  end)
  panel.right.onClick = function() run(callbackButton) end
  return panel
end

-- Dialogs

function UI.EditorWindow(text, options, callback) return marked(modules.client_textedit.edit(text, options, callback)) end

local function editorOf(multiline)
  return function(text, options, callback)
    options = options or {}
    options.multiline = multiline
    return UI.EditorWindow(text, options, callback)
  end
end
UI.SinglelineEditorWindow = editorOf(false)
UI.MultilineEditorWindow = editorOf(true)

function UI.ConfirmationWindow(title, question, callback)
  local box
  local function no() box:destroy() end
  local function yes()
    box:destroy()
    tell(callback)
  end
  -- The first button is the rightmost one.
  box = sandbox.displayGeneralBox(title, question, {{text = tr("No"), callback = no}, {text = tr("Yes"), callback = yes}}, yes, no)
  return box
end
