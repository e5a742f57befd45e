-- What the player does himself goes before the bot's own choice, in both sets.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Mira")
world:setLevel("Mira", 60)

-- The key of his strong healing spell, while the bot heals with the weak one whenever it can
local STRONG = "exura vita"
Keybind.selectPreset("Sorcerer")
drive.pause(300)
modules.game_actionbar.ApiJson.createOrUpdateText(1, 9, STRONG, true)
local heard = 0
connect(g_session, {onTalk = function(speaker, _, _, text)
  if speaker == "Mira" and text == STRONG then heard = heard + 1 end
end})

for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  hunter.open(set)
  heard = 0
  for _ = 1, 30 do
    world:setHealth("Mira", math.floor(player:getMaxHealth() / 2))
    world:setMana("Mira", player:getMaxMana())
    drive.press("F9")
    drive.pause(250)
  end
  assert(heard >= 5, set .. ": the strong spell worked only " .. heard .. " times")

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
end
