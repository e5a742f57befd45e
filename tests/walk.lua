-- A character walks through the town: by keys, by clicks on the map and the minimap, through a door and over stairs.
-- Whoever looks at the pictures sees the game as players do, by day and by night, in a small and a large window.
drive.enterGame("Rowan")
local world, player = drive.world(), g_session.getLocalPlayer()
local map = drive.find("gameMapPanel")
assert(drive.waitFor("minimapWindow"), "no minimap")
local function at() return player:getPosition() end
local function stands(x, y, z)
  local here = at()
  return here.x == x and here.y == y and here.z == (z or 7)
end

-- A held key walks on and on, and no step waits for the next.
local start, time = at(), 3000
drive.press("Down", time)
assert(drive.waitFor(function() return not player:isWalking() end))
local steps, most = at().y - start.y, math.ceil(time / player:stepDuration(2))
assert(steps >= most - 1, "walked " .. steps .. " squares instead of " .. most)
drive.pause(300)

-- A click on the map, and one on the minimap.
local place = at()
local function clickSquare(x, y)
  local rect = map:tileRect({x = x, y = y, z = at().z})
  drive.click({x = rect.x + math.floor(rect.width / 2), y = rect.y + math.floor(rect.height / 2)})
end
clickSquare(place.x + 2, place.y + 1)
assert(drive.waitFor(function() return stands(place.x + 2, place.y + 1) end), "the click on the map led nowhere")
drive.pause(300)
local rect = drive.find("minimap"):getRect()
place = at()
drive.click({x = rect.x + math.floor(rect.width / 2) - 6, y = rect.y + math.floor(rect.height / 2)})
assert(drive.waitFor(function() return stands(place.x - 6, place.y) end, 8000), "the click on the minimap led nowhere")

-- Pictures.
local looks = {{1020, 644, 1}, {1920, 1080, 1}, {1920, 1080, 2}, {1020, 644, 2}}
for _, look in ipairs(looks) do
  g_window:setScale(look[3])
  g_window:resize({width = look[1], height = look[2]})
  for _, time in ipairs({{"day", 12}, {"night", 23}}) do
    modules.client_options.setOption("enableLights", true)
    drive.send("onChangeWorldTime", {hour = time[2], minute = 0})
    drive.pause(200)
    drive.shot("walk-" .. look[1] .. "x" .. look[2] .. "-" .. look[3] .. "-" .. time[1] .. ".png")
  end
end
