-- The player stows loot, looks through his stash, takes some out, and goes on to other windows.
drive.atVersions(1525)
drive.enterGame("Rowan")
local STASH, APPLE, WOLF_PAW, ARROW = 12904, 3585, 5897, 3447
drive.world():moveTo("Rowan", {x = 1076, y = 1088, z = 7})
drive.pause(300)

local function slotWith(window, id)
  for _, slot in ipairs(drive.find(window).contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end
local function open()
  drive.click(slotWith("container0", STASH), "Ctrl")
  assert(drive.waitFor("stashWindow"))
end
local function grid() return drive.find("stashWindow").itemsPanel end
local function box(id)
  for _, each in ipairs(grid().viewport:getChildren()) do
    if each.item:getItemId() == id then return each end
  end
end
local function first() return grid().viewport:getChildren()[1].item:getItemId() end
local function pick(combo, option)
  drive.click(combo)
  drive.choose(option)
end
local function menu(id, entry, how)
  drive.click(box(id), how or "right")
  drive.choose(entry)
  drive.pause(150)
end

drive.click({x = 1076, y = 1087, z = 7}, "Ctrl")
drive.click(drive.find("onPanel").backpack.item, "Ctrl")
drive.click(slotWith("container1", APPLE), "right")
drive.choose("Stow all items of this type")
assert(not slotWith("container1", APPLE) and not drive.find("stashWindow"))

-- Filters and orders
open()
assert(grid():getCount() == 11 and first() == ARROW and box(APPLE).item:getItemCount() == 10)
drive.shot("stash.png")
pick("sortCombo", "Quantity (Low to High)")
assert(first() == 5877)
pick("stashCombo", "Show Imbuement Items")
assert(grid():getCount() == 3)
pick("stashCombo", "Show All")
pick("sellerCombo", "Sell to Fenna")
assert(grid():getCount() == 5, "she sells arrows, but buys none")
drive.click("searchEdit")
drive.write("PAW ")
drive.pause(200)
assert(grid():getCount() == 1)

-- Taking out, by keys
drive.click(box(WOLF_PAW))
drive.write("7")
assert(drive.find("stashSelectAmount").item:getItemCount() == 7)
drive.look()
for _, key in ipairs({"PageDown", "Up", "Up", "Left", "Left", "Shift+Right", "Down"}) do drive.press(key) end
drive.shot("stash-amount.png")
drive.press("Enter")
assert(drive.requests("withdrawFromStash")[1].count == 19 and slotWith("container1", WOLF_PAW):getItemCount() == 19)
assert(grid():getCount() == 1 and box(WOLF_PAW).item:getItemCount() == 21)
menu(WOLF_PAW, "Retrieve", "Ctrl")
drive.press("Escape")
assert(#drive.requests("withdrawFromStash") == 1 and modules.game_stash.isOpen())

-- To other windows
menu(WOLF_PAW, "Skip when Quick Looting")
menu(WOLF_PAW, "Loot when Quick Looting")
menu(WOLF_PAW, "Show in Market")
assert(not modules.game_stash.isOpen() and drive.find("selectedItem"):getItemId() == WOLF_PAW)
drive.equal(drive.find("selectedItem"):getItemCount(), 21)
drive.equal(modules.game_market.getDepotItemCount(WOLF_PAW, 1), 0)
assert(drive.find("sellOffersList"):getCount() > 0)
drive.press("Escape")
open()
menu(WOLF_PAW, "Cyclopedia")
assert(not modules.game_stash.isOpen() and drive.findText("wolf paw", "SelectedItem"))
modules.game_cyclopedia.hide()
open()
drive.click("manageButton")
assert(not modules.game_stash.isOpen())
