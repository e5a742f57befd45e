-- The player inspects a weapon on the ground and another character.
local FIRE_BLADE, PEAR = 3276, 3584
drive.atVersions(860, 1525)
local player = drive.enterGame("Mira")
drive.world():keepPeace()
local function beside(dx)
  local square = player:getPosition()
  square.x = square.x + dx
  return square
end
local function heading() return drive.find("inspectName"):getText() end
local function shows(text) return drive.findText(text, "inspectWindow") end

drive.world():place(beside(1), FIRE_BLADE)
drive.pause(200)
drive.click(beside(1), "right")
if drive.version == 860 then
  assert(not drive.findText("Inspect", drive.menu()) and not modules.game_inspect)
  return
end
drive.choose("Inspect")
assert(drive.find("inspectWindow"):getText() == "Inspect Object" and heading() == "You are inspecting: fire blade")
assert(shows("Attack:") and shows("39") and not drive.find("cyclopediaPanel"):isVisible())
drive.click("copyButton")
assert(g_window.clipboardText():find("^You are inspecting: fire blade\nAttack: 39\nDefence: 20\n"))

-- The answer to the cyclopedia's own question is left to it.
drive.click("cyclopediaLink")
assert(drive.find("selectedName"):getText() == "fire blade")
drive.clickText("Armours")
drive.clickText("blue robe")
assert(heading() == "You are inspecting: fire blade")
drive.send("onItemDetail", {inspectionType = 3, item = {id = PEAR}, itemName = "pear"})
assert(heading() == "You are inspecting: pear", "what it has not asked for is shown")
modules.game_cyclopedia.hide()
drive.click(drive.find("inspectWindow"):descendantById("closeButton"))
assert(not drive.find("inspectWindow"))

-- Traders ask for the cyclopedia's kind.
drive.send("onItemDetail", {inspectionType = 3, item = {id = FIRE_BLADE}, itemName = "an offer"})
assert(heading() == "You are inspecting: an offer" and not drive.find("cyclopediaPanel"):isVisible())
drive.press("Escape")

-- Scripts may name an item by its id, and leave a description without a key.
modules.game_inspect.onInspection({inspectionType = 0, item = PEAR, itemName = "pear", descriptions = {{"Taste", "sweet"}, "ripe"}})
assert(drive.find("inspectItem"):getItemId() == PEAR and shows("Taste:") and shows("ripe"))
drive.press("Escape")

drive.join("Rowan")
drive.world():moveTo("Rowan", beside(-1))
drive.pause(1000)
drive.click(beside(-1), "right")
drive.choose("Inspect")
assert(drive.find("inspectWindow"):getText() == "Inspect Character Rowan" and shows("Knight"))
drive.click("RingSlot")
assert(heading() == "You are inspecting: Rowan")
drive.click("LeftSlot")
assert(heading():find("sword") and drive.find("LeftSlot"):isChecked() and #drive.find("slotRow"):getChildren() == 3)
drive.click("previewOutfit")
assert(heading() == "You are inspecting: Rowan" and drive.find("outfitCreature"):isVisible() and not drive.find("LeftSlot"):isVisible())
drive.click("wheelLink")
assert(drive.requests("requestWheel")[1].creature == 1001)

drive.logOut()
modules.game_inspect.show()
assert(not drive.find("inspectWindow"))
