-- The small ready-made panels heal, haste, eat, dress, stack and advertise; the war panels follow a leader.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Mira")
local function at(x, y, z) return {x = 1000 + x, y = 1000 + y, z = z or 7} end
local function count(request) return #drive.requests(request) end
local function said(words)
  for _, talk in ipairs(drive.requests("talk")) do
    if talk.text == words then return true end
  end
end

local run = sets.open("mine", {["main.lua"] = [[
  for _, name in ipairs {"Haste", "ManaShield", "AntiParalyze", "Health", "HealthItem", "ManaItem", "AutoEquip", "Eating"} do
    Panels[name]()
  end
  setDefaultTab("Tools")
  for _, name in ipairs {"AntiIdle", "AttackSpell", "AttackItem", "TradeMessage", "AutoStackItems", "AttackLeaderTarget",
                         "LimitFloor", "AntiPush", "Equip", "Equip"} do
    Panels[name]()
  end
]]})
local storage = run("return storage")
local window = modules.game_bot.botWindow
window:setHeight(480)
local function toggle(text) drive.clickText(text, window) end
assert(storage.autoHasteText == "utani hur" and storage.attackItem.item == 3155 and storage.attackLeader == "player name")
assert(storage.autoEquipItem1.slot == 9 and storage.autoEquipItem2.slot == 1 and not storage.autoEquipItem2.item1)

world:moveTo("Mira", at(100, 112))
for _, item in ipairs {266, 268, 3725, 3155} do world:give("Mira", {id = item, count = 10}) end
world:give("Mira", 3052)
g_session.openContainer(player:getInventoryItem(InventorySlotBack))

-- Healing acts inside its band only.
world:setHealth("Mira", math.floor(player:getMaxHealth() / 2))
window:descendantById("autoHealthPanel1").scroll2:setValue(40)
toggle("0% <= hp <= 40%")
drive.pause(1000)
assert(not said("exura"))
window:descendantById("autoHealthPanel1").scroll2:setValue(55)
assert(drive.waitFor(function() return said("exura") end))
world:setHealth("Mira", math.floor(player:getMaxHealth() / 10))
world:setMana("Mira", 1)
toggle("0% <= hp <= 60%")
toggle("0% <= mana <= 60%")
assert(drive.waitFor(function() return player:getHealthPercent() > 20 and player:getMana() > 50 end, 30000))
drive.shot("bot-healing.png")

-- His own heal goes before the panel's.
world:setLevel("Mira", 60)
Keybind.selectPreset("Sorcerer")
drive.pause(300)
modules.game_actionbar.ApiJson.createOrUpdateText(1, 9, "exura vita", true)
local casts = 0
connect(g_session, {onTalk = function(_, _, _, text) if text == "exura vita" then casts = casts + 1 end end})
for i = 1, 80 do
  world:setHealth("Mira", math.floor(player:getMaxHealth() / 3))
  world:setMana("Mira", player:getMaxMana())
  if i % 10 == 0 then drive.press("F9") end
  drive.pause(150)
end
assert(casts >= 6, casts .. " of 8")

-- The healing panel speaks often, and leaves the others their turn.
toggle("Anti Paralyze")
assert(drive.waitFor(function()
  world:setHealth("Mira", math.floor(player:getMaxHealth() / 3))
  world:setMana("Mira", player:getMaxMana())
  world:setStates("Mira", PlayerStates.Paralyze)
  return said("utani hur")
end, 5000))
toggle("Anti Paralyze")
world:setStates("Mira", 0)
for _, title in ipairs {"0% <= hp <= 55%", "0% <= hp <= 60%", "0% <= mana <= 60%"} do toggle(title) end
world:setMana("Mira", player:getMaxMana())
world:setHealth("Mira", player:getMaxHealth())
drive.pause(2000)

-- A sting paralyses, and the panel answers.
local scorpion = world:addMonster("Scorpion", at(101, 112))
world:keepPeace(false)
assert(drive.waitFor(function() return player:hasState(PlayerStates.Paralyze) end, 60000))
world:keepPeace()
toggle("Anti Paralyze")
assert(drive.waitFor(function() return not player:hasState(PlayerStates.Paralyze) end, 2000))
toggle("Auto Haste")
drive.pause(45000)
assert(player:hasState(PlayerStates.Haste))
toggle("Auto Haste")
toggle("Auto Mana Shield")
assert(drive.waitFor(function() return run("return hasManaShield() or hasNewManaShield()") end))
local spoken = count("talk")
drive.pause(3000)
assert(count("talk") == spoken, "a shield that is up is not cast again")

toggle("Auto equip")
assert(drive.waitFor(function() return player:getInventoryItem(InventorySlotFinger) end))
toggle("Auto eating")
local mushrooms = player:getItemsCount(3725)
assert(drive.waitFor(function() return player:getItemsCount(3725) < mushrooms end, 16000))
for _, title in ipairs {"Anti Paralyze", "Auto Mana Shield", "Auto eating"} do toggle(title) end

-- Tools
toggle("Tools")
g_session.joinChannel(5)
toggle("Send message on trade")
assert(drive.waitFor(function() return count("talkInChannel") == 1 end, 61000))
assert(drive.requests("talkInChannel")[1].text:find("I'm using QNClient Solvance - ", 1, true))

world:place(at(100, 113), {id = 2854, contents = {{id = 3031, count = 30}, {id = 3031, count = 100}, {id = 3031, count = 45}}})
drive.pause()
g_session.openContainer(g_world.getTile(at(100, 113)):getTopUseThing())
toggle("Auto stacking items")
local bag = g_session.getContainer(1)
assert(drive.waitFor(function() return bag:getItemsCount() == 2 end))
assert(bag:getItem(0):getCount() * bag:getItem(1):getCount() == 7500)

-- War: she attacks what her leader shoots at, with spell and rune.
drive.join("Wren")
world:moveTo("Wren", at(99, 112))
window:descendantById("attackLeader"):setText("wren")
toggle("Attack leader's target")
drive.send("onMissle", {from = at(100, 112), to = at(101, 112), type = 1})
drive.pause(200)
assert(not g_session.getAttackedCreature())
drive.send("onMissle", {from = at(99, 112), to = at(101, 112), type = 1})
assert(drive.waitFor(function() return g_session.getAttackedCreature() == g_world.getCreature(scorpion) end))
local uses = count("useInventoryItemWith")
toggle("Auto attack item")
toggle("Auto attack spell")
assert(drive.waitFor(function() return said("exori vis") or count("useInventoryItemWith") > uses end))

world:give("Mira", {id = 3035, count = 5})
toggle("Anti push")
local square = g_world.getTile(player:getPosition())
assert(drive.waitFor(function() return #square:getItems() >= 4 end))
toggle("Anti push")
toggle("Don't show higher floors")
assert(storage.limitFloor == true)
drive.shot("bot-tools.png")
