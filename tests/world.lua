-- The client and the practice world understand each other: a game begins, steps are taken on both sides alike, what the
-- world says arrives, and the world can end the game.
local heard = {}
g_session.onTextMessage = function(mode, text) heard[#heard + 1] = text end

drive.enterGame("Rowan")
local world, player = drive.world(), g_session.getLocalPlayer()
local start = player:getPosition()
assert(#g_world.getTile(start):getThings() >= 2)  -- the temple's floor, and the character
assert(player:getInventoryItem(3):getId() == 2854)  -- a backpack

g_session.walk(0)
assert(drive.waitFor(function() return player:getPosition().y == start.y - 1 end), "no step")
assert(drive.requests("walk")[1].direction == 0)

local wolf = world:addCreature({name = "Wolf", type = 1, healthPercent = 100, outfit = {type = 22}}, start)
assert(drive.waitFor(function() return g_world.getCreatureById(wolf) end), "no wolf")
assert(g_world.getCreatureById(wolf):getName() == "Wolf")

drive.send("onTextMessage", {mode = 48, text = "Beware of the wolf!"})
assert(drive.waitFor(function() return table.contains(heard, "Beware of the wolf!") end), "no text")

world:kick("Rowan")
assert(drive.waitFor(function() return not g_session.isOnline() end), "still playing")
