-- Down to the rats with the battle list; then further lists, which outlast a restart.
drive.atVersions(860, 1525)
g_window.resize({width = 1280, height = 1100})  -- room for three lists
local player, world = drive.enterGame("Rowan"), drive.world()
local main = drive.find("battleWindow")
local function part(window, id) return window:descendantById(id) end
local function entryOf(id, window)
  for _, entry in ipairs(part(window or main, "battlePanel"):getChildren()) do
    if entry:getCreatureId() == id then return entry end
  end
end

if drive.restarted then
  local kept = assert(drive.find("battleWindow_1"))
  assert(kept:isVisible() and not drive.find("battleWindow_2"))
  assert(part(kept, "miniwindowTitle"):getText() == "Wounded" and kept:getParent():getId() == "gameLeftPanel")
  assert(kept:getHeight() == 22 and part(kept, "lockButton"):isOn() and part(kept, "hideNPCs"):isChecked())
  drive.click(part(kept, "minimizeButton"))
  assert(not part(kept, "filterPanel"):isVisible())
  drive.click(part(kept, "contextMenuButton"))
  assert(part(drive.menu(), "sortAscByHitPoints"):isChecked())
  drive.press("Escape")

  drive.click(part(kept, "miniwindowTitle"), "right")
  drive.choose("Clear Configurations")
  assert(part(kept, "miniwindowTitle"):getText() == "Battle List" and part(kept, "filterPanel"):isVisible())
  assert(not part(kept, "lockButton"):isOn() and not part(kept, "hideNPCs"):isChecked())
  return
end

assert(main:isVisible() and drive.find("battleButton"):isOn())
drive.press("Ctrl+B")
assert(not main:isVisible())
drive.press("Ctrl+B")

world:keepPeace()
world:moveTo("Rowan", {x = 1110, y = 1090, z = 7})
local wolf = world:addMonster("Dire Wolf", {x = 1110, y = 1092, z = 7})
drive.pause(600)
assert(entryOf(wolf))
world:moveTo("Rowan", {x = 1120, y = 1106, z = 8})
drive.pause(100)
assert(not entryOf(wolf) and drive.findText("Rat", main))

-- The mouse on an entry.
world:moveTo("Rowan", {x = 1110, y = 1090, z = 7})
drive.click(part(main, "hideNPCs"))
drive.pause(600)
drive.click(entryOf(wolf))
assert(g_session.getAttackedCreature():getId() == wolf and entryOf(wolf).isTarget)
drive.pause(600)
drive.click(entryOf(wolf))
assert(not g_session.isAttacking())
drive.click(entryOf(wolf), "Shift")
drive.holdMouse(entryOf(wolf), true)
drive.click(entryOf(wolf), "right")
drive.holdMouse(entryOf(wolf), false)
local looks = drive.requests("look")
assert(#looks == 2 and looks[2].fromBattleList and not g_session.isAttacking() and not drive.menu())
drive.click(entryOf(wolf), "right")
drive.choose("Follow")
assert(entryOf(wolf).isFollowed)

world:give("Rowan", 3174, 10)
drive.pause(50)
modules.game_interface.startUseWith(player:getInventoryItem(10))
drive.click(entryOf(wolf))
assert(drive.waitFor(function() return g_world.getCreature(wolf):getHealthPercent() < 100 end))
assert(not g_session.isAttacking(), "the click that aims also attacks")

-- Two more lists.
drive.click("leftIncreaseSidePanels")
drive.pause(300)
for _ = 1, 2 do
  drive.click(part(main, "newWindowButton"))
  drive.pause(600)
end
local first, second = drive.find("battleWindow_1"), drive.find("battleWindow_2")
drive.click(part(second, "closeButton"))
drive.drag(part(first, "miniwindowTitle"), "gameLeftPanel")
drive.click(part(first, "miniwindowTitle"), "right")
drive.choose("Edit Name")
drive.write("Wounded")
drive.shot("battle-name.png")
drive.press("Enter")
drive.click(part(first, "contextMenuButton"))
drive.shot("battle-sort.png")
drive.choose("Sort Ascending by Hit Points")
drive.pause(100)
assert(part(first, "battlePanel"):firstChild() == entryOf(wolf, first) and entryOf(wolf, first).isFollowed)
for _, id in ipairs({"hideNPCs", "toggleFilterButton", "lockButton", "minimizeButton"}) do drive.click(part(first, id)) end

-- They are his alone.
drive.logOut()
drive.enterGame("Mira")
drive.pause(600)
assert(not first:isVisible())
drive.click(part(main, "newWindowButton"))
assert(not first:isVisible())
drive.click(part(drive.find("battleWindow_2"), "closeButton"))
-- What she hides is hers: he may play at the same time.
drive.click(part(main, "hidePlayers"))
drive.logOut()
drive.enterGame("Rowan")
assert(first:isVisible() and not drive.find("battleWindow_2"))
assert(not part(main, "hidePlayers"):isChecked())
drive.restart()
