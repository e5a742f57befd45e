-- The smaller set's tabs "Main", "HP" and "Tools", and its wall timer.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world, await, said = hunter.world, hunter.await, hunter.said
local GOLD, PLATINUM, POTION, FLASK, HAM, RING, WORN_RING, WALL_RUNE, BACKPACK = 3031, 3035, 266, 283, 3582, 3052, 3089, 3180, 2854
local QUIVER, ARROW = 2859, 3447
local player = hunter.enter("Mira")
world:setLevel("Mira", 60)
hunter.goHome()

-- His copy is of an older client, which had another "hp.lua".
local script, note = "/bot/cavebot_1.3/hp.lua", "/bot/cavebot_1.3/copied_files.txt"
local checksum = g_files.sha256Of(script)
assert(g_files.write(script, "error('old')"))
assert(g_files.write(note, (g_files.read(note):gsub(checksum, g_files.sha256Of(script)))))
local run = hunter.open("cavebot_1.3")

local tabs = {}
for i, tab in ipairs(hunter.sets.part("botTabs"):getChildren()) do tabs[i] = tab:getText() end
assert(table.concat(tabs, " ") == "Main Cave Target HP Tools")
assert(drive.findText("Config version: 1.3", hunter.tab("Main")))
drive.clickText("Forum")
assert(hunter.sets.messages()[1]:starts("Forum has no address"))

local function toggle(tab, text)
  local switch = assert(drive.findText(text, hunter.tab(tab)), text)
  local row = switch:getParent():getId() == "content" and switch or switch:getParent()
  row:getParent():ensureChildVisible(row)
  drive.click(switch)
end

local function carry(contents)
  world:give("Mira", {id = BACKPACK, contents = contents}, InventorySlotBack)
  drive.pause(100)
  g_session.openContainer(player:getInventoryItem(InventorySlotBack))
  drive.pause(100)
end

local function amount(id) return player:getItemsCount(id) end
local function setHealth(percent) world:setHealth("Mira", math.floor(player:getMaxHealth() * percent / 100)) end

-- A new character heals himself without being told, inside the band.
carry({{id = POTION, count = 5}, {id = HAM}, {id = RING}, {id = WALL_RUNE, count = 2}})
setHealth(90)
drive.pause(1000)
local before = said("exura")
drive.pause(2000)
assert(said("exura") == before)
setHealth(75)
await(function() return said("exura") > before end)
await(function() return player:getHealthPercent() > 80 end)
toggle("HP", "0% <= HP% <= 80%")

-- A ring takes another one's place.
local MIGHT_RING = 3048
world:give("Mira", MIGHT_RING, InventorySlotFinger)
run("storage.autoEquip[1].on = true reload()")
drive.pause(100)
setHealth(40)
await(function() return amount(POTION) < 5 end)
await(function() return amount(WORN_RING) == 1 and amount(MIGHT_RING) == 1 end)

-- In need he says the stronger spell.
drive.pause(1000) -- until the last one has cooled down
before = said("exura")
run("storage.healing1.on, storage.healing2.on = true, true")
setHealth(5)
await(function() return said("exura vita") > 0 end)
assert(said("exura") == before)
run("storage.healing1.on, storage.healing2.on = false, false")
setHealth(100)

world:setMana("Mira", player:getMaxMana())
for macro, state in pairs({haste = "hasHaste()", ["mana shield"] = "hasManaShield() or hasNewManaShield()"}) do
  toggle("HP", macro)
  drive.press("Right") -- he hastes only on his way
  drive.press("Left")
  await(function() return run("return " .. state) end, 3000)
end
local casts = #drive.requests("talk")
drive.shot("bot-hp.png")
await(function() return amount(HAM) == 0 end)
assert(#drive.requests("talk") == casts)

-- A wall counts down, and goes on counting when it is seen again.
local square = hunter.at(2, 0)
g_session.useInventoryItemWith(WALL_RUNE, g_world.getTile(square):getGround())
local function secondsLeft() return math.round(g_world.getTile(square):getCountdown() / 1000) end
await(function() return secondsLeft() == 20 end)
world:moveTo("Mira", hunter.at(30, 0))
drive.pause(13900)
hunter.goHome()
assert(secondsLeft() == 5, secondsLeft())
drive.pause(5100)
assert(g_world.getTile(square):isWalkable() and secondsLeft() == 0)

-- The cure of a paralysis does not wait for the mana shield, and many cures do not hold up the next shield.
run("storage.antiParalyze = 'utani gran hur'")
toggle("HP", "anti paralyze")
drive.pause(3000)
world:setStates("Mira", PlayerStates.Paralyze)
await(function() return said("utani gran hur") > 0 end)
run("storage.antiParalyze = 'utani hur'")
local isShielded = false
connect(g_session, {onTalk = function(_, _, _, text) isShielded = isShielded or text == "utamo vita" end})
await(function()
  world:setMana("Mira", player:getMaxMana())
  world:setStates("Mira", PlayerStates.Paralyze)
  return isShielded
end, 20000)
toggle("HP", "anti paralyze")
drive.press("Right")
drive.press("Left")
await(function() return run("return hasHaste() and (hasManaShield() or hasNewManaShield())") end)

-- Tools
carry({{id = GOLD, count = 60}, {id = FLASK}, {id = GOLD, count = 70}, {id = ARROW, count = 30}})
world:place(hunter.at(1, 0), {id = 2853, contents = {{id = GOLD, count = 100}, {id = FLASK}}})
drive.pause(100)
g_session.openContainer(g_world.getTile(hunter.at(1, 0)):getTopUseThing())
world:give("Mira", {id = QUIVER, contents = {{id = ARROW, count = 60}}}, InventorySlotRight)
drive.pause(100)
g_session.openContainer(player:getInventoryItem(InventorySlotRight))
for _, macro in ipairs {"Stack items", "drop items"} do toggle("Tools", macro) end
local function count(id)
  local total = 0
  for _, item in ipairs(g_session.getContainer(0):getItems()) do
    if item:getId() == id then total = total + item:getCount() end
  end
  return total
end
await(function() return count(PLATINUM) == 1 and count(GOLD) == 30 and count(FLASK) == 0 end)
drive.pause(3000)
assert(g_session.getContainer(1):getItemsCount() == 2, "what lies in a bag on the ground stays")
assert(g_session.getContainer(2):getItems()[1]:getCount() == 60, "he shoots from the quiver")

local function writeScript(button, script)
  toggle("Tools", button)
  rootWidget:getFocusedChild().text:setText(script)
  drive.clickText("Ok")
  drive.pause(100)
end
drive.expectLog("Ingame edior error:")
writeScript("Ingame hotkey editor", "nothing.here()")
writeScript("Ingame macro editor", "macro(1000, 'Greet', function() say('good day') end)")
toggle("Tools", "Greet")
await(function() return said("good day") > 0 end)
