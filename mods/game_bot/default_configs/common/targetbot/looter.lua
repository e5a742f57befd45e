-- Looting: remembers corpses, walks up to them and empties them into the loot containers.
-- looting.lua says in `Looting.habits` how this set goes about it.

local Looting = TargetBot.Looting
local habits = Looting.habits

local MOST_CORPSES = 20
local NOTICE_DISTANCE = 6
local MOST_TRIES = 30
local MOST_ITEM_TRIES = 5
local MOST_BAG_TRIES = 3
local FULL_STACK = 100
local LAST_SLOT = 10
local CORPSE_MARK = "#000088"
local NOT_YOURS = "you are not the owner"
local WAITS = {move = 300, bag = 300, lootContainer = 500, food = 5000}
local AFTER_ANSWER = 100 -- ms
local LOOKS_IN, LONGEST_WAY, LEFT_TO_HIM = 5000, 10000, 3000 -- ms

-- The queue: {pos, creature, container, added, tries}, and the `body` once it has been opened.
Looting.list = {}

local settings = Looting.settings
local status = ""
local waitTill, lastFoodConsumption = 0, 0
local waitingForContainer -- the item type whose window is awaited
local waitingForLootBag -- the same for a bag of his own
local openedCorpse -- the entry that was last opened
local ownWindow, ownSince -- of the corpse or chest that the player has last opened himself

function Looting.getStatus() return status end

-- At least until the game has answered.
local function pause(time) waitTill = now + math.max(time, ping() + AFTER_ANSWER) end

-- Also below food or a bag that lay there before, or below a body that is done with.
local function corpseAt(square)
  local tile = g_world.getTile(square)
  local items = tile and tile:getItems() or {}
  for i = #items, 1, -1 do
    local isBody = items[i]:isContainer() and items[i]:getThingType():isLyingCorpse()
    if isBody and not items[i].isLooted then return items[i] end
  end
  local thing = tile and tile:getTopUseThing()
  return thing and thing:isContainer() and not thing.isLooted and thing or nil
end

local function drop(entry)
  table.removevalue(Looting.list, entry)
  local corpse = entry and (entry.body or corpseAt(entry.pos))
  if not corpse then return end
  corpse:mark(nil)
  corpse.isLooted = entry.body ~= nil
end

function Looting.dropBeyond(distance)
  distance = distance or NOTICE_DISTANCE
  for _, entry in ipairs(table.copy(Looting.list)) do
    if entry.pos.z ~= posz() or getDistanceBetween(pos(), entry.pos) > distance then drop(entry) end
  end
end

-- The corpse that was last opened, or else the one that is next.
function Looting.dropCurrent()
  drop(waitingForContainer and openedCorpse or habits.current(Looting.list))
  waitingForContainer = nil
end

onTextMessage(function(_, text)
  if Looting.list[1] and TargetBot.isOn() and text:lower():find(NOT_YOURS, 1, true) then Looting.dropCurrent() end
end)

-- Noticing corpses

local function isLooting() return settings.itemIds[1] ~= nil or settings.everyItem end

local function queue(square, creatureName)
  if not isLooting() or #Looting.list >= MOST_CORPSES then return end
  local corpse = corpseAt(square)
  local way = {ignoreNonPathable = true, ignoreCreatures = true, ignoreCost = true}
  if not corpse or not findPath(pos(), square, NOTICE_DISTANCE, way) then return end
  table.insert(Looting.list, {pos = square, creature = creatureName, container = corpse:getId(), added = now, tries = 0})
  habits.arrange(Looting.list)
  corpse:mark(CORPSE_MARK)
end

onCreatureDisappear(function(creature)
  if not habits.mayQueue() or not TargetBot.isOn() or not creature:isMonster() then return end
  local rule = TargetBot.Creature.calculateParams(creature, {}).config
  if not rule or rule.dontLoot then return end
  local here, square, creatureName = pos(), creature:getPosition(), creature:getName()
  if not here or not square or here.z ~= square.z or getDistanceBetween(here, square) > NOTICE_DISTANCE then return end
  schedule(20, function() queue(square, creatureName) end) -- its corpse comes a moment later
end)

-- Whether the player himself has asked to open what lies there, or something of this type, in the last milliseconds.
local function isHisAim(place, itemId, lately)
  local askedAt = modules.game_interface.askedToOpenAt(place, itemId)
  return now - askedAt < lately and askedAt > (ownSince or 0)
end

local function isLeftToHim(place) return isHisAim(place, nil, LEFT_TO_HIM) end

