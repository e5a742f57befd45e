-- Bags in a player's hands: opening, sorting, moving things while sorted, locking, and the purse's pages.
local version = drive.atVersions(860, 1525)
drive.enterGame("Rowan")
drive.look()
local GOLD, APPLE, BAG, SHOVEL = 3031, 3585, 2853, 3457

local function worn(id) return drive.find("onPanel"):childById(id).item end
local function use(widget) drive.click(widget, "Ctrl") end
local function choose(window, text)
  drive.click(window.contextMenuButton)
  drive.choose(text)
  drive.pause(60)
end
local function slotWith(window, id)
  for _, slot in ipairs(window.contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end

use(worn("backpack"))
local window = drive.find("container0")
local slots = window.contentsPanel
assert(window.miniwindowTitle:getText() == "Backpack" and not window.upButton:isVisible())
assert(g_session.getContainer(0).window == window and g_session.getContainer(0).itemsPanel == slots)

if drive.restarted then
  assert(slots.item0:getItemId() == BAG, "the order is kept")
  assert(window:getParent():getId() == "gameLeftPanel", "the column that he has chosen is kept")
  return
end

-- A bag in its place, and up again
drive.click(slotWith(window, BAG), "right")
drive.choose("Open")
assert(drive.find("container0") == window and window.miniwindowTitle:getText() == "Bag")
drive.click(window.upButton)
assert(window.miniwindowTitle:getText() == "Backpack")
window:setHeight(142)

-- Sorting
drive.click(window.contextMenuButton)
assert(not drive.menu().sortAscByName:isEnabled(), "nothing is sorted in manual mode")
drive.choose("Leave items as they lie")
choose(window, "Sort by name, A to Z")
assert(slots.item0:getItemId() == BAG)
choose(window, "Sort by stack size, largest first")
assert(slots.item0:getItemId() == GOLD)
choose(window, "Containers first")
assert(slots.item0:getItemId() == BAG and slots.item1:getItemId() == GOLD)
assert(#drive.requests("move") == 0)

-- Hands reach what is shown, not what lies in the slot of that number
drive.look()
use(slotWith(window, APPLE))
assert(slotWith(window, APPLE):getItemCount() == 9)
drive.drag(slotWith(window, SHOVEL), slots.item0)
assert(not slotWith(window, SHOVEL) and slots.item0:getItemId() == BAG)

-- What is dropped beside the slots goes into the container too
local sword = worn("sword"):getItemId()
drive.drag(worn("sword"), {x = slots.item8:getX() - 4, y = slots.item8:getY() + 16})
assert(slotWith(window, sword) and worn("sword"):getItemId() == 0)

-- Only its frame moves the window, and not while it is locked
local column, away = window:getParent(), {x = 300, y = 200}
drive.drag({x = slots.item8:getX() - 2, y = slots.item8:getY() + 16}, away)
assert(window:getParent() == column)
drive.click(window.lockButton)
drive.click(window.miniwindowTitle)
drive.pause(1000) -- no double click
drive.drag(window.miniwindowTitle, away)
assert(window:getParent() == column)
drive.click(window.lockButton)
drive.drag(window.miniwindowTitle, away)
assert(window:getParent() ~= column)

if version == 1525 then
  drive.click("purseButton")
  local purse = drive.find("container1")
  local label = purse.pagePanel.pageLabel
  choose(purse, "Sort by expiry, latest first")
  local longest = purse.contentsPanel.item0
  assert(longest:getItemId() == 3050 and longest:isDurationShown())
  choose(purse, "Sort by weight, heaviest first")
  assert(purse.contentsPanel.item0.tier:isVisible())
  drive.shot("containers.png")

  -- The next page moves up, and the window stays as high as it was
  purse:setHeight(129)
  drive.drag(purse.contentsPanel.item0, slots.item9)
  assert(purse.contentsPanel.item29:getItemId() > 0 and purse:getHeight() == 129)
  drive.click(purse.pagePanel.nextPageButton)
  assert(label:getText() == "Page 2 of 2" and purse:getHeight() == 129)
  drive.look()
  local taken = purse.contentsPanel.item1:getItemId()
  drive.drag(purse.contentsPanel.item1, slots.item10)
  assert(slotWith(window, taken))
  drive.click(purse.minimizeButton)
  assert(not label:isVisible())
  drive.click(purse.minimizeButton)
  assert(label:isVisible())
end

if version == 1525 then
  -- A bag on the floor is emptied into the worn one, also if they are of one kind
  local BACKPACK, at = worn("backpack"):getItemId(), g_session.getLocalPlayer():getPosition()
  local floor = {x = at.x, y = at.y + 1, z = at.z}
  drive.world():give("Rowan", BACKPACK)
  drive.pause(0)
  drive.drag(slotWith(window, BACKPACK), floor)
  drive.pause(300)
  use(floor)
  local onFloor = drive.find("container2")
  drive.drag(slotWith(window, sword), onFloor.contentsPanel.item3)
  drive.pause(300)
  assert(slotWith(onFloor, sword))
  choose(onFloor, "Move contents into my bags")
  drive.pause(300)
  assert(slotWith(window, sword) and not slotWith(onFloor, sword))

  -- Coins have a bag in there, which other things push along
  drive.send("onQuickLootContainers", {fallback = false, containers = {{category = 30, obtainerId = BAG, lootId = 0}}})
  drive.drag(slotWith(window, GOLD), onFloor.contentsPanel.item3)
  drive.press("Enter")
  drive.pause(300)
  drive.drag(slotWith(window, sword), onFloor.contentsPanel.item3)
  drive.pause(300)
  assert(slotWith(onFloor, GOLD))
  choose(onFloor, "Move contents into my bags")
  drive.pause(800)
  assert(slotWith(window, sword) and not slotWith(window, GOLD) and not slotWith(onFloor, GOLD))
end

drive.click(window.closeButton)
assert(not drive.find("container0") and not g_session.getContainer(0))
drive.click("leftIncreaseSidePanels")
drive.pause(300)
drive.click("gameSelectLeftColumn")
drive.restart()
