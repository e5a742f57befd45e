-- A character walks through the town: by keys, by clicks on the map and the minimap, through a door and over stairs.
-- Whoever looks at the pictures sees the game as players do, by day and by night, in a small and a large window.
drive.enterGame("Rowan")
local world, player = drive.world(), g_session.getLocalPlayer()
local map = drive.find("gameMapPanel")
assert(drive.waitFor("minimapWindow"), "no minimap")

local function at() return player:getPosition() end
local function go(x, y, z)
  -- The last key may still have a step to come, which he would take there.
  drive.pause(100)
  drive.waitFor(function() return not player:isWalking() end)
  drive.pause(100)
  drive.waitFor(function() return not player:isWalking() end)
  world:moveTo("Rowan", {x = x, y = y, z = z or 7})
  drive.pause(300)
end
local function arrives(x, y, z)
  return drive.waitFor(function() return at().x == x and at().y == y and at().z == (z or 7) end, 8000)
end
local function pointOf(x, y)
  local rect = map:tileRect({x = x, y = y, z = at().z})
  return {x = rect.x + math.floor(rect.width / 2), y = rect.y + math.floor(rect.height / 2)}
end

-- A held key walks on and on, and no step waits for the next.
local kSouth = 2
go(1112, 1070)
local start, time = at(), 3000
drive.press("Down", time)
drive.waitFor(function() return not player:isWalking() end)
local steps, most = at().y - start.y, math.ceil(time / player:stepDuration(false, kSouth))
assert(steps >= most - 1, "walked " .. steps .. " squares instead of " .. most)

-- A tap is one step.
drive.pause(300)
start = at()
drive.press("Left", 60)
assert(arrives(start.x - 1, start.y))
drive.pause(500)
assert(at().x == start.x - 1, "a tap walked on")

-- Clicks: on the map, and on the minimap where he has been before.
drive.click(pointOf(at().x + 2, at().y + 1))
assert(arrives(start.x + 1, start.y + 1), "the click on the map led nowhere")
drive.pause(300)
start = at()
local minimap = drive.find("minimap")
local rect, scale = minimap:getRect(), minimap:getScale()
drive.click({x = rect.x + math.floor(rect.width / 2), y = rect.y + math.floor(rect.height / 2 - 8 * scale)})
assert(arrives(start.x, start.y - 8), "the click on the minimap led nowhere")

-- A closed door stops him. Ctrl and a click open it, and he walks through.
local kClosedDoor, kOpenDoor = 1629, 1630
drive.pause(300)
start = at()
local door = {x = start.x, y = start.y + 1, z = start.z}
world:addItem(kClosedDoor, 1, door)
drive.pause(200)
drive.press("Down", 200)
assert(at().y == start.y, "he walks through a closed door")
drive.hold("Ctrl", true)
drive.click(pointOf(door.x, door.y))
drive.hold("Ctrl", false)
assert(drive.waitFor(function() return g_world.getTile(door):isWalkable() end), "the door stays closed")
drive.pause(300)
drive.press("Down", 1200)
assert(at().y > start.y + 1, "he does not walk through the open door")

-- The temple's stairs lead to its cellar. Whoever still holds the key there does not go straight back over them.
go(1103, 1085)
drive.hold("Right", true)
assert(drive.waitFor(function() return at().z == 8 end), "the stairs lead nowhere")
local landing = at()
drive.pause(800)
assert(at().z == 8, "he goes up again")
drive.hold("Right", false)
drive.press("Left", 100)
assert(arrives(landing.x - 1, landing.y, 8), "he does not walk on")

-- Pictures.
local function see(name, hour)
  for _, look in ipairs({{1020, 644, 1}, {1920, 1080, 1}, {2040, 1288, 2}, {1920, 1080, 2}}) do
    g_window.scale = look[3]
    g_window.resize({width = look[1], height = look[2]})
    drive.pause(300)
    drive.send("onChangeWorldTime", {hour = hour, minute = 0})  -- the world's own clock goes on
    drive.pause(50)
    drive.shot(string.format("%s-%dx%d@%d.png", name, unpack(look)))
  end
end
go(1112, 1092)
modules.client_options.setOption("enableLights", true)
see("walk-day", 12)
see("walk-night", 23)
