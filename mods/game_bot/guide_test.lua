-- The set that docs/script-sets.md builds does what the page says.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local files = {}
for name, code in g_files.read("/docs/script-sets.md"):gmatch("```lua (%S+)\n(.-)```") do files[name] = code end

local player = drive.enterGame("Mira")
local world = drive.world()
world:keepPeace()
world:give("Mira", 268)
sets.start("mine", files)
assert(not sets.status(), sets.status())

drive.clickText("Mine")
drive.clickText("Advertise")
drive.pause(25000)
assert(sets.timesSaid("Selling rat tails!") >= 2)
drive.clickText("Advertise")

assert(sets.timesSaid("exura") == 0)
world:setHealth("Mira", math.floor(player:getMaxHealth() / 2))
assert(drive.waitFor(function() return player:getHealth() > player:getMaxHealth() * 0.7 end, 20000))

world:setMana("Mira", 10)
drive.pause(1500)
drive.press("Insert")
assert(drive.waitFor(function() return player:getMana() > 60 end, 500))

local rowan = drive.join("Rowan")
for _ = 1, 2 do rowan.send("talkPrivately", {mode = MessageModes.PrivateTo, receiver = "Mira", text = "There?"}) end
drive.pause(500)
local answers = 0
for _, talk in ipairs(rowan.heard("onTalk")) do
  if talk.text == "I am hunting, back soon." then answers = answers + 1 end
end
assert(answers == 1)
modules.game_bot.botWindow:setHeight(380)
drive.clickText("Refill mana")
assert(drive.waitFor(function() return player:getMana() > 150 end))
drive.shot("bot-guide.png")

for race, squares in pairs({["Polar Bear"] = 1, Rat = 6}) do world:addMonster(race, {x = 1100 + squares, y = 1112, z = 7}) end
world:moveTo("Mira", {x = 1100, y = 1112, z = 7})
drive.clickText("Attack the nearest")
assert(drive.waitFor(function()
  local attacked = g_session.getAttackedCreature()
  return attacked and attacked:getName() == "Polar Bear"
end))

-- Ten minutes in the sewer, where some rats bite and others stand behind a wall
local experience = player:getExperience()
world:moveTo("Mira", {x = 1098, y = 1111, z = 8})
world:keepPeace(false)
drive.pause(600000)
assert(player:getHealth() > 0 and player:getExperience() > experience)
world:keepPeace()

drive.clickText("Count my gold")
local gold = assert(drive.findText("Gold coins: " .. player:getInventoryCount(3031)))
local window = gold:getParent()
assert(window:getText() == "My gold" and #drive.layoutFaults(window) == 0)
drive.shot("bot-guide-window.png")
drive.clickText("Close", window)
assert(window:isDestroyed())
