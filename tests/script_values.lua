-- What scripts hand to the engine comes back as it was, and what they do wrong is an error for them alone.

local tables = {
  {[1] = "a", [2] = "b", [4] = "d", [3031] = "gold"},
  {[1] = "number", ["1"] = "text", ['"1"'] = "quoted", name = "x", [-2] = false, [0.5] = "half", [2 ^ 40] = 1},
  {["7"] = "text", inner = {[0] = {[3] = "{#}"}, list = {"a", "b"}}},
}
for i, given in ipairs(tables) do
  if not drive.restarted then g_settings.setNode("kept" .. i, given) end
  assert(table.equal(g_settings.getNode("kept" .. i), given), "settings change table " .. i)
end
if not drive.restarted then drive.restart() end
drive.equal(json.decode(json.encode(tables[1])), {["1"] = "a", ["2"] = "b", ["4"] = "d", ["3031"] = "gold"})
assert(json.encode({[3] = "c", [2] = "b", [1] = "a"}) == '["a","b","c"]')
assert(json.decode('{"error": null}').error == json.null)
g_settings.set("home", {x = 32001, y = 31999, z = 7})
assert(g_settings.get("home") == "32001 31999 7")
g_settings.setNode("kept", {"a", "b"})
g_settings.mergeNode("kept", {[2] = "c", [9] = "d", ["9"] = "e"})
drive.equal(g_settings.getNode("kept"), {"a", "c", [9] = "d", ["9"] = "e"})

-- An operation that runs a handler and then fails, in a coroutine and in a loop that gets compiled.
local failures = 0
for _ = 1, 500 do
  for _ = 1, 100 do failures = failures + 0 end
  local layout = "UIWidget\n  @onSetup: local _ = 1\n"
  local edit = g_widgets.createWidget("UITextEdit")
  edit.onTextChange = function() end
  edit:setText("a")
  g_widgets.loadLayoutText(layout, edit)
  if not pcall(edit.setWidth, edit, {}) then failures = failures + 1 end
  edit:destroy()
end
assert(failures == 500)

-- A handler that raises its own signal, twice.
local edit, calls, heard = g_widgets.createWidget("UITextEdit"), 0, 0
edit.onTextChange = {function() heard = heard + 1 end, function(_, text)
  calls = calls + 1
  edit:setText(text .. "a")
  edit:setText(text .. "b")
end}
edit:setText("x")
assert(calls > 10 and calls < 200, calls)
drive.expectLog("handlers call each other without end")
local before = calls
edit:setText("y")
assert(calls == 2 * before, "the handler stays cut off")

local bar = g_widgets.createWidget("TabBar", rootWidget)
bar:setId("bar")
bar:destroy()
assert(select(2, pcall(bar.addTab, bar, "Late")):find("has been destroyed"))
assert(not pcall(function() bar.text = "Late" end))
assert(bar:isDestroyed() and bar:getId() == "bar")
bar:destroy()

-- A destroyed widget still answers for its fields, and is freed although they and its handlers hold it.
local alive = setmetatable({}, {__mode = "k"})
for _ = 1, 20 do
  local window = g_widgets.createWidget("MiniWindow", rootWidget)
  local label = g_widgets.createWidget("Label", window)
  label.onClick = function() return window end
  window.onClose = function() return window end
  window.state, label.window = {label = label}, window
  function window:describe() return label:getId() end
  window:destroy()
  assert(window.state.label.window == window and window:describe())
  window.state = nil
  assert(window.state == nil)
  alive[window] = true
end
for _ = 1, 4 do
  drive.pause(20)
  collectgarbage()
end
assert(table.size(alive) <= 1, table.size(alive) .. " destroyed windows are still there")

-- The engine calls a script's own form of an operation as the script would.
local frame, asked = g_widgets.createWidget("UIWidget", rootWidget)
function frame:setHeight(height) asked = {self, height} end
frame.setWidth = frame.setHeight
g_widgets.createWidget("UIResizeBorder", frame):setParentSize(80)
assert(asked[1] == frame and asked[2] == 80)
frame:destroy()

assert(select(2, pcall(ProtocolGame.registerExtendedOpcode, 7, "text")):find("Invalid callback.", 1, true))
