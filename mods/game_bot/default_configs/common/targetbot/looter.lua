-- Looting: remembers corpses, walks up to them and empties them into the loot containers. A corpse that the player opens
-- himself is his.
--
-- To change how the bot loots: `Looting.habits` in looting.lua says what it takes, which corpse comes next and how far he
-- goes for one.

local Looting = TargetBot.Looting
local habits = Looting.habits

local MOST_CORPSES = 20
local NOTICE_DISTANCE = 6
local MOST_TRIES = 30
local MOST_ITEM_TRIES = 5
local MOST_BAG_TRIES = 3
local CORPSE_MARK = "#000088"
local NOT_YOURS = "you are not the owner"
local WAITS = {move = 300, bag = 300, food = 5000}
local AFTER_ANSWER = 100 -- ms

-- The queue: {pos, creature, container, added, tries}, and the `body` once it has been opened.
Looting.list = {}

local settings = Looting.settings
local status = ""
local waitTill, lastFoodConsumption = 0, 0
local waitingForContainer -- the item type whose window is awaited
local openedCorpse -- the entry that was last opened

function Looting.getStatus() return status end

-- At least until the game has answered.
local function pause(time) waitTill = now + math.max(time, ping() + AFTER_ANSWER) end
function Looting.isWaiting() return waitTill > now end

function Looting.open(item, window, wait)
  g_session.openContainer(item, window)
  pause(wait)
end

dofile("/targetbot/loot_bags.lua")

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
  if not TargetBot.isOn() or not creature:isMonster() or not habits.mayQueue(creature) then return end
  local rule = TargetBot.Creature.calculateParams(creature, {}).config
  if not rule or rule.dontLoot then return end
  local here, square, creatureName = pos(), creature:getPosition(), creature:getName()
  if not here or not square or here.z ~= square.z or getDistanceBetween(here, square) > NOTICE_DISTANCE then return end
  schedule(20, function() queue(square, creatureName) end) -- its corpse comes a moment later
end)

-- The windows of corpses carry the mark `lootContainer`, so that other scripts leave them alone.
onContainerOpen(function(container)
  if container:getContainerItem():getId() ~= waitingForContainer then return end
  container.lootContainer, waitingForContainer = true, nil
  waitTill = math.min(waitTill, now + AFTER_ANSWER)
end)

-- Emptying a corpse

local function stackWithRoom(lootBags, id)
  for _, container in ipairs(lootBags) do
    local stack = Carried.stackWithRoom(container, id)
    if stack then return stack end
  end
end

-- False when it fits nowhere.
function Looting.lootItem(lootBags, item)
  local stack = stackWithRoom(lootBags, item:getId())
  local container = lootBags[1]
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

function Looting.lootContainer(lootBags, window)
  local bag
  for _, item in ipairs(window:getItems()) do
    local isListed = settings.items[item:getId()]
    if item:isContainer() and not isListed then
      bag = item
    elseif habits.isWanted(item, isListed, settings.everyItem) then
      if countTry(item) < MOST_ITEM_TRIES and Looting.lootItem(lootBags, item) then return end
    elseif isMeal(item) then
      lastFoodConsumption = now
      return g_session.use(item)
    end
  end

  if bag and countTry(bag) <= MOST_BAG_TRIES then
    waitingForContainer = bag:getId()
    return Looting.open(bag, window, WAITS.bag)
  end
  window.lootContainer, waitingForContainer = false, nil
  g_session.closeContainer(window)
  drop(openedCorpse)
end

-- The pass

local function approach(entry)
  local here = pos()
  local distance = getDistanceBetween(here, entry.pos)
  if entry.tries > MOST_TRIES or entry.pos.z ~= here.z or distance > habits.maxDistance() then return drop(entry) end
  if isPlayerLeading() then return end -- the game would lead him back to it

  if distance > 1 or not g_world.getTile(entry.pos) then
    if not player:isWalking() then entry.tries = entry.tries + 1 end -- he does not get on
    return TargetBot.walkTo(entry.pos, 20, {ignoreNonPathable = true, precision = 1})
  end

  local corpse = corpseAt(entry.pos)
  if not corpse then return drop(entry) end
  waitingForContainer, openedCorpse, entry.body = corpse:getId(), entry, corpse
  entry.tries = entry.tries + habits.triesForOpening
  Looting.open(corpse, nil, habits.openingWait())
end

local function rest(text)
  status = text
  return false
end

-- True while looting is busy.
function Looting.process(targets, danger)
  local foe = g_session.getAttackedCreature()
  if foe and foe:isPlayer() and not foe:isDead() then return rest("") end -- he would get away meanwhile
  if not isLooting() then return rest("") end
  if danger > settings.maxDanger then return rest("High danger") end
  if freecap() < settings.minCapacity then
    Looting.list = {}
    return rest("No cap")
  end
  local entry = habits.current(Looting.list)
  if entry and isOpenByPlayer(entry.pos) then
    drop(entry)
    return rest("")
  end
  -- He may have fled into a protection zone.
  if not entry or isInPz() and getDistanceBetween(pos(), entry.pos) > 1 then return rest("") end
  if Looting.isWaiting() then return true end

  local containers = getContainers()
  local lootBags = Looting.getLootContainers(containers)
  if not lootBags[1] then return rest("No space") end
  status = "Looting"
  for _, container in pairs(containers) do
    if container.lootContainer then
      Looting.lootContainer(lootBags, container)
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
