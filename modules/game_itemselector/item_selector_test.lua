-- An editable slot takes what is typed into the dialog, or a copy of what is dropped on it.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local kCoin, kApple = 3031, 3585

local slot = g_widgets.loadLayoutText([[
Item
  anchors.left: parent.left
  anchors.top: parent.top
  margin: 40
  virtual: true
  selectable: true
  editable: true
]], modules.game_interface.getRootPanel())
local function holds(id, count) return slot:getItemId() == id and slot:getItemCount() == count end
local function edit(id, count)
  drive.click(slot)
  drive.write(tostring(id))
  if count then
    drive.doubleClick("itemCount")
    drive.write(tostring(count))
  end
end

edit(kCoin, 25)
drive.shot("item-selector.png")
assert(holds(0, 0))
drive.click("okButton")
assert(holds(kCoin, 25) and not drive.find("itemSelector"))

edit(kApple)  -- past three ids that do not exist
drive.press("Enter")
assert(holds(kApple, 25))
edit(kCoin)
drive.press("Escape")
assert(holds(kApple, 25))
drive.click(slot)
drive.click("clearButton")
assert(holds(0, 0))
edit(65000)
drive.press("Enter")
assert(holds(0, 0))

local at = player:getPosition()
local east = {x = at.x + 1, y = at.y, z = at.z}
drive.world():place(east, {id = kCoin, count = 7})
drive.pause()
drive.drag(east, slot)
assert(holds(kCoin, 7) and #drive.requests("move") == 0)

drive.click(slot)
slot:destroy()
drive.press("Enter")
assert(not drive.find("itemSelector"))
