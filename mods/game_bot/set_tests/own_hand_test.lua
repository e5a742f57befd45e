-- What the player does himself goes before the bot's own choice, in both sets.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Mira")
world:setLevel("Mira", 60)
g_session.openContainer(player:getInventoryItem(InventorySlotBack))

local BOLT_RUNE, MANA_POTION, ATTACK = 3174, 268, "exori vis"
Keybind.selectPreset("Sorcerer")
drive.pause(300)
modules.game_actionbar.ApiJson.createOrUpdateText(1, 9, ATTACK, true)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 10, "UseOnYourself", BOLT_RUNE)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 12, "UseOnYourself", MANA_POTION)

local hazel = drive.join("Hazel")

for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  hunter.open(set)

  -- For a second after his own spell or rune the bot leaves him the turn, and only heals.
  world:give("Mira", {id = BOLT_RUNE, count = 10})
  for key, kind in pairs({F9 = "spell", F10 = "rune"}) do
    assert(not hunter.run("return isPlayersTurn('" .. kind .. "')"), kind)
    drive.press(key)
    drive.pause(500)
    assert(hunter.run("return isPlayersTurn('" .. kind .. "')"), set .. ": the " .. kind .. " is not noticed")
    assert(kind == "rune" or not hunter.run("return Turns.isReady('exori vis')"))
    drive.pause(700)
    assert(not hunter.run("return isPlayersTurn('" .. kind .. "')"), kind)
  end

  -- After his own potion it drinks none for his mana.
  world:give("Mira", {id = MANA_POTION, count = 20})
  world:setMana("Mira", player:getMaxMana())
  hunter.run(set == "Ulvane_4.8" and "HealBotConfig.healbot[1].itemTable[2].value = 500" or "storage.manaitem1.on = true")
  drive.pause(500)
  local potions = player:getInventoryCount(MANA_POTION)
  drive.press("F12")
  world:setMana("Mira", 0)
  drive.pause(700)
  assert(player:getInventoryCount(MANA_POTION) == potions - 1, set .. ": it drinks after him")
  hunter.await(function() return player:getInventoryCount(MANA_POTION) < potions - 1 end, 2000)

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
