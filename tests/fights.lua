-- Fights as a client meets them: the requests go out, and the world answers.
drive.atVersions(860, 1525)
local player, world = drive.enterGame("Rowan"), drive.world()
local kSwords, kChase, kStand = 128, 1, 0
local function at(x, y, z) return {x = x, y = y, z = z or 7} end
local function monster(race, place)
  local id = world:addMonster(race, place)
  return drive.waitFor(function() return g_world.getCreature(id) end) and g_world.getCreature(id)
end
local told = {}
connect(g_session, {onTextMessage = function(_, text) told[#told + 1] = text end})
local function wasTold(part) return table.concat(told, "\n"):find(part, 1, true) end
local function isRefused(creature, reason)
  told = {}
  g_session.attack(creature)
  drive.pause(200)
  return not g_session.isAttacking() and wasTold(reason)
end

-- Nobody fights in the temple, and nobody with a player while the mode is secure.
drive.join("Mira")
world:moveTo("Mira", at(1110, 1090))
world:moveTo("Rowan", at(1100, 1084))
assert(isRefused(monster("Sheep", at(1101, 1084)), "protected place"))
world:moveTo("Rowan", at(1110, 1091))
drive.pause(100)
local mira = g_world.getCreature(1002)
assert(isRefused(mira, "Allow attacks on other players"))
g_session.setSafeFight(false)
g_session.attack(mira)
assert(drive.waitFor(function() return mira:getHealthPercent() < 100 end))
assert(bit.band(player:getStates(), kSwords) > 0)

-- Following ends the attack, and walks.
g_session.follow(mira)
world:moveTo("Mira", at(1110, 1094))
assert(drive.waitFor(function() return player:getPosition().y == 1093 end))
assert(not g_session.isAttacking())
world:kick("Mira")
assert(drive.waitFor(function() return not g_session.getFollowedCreature() end))

-- He stands or chases; what he kills leaves a corpse.
world:moveTo("Rowan", at(1110, 1090))
local sheep = monster("Sheep", at(1110, 1094))
g_session.setChaseMode(kChase)
g_session.attack(sheep)
drive.pause(20000)
assert(wasTold("Loot of a sheep") and not g_session.isAttacking())
assert(player:getPosition().y ~= 1090)
g_session.setChaseMode(kStand)
drive.pause(30000)
assert(bit.band(player:getStates(), kSwords) == 0)

-- A rune harms from afar, and is used up.
world:moveTo("Rowan", at(1110, 1090))
world:give("Rowan", 3155)
local dragon = monster("Red Dragon", at(1110, 1094))
g_session.useInventoryItemWith(3155, dragon)
assert(drive.waitFor(function() return dragon:getHealthPercent() < 100 end))

-- The dragon comes and kills him, and he wakes in the temple.
local died
connect(g_session, {onDeath = function() died = true end})
for _ = 1, 60 do
  if not died then drive.pause(1000) end
end
assert(died and wasTold("due to an attack by a red dragon"))
drive.logOut()
player = drive.enterGame("Rowan")
assert(player:getPosition().x == 1100 and player:getHealth() == player:getMaxHealth())

-- A monster of a spawn comes back. Rowan stands where he sees every square on which it may appear.
world:keepPeace()
world:moveTo("Rowan", at(1119, 1108, 8))
drive.pause(100)
local rat
for _, creature in ipairs(g_world.getSpectators(player:getPosition(), false)) do
  if creature:getName() == "Rat" then rat = creature end
end
local place, newcomer = rat:getPosition()
world:setHealth(rat:getId(), 0)
drive.pause(50)
local corpse
for _, item in ipairs(g_world.getTile(place):getItems()) do corpse = corpse or item:getId() == 4011 end
assert(corpse)
drive.pause(61000)
for _, creature in ipairs(g_world.getSpectators(player:getPosition(), false)) do
  newcomer = newcomer or creature:getId() > dragon:getId()
end
assert(newcomer)

-- A bow reaches far, and each shot takes an arrow.
drive.logOut()
player = drive.enterGame("Wren")
world:moveTo("Wren", at(1110, 1090))
local bear, arrows = monster("Bear", at(1110, 1094)), player:getInventoryItem(10):getCount()
g_session.attack(bear)
drive.pause(3000)
assert(bear:getHealthPercent() < 100 and player:getPosition().y == 1090)
assert(player:getInventoryItem(10):getCount() == arrows - 2)
