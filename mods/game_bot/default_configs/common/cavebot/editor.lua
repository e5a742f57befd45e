-- The buttons below the route, and the dialogs that ask for a waypoint's value.

local Editor = {Actions = {}, ExampleFunctions = {}}
CaveBot.Editor = Editor

-- The character's position as a waypoint writes it.
function Editor.here() return CaveBot.positionText(pos()) end

local NUMBER = [[\s*([0-9]+)\s*]]

-- The buttons of the built-in kinds, in their order, with the parameters of their dialogs.
Editor.BuiltIn = {
  {action = "label", text = "label", value = "labelName", title = "Label", description = "Add label"},
  {action = "delay", text = "delay", value = "500", title = "Delay",
   description = "Delay next action (in milliseconds)", validation = [[^\s*[0-9]{1,10}\s*$]]},
  {action = "gotolabel", text = "go to label", value = function() return Editor.nearLabel("labelName") end,
   title = "Go to label", description = "Go on after this label"},
  {action = "goto", text = "go to", value = Editor.here, title = "Go to position",
   description = "Go to position (x,y,z), and optionally how many squares short of it will do: x,y,z,0",
   validation = "^" .. NUMBER .. "," .. NUMBER .. [[,\s*([0-9]+),?\s*([0-9]?)$]]},
  {action = "use", text = "use", value = Editor.here, title = "Use",
   description = "Use what lies at a position (x,y,z), a door only while it is shut (x,y,z,door), " ..
                 "or a carried item (its id)"},
  {action = "usewith", text = "use with", value = function() return "itemId," .. Editor.here() end, title = "Use with",
   description = "Use a carried item on a position (itemId,x,y,z)",
   validation = "^" .. NUMBER .. "," .. NUMBER .. "," .. NUMBER .. [[,\s*([0-9]+)$]]},
  {action = "say", text = "say", value = "text", title = "Say", description = "Enter the text to say"},
  {action = "function", text = "function", value = function() return (Editor.ExampleFunctions[1] or {})[2] end,
   title = "Edit bot function", multiline = true, width = 650},
}

function Editor.edit(action, value, callback)
  local params = Editor.Actions[action]
  if not params then return end
  value = value or params.value
  if type(value) == "function" then value = value() end
  UI.EditorWindow(value, {
    title = params.title, description = params.description, multiline = params.multiline, width = params.width,
    validation = params.validation, examples = params.examples,
  }, function(text) callback(action, text) end)
end

-- The row on which the buttons act. The list's focus is the walker's place, and goes on with him while he is under way.
-- Then it is the row that the player has clicked or added last, and it is marked.

local marked = nil

local function chosenRow()
  return marked and not marked:isDestroyed() and marked or CaveBot.actionList:getFocusedChild()
end

local function mark(row)
  if marked and not marked:isDestroyed() then marked:setOn(false) end
  marked = row
  if row then row:setOn(true) end
end

function Editor.choose(row)
  if CaveBot.isOff() then
    mark(nil)
    CaveBot.actionList:focusChild(row)
  elseif Editor.ui:isVisible() then
    mark(row)
  end
end

-- For a new waypoint that names a label: the last one above it, or else the route's last one.
function Editor.nearLabel(otherwise)
  local chosen, label = chosenRow(), otherwise
  for _, row in ipairs(CaveBot.actionList:getChildren()) do
    if row.action == "label" then label = row.value end
    if row == chosen and label ~= otherwise then break end
  end
  return label
end

-- When the route is switched on, or another one is in the list.
function Editor.forgetChoice() mark(nil) end

-- At the end, unless a place is given.
function Editor.add(action, value, place)
  local row = CaveBot.addAction(action, value)
  if place then CaveBot.actionList:moveChild(row, math.min(place, CaveBot.actionList:childCount())) end
  Editor.choose(row)
  CaveBot.actionList:ensureChildVisible(row)
  CaveBot.save()
end

-- Another row may be chosen by the time of the answer.
local function askForNew(action)
  local list, route = CaveBot.actionList, CaveBot.routeInList()
  local place = (list:childPosition(chosenRow()) or list:childCount()) + 1
  if place > list:childCount() then
    CaveBot.Recorder.recordPlace()
    place = list:childCount() + 1
  end
  Editor.edit(action, nil, function(_, value)
    if CaveBot.routeInList() == route then return Editor.add(action, value, place) end
    CaveBot.changeOtherRoute(route, function(records)
      table.insert(records, math.min(place, #records + 1), {action, value})
      return true
    end)
  end)
end

-- `params` are those of the kind's dialog, or a function for a button that does something else.
function Editor.registerAction(action, text, params)
  if type(text) ~= "string" then text, params = action, text end
  local isKind = type(params) ~= "function"
  action = action:lower()
  if isKind and not CaveBot.Actions[action] then
    return CaveBot.report("CaveBot editor " .. CaveBot.reportWord:lower() .. ": action " .. action .. " doesn't exist")
  end
  local button = UI.createWidget("CaveBotEditorButton", Editor.ui.buttons)
  button:setText(text)
  button.onClick = function()
    if isKind then askForNew(action) else params() end
  end
  if isKind then
    Editor.Actions[action] = params
    button:setColor(CaveBot.colorOf(action))
  end
  return button
end

local function addListButton(text, act)
  Editor.registerAction(text, function()
    local row = chosenRow()
    if row then act(row, CaveBot.actionList) end
  end)
end

local function moveBy(step)
  return function(row, list)
    local place = list:childPosition(row) + step
    if place < 1 or place > list:childCount() then return end
    list:moveChild(row, place)
    list:ensureChildVisible(row)
    CaveBot.save()
  end
end

local function remove(row, list)
  local neighbour = row:nextSibling() or row:previousSibling()
  if list:getFocusedChild() == row then list:focusChild(neighbour) end
  row:destroy()
  Editor.choose(neighbour)
  CaveBot.save()
end

local function showPosition(position)
  if position then Editor.ui.pos:setText("Position: " .. position.x .. ", " .. position.y .. ", " .. position.z) end
end

function Editor.setup()
  Editor.ui = UI.createWidget("CaveBotEditorPanel")
  addListButton("move up", moveBy(-1))
  addListButton("edit", function(row) row.onDoubleClick(row) end)
  addListButton("move down", moveBy(1))
  addListButton("remove", remove)
  for _, kind in ipairs(Editor.BuiltIn) do Editor.registerAction(kind.action, kind.text, kind) end
  Editor.Actions["function"].examples = Editor.ExampleFunctions

  Editor.ui.autoRecording.onClick = function(toggle)
    if toggle:isOn() then CaveBot.Recorder.disable() else CaveBot.Recorder.enable() end
  end
  onPlayerPositionChange(showPosition)
  showPosition(pos())
end

function Editor.show() Editor.ui:show() end

function Editor.hide()
  Editor.forgetChoice()
  Editor.ui:hide()
end
