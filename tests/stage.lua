-- What a test sets in the practice world arrives at the client, in each version that has game data.
for round, version in ipairs({860, 1332, 1525}) do
  local world = drive.world(version)
  drive.enterGame("Wren")
  local player = g_session.getLocalPlayer()
  local function check(what, holds) assert(drive.waitFor(holds), what .. " at " .. version) end

  world:setHealth("Wren", 40 + round)
  world:setMana("Wren", 1e6)
  world:setMoney("Wren", round)
  world:setStates("Wren", 129)
  check("health", function() return player:getHealth() == 40 + round end)
  check("mana", function() return player:getMana() == player:getMaxMana() end)
  check("money", function() return player:getResourceBalance(0) == round end)
  check("states", function() return player:getStates() == 129 end)

  local free, at = player:getFreeCapacity(), player:getPosition()
  world:give("Wren", {id = 3031, count = 10})
  check("the weight of a gift", function() return player:getFreeCapacity() < free end)
  world:give("Wren", {id = 3447, count = round}, 10)
  check("a worn gift", function() return player:getInventoryItem(10):getCount() == round end)
  local things = #g_world.getTile(at):getThings()
  world:place(at, 3264)
  check("a placed item", function() return #g_world.getTile(at):getThings() == things + 1 end)
  world:showEffect(at, 1)  -- which a topic offers

  world:kick("Wren")
  check("the end", function() return not g_session.isOnline() end)
end
