-- The larger set keeps its character healed, cured, hasted and fed.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Sorrel")
local world, player = drive.world(), me.player
local FILE = "/bot/Ulvane_4.8/Ulvane_configs/profile_1/HealBot.json"
local function stored() return json.decode(g_files.read(FILE)) end
local function hurt(percent) world:setHealth("Sorrel", math.floor(player:getMaxHealth() * percent / 100)) end

-- Another client that began without rules too has made some.
local others = stored()
others.ConditionPanel.curePoison = true
others.healbot[5].name = "Theirs"
g_files.write(FILE, json.encode(others))

local ui = me.setUp("HP", "healbot", "healWindow")
local function addSpell(words, cost, value)
  for id, text in pairs({spellFormula = words, manaCost = cost, spellValue = value}) do me.type(ui[id], text) end
  drive.click(ui.addSpell)
end
drive.expectLog("HealBot: incorrect mana cost value!")
addSpell("exura", "much", "80")
addSpell(" exura ", "20", "80")
addSpell("exura vita", "150", "10")
addSpell("exura belo", "60", "50")
local rows = ui.spellList:getChildren()
assert(#rows == 3 and rows[1]:getText() == "(MP>20) HP%<80: exura")
drive.click(rows[2].remove)
drive.click(rows[3])
drive.click(ui.spells.MoveUp)
drive.click(ui.spells.MoveUp)

drive.click(ui.itemSource)
drive.choose("Mana Percent")
me.type(ui.itemValue, "10")
ui.itemId:setItemId(268)
drive.click(ui.addItem)
drive.shot("bot-heal-rules.png")
drive.click(ui.settingsButton)
me.type(ui.Name, "Wolves")
drive.press("Escape")
assert(ui.healer:isShown() and ui.settingsButton:getText() == "Settings")
local profile = stored().healbot[1]
assert(profile.name == "Wolves" and profile.itemTable[1].origin == "MP%")
assert(#stored().healbot == 5 and stored().healbot[5].name == "Theirs" and stored().ConditionPanel.curePoison)
assert(#profile.spellTable == 2 and profile.spellTable[1].spell == "exura belo" and profile.spellTable[1].index == 2)

-- The upper rule goes first, and the other one finishes after its cooldown.
me.press("HP", "HealBot")
hurt(30)
me.awaitWords("exura belo")
assert(me.timesSaid("exura") == 0)
me.await(function() return player:getHealthPercent() > 80 end)
assert(me.timesSaid("exura") > 0)
-- The potions lie in a closed bag.
local bag = {id = 2853, contents = {{id = 268, count = 5}}}
world:give("Sorrel", {id = 2854, contents = {{id = 3585, count = 10}, bag}}, InventorySlotBack)
drive.pause(100)
for number in pairs(g_session.getOpenContainers()) do g_session.closeContainer(number) end
drive.pause(100)
world:setMana("Sorrel", 1)
me.await(function() return me.run("return Ulvane.isUsingPotion") end)
assert(player:getMana() > 100)

-- Another profile has rules and a switch of its own.
world:setMana("Sorrel", player:getMaxMana())
me.press("HP", "2", "healbot")
assert(me.run("return HealBot.isOff() and HealBot.getActiveProfile() == 2") and ui.spellList:childCount() == 0)
hurt(30)
drive.pause(3000)
assert(player:getHealthPercent() < 35)
drive.expectLog("[HealBot] wrong profile parameter! should be 1 to 5 is 0")
me.run("HealBot.setActiveProfile(0) HealBot.setActiveProfile(1)")
me.await(function() return player:getHealthPercent() > 80 end)

-- A file with too few profiles keeps those that it has.
g_files.write(FILE, json.encode({healbot = {stored().healbot[1]}, currentHealBotProfile = 7}))
me.load()
assert(me.run([[local all = HealBotConfig.healbot
  return #all == 5 and #all[1].spellTable == 2 and all[5].name == "Profile #5" and HealBot.getActiveProfile() == 1]]))

-- Conditions
ui = me.setUp("HP", "ConditionPanel", "conditionsWindow")
for _, id in ipairs({"CurePoison", "HoldHaste", "HoldUtamo"}) do drive.click(ui[id]) end
me.type(ui.PoisonCost, "none")
me.type(ui.UtamoCost, "9000")
drive.click(ui.closeButton)
assert(stored().ConditionPanel.curePoison)
drive.pause(3000)
me.press("HP", "Conditions")
drive.pause(1000)
assert(me.timesSaid("utani hur") == 0, "who stands needs no haste")
world:moveTo("Sorrel", me.at(0, 1))
me.await(function() return player:hasState(PlayerStates.Haste) end)

hurt(100)
me.addMonster("Snake", 1, 1)
world:keepPeace(false)
me.await(function() return player:hasState(PlayerStates.Poison) end, 60000)
world:keepPeace()
hurt(100)
me.await(function() return not player:hasState(PlayerStates.Poison) end, 3000)
assert(me.timesSaid("exana pox") > 0 and me.timesSaid("utamo vita") == 0)

-- A broken mana shield does not hold up the cure of a paralysis, nor do many cures the next shield.
me.run("local c = HealBotConfig.ConditionPanel c.utamoCost, c.cureParalyse, c.paralyseSpell = 50, true, 'utani gran hur'")
world:setMana("Sorrel", player:getMaxMana())
me.await(function() return me.run("return hasManaShield() or hasNewManaShield()") end)
drive.pause(2000)
world:setStates("Sorrel", PlayerStates.Paralyze)
me.awaitWords("utani gran hur")
me.run("HealBotConfig.ConditionPanel.paralyseSpell = 'utani hur'")
local isShielded = false
connect(g_session, {onTalk = function(_, _, _, text) isShielded = isShielded or text == "utamo vita" end})
me.await(function()
  world:setMana("Sorrel", player:getMaxMana())
  world:setStates("Sorrel", PlayerStates.Paralyze)
  return isShielded
end, 20000)
world:setStates("Sorrel", 0)

-- Food
me.await(function() return me.run("return itemAmount(3585)") < 10 end, 20000)  -- he eats without being told
world:setMana("Sorrel", player:getMaxMana())
me.press("HP", "Cast Food")
drive.pause(6000)
assert(me.timesSaid("exevo pan") == 0, "there is food")
me.run("storage.foodItems = {}")
world:give("Sorrel", 2854, InventorySlotBack)  -- an empty backpack
me.await(function() return me.timesSaid("exevo pan") > 0 end, 600000)
drive.pause(60000)
assert(me.timesSaid("exevo pan") == 1, "he carries what it has made")
assert(not me.sets.status(), me.sets.status())
