-- The client and the practice world understand each other: a game begins, steps are taken on both sides alike, what the
-- world says arrives, and the world can end the game.
local heard = {}
g_session.onTextMessage = function(mode, text) heard[#heard + 1] = text end

drive.enterGame("Rowan")
local world, player = drive.world(), g_session.getLocalPlayer()
local start = player:getPosition()
assert(#g_world.getTile(start):getThings() >= 2)  -- the temple's floor, and the character
assert(player:getInventoryItem(3):getName() == "backpack")

g_session.walk(0)
assert(drive.waitFor(function() return player:getPosition().y == start.y - 1 end), "no step")
assert(drive.requests("walk")[1].direction == 0)

local wolf = world:addCreature({name = "Wolf", type = 1, healthPercent = 100, outfit = {type = 22}}, start)
assert(drive.waitFor(function() return g_world.getCreature(wolf) end), "no wolf")
assert(g_world.getCreature(wolf):getName() == "Wolf")

drive.send("onTextMessage", {mode = 48, text = "Beware of the wolf!"})
assert(drive.waitFor(function() return table.contains(heard, "Beware of the wolf!") end), "no text")

-- Squares come and go as one walks, also over stairs: in the end the client knows what it would know from the start.
local function known()
  local squares = {}
  for floor = 0, 15 do
    for _, tile in ipairs(g_world.getTilesOfFloor(floor)) do
      local text = tile:getPosition().x .. "," .. tile:getPosition().y .. "," .. floor .. ":"
      for _, item in ipairs(tile:getItems()) do text = text .. " " .. item:getId() end
      squares[#squares + 1] = text
    end
  end
  return table.concat(squares, "\n")
end
local place
local function go(x, y, z, dx, dy, steps)  -- there, and then so many steps further
  for step = 0, steps do
    place = {x = x + dx * step, y = y + dy * step, z = z}
    world:moveTo("Rowan", place)
  end
end
go(start.x, start.y, 7, 1, 1, 20)
go(1118, 1108, 6, 1, 0, 5)  -- the inn's upper floor
go(1118, 1108, 8, 0, 1, 4)  -- and its cellar
go(1100, 1098, 7, -1, 0, 25)
assert(drive.waitFor(function() return player:getPosition().x == place.x end))
drive.pause(50)
local walked = known()
assert(#walked > 1000)

world:kick("Rowan")
assert(drive.waitFor(function() return not g_session.isOnline() end), "still playing")
drive.enterGame("Rowan")
assert(g_session.getLocalPlayer():getPosition().x == place.x)
assert(known() == walked, "the client knows other squares than it sees")
