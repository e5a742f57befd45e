-- The player dresses his character, and another one sees it.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local isNew = drive.version == 1525

local function window() return drive.find("outfitWindow") end
local function row(id) return window().appearance.settings[id] end
local function figure() return window().preview.panel.creature end
local function entry(id) return window().selectionList:descendantById(tostring(id)) end
local function open()
  drive.click(player:getPosition(), "right")
  drive.choose(isNew and "Customise Character" or "Set Outfit")
  assert(window())
end
local function choose(rowId, id)
  drive.click(row(rowId))
  drive.click(entry(id))
end
local function idsOf(list)
  local ids = {}
  for _, worn in ipairs(list) do ids[#ids + 1] = worn:getId() end
  table.sort(ids)
  return table.concat(ids, " ")
end

if drive.restarted then
  assert(player:getOutfit().type == 129 and player:getOutfit().body == 94)
  open()
  assert(not window().preview.options.showFloor.check:isChecked())
  assert(#window().presetsList:getChildren() == 1 and not window().presetsList:getFocusedChild())
  drive.clickText("Sunday", window())
  assert(figure():getOutfit().type == 128 and drive.find("colorBox5"):isChecked() and row("preset").name:getText() == "Sunday")
  drive.click("colorBox20")
  drive.clickText("Sunday", window().presetsList)
  assert(drive.find("colorBox5"):isChecked())
  drive.click("presetRename")
  drive.write("Festival")
  if isNew then drive.click(window().configure.mount) end
  drive.click("okButton")
  assert(player:getOutfit().type == 128)

  -- The next opening shows what is worn; a name that is not changed stays, and "Cancel" brings a deleted preset back.
  open()
  choose("outfit", 129)
  drive.click("okButton")
  open()
  assert(figure():getOutfit().type == 129 and not drive.find("presetDelete"):isEnabled())
  drive.clickText("Festival", window().presetsList)
  assert(not window().configure.mount.check:isChecked(), "a preset changes only by \"Save\"")
  drive.click("presetRename")
  drive.press("Enter")
  assert(window().presetsList["1"].title:getText() == "Festival")
  drive.click("presetDelete")
  drive.click("cancelButton")
  open()
  assert(window().presetsList["1"].title:getText() == "Festival")
  drive.click("cancelButton")
  drive.logOut()
  player = drive.enterGame("Mira")
  open()
  assert(#window().presetsList:getChildren() == 0)
  return
end

-- Cancel changes nothing
open()
assert(row("outfit").name:getText() == "Knight" and row("mount"):isVisible() == isNew and row("wings"):isVisible() == isNew)
choose("outfit", 129)
drive.press("Escape")
assert(not window() and player:getOutfit().type == 131)

-- What the store sells can be looked at
open()
choose("outfit", 132)
assert(entry(132):isOn() and not drive.find("okButton"):isEnabled())
drive.press("Enter")
drive.press("Escape")
assert(not window() and player:getOutfit().type == 131)

-- The floor moves against the way of the figure
open()
for _, way in ipairs({{0, -1}, {1, 0}, {0, 1}, {-1, 0}}) do
  local floor = window().preview.panel.floor
  local before = floor:getPosition()
  drive.pause(50)
  assert(floor:getPosition().x - before.x == 8 * way[1] and floor:getPosition().y - before.y == 8 * way[2])
  drive.click("rotateRight")
end
drive.click(window().preview.options.showFloor)

-- A rename that is open while another preset is deleted still renames its own
drive.click("presetNew")
choose("outfit", 128)
drive.click("colorBox5")
drive.click(row("preset"))
drive.click("presetNew")
drive.click("presetRename")
drive.write(" Sunday ")
drive.click(window().presetsList["1"])
drive.click("presetDelete")
assert(not window().presetsList:getFocusedChild())
drive.click(window().presetsList["1"].rename.save)
assert(window().presetsList["1"].title:getText() == "Sunday")
drive.click(window().presetsList["1"])
drive.click("presetRename")
drive.write("Sunday")
drive.press("Enter")
assert(window().presetsList["1"].title:isVisible())

-- Search, colours and addons
drive.click(row("outfit"))
drive.click("onlyMine")
assert(window().selectionList:getCount() == 19)
drive.click(window().listSearch.search)
drive.write("HUNT")
assert(window().selectionList:getCount() == 2)
drive.click(entry(129))
drive.click(window().configure.addon1)
drive.click(window().appearance.colorMode.primary)
drive.click("colorBox94")
assert(entry(137).outfit:getOutfit().body == 94)
if isNew then
  choose("mount", 301)
  drive.click(window().configure.mount)
  choose("mount", 302)
  choose("familiar", 621)
  choose("wings", 2)
  choose("aura", 4)
  choose("shader", "Outfit - Outline")
  assert(idsOf(figure():getCreature():getAttachedEffects()) == "2 4")
  assert(idsOf(figure():getCreature():getPaperdolls()) == "2 3")
end
local mira = drive.join("Mira")
local at = player:getPosition()
drive.world():moveTo("Mira", {x = at.x + 2, y = at.y, z = at.z})
drive.click("okButton")
local changes = mira.heard("onCreatureOutfitChange")
local seen = changes[#changes].outfit
assert(seen.type == 129 and seen.addons == 2 and seen.body == 94)

if isNew then
  assert(seen.mount == 302 and seen.familiar == 621 and seen.shader == "Outfit - Outline")
  assert(idsOf(player:getAttachedEffects()) == "2 4")
  open()
  assert(row("mount").name:getText() == "Black Panther" and row("wings").name:getText() == "Angel Wings")
  drive.click("cancelButton")

  -- On foot he keeps his mount, also through a change of outfit
  drive.press("Ctrl+R")
  assert(player:getOutfit().mount == 0)
  open()
  drive.equal({row("mount").name:getText(), figure():getOutfit().mount}, {"Black Panther", 0})
  drive.click(window().configure.mount)
  drive.equal(figure():getOutfit().mount, 302)
  drive.click(window().configure.mount)
  choose("aura", 0)
  drive.click("okButton")
  assert(player:getOutfit().mount == 0)
  drive.press("Ctrl+R")
  assert(player:getOutfit().mount == 302 and idsOf(player:getAttachedEffects()) == "2")

  -- Who comes later sees what he wears
  drive.logOut()
  drive.world():setAttachedEffect("Mira", 10, true)
  player = drive.enterGame("Rowan")
  assert(idsOf(player:getAttachedEffects()) == "2" and idsOf(player:getPaperdolls()) == "2 3")
  assert(#g_world.getCreature(1002):getAttachedEffectById(10):getAttachedEffects() == 4)
end

-- A script asks for the outfits without a window
modules.game_outfit.ignoreNextOutfitWindow = g_clock.millis()
g_session.requestOutfit()
drive.pause(1000)
assert(not window())
drive.restart()
