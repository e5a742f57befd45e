-- A hunt by keys alone, and a multi-action that takes turns.
drive.atVersions(860, 1525)
local player = drive.enterGame("Mira")
local world, store, isNew = drive.world(), modules.game_actionbar.ApiJson, drive.version == 1525
local FIREBALL, RING = 3189, 3053
world:keepPeace()
Keybind.selectPreset("Sorcerer")
world:give("Mira", {id = FIREBALL, count = 9})
world:give("Mira", {id = RING})
local function slot(number) return drive.find("1." .. number) end
local function press(key)
  drive.press(key)
  drive.pause(200)
end
local function count(request) return #drive.requests(request) end

-- Out of the temple, where nobody fights.
local temple, place = player:getPosition(), player:getPosition()
place.y = place.y + 7
world:moveTo("Mira", place)
place.x = place.x + 1
world:addMonster("Ogre", place)
drive.pause(500)
for _ = 1, 5 do
  local target = g_session.getAttackedCreature()
  if not target or target:getName() ~= "Ogre" then press("F11") end
end
local ogre = assert(g_session.getAttackedCreature())
press("F12")
assert(g_session.getChaseMode() == ChaseOpponent)
press("F12")

local mana, health = player:getMana(), ogre:getHealthPercent()
press("F3")
assert(player:getMana() < mana and ogre:getHealthPercent() < health)
for _, number in ipairs({3, 4, 5}) do assert(slot(number).cooldown:isRunning() == isNew, "all of its group") end
assert(not slot(1).cooldown:isRunning())
drive.pause(2000)
press("F5")
assert(slot(5).item:getAmount() == 8 and slot(5).cooldown:isRunning() == isNew)
assert(drive.requests("useInventoryItemWith")[1].subType == -1)

world:setMana("Mira", 0)
drive.pause(50)
assert(slot(3).item.text.gray:isVisible())
press("F7")
assert(slot(7).item:getAmount() == 4 and not slot(3).item.text.gray:isVisible())

drive.pause(2000)
local west = {x = place.x - 2, y = place.y, z = place.z}
world:addMonster("Ogre", west)
store.createOrUpdateAction(1, 5, "UseAtCursorPosition", FIREBALL)
drive.move(slot(5))
press("F5")
assert(modules.game_interface.selectedThing)
drive.move(west)
press("F5")
assert(count("useInventoryItemWith") == 3 and not modules.game_interface.selectedThing)

-- Through a window nothing is thrown, and what is scrolled there is no key.
drive.pause(2000)
drive.press("Ctrl+K")
press("F5")
assert(count("useInventoryItemWith") == 3 and modules.game_interface.selectedThing)
drive.press("Escape")
modules.game_actionbar.assignHotkey(slot(5))
drive.wheel("display", "down")
drive.press("Enter")
assert(slot(5).cache.hotkey == "MouseDown")
drive.wheel(west, "down")
drive.pause(200)
assert(count("useInventoryItemWith") == 3 and not modules.game_interface.selectedThing)
drive.click("cancelButton")
drive.wheel(west, "down")
drive.pause(200)
assert(count("useInventoryItemWith") == 4)

store.createOrUpdateAction(1, 9, "Equip", RING)
if not isNew then
  press("F9")
  assert(count("move") == 0 and drive.findText("Open the container that holds this object first."))
  g_session.use(player:getInventoryItem(InventorySlotBack))
  drive.pause(50)
end
drive.press("F9", 1000)  -- held, it does not take the ring off again
drive.pause(200)
assert(player:getInventoryItem(InventorySlotFinger) and slot(9).item:isChecked())
press("F9")
assert(not player:getInventoryItem(InventorySlotFinger) and not slot(9).item:isChecked())
if not isNew then  -- the server adds them itself
  local ARROW = 3447
  world:give("Mira", {id = ARROW, count = 10}, InventorySlotAmmo)
  world:give("Mira", {id = ARROW, count = 20})
  drive.pause(50)
  store.createOrUpdateAction(1, 9, "Equip", ARROW)
  press("F9")
  drive.equal(player:getInventoryItem(InventorySlotAmmo):getCount(), 30)
