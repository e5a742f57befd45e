-- Dressing, the two views, and the combat modes from one login to the next.
local version = drive.atVersions(860, 1525)
local world = drive.world()
local player = drive.enterGame("Rowan")
local full, shrunk = drive.find("inventoryWindow").onPanel, drive.find("inventoryWindow").offPanel
local POWER_RING, HASTE_BOOTS, FIRE_BLADE, SWORD_SKILL = 3050, 3556, 3276, 2

local function slotWith(id)
  for _, slot in ipairs(drive.find("container0").contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end

assert(full.purseButton:isVisible() == (version == 1525) and full.redFistBox:isVisible() == (version == 1525))
assert(tonumber(full.capacityPanel.capacity:getText()) == math.floor(player:getFreeCapacity() * 10) / 10)

-- Off and on again by drag
world:give("Rowan", POWER_RING)
drive.click(full.backpack.item, "Ctrl")
local armor = full.armor.item:getItemId()
drive.drag(full.armor.item, full.backpack.item)
assert(full.armor.item:getItemId() == 0 and full.armor.armor:isEnabled())
drive.drag(slotWith(armor), full.armor.item)
assert(full.armor.item:getItemId() == armor and not full.armor.armor:isEnabled())

-- Gear changes skill and speed
drive.drag(slotWith(POWER_RING), full.ring.item)
assert(player:getSkillLevel(SWORD_SKILL) == player:getSkillBaseLevel(SWORD_SKILL) + 4)
if version == 1525 then
  -- What is equipped by its id changes places with what was worn; the second time it comes off
  local boots, speed = full.boots.item:getItemId(), player:getSpeed()
  world:give("Rowan", HASTE_BOOTS)
  g_session.equipItem(HASTE_BOOTS)
  drive.pause()
  assert(full.boots.item:getItemId() == HASTE_BOOTS and slotWith(boots) and player:getSpeed() == speed + 40)
  g_session.equipItem(HASTE_BOOTS)
  drive.pause()
  assert(full.boots.item:getItemId() == 0 and slotWith(HASTE_BOOTS) and player:getSpeed() == speed)
end

-- The shrunk view catches up when it is opened, and a ring's time runs out
drive.click(full.resizer)
assert(shrunk:isVisible() and not full:isVisible())
world:give("Rowan", {id = POWER_RING, topics = {wear = {seconds = 5}}}, InventorySlotFinger)
drive.pause(6000)
drive.click(shrunk.attack)
drive.click(shrunk.resizer)
assert(full.ring.item:getItemId() == 0 and player:getSkillLevel(SWORD_SKILL) == player:getSkillBaseLevel(SWORD_SKILL))
assert(not full.attack:isEnabled() and full.balanced:isEnabled())

-- More conditions than there is room for
world:setStates("Rowan", 2 ^ 14 - 1 - 2 ^ 7)
drive.pause(100)
assert(full.moreIcons:isVisible())
drive.equal(full.moreIcons:getText(), "+" .. #full.icons:getChildren() - 10)
assert(full.moreIcons:getTooltip():find("\n"))
drive.shot("inventory-conditions.png")
world:setStates("Rowan", 2 ^ 8 - 1)
drive.pause(100)
assert(not full.moreIcons:isVisible())
world:setStates("Rowan", 0)

-- Walking ends the chase, secure mode the attack
drive.click(full.followPosture)
drive.click(full.pvp)
local mira = drive.join("Mira")
drive.send("onAttackingCreatureChange", {creature = 1002})
assert(g_session.isAttacking())
drive.press("Down")
assert(world:combatModes("Rowan").chase == DontChase and not full.standPosture:isEnabled())
drive.click(full.pvp)
assert(not g_session.isAttacking() and world:combatModes("Rowan").isSecure)

if version == 1525 then
  -- The combat statistics follow the gear, and only those that change are sent
  mira.forget()
  world:give("Mira", {id = FIRE_BLADE, topics = {wear = {tier = 2}}}, InventorySlotLeft)
  drive.pause()
  assert(mira.heard("onAttackInfoChange")[1].attack == 39 and mira.heard("onImbuementsChange")[1].onslaught > 0)
  assert(mira.heard("onConvertedDamageChange")[1].share > 0 and #mira.heard("onForgeBonusesChange") == 0)
end

-- Each character has his own modes
drive.click(full.followPosture)
drive.click(full.pvp)
if version == 1525 then drive.click(full.yellowHandBox) end
drive.pause(1000)
drive.logOut()
drive.enterGame("Joss")
assert(not full.balanced:isEnabled() and not full.standPosture:isEnabled() and not full.pvp:isChecked())

-- A monk's weapon shows in both hands until the right one holds something
world:give("Joss", {id = FIRE_BLADE, topics = {wear = {tier = 3}}}, InventorySlotLeft)
drive.pause(0)
local right = full.shield.item
assert(right:getItemId() == (version == 1525 and FIRE_BLADE or 0) and right:isMirrored() == (version == 1525))
drive.shot("inventory.png")
local sandals = full.boots.item:getItemId()
drive.drag(full.boots.item, right)
assert(right:getItemId() == sandals and right:isEnabled() and not right:isMirrored())
drive.drag(right, full.boots.item)
assert(right:isMirrored() == (version == 1525))

drive.logOut()
drive.enterGame("Rowan")
assert(right:isEnabled() and not right:isMirrored())
local modes = world:combatModes("Rowan")
assert(modes.fight == FightOffensive and modes.chase == ChaseOpponent and not modes.isSecure)
assert(modes.pvp == (version == 1525 and PVPYellowHand or PVPWhiteDove))
assert(not full.attack:isEnabled() and not full.followPosture:isEnabled() and shrunk.pvp:isChecked())
