-- A search field in a side window keeps the keys while it is written in, and a list there leaves them to the character.
drive.enterGame("Rowan")
assert(drive.waitFor("minimapWindow"))
modules.game_skills.close()  -- their room in the column is needed
modules.game_battle.close()

local window = assert(g_widgets.loadLayoutText([[
MiniWindow
  id: namesWindow
  height: 190
  ContentsPanel
    SearchField
      id: search
      anchors.top: parent.top
      anchors.left: parent.left
      anchors.right: parent.right
    ListView
      id: names
      height: 120
      margin-top: 4
      anchors.top: prev.bottom
      anchors.left: parent.left
      anchors.right: parent.right
]]), g_widgets.failure())
window:setup()
window:setupOnStart()
local field, list = drive.find("search"), drive.find("names")
local function narrow()
  local found = {}
  for i = 1, 1000 do
    if matchesSearch("Wasp " .. i, field:getText()) then found[#found + 1] = {name = "Wasp " .. i} end
  end
  list:setItems(found, function(row, item) row:setText(item.name) end, function(item) return item.name end)
end
field.onTextChange = narrow
narrow()

local function isHeld() return modules.game_interface.isInternalLocked() end
local function place() return g_session.getLocalPlayer():getPosition() end
local start = place()

list:setSelectedIndex(129)
drive.click(field)
drive.write("wasp 12")
drive.press("Left")
drive.pause(300)
assert(isHeld() and table.equal(place(), start))
assert(list:getCount() == 11 and list:getSelectedIndex() == 11 and list:getSelected().name == "Wasp 129")
drive.shot("search-field.png")
assert(field.clearButton:isVisible())

for _, leave in ipairs({
  function() drive.press("Escape") end,
  function() drive.press("Enter") end,
  function() drive.click("gameMapPanel") end,
  function() window:hide() end,
}) do
  drive.click(field)
  assert(isHeld())
  leave()
  drive.pause(50)
  assert(not isHeld() and drive.find("gameBottomPanel"):isFocused())
end

window:show()
drive.click(list)
local chosen = list:getSelectedIndex()
drive.press("Down")
assert(drive.waitFor(function() return not table.equal(place(), start) end))
assert(list:getSelectedIndex() == chosen)
