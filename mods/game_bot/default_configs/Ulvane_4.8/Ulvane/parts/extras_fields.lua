-- Magic walls and wild growths: their countdowns, and squares on which the bot keeps one.

local settings = storage.extras

local MAGIC_WALL, WILD_GROWTH = 2129, 2130
local LASTS = {[2128] = 20000, [MAGIC_WALL] = 20000, [WILD_GROWTH] = 45000}
local WALL_MARK, GROWTH_MARK = "HOLD MW", "HOLD WG"
local RUNES = {[WALL_MARK] = 3180, [GROWTH_MARK] = 3156}
local REACH = {x = 8, y = 6} -- the first squares that are too far
local CLEARS_AFTER = 1000 -- ms for which a key is held

local function itemId(thing) return thing:isItem() and thing:getId() end

-- Countdowns

local activeTimers = {} -- when the field ends, by position

onAddThing(function(tile, thing)
  local lasts = settings.timers and LASTS[itemId(thing)]
  if not lasts then return end
  local place = Ulvane.positionText(tile:getPosition())
  if (activeTimers[place] or -1) < now then activeTimers[place] = now + lasts end
  tile:setCountdown(activeTimers[place] - now)
end)

onRemoveThing(function(tile, thing)
  -- A square without ground has only gone out of sight.
  if not (settings.timers and LASTS[itemId(thing)] and tile:getGround()) then return end
  activeTimers[Ulvane.positionText(tile:getPosition())] = nil
  tile:setCountdown(0)
end)

-- Holding

local candidates = {} -- positions of marked squares that wait for their field
local keyDownAt = 0

local function markOfKey(keys)
  if not settings.holdMwall then return end
  local function isKeyOf(setting) return keys:lower() == setting:gsub("%s", ""):lower() end
  local mark = isKeyOf(settings.holdMwHot) and WALL_MARK or isKeyOf(settings.holdWgHot) and GROWTH_MARK
  return mark
end

local function isHeld(tile) return tile:getText():find("HOLD", 1, true) end

local function isInReach(position)
  return math.abs(position.x - posx()) < REACH.x and math.abs(position.y - posy()) < REACH.y
end

local function clearMarks()
  candidates = {}
  for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
    if isHeld(tile) then tile:setText("") end
  end
end

onKeyDown(function(keys)
  local mark = markOfKey(keys)
  if not mark then return end
  keyDownAt = now
  local tile = getTileUnderCursor()
  if not tile then return end
  if tile:getText() ~= "" then return tile:setText("") end
  tile:setText(mark)
  table.insert(candidates, tile:getPosition())
end)

onKeyPress(function(keys)
  if markOfKey(keys) and now - keyDownAt > CLEARS_AFTER then clearMarks() end
end)

local function needsField(tile)
  local top = tile:getTopUseThing()
  return top and itemId(top) ~= WILD_GROWTH and canShoot(tile:getPosition(), REACH.x) and not isInPz() and tile:isWalkable()
    and isInReach(tile:getPosition())
end

macro(50, function()
  if not (settings.holdMwall and candidates[1]) then return end
  for _, position in ipairs(table.copy(candidates)) do
    local tile = g_world.getTile(position)
    if tile and tile:getText() == "" then
      table.removevalue(candidates, position)
    elseif tile and needsField(tile) then
      return useWith(RUNES[tile:getText()] or RUNES[WALL_MARK], tile:getTopUseThing())
    end
  end
end)

onRemoveThing(function(tile, thing)
  if not (settings.holdMwall and itemId(thing) == MAGIC_WALL and isHeld(tile)) then return end
  table.insert(candidates, tile:getPosition())
  local rune, top = RUNES[tile:getText()], tile:getTopUseThing()
  if rune and top and isInReach(tile:getPosition()) then useWith(rune, top) end
end)

onAddThing(function(tile, thing)
  if not (settings.holdMwall and itemId(thing) == MAGIC_WALL and tile:getText() ~= "") then return end
  for i = #candidates, 1, -1 do
    if table.equals(candidates[i], tile:getPosition()) then table.remove(candidates, i) end
  end
end)
