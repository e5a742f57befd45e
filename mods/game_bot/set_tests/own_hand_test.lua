-- What the player does himself goes before the bot's own choice, in both sets.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Mira")
world:setLevel("Mira", 60)
g_session.openContainer(player:getInventoryItem(InventorySlotBack))

-- The keys of his strong healing spell and his healing rune, while the bot heals with the weak spell whenever it can
local STRONG, RUNE = "exura vita", 3160
local ROPE, POTION = 3003, 266
local LIFE_RING, MIGHT_RING = 3052, 3048
Keybind.selectPreset("Sorcerer")
drive.pause(300)
modules.game_actionbar.ApiJson.createOrUpdateText(1, 9, STRONG, true)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 10, "UseOnYourself", RUNE)
local heard = 0
connect(g_session, {onTalk = function(speaker, _, _, text)
  if speaker == "Mira" and text == STRONG then heard = heard + 1 end
end})

modules.game_actionbar.ApiJson.createOrUpdateAction(1, 11, "Equip", MIGHT_RING)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 12, "UseAtCursorPosition", ROPE)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 8, "SelectUseTarget", ROPE)
local function pressInNeed(key)
  for _ = 1, 30 do
    world:setHealth("Mira", math.floor(player:getMaxHealth() / 2))
    world:setMana("Mira", player:getMaxMana())
    drive.press(key)
    drive.pause(250)
  end
end

local hazel = drive.join("Hazel")

for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  hunter.open(set)
  world:give("Mira", {id = RUNE, count = 100})
  drive.pause(300)
  local runes = player:getInventoryCount(RUNE)
  pressInNeed("F10")
  runes = runes - player:getInventoryCount(RUNE)
  assert(runes >= 5, set .. ": the rune worked only " .. runes .. " times")
  hunter.run('singlehotkey("Insert", "Heal", function() say("exura vita") end)')
  for _, key in ipairs({"F9", "Insert"}) do
    heard = 0
    pressInNeed(key)
    assert(heard >= 5, set .. ": the strong spell worked only " .. heard .. " times by " .. key)
  end

  -- His rope, before the bot's next potion, however long he aims
  world:give("Mira", {id = ROPE})
  world:give("Mira", {id = POTION, count = 100})
  drive.pause(300)
  local potions = player:getInventoryCount(POTION)
  local function hurt()
    world:setMana("Mira", 0)
    world:setHealth("Mira", math.floor(player:getMaxHealth() / 3))
  end
  drive.move(player:getPosition())
  hurt()
  hunter.await(function() return player:getInventoryCount(POTION) < potions end)
  drive.press("F12")
  potions = player:getInventoryCount(POTION)
  hurt()
  drive.pause(700)
  assert(player:getInventoryCount(POTION) == potions, set .. ": a potion came before the rope")
  hunter.await(function() return player:getInventoryCount(POTION) < potions end)
  drive.press("F8")
  potions = player:getInventoryCount(POTION)
  hurt()
  drive.pause(1800)
  assert(player:getInventoryCount(POTION) == potions, set .. ": a potion came while he aimed the rope")
  drive.press("Escape")

  -- The ring that he puts on in place of the one that "Auto equip" renews
  world:give("Mira", {id = LIFE_RING})
  world:give("Mira", {id = LIFE_RING}, InventorySlotFinger)
  hunter.run("storage.autoEquip[1].on = true")
  drive.pause(1000)
  world:give("Mira", {id = MIGHT_RING})
  drive.pause(300)
  drive.press("F11")
  drive.pause(1500)
  assert(player:getInventoryItem(InventorySlotFinger):getId() == MIGHT_RING, set .. ": his ring has been taken off")

  -- A monster without a rule, beside one that has one
  world:setHealth("Mira", player:getMaxHealth())
  local rat, wolf = hunter.dummy("Rat", 1, 0), hunter.dummy("Wolf", -1, 0)
  hunter.hunt({{name = "Rat", chase = false}})
  hunter.await(function() return g_session.getAttackedCreature() == rat end)
  g_session.attack(wolf)
  drive.pause(3000)
  assert(g_session.getAttackedCreature() == wolf, set .. ": the bot has turned to the rat")
  hunter.run("TargetBot.setOff()")
  for _, creature in ipairs({rat, wolf}) do world:slay(creature:getId(), "Mira") end

  -- A fight ends neither "Follow" nor the chase that he has chosen.
  hunter.goHome()
  world:moveTo("Hazel", hunter.at(0, 2))
  local friend = hunter.await(function()
    for _, creature in ipairs(g_world.getCreatures()) do
      if creature:getName() == "Hazel" then return creature end
    end
  end)
  g_session.setChaseMode(ChaseOpponent)
  g_session.follow(friend)
  hunter.hunt({{name = "Rat", chase = true}})
  local prey = hunter.dummy("Rat", 4, 0)
  hunter.await(function() return g_session.getAttackedCreature() == prey and g_session.getChaseMode() ~= ChaseOpponent end)
  world:slay(prey:getId(), "Mira")
  drive.pause(1000)
  hazel.walk(South)
  hunter.await(function() return g_session.getFollowedCreature() == friend end)
  assert(g_session.getChaseMode() == ChaseOpponent, set .. ": he no longer chases")
  hunter.run("TargetBot.setOff()")
end
