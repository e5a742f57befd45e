-- Pushes creatures. The hotkey marks a creature, then the square for it. Held down, it marks a square to be kept clear.

local Forms = Ulvane.Forms

local FIELDS = {[2118] = true, [105] = true, [2122] = true}
local WALLS = {[2129] = true, [2130] = true}
local FIELD_REMOVER = 3148
local FIRST_STAIRS_COLOR, LAST_STAIRS_COLOR = 210, 213 -- on the minimap

local TARGET_COLOR = "#00FF00"
local OWN_TEXTS = {TARGET = true, DEST = true, CLEAR = true}
local HELD_AFTER, PUSH_PAUSE = 2500, 2000
local RUNE_LEAD, USE_LASTS = 500, 700 -- milliseconds beyond the push delay
local SIGHT = 10

local config = toolSettings("storage.pushmax",
  {enabled = true, isUsed = false, pushDelay = 1060, pushMaxRuneId = 3188, mwallBlockId = 2128, pushMaxKey = "PageUp"})

pushWindow = Forms.window("PushMaxWindow")
local ui = Forms.parts(pushWindow)
local function showDelay() ui.delayText:setText("Push Delay: " .. config.pushDelay) end
showDelay()
Forms.bindValue(ui.delay, config, "pushDelay", showDelay)
Forms.bindItem(ui.runeId, config, "pushMaxRuneId")
Forms.bindItem(ui.mwallId, config, "mwallBlockId")
Forms.bindText(ui.hotkey, config, "pushMaxKey")

setDefaultTab("Main")
Forms.toolPanel("pushmax", tr("PUSHMAX"), config, pushWindow).settings:setId("push")

-- The marks

local pushTarget, destination, cleanTile
local labelled, holdTime = {}, 0

local function label(tile, text)
  tile:setText(text)
  table.insert(labelled, tile)
  return tile
end

local function reset()
  for _, tile in ipairs(labelled) do
    if OWN_TEXTS[tile:getText()] then tile:setText("") end
  end
  if pushTarget then pushTarget:clearMark() end
  labelled, pushTarget, destination, cleanTile = {}, nil, nil, nil
end

-- Of two creatures or tiles; nothing when one is out of sight.
local function distance(a, b)
  local from, to = a:getPosition(), b:getPosition()
  return from and to and from.z == to.z and getDistanceBetween(from, to)
end

onKeyDown(function(keys)
  if not config.enabled or keys ~= config.pushMaxKey then return end
  holdTime = now
  local tile = getTileUnderCursor()
  if not tile then return end
  if not pushTarget then
    pushTarget = tile:getCreatures()[1]
    if pushTarget then
      label(tile, "TARGET")
      pushTarget:mark(TARGET_COLOR)
    end
  elseif not destination and distance(tile, pushTarget) == 1 then
    destination = label(tile, "DEST")
    config.isUsed = true -- so its runes are kept when the loot is stashed
  else
    reset()
  end
end)

onKeyPress(function(keys)
  if not config.enabled or keys ~= config.pushMaxKey then return end
  local tile = getTileUnderCursor()
  if not tile then return end
  if now - holdTime > HELD_AFTER then
    if not cleanTile then
      cleanTile = label(tile, "CLEAR")
    elseif distance(tile, cleanTile) ~= 0 then
      reset()
    end
  end
  -- So the key's first repetition counts as holding it.
  holdTime = 0
end)

onCreaturePositionChange(function(creature)
  if not config.enabled or #labelled == 0 then return end
  if creature == player or destination and creature == pushTarget and distance(creature, destination) == 0 then reset() end
end)

-- Pushing

local function push(creature, tile)
  g_session.move(creature, tile:getPosition(), 1)
  delay(PUSH_PAUSE)
end

local function hasField(tile)
  for _, item in ipairs(tile:getItems()) do
    if FIELDS[item:getId()] then return true end
  end
  return false
end

local function isNearStairs(tile, neighbours)
  for _, other in ipairs(neighbours) do
    local color = g_world.getMinimapColor(other:getPosition())
    if color >= FIRST_STAIRS_COLOR and color <= LAST_STAIRS_COLOR and distance(tile, other) <= 1 then return true end
  end
  return false
end

local function keepClear()
  if distance(player, cleanTile) ~= 1 then return reset() end
  local creature = cleanTile:getCreatures()[1]
  if not creature then return end
  local neighbours = getNearTiles(cleanTile:getPosition())
  for _, tile in ipairs(neighbours) do
    if tile:isWalkable() and #tile:getCreatures() == 0 and not hasField(tile) and not isNearStairs(tile, neighbours) then
      return push(creature, tile)
    end
  end
end

local function isWall(thing) return thing and (WALLS[thing:getId()] or thing:getId() == config.mwallBlockId) end

-- Potions would get in the way of the push.
local function holdOtherUses()
  Ulvane.isUsing = true
  schedule(config.pushDelay + USE_LASTS, function() Ulvane.isUsing = false end)
end

-- The server's answer shows whether it has to be done again.
local function useOnce(itemId, target)
  useWith(itemId, target)
  delay(USE_LASTS)
end

local function pushToDestination()
  local place = pushTarget:getTile()
  if not place then return reset() end -- it has died
  if distance(pushTarget, destination) ~= 1 then return end
  local countdown = destination:getCountdown()
  local isSoon = countdown < config.pushDelay + RUNE_LEAD
  if not destination:isWalkable() then
    if not isWall(destination:getTopUseThing()) then return reset() end
    if isSoon then holdOtherUses() end
    if countdown > config.pushDelay then return end
  end

  -- What lies under the creature would be moved in its place.
  local underfoot = place:getTopUseThing()
  if isSoon and underfoot and underfoot:isItem() and underfoot:isMoveable() then
    useOnce(config.pushMaxRuneId, pushTarget)
  elseif not hasField(destination) then
    push(pushTarget, destination)
  elseif destination:canShoot(SIGHT) then
    useOnce(FIELD_REMOVER, destination:getTopUseThing())
  end
end

macro(50, function()
  if not config.enabled then return end
  if cleanTile then
    keepClear()
  elseif destination then
    pushToDestination()
  end
end)
