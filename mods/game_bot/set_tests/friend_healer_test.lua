-- The larger set heals friends, by the newer healer and by the one that a player may add.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Sorrel")
local world = drive.world()
drive.join("Rowan")
world:moveTo("Rowan", me.at(2, 0))
drive.pause(100)
local rowan = me.run("return getPlayerByName('Rowan')")
local function hurt(percent)
  drive.pause(2500)
  world:setMana("Sorrel", 9000)
  world:setHealth("Rowan", math.floor(416 * percent / 100))
end

local ui = me.setUp("Main", "newHealer", "newHealer")
assert(ui.vocations.title:getTooltip():find("Turn on check players"))
drive.click(ui.party)
assert(ui.groups.title:getTooltip():find("No category selected!"))
drive.click(ui.friends)
drive.click(ui.closeButton)
me.press("Main", "Friend Healer")

hurt(70)
drive.pause(1000)
assert(rowan:getHealthPercent() <= 70, "he is not on the friend list")
me.storage.playerList = me.storage.playerList or {enemyList = {}, blackList = {}}
me.storage.playerList.friendList = {"Rowan"}
me.awaitWords('exura sio "Rowan')
me.await(function() return rowan:getHealthPercent() > 80 end)

-- His mark tells his vocation.
me.storage.newHealer.conditions.knights, me.storage.extras.checkPlayer = false, true
rowan:setText("20 EK")
hurt(45)
drive.pause(1000)
assert(rowan:getHealthPercent() <= 45)

-- A limit of his own overrules that, and an own formula goes first.
ui = me.setUp("Main", "newHealer", "newHealer")
drive.doubleClick(ui.playerList)
me.type(ui.playerName, "rowan")
me.type(ui.playerHealth, "40")
drive.click(ui.addPlayer)
assert(ui.playerList:firstChild():getText() == "[40%]  Rowan")
local custom = ui.priority.list:firstChild()
drive.click(custom:childById("enabled"))
drive.doubleClick(custom)
drive.pause(100)
drive.press("Ctrl+A")
drive.write("Exura Sio")
drive.press("Enter")
drive.click(custom.down)
assert(me.storage.newHealer.priorities[2].name == "Exura Sio" and me.storage.newHealer.priorities[2].custom)
drive.shot("bot-friend-healer.png")
drive.click(ui.closeButton)
assert(rowan:getHealthPercent() <= 45)
hurt(35)
me.awaitWords('Exura Sio "Rowan')

local function allowOnly(kind)
  for _, action in ipairs(me.storage.newHealer.priorities) do action.enabled = action[kind] == true end
end

local function setLevel(level)
  world:setLevel("Sorrel", level)
  drive.pause(100)
  world:setHealth("Sorrel", me.player:getMaxHealth())
end

-- The strong heal needs a level, and is not lost for a minute when she has just healed herself.
allowOnly("strong")
setLevel(40)
hurt(15)
drive.pause(1000)
assert(me.timesSaid('exura gran sio "Rowan') == 0)
setLevel(200)
hurt(15)
g_session.talk("exura")
me.await(function() return rowan:getHealthPercent() > 80 end)

-- Scratches are nothing for the area heal.
hurt(100)
drive.pause(300)
allowOnly("area")
me.storage.newHealer.settings[4].value = 1
hurt(95)
drive.pause(3000)
assert(me.timesSaid("exura gran mas res") == 0)
hurt(35)
me.awaitWords("exura gran mas res")

-- With the normal heal on too, each has its turn, and the game refuses neither.
table.findbyfield(me.storage.newHealer.priorities, "normal", true).enabled = true
me.run("refused = 0 onTextMessage(function(_, text) if text:find('exhausted') then refused = refused + 1 end end)")
for _, words in ipairs {'exura sio "Rowan', "exura gran mas res", 'exura sio "Rowan'} do
  world:setMana("Sorrel", 9000)
  world:setHealth("Rowan", 60)
  me.awaitWords(words)
end
assert(me.run("return refused") == 0)

-- A scratch of her own keeps her from nobody. When her own rules have something to do, that goes first.
me.run([[
  HealBotConfig.healbot[1].spellTable[1] = {enabled = true, origin = "HP%", sign = "<", value = 80, spell = "exura", cost = 20}
  HealBot.setOn()
]])
for _, case in ipairs {{health = 85, first = 'exura sio "Rowan'}, {health = 70, first = "exura"}} do
  allowOnly("none")
  drive.pause(2500)
  allowOnly("normal")
  world:setHealth("Sorrel", math.floor(me.player:getMaxHealth() * case.health / 100))
  local said = #drive.requests("talk")
  world:setHealth("Rowan", 60)
  me.await(function() return #drive.requests("talk") > said end)
  drive.equal(drive.requests("talk")[said + 1].text, case.first)
end
me.run("HealBot.setOff()")
world:setHealth("Rowan", 416)

-- A rune, when no spell is chosen
allowOnly("health")
world:give("Sorrel", {id = 3160, count = 2})
hurt(35)
me.await(function() return me.run("return itemAmount(3160)") == 1 and rowan:getHealthPercent() > 80 end)
me.press("Main", "Friend Healer")

me.run("dofile('/Ulvane/Sio.lua') dofile('/Ulvane/cast_food.lua')")
ui = me.setUp("Main", "advancedFriendHealer", "sioWindow")
drive.click(ui.exuraSio)
drive.click(ui.closeButton)
me.press("Main", "Friend Healer", "advancedFriendHealer")
hurt(35)
me.awaitWords('exura sio "rowan"')
me.await(function() return rowan:getHealthPercent() > 40 end)
assert(not me.sets.status(), me.sets.status())
