-- Things between ground, bags and equipment, and aiming at what windows show.
drive.atVersions(860, 1525)
local player, world = drive.enterGame("Rowan"), drive.world()
local kCoin, kPotion, kBag, kHam, kSword = 3031, 266, 2853, 3582, 3264
g_window.resize({width = 1280, height = 900})
drive.pause(100)

local function worn(id) return drive.find("onPanel"):childById(id).item end
local function slotWith(id, window)
  for _, slot in ipairs(drive.find(window or "container0").contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end
local function choose(what, entry)
  drive.look()
  drive.click(what, "right")
  drive.choose(entry)
end
local at = player:getPosition()
local east = {x = at.x + 1, y = at.y, z = at.z}
local function onGround() return g_world.getTile(east):getTopThing() end

choose(worn("backpack"), "Open")
drive.find("container0"):setHeight(140)

-- From the hand to the ground, into the bag, and back into the hand
drive.drag(worn("sword"), east)
assert(onGround():getId() == kSword and not worn("sword"):getItem())
drive.drag(east, slotWith(kCoin))
drive.look()
drive.holdMouse(slotWith(kSword), true)
drive.move(east)
drive.move(worn("sword"))
drive.shot("item-drag.png")
drive.holdMouse(worn("sword"), false)
assert(worn("sword"):getItemId() == kSword and not slotWith(kSword))

-- One coin, and all the others
drive.pause(300)
drive.drag(slotWith(kCoin), east, "Shift")
assert(onGround():getCount() == 1)
drive.drag(slotWith(kCoin), east, "Ctrl")
assert(onGround():getCount() == 50)

drive.drag(east, slotWith(kPotion))
drive.press("Enter")
drive.pause()
assert(not drive.find("countWindow") and slotWith(kCoin))

-- A bag in the bag
choose(slotWith(kBag), "Open in new window")
choose(slotWith(kHam, "container1"), "Move up")
assert(slotWith(kHam):getItemCount() == 3)

-- What he aims at may be further down in the bag.
drive.find("container0"):setHeight(80)
local bar = drive.find("container0"):descendantById("miniwindowScrollBar")
choose(slotWith(kPotion), "Use with ...")
drive.wheel("container0", "down")
local down = bar:getValue()
drive.click(bar.decrementButton)
assert(down > 0 and bar:getValue() < down)
drive.click(worn("sword"))
assert(drive.requests("useWith")[1].target.itemId == kSword)
drive.find("container0"):setHeight(140)

-- With classic controls both buttons look, once
modules.client_options.setOption("classicControl", true)
drive.holdMouse(slotWith(kPotion), true)
drive.holdMouse(slotWith(kPotion), true, "right")
drive.holdMouse(slotWith(kPotion), false)
drive.holdMouse(slotWith(kPotion), false, "right")
assert(#drive.requests("look") == 1 and not modules.game_interface.selectedThing)

-- A potion at a slot, and at a row of the battle list
drive.click(slotWith(kPotion), "right")
drive.click(worn("sword"))
assert(drive.requests("useWith")[2].target.itemId == kSword and slotWith(kPotion):getItemCount() == 5)
drive.join("Mira")
world:moveTo("Mira", east)
world:setHealth("Mira", 10)
drive.pause(600)
drive.click(slotWith(kPotion), "right")
drive.clickText("Mira", "battlePanel")
assert(onGround():getHealthPercent() > 30 and slotWith(kPotion):getItemCount() == 4)
assert(not g_session.isAttacking())
