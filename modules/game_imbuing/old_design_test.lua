-- At the altar of an older game an imbuing may fail, unless it is protected.
drive.atVersions(1332)
local ALTAR, HELMET = {x = 1104, y = 1077, z = 7}, 3375
local world = drive.world()
local player = drive.enterGame("Warden")
world:give("Warden", HELMET, InventorySlotHead)
world:moveTo("Warden", {x = 1104, y = 1078, z = 7})
drive.pause(500)

local function empty(id) return drive.find("emptyImbue"):descendantById(id) end
local function choose()
  drive.click(empty("groups"))
  drive.choose("Sword Lore")
  drive.click(empty("imbuement"))
  drive.choose("Intricate Sword Lore")
end
local function confirm(button, message)
  assert(drive.waitFor(function() return drive.find(button):isEnabled() end), "the last payment stays open")
  drive.click(button)
  drive.press("Enter")
  assert(drive.findText(message), message)
  drive.clickText("Ok")
end

drive.click(ALTAR, "Ctrl")
drive.click(drive.find("onPanel").helmet.item)
assert(drive.waitFor("emptyImbue") and not empty("imbue"):getParent():getParent().itemInfo.slots.slot2:isEnabled())
local slot = drive.find("imbuingWindow").itemInfo.slots.slot0
local before = player:getTotalMoney()

choose()
world:setRolls({70})
confirm("imbue", "The imbuing has failed. Your astral sources and gold are spent.")
assert(not slot.icon:isVisible() and player:getTotalMoney() == before - 3000)

assert(empty("imbuement"):getText() == "Intricate Sword Lore", "the next attempt is for something else")
drive.click("protection")
assert(empty("cost"):getText() == "6,000" and empty("successRate"):getText() == "100%")
assert(drive.find("tooltipContent"):getText():find("cannot fail"))
drive.shot("imbuing-old.png")
world:setRolls({99})
confirm("imbue", "Your item is imbued with Intricate Sword Lore.")
assert(slot.icon:isVisible() and player:getTotalMoney() == before - 9000 and drive.findText("20:00h"))
drive.shot("imbuing-old-clear.png")

confirm("clear", "The imbuement has been cleared.")
assert(slot:getText() == "Slot 1")

-- More slots and sources than there is room for; a name that looks like a format; fresh data end a question.
local source = {item = {id = 5897, count = 1}, description = "a paw"}
local odd = {id = 4, name = "100%s", group = "Odd", sources = {source, source, source, source, source}}
local item = {itemId = HELMET, slots = 9, activeSlots = {[0] = {imbuement = odd, seconds = 3723, clearCost = 5}},
              imbuements = {odd}}
drive.send("onImbuementItem", item)
assert(drive.findText("01:02h"))
drive.click("clear")
assert(drive.findText('Do you wish to spend 5 gold coins to clear the imbuement "100%s" from your item?'))
drive.send("onImbuementItem", item)
assert(not drive.findText("Yes"))
drive.press("Escape")
assert(not drive.find("imbuingWindow"))

-- A clearing that is refused with only a message, and no fresh data, is told and brings the window back.
drive.send("onImbuementItem", item)
drive.click("clear")
drive.press("Enter")
drive.send("onMessageDialog", {type = 1, text = "Not today."})
assert(drive.findText("Not today."))
drive.clickText("Ok")
assert(drive.find("imbuingWindow"):isVisible())
