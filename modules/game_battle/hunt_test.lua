-- A new player's first hunt, in a window of the usual size: whom he may attack, what the fight modes do, a rat's loot.
drive.atVersions(860, 1525)
local player, world = drive.enterGame("Rowan"), drive.world()
local list, gear = drive.find("battlePanel"), drive.find("onPanel")
local GOLD, BAG = 3031, 2853
local field, beside = {x = 1110, y = 1090, z = 7}, {x = 1111, y = 1090, z = 7}

local function entryOf(id)
  local function find()
    for _, entry in ipairs(list:getChildren()) do
      if entry:getCreatureId() == id and entry:isVisible() then return entry end
    end
  end
  assert(drive.waitFor(find), "the creature is not listed")
  drive.pause(300)  -- he sees it there
  return find()
end
local function isRefused(id, text)
  drive.click(entryOf(id))
  return not g_session.isAttacking() and not entryOf(id).isTarget and drive.findText(text)
end

drive.click(gear.backpack.item, "Ctrl")
local backpack = g_session.getContainer(0)
assert(backpack.window:isVisible() and list:isVisible(), "the backpack has closed the battle list")

world:keepPeace()
world:moveTo("Rowan", field)
local miller = {name = "Miller", type = CreatureTypeNpc, healthPercent = 100, outfit = {type = 128}}
local citizen = world:addCreature(miller, {x = 1112, y = 1090, z = 7})
assert(isRefused(citizen, "You may not attack this person."))
drive.join("Mira")
world:moveTo("Mira", {x = 1108, y = 1090, z = 7})
assert(isRefused(1002, 'Turn on "Allow attacks on other players" if you really want to attack them.'))

-- Offence strikes about twice as hard as defence. Blows are random, hence many.
local wolf = world:addMonster("Dire Wolf", beside)
local function harmIn(mode)
  drive.click(gear[mode])
  local harm = 0
  for _ = 1, 40 do
    drive.pause(2000)
    harm = harm + 100 - g_world.getCreature(wolf):getHealthPercent()
    world:setHealth(wolf, 80)
  end
  return harm
end
drive.click(entryOf(wolf))
local defensive, offensive = harmIn("defense"), harmIn("attack")
assert(offensive > 1.3 * defensive)
world:setHealth(wolf, 0)
assert(drive.waitFor(function() return not g_session.isAttacking() end))

-- The upper of two dies, and he has set out for the lower one: that is meant, though the list has become shorter.
world:addMonster("Dire Wolf", beside)
local lower = world:addMonster("Dire Wolf", {x = 1111, y = 1091, z = 7})
local rows = {}
entryOf(lower)
for _, entry in ipairs(list:getChildren()) do if entry:isVisible() then rows[#rows + 1] = entry end end
local last, above = rows[#rows], rows[#rows - 1]:getCreatureId()
local aimed, place = last:getCreatureId(), drive.pointOf(last)
drive.move(place)
drive.pause(300)
world:setHealth(above, 0)
assert(drive.waitFor(function() return not g_world.getCreature(above) end))
drive.pause(50)
drive.click(place)
assert(g_session.getAttackedCreature():getId() == aimed)

-- One goes and another comes, again and again: there is nothing to scroll.
for x = 1108, 1111 do
  world:setHealth(aimed, 0)
  aimed = world:addMonster("Dire Wolf", {x = x, y = 1092, z = 7})
  drive.pause(300)
  assert(list:getParent().verticalScrollBar:getMaximum() == 0)
end
world:setHealth(aimed, 0)
drive.pause(500)

-- A rat, and what it leaves.
local experience = player:getExperience()
local square = {x = 1111, y = 1091, z = 7}
local rat = world:addMonster("Rat", square)
drive.click(entryOf(rat))
assert(drive.waitFor(function() return player:getExperience() > experience end, 60000))
drive.pause(1000)
assert(not g_session.isAttacking() and not drive.findText("Rat", list))

drive.click(square, "Ctrl")
local corpse = assert(g_session.getContainer(1)).window
assert(corpse:isVisible() and backpack.window:isVisible() and list:isVisible())
-- What a rat carries is up to chance: he adds something of his own.
local function slotWith(id, window)
  for _, slot in ipairs(window.contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end
for _, id in ipairs({BAG, GOLD}) do
  drive.drag(slotWith(id, backpack.window), corpse.contentsPanel.item3, "Ctrl")
end
drive.shot("hunt.png")
local function choose(text)
  drive.click(corpse.contextMenuButton)
  drive.choose(text)
  drive.pause(1000)
end
choose("Move contents into my bags")
assert(#g_session.getContainer(1):getItems() == 1 and slotWith(BAG, corpse) and slotWith(GOLD, backpack.window))
choose("Move nested containers too")
choose("Move contents into my bags")
assert(#g_session.getContainer(1):getItems() == 0 and slotWith(BAG, backpack.window))

-- A change of the language makes all windows anew, and none pushes another out.
modules.client_locales.selectFirstLocale("de")
drive.pause(100)
assert(drive.find("battleWindow"):isVisible() and drive.find("container0") and drive.find("container1"))
