-- The extras that use things: one key for all tools, doors, skinning, the crosshair, loot bags, and the supply guard.

local settings = storage.extras
local setOf = Ulvane.Bags.idSet

local USABLE = setOf({
  435, 1629, 1630, 1632, 1633, 1764, 1948, 1968, 2772, 2773, 4911, 5007, 5107, 5108, 5116, 5117, 5120, 5122, 5125, 5126,
  5281, 5282, 5542, 5733, 5734, 5736, 5737, 6249, 6250, 6252, 6253, 6256, 6257, 6264, 7131, 7132, 7727, 8255, 8256, 8257,
  8258, 11705, 11708, 20453, 20454, 20474, 21051, 23873, 23877, 27260, 30049, 30742, 30776, 30777, 30823, 30824, 31115,
  31116, 31118, 31120, 31129, 31130, 31199, 31200, 31202, 31228, 31262, 33262, 34847,
})
-- The setting that names the tool, and what the tool works on.
local TOOL_WORK = {
  {tool = "shovel", ids = setOf({593, 606, 608, 867})},
  {tool = "rope", ids = setOf({386, 421, 12202, 12935, 14238, 17238, 21966})},
  {tool = "machete", ids = setOf({2130, 3696})},
  {tool = "scythe", ids = setOf({3653})},
}
local DOORS = setOf({
  1629, 1632, 1642, 1669, 1672, 1683, 1692, 1696, 2179, 4912, 5006, 5007, 5107, 5115, 5116, 5120, 5122, 5124, 5125, 5129,
  5291, 5732, 5735, 5736, 6248, 6249, 6251, 6252, 6256, 6260, 6264, 7712, 7714, 7715, 7719, 7727, 8265, 11705, 17701,
  17710, 23873, 30042, 30049, 30772, 30774,
})
-- Knife, stake and fishing rod, and their corpses.
local SKINNING = {
  {tool = 5908, ids = setOf({4011, 4025, 4047, 4052, 4057, 4062, 4112, 4173, 4212, 4272, 4286, 4321, 4324, 4327, 10352,
                             10356, 10360, 10364})},
  {tool = 5942, ids = setOf({4097, 4137, 8738, 18958})},
  {tool = 3483, ids = setOf({9582})},
}
local WITHOUT_CROSSHAIR = setOf({236, 237, 238, 239, 266, 268, 5908, 5942, 7642, 7643, 23373, 23374, 23375})

local ARROW_STEPS = {Up = {0, -1}, Down = {0, 1}, Left = {-1, 0}, Right = {1, 0}}
local LETTER_STEPS = {W = {0, -1}, S = {0, 1}, A = {-1, 0}, D = {1, 0}, Q = {-1, -1}, E = {1, -1}, Z = {-1, 1}, C = {1, 1}}

local function walksByLetters() return modules.game_console.isEnabledWASD() end
local function beside(dx, dy) return getPos(posx() + dx, posy() + dy, posz()) end

local function toolFor(kinds, id)
  for _, kind in ipairs(kinds) do
    if kind.ids[id] then return kind.tool end
  end
end

-- One key for all

local function workOn(tile)
  for _, item in ipairs(tile:getItems()) do
    local tool = toolFor(TOOL_WORK, item:getId())
    if USABLE[item:getId()] then
      use(item)
      return true
    elseif tool then
      useWith(settings[tool], item)
      return true
    end
  end
end

if settings.useAll ~= "" then
  hotkey(settings.useAll, function()
    for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
      if distanceFromPlayer(tile:getPosition()) < 2 and workOn(tile) then return end
    end
  end)
end

-- Doors

function checkForDoors(position)
  local tile = g_world.getTile(position)
  local thing = tile and tile:getTopUseThing()
  if thing and DOORS[thing:getId()] then g_session.use(thing) end
end

onKeyPress(function(keys)
  local step = ARROW_STEPS[keys] or LETTER_STEPS[keys] and walksByLetters() and LETTER_STEPS[keys]
  if step and settings.autoOpenDoors then checkForDoors(beside(step[1], step[2])) end
end)

-- Skinning. Some corpses lie behind a wall, or are another player's.

local MOST_SKINNING_TRIES = 5

macro(500, function()
  if not (settings.stake and CaveBot.isOn()) then return end
  for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
    local corpse = tile:getTopThing()
    local tries = corpse and corpse.skinningTries or 0
    local tool = corpse and corpse:isContainer() and tries < MOST_SKINNING_TRIES and toolFor(SKINNING, corpse:getId())
    if tool and Carried.has(tool) then
      corpse.skinningTries = tries + 1
      CaveBot.delay(550)
      return useWith(tool, corpse)
    end
  end
end)

-- The crosshair

onUseWith(function(_, id)
  local aimed = modules.game_interface.selectedThing -- nothing when a tool has used it
  if not settings.reUse or WITHOUT_CROSSHAIR[id] or not aimed or aimed:getId() ~= id then return end
  schedule(50, function()
    if Carried.has(id) then modules.game_interface.startUseWith(findItem(id) or g_world.createItem(id)) end
  end)
end)

-- The next loot container, as soon as one has been filled. Whoever opens a full one wants to look into it.

onAddItem(function(container)
  if not settings.nextBackpack or not containerIsFull(container) then return end
  local id = container:getContainerItem():getId()
  if not table.contains(CaveBot.GetLootContainers(), id) then return end
  schedule(100, function() TargetBot.Looting.getLootContainers(getContainers()) end)
end)

-- The supply guard

macro(500, function()
  local isShort = settings.suppliesControl and CaveBot.isOn() and type(hasSupplies()) == "table"
  TargetBot.hold("supplies", isShort and "Waiting for supplies" or nil)
end)
