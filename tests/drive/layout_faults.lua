-- Finds visible widgets that are cut off, overlap or stick out.

local kAlignRight, kAlignBottom, kAlignCenterX, kAlignCenterY = 2, 8, 16, 32
local kLeading = 3  -- pixels above and below a line that its letters seldom reach

-- Their text scrolls, and what stands on a map goes out of sight with it.
local scrollsText = {UITextEdit = true, UITextView = true, UISpinBox = true, UISearchField = true}
local isMap = {UIGameMap = true, UIMapView = true, UIMinimap = true, UIMinimapView = true}
-- No other text may run into these.
local isControl = {UIButton = true, UIComboBox = true, UITextEdit = true, UISpinBox = true, UISearchField = true,
                   UIScrollBar = true}

-- Boxes are {left, top, right, bottom}.

local function boxOf(rect) return {rect.x, rect.y, rect.x + rect.width, rect.y + rect.height} end

local function common(a, b)
  return {math.max(a[1], b[1]), math.max(a[2], b[2]), math.min(a[3], b[3]), math.min(a[4], b[4])}
end

local function isEmpty(box) return box[3] <= box[1] or box[4] <= box[2] end

-- By how many pixels a box sticks out of another: sideways, and up or down.
local function excess(box, room)
  return math.max(room[1] - box[1], 0) + math.max(box[3] - room[3], 0),
         math.max(room[2] - box[2], 0) + math.max(box[4] - room[4], 0)
end

local function aligned(room, length, align, atEnd, inMiddle)
  if bit.band(align, atEnd) ~= 0 then return room - length end
  return bit.band(align, inMiddle) ~= 0 and math.floor((room - length) / 2) or 0
end

-- Where a widget's letters stand, and where they may.
local function lettersOf(widget)
  local area = (widget.padsText or widget.className == "UIComboBox") and widget.paddingRect or widget:getRect()
  local size, align, offset = widget:getTextSize(), widget:getTextAlign(), widget:getTextOffset()
  local x = area.x + offset.x + aligned(area.width, size.width, align, kAlignRight, kAlignCenterX)
  local y = area.y + offset.y + aligned(area.height, size.height, align, kAlignBottom, kAlignCenterY)
  return {x, y + kLeading, x + size.width, y + size.height - kLeading}, boxOf(area)
end

local function nameOf(widget)
  local described = widget
  while described:getSource() == "" and described:getParent() do described = described:getParent() end
  local text = widget:getText():gsub("\n", " "):sub(1, 50)
  local name = widget:getId() ~= "" and widget:getId() or widget:getClassName()
  return string.format("%s%s (%s)", name, text ~= "" and ' "' .. text .. '"' or "", described:getSource())
end

local function isWindow(widget) return widget:getClassName() == "UIMiniWindow" or widget:getClassName() == "UIWindow" end

local function isPainted(widget)
  return widget:getImageSource() or widget:getIconSource() or widget:getClassName() == "UIItem"
end

-- Whether what it cuts off at its sides, and above and below, can be scrolled into sight.
local function scrolls(widget)
  local class = (widget:getId() == "viewport" and widget:getParent() or widget):getClassName()
  if class == "UIMoveableTabBar" then return true, false end
  local isList = class == "UIListView" or class == "UIConsoleBuffer" or class == "UITreeView" or class == "UITable"
  if class ~= "UIScrollArea" and class ~= "UIHTML" then return false, isList end
  return widget.horizontalScrollBar ~= nil, true
end

local Check = {}
Check.__index = Check

function Check:report(widget, fault, ...)
  self.faults[#self.faults + 1] = nameOf(widget) .. " " .. string.format(fault, ...)
end

-- `sight` is the area that its ancestors do not clip; `reach` adds what scrolling can bring into view.
function Check:text(widget, sight, reach)
  local letters, area = lettersOf(widget)
  if widget:getTextWrap() and widget:isClipping() and widget:getText():find("%.%.%.$") then
    return common(letters, common(area, sight))  -- only its beginning is meant to be seen
  end
  local wide, high = excess(letters, area)
  local cutWide, cutHigh = excess(letters, reach)
  if wide > 0 and area[3] > area[1] then
    self:report(widget, "lacks %d px of width", wide)
  elseif high > 0 and area[4] > area[2] then
    self:report(widget, "lacks %d px of height", high)
  elseif cutWide + cutHigh > 0 then
    self:report(widget, "is cut off by %d px", math.max(cutWide, cutHigh))
  end
  return common(letters, sight)
end

function Check:visit(widget, sight, reach)
  if not widget:isVisible() or widget:getOpacity() == 0 then return end
  local class, box = widget:getClassName(), boxOf(widget:getRect())
  local hasText = widget:getText():find("%S") and not scrollsText[class]
  local seen = hasText and self:text(widget, sight, reach)
  if isControl[class] and isPainted(widget) then seen = common(box, sight) end
  if seen and not isEmpty(seen) and (hasText or class ~= "UIButton") then
    self.marks[#self.marks + 1] = {widget = widget, box = seen}
  end

  if isPainted(widget) then seen = common(box, sight) end
  if seen and not isEmpty(seen) then
    local out = math.max(excess(seen, self.frame))
    if out > 0 then return self:report(widget, "leaves its window by %d px", out) end
  end
  if isMap[class] then return end

  if widget:isClipping() then
    local inside, sideways, upwards = boxOf(widget:getPaddingRect()), scrolls(widget)
    sight, reach = common(sight, inside), common(reach, inside)
    if sideways then reach[1], reach[3] = -math.huge, math.huge end
    if upwards then reach[2], reach[4] = -math.huge, math.huge end
  end
  for _, child in ipairs(widget:getChildren()) do
    if isWindow(child) then self.windows[#self.windows + 1] = child else self:visit(child, sight, reach) end
  end
end

local function isInside(widget, ancestor)
  while widget and widget ~= ancestor do widget = widget:getParent() end
  return widget ~= nil
end

function Check:overlaps()
  for i, later in ipairs(self.marks) do
    for k = 1, i - 1 do
      local earlier = self.marks[k]
      if not isEmpty(common(earlier.box, later.box)) and not isInside(later.widget, earlier.widget) then
        self:report(later.widget, "overlaps %s", nameOf(earlier.widget))
      end
    end
  end
end

-- The windows inside it, such as those of the side columns, are checked each for itself: they may lie on each other.
local function checkWindow(window, faults)
  if not window:isVisible() then return end
  local check = setmetatable({faults = faults, marks = {}, windows = {}, frame = boxOf(window:getRect())}, Check)
  local out = math.max(excess(check.frame, boxOf(rootWidget:getRect())))
  if out > 0 then check:report(window, "leaves the screen by %d px", out) end
  local everywhere = {-math.huge, -math.huge, math.huge, math.huge}
  check:visit(window, everywhere, everywhere)
  check:overlaps()
  for _, inner in ipairs(check.windows) do checkWindow(inner, faults) end
end

-- A line for each fault in this window or, without one, in all that is on the screen:
--   okButton "Abbrechen" (/modules/game_stash/stash.qnui:80) lacks 12 px of width
function drive.layoutFaults(window)
  local faults = {}
  for _, widget in ipairs(window and {window} or rootWidget:getChildren()) do checkWindow(widget, faults) end
  return faults
end
