-- A player who clicks, points, scrolls and types at random, and does the same again for the same seed.

local seed, isTelling = ...
local player = {}

local state = seed * 7919 + 17
function player.random(count)
  state = state * 48271 % 2147483647
  return state % count + 1
end
function player.pick(list) return list[player.random(#list)] end
local random, pick = player.random, player.pick

local function isShown(widget) return widget and not widget:isDestroyed() and widget:isVisible() end

function player.onTop()
  local children = rootWidget:getChildren()
  for place = #children, 1, -1 do
    if children[place]:isVisible() and not children[place]:isPhantom() then return children[place] end
  end
end

-- What can be pointed at. Of a long list only a few rows, so that the buttons beside it get their turn.
local function gather(widget, found)
  if not widget:isVisible() then return found end
  local children = widget:getChildren()
  if #children == 0 or not widget:isPhantom() then found[#found + 1] = widget end
  for _, child in ipairs(children) do
    if #children <= 12 or random(#children) <= 12 then gather(child, found) end
  end
  return found
end

local ACTIONS = {
  click = function(point) drive.click(point) end,
  doubleClick = function(point) drive.doubleClick(point) end,
  rightClick = function(point) drive.click(point, "right") end,
  point = function(point)
    drive.move(point)
    drive.pause(600)
  end,
  scroll = function(point) drive.wheel(point, pick({"up", "down", "down"})) end,
  drag = function(point) drive.drag(point, {x = point.x + random(200) - 100, y = point.y + random(60) - 30}) end,
  type = function(point)
    drive.click(point)
    drive.write(pick({"a", "1", "99999999999"}))
  end,
  press = function() drive.press(pick({"Enter", "Up", "Down", "End", "Tab"})) end,
}
local CHANCES = {"click", "click", "click", "click", "click", "click", "click", "click", "doubleClick", "rightClick", "point",
                 "scroll", "drag", "type", "press"}

-- Does so many things in a widget, and in the menus and dialogs that this opens.
function player.use(widget, times)
  local place = widget
  for _ = 1, times do
    if not isShown(place) then place = widget end
    if not isShown(place) then return end
    local target, action, top = pick(gather(place, {})), pick(CHANCES), player.onTop()
    if isTelling then print(action .. " " .. target:getId() .. " in " .. place:getId()) end
    ACTIONS[action](drive.pointOf(target))
    if player.onTop() ~= top then place = player.onTop() end
  end
end

function player.closeDialogs()
  for _ = 1, 6 do drive.press("Escape") end
end

return player
