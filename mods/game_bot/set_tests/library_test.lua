-- The larger set's loader and its library, as a player's own script uses it.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world, await, said, sets, at = hunter.world, hunter.await, hunter.said, hunter.sets, hunter.at
local SET = "/bot/Ulvane_4.8"
local player = hunter.enter("Mira")
local isNew = g_session.getClientVersion() >= 960
local run = hunter.open("Ulvane_4.8")

local function expect(cases)
  for _, case in ipairs(cases) do
    local result = run("return " .. case[1])
    assert(result == case[2], case[1] .. " gives " .. tostring(result))
  end
end

local function reload()
  run("reload()")
  drive.pause(100)
end

-- The tabs
assert(drive.findText("Official Drevik Discord!", hunter.tab("Main")) and drive.findText("Target", sets.part("botTabs")))
drive.clickText("Back & Stop", hunter.tab("Cave"))
assert(not run("return storage.caveBot.backStop"), "no route runs")
run("storage.extras.joinBot = true HealBot.setOff()")  -- whoever drinks says "Aaaah..."
reload()
assert(not drive.findText("Target", sets.part("botTabs")))

expect {
  {"LootItems['crystal coin']", 10000}, {"LootItems.acorn", 10}, {"WasteItems['paralyse rune']", 3165},
  {"getFirstNumberInText('1 and 22')", 1}, {"getFirstNumberInText('none')", nil}, {"killsToRs() > 0", isNew},
  {"getActiveItemId(23544)", 23528}, {"getInactiveItemId(23528)", 23528}, {"getInactiveItemId(3089)", 3052},
  {"isAttSpell('Exori')", false}, {"isAttSpell('exori')", true}, {"isAttSpell('exevo pan')", false},
  {"targetPos()", nil}, {"isBuffed()", false}, {"#getNearTiles(player)", 8},
}

-- Spells
run("cast('Exura', 1000) cast('exura', 1000)")
drive.pause(100)
local casts = said("exura")
run("cast('exura', 1000)")
expect {{"canCast('exura')", false}, {"canCast('exura', false, true)", true}, {"canCast('unknown words')", true}}
drive.pause(1100)
run("cast('exura', 1000)")
drive.pause(10)
assert(said("exura") == casts + 1)
world:setLevel("Mira", 60)
drive.pause(10)
expect {{"canCast('exori frigo')", true}, {"canCast('exori ico')", false}} -- a knight's
world:setMana("Mira", 0)
drive.pause(10)
expect {{"canCast('exevo vis hur')", false}, {"canCast('exevo vis hur', true, true)", true}}
if isNew then
  run("say('abracadabra')")
  drive.pause(10)
  drive.send("onSpellCooldown", {spellId = 250, delay = 3000})
  drive.pause(50)
  expect {{"getSpellData('Abracadabra').id", 250}, {"canCast('abracadabra')", false}}
  drive.send("onUnjustifiedPointsChange", {week = 4, month = 9})
  expect {{"killsToRs()", 4}}
end

-- Damage
for _, amount in ipairs {100, 60} do
  drive.send("onTextMessage", {mode = MessageModes.Status, text = "You lose " .. amount .. " hitpoints due to a fall."})
  drive.pause(1000)
end
assert(math.abs(run("return burstDamageValue()") - 80) <= 2)
drive.pause(2500)
expect {{"burstDamageValue()", 0}}

-- Who stands near
for _, place in ipairs {{1, 1}, {3, 0}, {3, 1}, {4, 1}} do hunter.dummy("Imp", place[1], place[2]) end
hunter.dummy("Ally", -1, 0, {type = CreatureTypePlayer})
hunter.dummy("Foe", -3, 0, {type = CreatureTypePlayer})
hunter.dummy("Passer-by", 6, 3, {type = CreatureTypePlayer})
run("storage.playerList = {friendList = {'Ally'}, enemyList = {'Foe', 'Ally'}, blackList = {'Foe'}, groupMembers = true}")
g_session.turn(East)
drive.pause(100)
expect {
  {"getMonsters(1)", 1}, {"getMonsters()", 4}, {"getMonstersInRange(pos(), 1)", 0}, {"getAllPlayers(3)", 2},
  {"getFriends()[1]:getName()", "Ally"}, {"getEnemies()[1]:getName()", "Foe"}, {"#getNeutrals()", 1},
  {"isEnemy(player)", false}, {"isEnemy(name())", nil}, {"isSafe(2)", true}, {"isSafe(3)", false},
  {"isBlackListedPlayerInRange(3)", false}, {"isBlackListedPlayerInRange(4)", true},
  {"getCreaturesInArea(player, adjacentArea, 1)", 2}, {"getCreaturesInArea(player, adjacentArea, 3)", 0},
  {"getCreaturesInArea(player, shortBeamArea, 2)", 1}, {"getCreaturesInArea(player, bigWaveArea, 2)", 3},
  {"getBestTileByPatern(diamondArrowArea, 2).count", 4}, {"getBestTileByPatern(adjacentArea, 2, 0)", false},
  {"getCreaturesInArea(getBestTileByPatern(largeRuneArea, 2, 4, true).pos:getPosition(), largeRuneArea, 3)", 0},
}

-- Things on the ground, and containers
local LAMP, LIT_LAMP = 2914, 2915
world:place(at(-2, 3), LAMP)
drive.pause(10)
expect {{"isOnTile(2914, 1064, 1135, 7)", true}, {"isOnTile(2914, pos())", false}, {"reachGroundItem(1)", false}}
assert(run("return reachGroundItem(" .. LAMP .. ")"))
await(function() return table.equals(player:getPosition(), at(-2, 3)) end)
run("useGroundItem(" .. LAMP .. ")")
await(function() return run("return findItemOnGround(" .. LIT_LAMP .. ") and Ulvane.isUsing") end)
run("use(getBack())")
await(function() return run("return getContainerByName('BACKPACK', true) == getContainerByItem(2854) and getContainer(0)") end)
if isNew then
  run("openPurse()")
  await(function() return run("return getContainerByName('store inbox')") end)
  run("logInfo('a line') statusMessage('a status') reopenPurse()")
  drive.pause(1600)
  assert(run("return getContainerByName('loot bag') or getContainerByName('store inbox')"))
end

-- Each settings profile has its own rule files; one that is broken is named.
run("HealBotConfig.note = 'first' UlvaneConfigSave('HEAL') UlvaneConfigSave('other')")
local function choose(profile)
  modules.client_options.setOption("profile", profile)
  reload()
end
choose(2)
expect {{"HealBotConfig.note", nil}}
choose(1)
expect {{"HealBotConfig.note", "first"}}
assert(g_files.isFolder(SET .. "/Ulvane_configs/profile_10"))

-- Another character, from the list that a login by hand leaves
drive.logOut()
modules.client_entergame.show()
drive.openLogin()
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.doubleClick(drive.findText("Mira", drive.find("charactersWindow")))
await(function() return g_session.isOnline() end)
drive.pause(100)
run = hunter.open("Ulvane_4.8")
run("relogOnCharacter('WRE')")
await(function() return g_session.isOnline() and g_session.getCharacterName() == "Wren" end)

drive.expectLog("Error while reading config file")
g_files.write(SET .. "/Ulvane_configs/profile_1/AttackBot.json", "[1]")
sets.start("Ulvane_4.8")
assert(sets.status():find("you can delete AttackBot.json. Details: ", 1, true), sets.status())
