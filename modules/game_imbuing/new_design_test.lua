-- At the shrine of a newer game: an item by crosshair, and blank scrolls.
drive.atVersions(1525)
local SHRINE, SWORD = {x = 1095, y = 1077, z = 7}, 3264
local world = drive.world()
local player = drive.enterGame("Warden")
world:give("Warden", SWORD, InventorySlotLeft)
world:moveTo("Warden", {x = 1095, y = 1078, z = 7})
drive.pause(500)

local function window() return drive.find("imbuingWindow") end
local function within(panel, id) return window():descendantById(panel):descendantById(id) end
local function useShrine()
  drive.click(SHRINE, "Ctrl")
  assert(drive.waitFor("selectItemOrScroll"))
end
local function read(message)
  assert(drive.findText(message) and not window():isVisible(), message)
  drive.clickText("Ok")
  assert(window():isVisible())
end
local function gold() return player:getTotalMoney() end

useShrine()
drive.shot("imbuing-choice.png")
drive.click("selectItemButton")
drive.send("onOpenImbuingWindow")  -- by a second click on the shrine
assert(not window():isVisible())
drive.click({x = 1094, y = 1076, z = 7})
read("Sorry, not possible.")

drive.click("selectItemButton")
drive.click(drive.find("onPanel").sword.item)
assert(drive.waitFor("selectImbue") and window():getHeight() == 528)
drive.click(within("selectImbue", "slot1"))
drive.click(within("selectImbue", "1"))
assert(drive.find("imbueApply"):isEnabled())
drive.click(within("selectImbue", "intricateButton"))
assert(not drive.find("imbueApply"):isEnabled())
drive.click(within("selectImbue", "8"))
drive.move(within("selectImbue", "item2"))
assert(drive.findText("The imbuement you have selected requires 3 x wolf paw."))
drive.shot("imbuing-item.png")

-- The price follows the purse.
local before = gold()
world:setMoney("Warden", 0)
drive.pause(50)
assert(not drive.find("imbueApply"):isEnabled() and within("gold", "gold"):getText() == "50")
world:setMoney("Warden", before - 50)
drive.pause(50)

drive.click("imbueApply")
drive.press("Escape")
assert(#drive.requests("applyImbuement") == 0)
drive.click("imbueApply")
drive.press("Enter")
drive.send("onMessageDialog", {type = 1, text = "And another thing."})
drive.clickText("Ok")
read("And another thing.")
assert(drive.requests("applyImbuement")[1].slot == 1 and gold() == before - 3000)
drive.click("imbuementTrackerButton")
assert(drive.findText("19h", "imbuementTracker") or drive.findText("20h", "imbuementTracker"))

assert(drive.findText('Clear Imbuement "Intricate Keen Edge"'))
drive.move("clear")
drive.shot("imbuing-clear.png")
drive.click("clear")
drive.clickText("Yes")
read("The imbuement has been cleared.")

world:moveTo("Warden", {x = 1095, y = 1080, z = 7})
drive.pause(500)
assert(not window())

world:moveTo("Warden", {x = 1095, y = 1078, z = 7})
drive.pause(500)
useShrine()
drive.click("selectScrollButton")
drive.shot("imbuing-scroll.png")
drive.click("imbuescrollApply")
drive.press("Enter")
read("Your scroll is imbued with Powerful Bloodthirst.")
drive.click(within("scrollImbue", "intricateButton"))
drive.click("imbuescrollApply")
drive.press("Enter")
read("Your scroll is imbued with Intricate Bloodthirst.")
assert(not drive.find("imbuescrollApply"):isEnabled(), "the first source is used up")
drive.press("Escape")
assert(not window())

-- As a script does it: the shrine is used on the item.
g_session.useWith(g_world.getTile(SHRINE):getTopUseThing(), player:getInventoryItem(InventorySlotLeft))
assert(drive.waitFor("selectImbue"))
drive.logOut()
assert(not window())
