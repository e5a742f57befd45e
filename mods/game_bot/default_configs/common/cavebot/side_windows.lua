-- A side column that is too full closes windows, and so their containers: the depot's chest would close the backpack
-- that is to be filled. While the route runs or corpses are looted, all windows keep their room, even beyond the column's
-- lower end.

local screen = modules.game_interface
local COLUMNS = {screen.getRightPanel(), screen.getRightExtraPanel(), screen.getLeftPanel(), screen.getLeftExtraPanel()}

local held = {}  -- {window, wasFolded}; a window that is folded up is "on"
local needs = {route = false, looting = false}

local function isNeeded() return needs.route or needs.looting end

local function hold()
  for i = #held, 1, -1 do
    if held[i].window:isDestroyed() then table.remove(held, i) end
  end
  for _, column in ipairs(COLUMNS) do
    for _, window in ipairs(column:getChildren()) do
      if not window.keepsItsRoom then
        window.keepsItsRoom = true
        table.insert(held, {window = window, wasFolded = window:isOn()})
      end
    end
  end
end

local function release()
  if not held[1] then return end
  for _, each in ipairs(held) do
    if not each.window:isDestroyed() then
      each.window.keepsItsRoom = nil
      if each.window:isOn() and not each.wasFolded then each.window:maximize() end  -- the column has folded it
    end
  end
  held = {}
  for _, column in ipairs(COLUMNS) do column:fitAll() end
end

onContainerOpen(function()
  if isNeeded() then hold() end
end)
onSetEnd(release)

-- A change of routes switches the walker off and at once on again, hence the wait.
function CaveBot.holdSideWindows(on, need)
  needs[need or "route"] = on
  if on then return hold() end
  schedule(100, function()
    if not isNeeded() then release() end
  end)
end
