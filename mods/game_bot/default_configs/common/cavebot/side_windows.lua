-- A side column that is too full closes windows, and so their containers: the depot's chest would close the backpack
-- that is to be filled. While the route runs, all windows keep their room, even beyond the column's lower end.

local screen = modules.game_interface
local COLUMNS = {screen.getRightPanel(), screen.getRightExtraPanel(), screen.getLeftPanel(), screen.getLeftExtraPanel()}

local held = {}

local function hold()
  for i = #held, 1, -1 do
    if held[i]:isDestroyed() then table.remove(held, i) end
  end
  for _, column in ipairs(COLUMNS) do
    for _, window in ipairs(column:getChildren()) do
      if not window.keepsItsRoom then
        window.keepsItsRoom = true
        table.insert(held, window)
      end
    end
  end
end

local function release()
  if not held[1] then return end
  for _, window in ipairs(held) do
    if not window:isDestroyed() then window.keepsItsRoom = nil end
  end
  held = {}
  for _, column in ipairs(COLUMNS) do column:fitAll() end
end

onContainerOpen(function()
  if CaveBot.isOn() then hold() end
end)
onSetEnd(release)

-- A change of routes switches the walker off and at once on again, hence the wait.
function CaveBot.holdSideWindows(on)
  if on then return hold() end
  schedule(100, function()
    if CaveBot.isOff() then release() end
  end)
end