-- The windows of corpses carry the mark `lootContainer`, so that other scripts leave them alone.
onContainerOpen(function(container, before)
  if container:getContainerItem():getId() == waitingForLootBag and now <= waitTill then
    waitingForLootBag = nil
    container.isOpenForLoot = not before or before.isOpenForLoot -- else the player has opened it
    return
  end
  if container:getContainerItem():getId() ~= waitingForContainer then
    local isBody = container:getContainerItem():getThingType():isLyingCorpse()
    if isBody and before and before.lootContainer and not isLeftToHim(openedCorpse and openedCorpse.pos) then
      container.lootContainer = true -- the game has answered a request of the looting twice
      return
    end
    local isOwn = isBody and TargetBot.isOwnWay() or isHisAim(nil, container:getContainerItem():getId(), LONGEST_WAY)
    -- A bag in the body takes the window's place.
    if not isOwn and not (before and before == ownWindow) then return end
    ownWindow, ownSince = container, now
    if CaveBot.isOn() then player:stopAutoWalk() end -- the route's way, sent as a whole
    return
  end
  container.lootContainer = true
  waitingForContainer = nil
  waitTill = math.min(waitTill, now + AFTER_ANSWER)
end)

-- With a click on a monster some squares away he is done with the body.
onAttackingCreatureChange(function(creature)
  if not creature or creature == TargetBot.ordered then return end
  if getDistanceBetween(pos(), creature:getPosition()) > 1 then ownWindow = nil end
end)

-- Loot containers

local function open(item, window, wait)
  g_session.openContainer(item, window)
  pause(wait)
end

-- Its window is closed again by whoever is done with the loot in it.
function Looting.openBag(item)
  waitingForLootBag = item:getId()
  open(item, nil, WAITS.lootContainer)
end

-- He looked into a bag in his backpack's window, and is back up: the one that was opened meanwhile shows the same.
onContainerOpen(function(container)
  local worn = getBack()
  if not worn or container.isOpenForLoot or not Carried.isWindowOf(worn, container) then return end
  for _, other in pairs(getContainers()) do
    if other ~= container and other.isOpenForLoot and Carried.isWindowOf(worn, other) then g_session.closeContainer(other) end
  end
end)

-- Counts the searches for a container with room. Each opens a container once: it may turn out to be full.
local search = 0

local function lootBagIn(container)
  for _, item in ipairs(container:getItems()) do
    if item:isContainer() and settings.containers[item:getId()] and item.lootSearch ~= search then return item end
  end
end

local function unopenedWornContainer(isOpen)
  for slot = 1, LAST_SLOT do
    local item = getInventoryItem(slot)
    local mayHoldLoot = item and item:isContainer() and (slot == InventorySlotBack or settings.containers[item:getId()])
    if mayHoldLoot and not isOpen[item:getId()] and item.lootSearch ~= search then return item end
  end
end

local function hasStackWithRoom(container)
  for _, item in ipairs(container:getItems()) do
    local isWanted = habits.isWanted(item, settings.items[item:getId()], settings.everyItem)
    if isWanted and item:isStackable() and item:getCount() < FULL_STACK then return true end
  end
end

-- Inner bags that were opened here are closed when they are done with. The outermost stays open, and so does what the
-- player has opened: what he uses may lie there.
local function openNextBag(full, others, isOpen)
  local nextBag, done = nil, {}
  for _, container in ipairs(full) do
    local inside = lootBagIn(container)
    nextBag = nextBag or inside
    if not inside and container.isOpenForLoot and container:hasParent() then table.insert(done, container) end
  end
  for _, container in ipairs(others) do nextBag = nextBag or lootBagIn(container) end
  nextBag = nextBag or unopenedWornContainer(isOpen)
  if not nextBag then return false end
  if isInPz() then return true end  -- in town, the bags are to be emptied
  nextBag.lootSearch = search
  for _, container in ipairs(done) do g_session.closeContainer(container) end
  Looting.openBag(nextBag)
  schedule(waitTill - now, function() Looting.getLootContainers(getContainers()) end)  -- it may be full, too
  return true
end

-- The open loot containers with room. When there is none, one more is opened; if that cannot be either, the full ones
-- on whose stacks loot still fits. Who has none of the listed bags wants the loot in his backpack.
function Looting.getLootContainers(containers)
  if waitTill > now then return {} end  -- the next one may be about to open
  local withRoom, full, others, withStacks = {}, {}, {}, {}
  local isOpen = {}  -- the types of the outermost
  for _, container in pairs(containers) do
    local id = container:getContainerItem():getId()
    if not container:hasParent() then isOpen[id] = true end
    if container.lootContainer then -- a corpse
    elseif not settings.containers[id] then
      table.insert(others, container)
    elseif habits.hasRoom(container) then
      table.insert(withRoom, container)
    else
      table.insert(full, container)
      if hasStackWithRoom(container) then table.insert(withStacks, container) end
    end
  end
  if withRoom[1] or not full[1] then search = search + 1 end
  if withRoom[1] then return withRoom end
  if openNextBag(full, others, isOpen) then return {} end
  local worn = not full[1] and getBack()
  for _, container in ipairs(worn and others or {}) do
    local hasRoom = habits.hasRoom(container) or hasStackWithRoom(container)
    if hasRoom and Carried.isWindowOf(worn, container) then return {container} end
  end
  return withStacks
