-- The newest version that the client speaks: its own game data, its own messages, the same town.
drive.world(1525)
drive.enterGame("Mira")
local player = g_session.getLocalPlayer()
assert(g_session.getClientVersion() == 1525 and g_session.hasFeature(GameProficiency))
assert(#g_types.getItemTypes(0, 33) > 50, "the market knows no items")
assert(g_types.getRace(1) and g_types.getProficiencyFile() ~= "")

local start = player:getPosition()
g_session.walk(2)
assert(drive.waitFor(function() return player:getPosition().y == start.y + 1 end), "no step")
local seen
g_session.onTextMessage = function(mode, text) seen = text end
g_session.look(player:getInventoryItem(3))
assert(drive.waitFor(function() return seen end) and seen:find("backpack"))

local opened
Container.onContainerOpen = function(container) opened = container end
g_session.openContainer(player:getInventoryItem(3))
assert(drive.waitFor(function() return opened end), "the backpack stays closed")
assert(#opened:getItems() > 3)
drive.send("onLevelChange", {level = 36, percent = 5025})
assert(drive.waitFor(function() return player:getLevel() == 36 end))
assert(player:getLevelPercent() == 50.25)
drive.shot("newest.png")
