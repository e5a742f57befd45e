-- Two keys show the floors above and below. The next step brings the view back.
-- While the chat is on, they type into it like all other characters.

local keyUp, keyDown = "=", "-"
local HIGHEST_FLOOR, LOWEST_FLOOR = 0, 15

local lockedLevel -- none while the view shows his own floor

local function view(floor)
  lockedLevel = floor
  modules.game_interface.getMapPanel():showOnlyFloor(floor)
end

onKeyPress(function(keys)
  local step = keys == keyDown and 1 or keys == keyUp and -1
  if step then view(math.max(HIGHEST_FLOOR, math.min((lockedLevel or posz()) + step, LOWEST_FLOOR))) end
end)

onPlayerPositionChange(function()
  if lockedLevel then view(nil) end
end)