end

-- Emptying a corpse

local function stackWithRoom(lootContainers, id)
  for _, container in ipairs(lootContainers) do
    local stack = Carried.stackWithRoom(container, id)
    if stack then return stack end
  end
end

-- False when it fits nowhere.
function Looting.lootItem(lootContainers, item)
  local stack = stackWithRoom(lootContainers, item:getId())
  local container = lootContainers[1]
  if stack then
    g_session.move(item, stack, item:getCount())
  elseif habits.hasRoom(container) then
    g_session.move(item, container:getSlotPosition(container:getItemsCount()), 1)
  else
    return false
  end
  pause(WAITS.move)
  return true
end

local function isMeal(item)
  if now - lastFoodConsumption <= WAITS.food or type(storage.foodItems) ~= "table" then return false end
  for _, food in ipairs(storage.foodItems) do
    if item:getId() == (type(food) == "table" and food.id or food) then return true end
  end
  return false
end

local function countTry(item)
  item.lootTries = (item.lootTries or 0) + 1
  return item.lootTries
end

function Looting.lootContainer(lootContainers, window)
  local bag
  for _, item in ipairs(window:getItems()) do
    local isListed = settings.items[item:getId()]
    if item:isContainer() and not isListed then
      bag = item
    elseif habits.isWanted(item, isListed, settings.everyItem) then
      if countTry(item) < MOST_ITEM_TRIES and Looting.lootItem(lootContainers, item) then return end
    elseif isMeal(item) then
      lastFoodConsumption = now
      return g_session.use(item)
    end
  end

  if bag and countTry(bag) <= MOST_BAG_TRIES then
    waitingForContainer = bag:getId()
    return open(bag, window, WAITS.bag)
  end
  window.lootContainer, waitingForContainer = false, nil
  if not isLeftToHim(openedCorpse and openedCorpse.pos) then g_session.closeContainer(window) end
  drop(openedCorpse)
end

-- The pass

local function approach(entry)
  local here = pos()
  local distance = getDistanceBetween(here, entry.pos)
  if entry.tries > MOST_TRIES or entry.pos.z ~= here.z or distance > habits.maxDistance() then return drop(entry) end
  if isLeftToHim(entry.pos) then return end
  -- The game would lead him back to it. A step by key is seen at once, a click when it is answered.
  local isClickSent = TargetBot.isOwnWay(ping() + AFTER_ANSWER) and not player:isWalking()
  if player:isAutoWalking() or isClickSent or distance > 1 and TargetBot.isLedByHand() then return end

  if distance > 1 or not g_world.getTile(entry.pos) then
    -- While he walks, the player may be leading him elsewhere: that is no failed try.
    if not player:isWalking() then entry.tries = entry.tries + 1 end
    return TargetBot.walkTo(entry.pos, 20, {ignoreNonPathable = true, precision = 1})
  end

  local corpse = corpseAt(entry.pos)
  if not corpse then return drop(entry) end
  waitingForContainer, openedCorpse, entry.body = corpse:getId(), entry, corpse
  entry.tries = entry.tries + habits.triesForOpening
  open(corpse, nil, habits.openingWait())
end

local function rest(text)
  status = text
  return false
end

local function isLootingByHand()
  return ownWindow and now - ownSince < LOOKS_IN and table.contains(getContainers(), ownWindow)
end

-- True while looting is busy.
function Looting.process(targets, danger)
  local foe = g_session.getAttackedCreature()
  if foe and foe:isPlayer() and not foe:isDead() then return rest("") end -- he would get away meanwhile
  if isLootingByHand() then return true end
  if not isLooting() then return rest("") end
  if danger > settings.maxDanger then return rest("High danger") end
  if freecap() < settings.minCapacity then
    Looting.list = {}
    return rest("No cap")
  end
  local entry = habits.current(Looting.list)
  -- He may have fled into a protection zone.
  if not entry or isInPz() and getDistanceBetween(pos(), entry.pos) > 1 then return rest("") end
  if waitTill > now then return true end

  local containers = getContainers()
  local lootContainers = Looting.getLootContainers(containers)
  if not lootContainers[1] then return rest("No space") end
  status = "Looting"
  for _, container in pairs(containers) do
    if container.lootContainer then
      Looting.lootContainer(lootContainers, container)
      return true
    end
  end
  approach(entry)
  return true
end

-- What does not pass by itself, he is told.
local fullSince
macro(1000, function()
  local isFull = TargetBot.isOn() and (status == "No cap" or status == "No space")
  fullSince = isFull and (fullSince or now) or nil
  tellLack("He can carry no more loot.", fullSince ~= nil and now - fullSince > 10000)
end)