end

-- A held key runs once, and then slowly.
g_session.cancelAttackAndFollow()
local before = count("talk")
drive.press("F10", 400)
assert(count("talk") == before + 1)
drive.pause(200)
drive.press("F10", 1000)
assert(count("talk") == before + 3)

-- Under an open window too
drive.press("Ctrl+K")
drive.pause(1000)
before = count("talk")
press("F10")
assert(count("talk") == before + 1)
drive.click("cancelButton")
drive.pause(1000)
press("F10")
assert(count("talk") == before + 2)

-- Haste, a healing and a rune in one slot
world:setMana("Mira", 800)
world:setHealth("Mira", 300)
drive.pause(2500)
local function menu(what, entry)
  drive.click(what, "right")
  drive.choose(entry)
end
local function subs()
  local names = {}
  for i, sub in ipairs(slot(8).cache.multiActions) do names[i] = sub.chatText or sub.useObject or "-" end
  return table.concat(names, ", ")
end
menu(slot(8), "Assign Multi-Action")
drive.drag(slot(1), "actionButton2")
drive.drag(slot(5), "actionButton3")
assert(subs() == "utani hur, exura, 3189" and slot(8).multiIcon:isVisible() and slot(1).cache.actionType == 0)
if isNew then
  for _, next in ipairs {"exura", ""} do
    press("F8")
    assert(slot(8).cache.param == next, slot(8).cache.param)
  end
  drive.pause(1000)
  assert(slot(8).cache.param == "exura")
  drive.pause(1000)
  assert(slot(8).cache.param == "utani hur")
end
drive.drag("actionButton1", "actionButton3")
assert(subs() == "3189, exura, utani hur")
drive.drag("actionButton2", slot(2))
assert(subs() == "3189, exura belo, utani hur" and slot(2).cache.param == "exura")
drive.drag("actionButton2", slot(1))
menu("actionButton1", "Clear Action")
assert(subs() == "-, -, utani hur" and not slot(8).multiIcon:isVisible())
drive.click("gameBottomPanel")
assert(not drive.find("multiPanel"))
menu(slot(8), "Edit Multi-Action")
drive.press("Escape")
assert(not drive.find("actionButton3") and not modules.game_console.isEnabledWASD(), "Escape closes this, and only this")
menu(slot(8), "Edit Multi-Action")
menu("actionButton3", "Clear Action")
assert(not drive.find("multiPanel") and slot(8).cache.actionType == 0 and slot(8).cache.hotkey == "F8")
if not isNew then return end

-- The passive saves its owner once; nothing of his shows for the next character.
store.createOrUpdatePassive(1, 8, 1)
assert(slot(8).item.text.gray:isVisible())
world:kick(player:getName())
assert(drive.waitFor(function() return not g_session.isOnline() end))
player = drive.enterGame("Joss")
assert(not slot(8).item.text.gray:isVisible() and not slot(8).cooldown:isRunning())
store.createOrUpdatePassive(1, 8, 1)  -- his vocation has a set of its own
place.x, place.y = place.x - 1, place.y + 1
world:moveTo("Joss", place)
world:setHealth("Joss", 1)
world:keepPeace(false)
assert(drive.waitFor(function() return slot(8).cooldown:isRunning() end, 120000), "no ogre has hit him")
world:keepPeace()
world:moveTo("Joss", temple)
drive.send("onSpellCooldown", {spellId = 1, delay = 600000})
drive.pause(50)
assert(player:getHealth() > 1 and slot(2).cooldown:isRunning())
for _, delay in ipairs {60000, 1000} do drive.send("onSpellGroupCooldown", {groupId = 1, delay = delay}) end
drive.pause(50)
assert(slot(3).cooldown:isRunning())
drive.pause(1500)
assert(not slot(3).cooldown:isRunning(), "the server has shortened it")
world:kick(player:getName())
assert(drive.waitFor(function() return not g_session.isOnline() end))
drive.enterGame("Wren")
assert(slot(8).item.text.gray:isVisible() and not slot(8).cooldown:isRunning() and not slot(2).cooldown:isRunning())
