-- The steps from which the route's larger actions are made. None of them waits: each gives true when its goal holds,
-- and otherwise asks the game for the next thing. Its action answers "retry" and calls it again.

-- From which side each locker is used.
local LOCKERS = {
  [3497] = {x = 0, y = -1},
  [3498] = {x = 1, y = 0},
  [3499] = {x = 0, y = 1},
  [3500] = {x = -1, y = 0},
}
local DEPOT_CHEST, INBOX = 3502, 12902

local SEARCH_RANGE = 20
local MOST_APPROACHES = 20  -- then another locker is chosen
local SAME_JOB, AFTER_ANSWER = 5000, 300  -- ms
local NOTABLE_PING, LONGEST_PING_DELAY = 150, 2000

CaveBot = {Status = "waiting"}

-- Reading a waypoint's value

-- What stands between its commas, without the blanks around it.
function CaveBot.Fields(value)
  local fields = value:split(",")
  for i, field in ipairs(fields) do fields[i] = field:trim() end
  return fields
end

-- The position in three fields, from the first one unless another is named; nil when they are no numbers.
function CaveBot.PositionIn(fields, first)
  first = first or 1
  local x, y, z = tonumber(fields[first]), tonumber(fields[first + 1]), tonumber(fields[first + 2])
  return x and y and z and {x = x, y = y, z = z}
end

function CaveBot.HasWord(fields, word)
  for _, field in ipairs(fields) do
    if field:lower() == word then return true end
  end
  return false
end

-- Two functions for an action, of which one writes to the log and one warns. Both give their second argument back:
--   if not npc then return log("NPC not found", false) end
function CaveBot.Reporters(action)
  local function through(write)
    return function(text, result)
      write("CaveBot[" .. action .. "]: " .. text)
      return result
    end
  end
  return through(print), through(warn)
end

function CaveBot.PingDelay(multiplier)
  if ping() > NOTABLE_PING then delay(math.floor(math.min(ping() * (multiplier or 1), LONGEST_PING_DELAY))) end
end

-- Containers

-- The open ones, by their numbers; with `accepts` only those for which it gives true.
function CaveBot.Containers(accepts)
  local open, numbers, list = getContainers(), {}, {}
  for number in pairs(open) do table.insert(numbers, number) end
  table.sort(numbers)
  for _, number in ipairs(numbers) do
    if not accepts or accepts(open[number]) then table.insert(list, open[number]) end
  end
  return list
end

-- Whether its name contains one of these texts in lower case.
function CaveBot.IsNamed(container, ...)
  local name = container:getName():lower()
  for _, part in ipairs({...}) do
    if name:find(part, 1, true) then return true end
  end
  return false
end

local function named(first, second, third)
  return CaveBot.Containers(function(container) return CaveBot.IsNamed(container, first, second, third) end)
end

function CaveBot.ContainersOutsideDepot()
  return CaveBot.Containers(function(container) return not CaveBot.IsNamed(container, "depot", "inbox") end)
end

-- Depot boxes have pages, of which one is shown. The second value tells that the next one is on its way.
function CaveBot.FindItemIn(container, id)
  for _, item in ipairs(container:getItems()) do
    if item:getId() == id then return item end
  end
  local nextPage = container:getFirstIndex() + container:getCapacity()
  if not container:hasPages() or nextPage >= container:getSize() then return nil end
  g_session.seekInContainer(container:getId(), nextPage)
  CaveBot.delay(ping() + AFTER_ANSWER)
  return nil, true
end

-- Behind the container's last item: the whole stack, or at most `count` pieces.
function CaveBot.MoveInto(item, container, count)
  local pieces = item:isStackable() and math.min(item:getCount(), count or math.huge) or 1
  return g_session.move(item, container:getSlotPosition(container:getItemsCount()), pieces)
end

local taken = {}

-- As MoveInto, from the depot. The game refuses the pieces together when he cannot carry them all: after a try by which
-- nothing has come, half as many are asked for. False when he cannot carry a single one.
function CaveBot.TakeInto(item, container, count)
  local id, carried = item:getId(), Carried.count(item:getId())
  local isSameJob = taken.id == id and now - taken.time < SAME_JOB
  local most = isSameJob and taken.most or math.huge
  local hasFailed = isSameJob and taken.carried == carried
  if hasFailed and taken.isSecond then most = math.floor(taken.count / 2) end  -- the first may have come too soon
  count = math.min(item:getCount(), count, most)
  local isSecond = hasFailed and not taken.isSecond
  taken = {id = id, carried = carried, count = count, most = most, time = now, isSecond = isSecond}
  if count == 0 then return false end
  CaveBot.MoveInto(item, container, count)
  CaveBot.delay(ping() + AFTER_ANSWER)
end

-- A backpack with room for what is withdrawn. When there is none, the second value tells whether one is being opened.
function CaveBot.FindDestination()
  local fitting = CaveBot.Containers(function(container)
    return not containerIsFull(container) and
           not CaveBot.IsNamed(container, "quiver", "depot", "locker", "loot", "inbox")
  end)
  if fitting[1] then return fitting[#fitting] end
  local isOpening = Carried.openBackpack()
  if isOpening then CaveBot.delay(ping() + AFTER_ANSWER) end
  return nil, isOpening
end

local function closeAll(containers)
  for _, container in ipairs(containers) do g_session.closeContainer(container) end
  return true
end

function CaveBot.CloseDepotContainers() return closeAll(named("depot", "locker", "your inbox")) end

-- Loot

-- Whether a profile's name stays inside its folder.
function CaveBot.IsPlainName(name) return name ~= nil and not tostring(name):find("[/\\]") end

local function lootSettings()
  local selection = storage._configs and storage._configs.targetbot_configs
  local name = selection and selection.selected
  if not name then warn("[Ulvane] Please create a new TargetBot config and reset bot") end
  local text = CaveBot.IsPlainName(name) and g_files.read(configDir .. "/targetbot_configs/" .. name .. ".json")
  local looting = text and Config.parse(text).looting
  return type(looting) == "table" and looting or {}
end

local function lootList(key)
  local looting, ids = lootSettings(), {}
  if type(looting[key]) ~= "table" then return ids end
  for _, entry in ipairs(looting[key]) do ids[#ids + 1] = type(entry) == "table" and entry.id or tonumber(entry) end
  return ids
end

local function setOf(ids)
  local set = {}
  for _, id in ipairs(ids) do set[id] = true end
  return set
end

function CaveBot.GetLootItems() return lootList("items") end

-- Who has none of the listed bags gets the loot into his backpack.
function CaveBot.GetLootContainers()
  local ids = lootList("containers")
  return (Carried.firstOf(ids) or not getBack()) and ids or {getBack():getId()}
end

local DESTROY_FIELD, SUDDEN_DEATH, WILD_GROWTH, MAGIC_WALL, DISINTEGRATE = 3148, 3155, 3156, 3180, 3197

local PLAIN_TOOLS = {3003, 3457, 3308, 3453}  -- rope, shovel, machete, scythe
local NEEDS_MONEY = {bank = true, buysupplies = true, imbuing = true, travel = true, npcsay = true}

-- Whether the route has one of these.
function CaveBot.HasWaypoint(actions)
  for _, row in ipairs(CaveBot.actionList:getChildren()) do
    if actions[row.action] then return true end
  end
  return false
end

local function itemsOnActionBars()
  local ids = {}
  for _, slot in ipairs(modules.game_actionbar.ApiJson.getMappings()) do
    ids[#ids + 1] = slot.actionsetting.useObject
    for _, action in ipairs(slot.actionsetting.multiActions or {}) do ids[#ids + 1] = action.useObject end
  end
  return ids
end

-- What the hunt needs: supplies, ammunition, food, tools, and what the rules for healing, attacks and equipment and the
-- player's own action bars use.
-- `onlyInUse` leaves out what only rules and tools use that are off.
function CaveBot.NeededItems(onlyInUse)
  local ids = {}
  local function add(id, isInUse)
    if (isInUse or not onlyInUse) and Ulvane.isItemId(id) then table.insert(ids, id) end
  end
  for key in pairs(Supplies.getItemsData()) do add(tonumber(key), true) end
  for id in pairs(Ulvane.Bags.ammunition()) do add(id, true) end
  for number, profile in ipairs(HealBotConfig.healbot) do
    local isOn = profile.enabled and number == HealBotConfig.currentHealBotProfile
    for _, rule in ipairs(profile.itemTable) do add(rule.item, isOn and rule.enabled) end
  end
  if HealBot.isOn() then  -- he drinks these when he lacks those of his rules
    for _, need in ipairs({"health", "mana"}) do
      for _, id in ipairs(FirstAid.potions(need)) do add(id, false) end
    end
  end
  for number, profile in ipairs(AttackBotConfig.AttackBot) do
    local isOn = profile.enabled and number == AttackBotConfig.currentBotProfile
    for _, rule in ipairs(profile.attackTable) do add(rule.itemId, isOn and rule.enabled) end
  end
  for _, rule in ipairs(storage.EquipperPanel.rules) do
    for _, id in pairs(rule.data) do add(getInactiveItemId(id), storage.EquipperPanel.enabled and rule.enabled) end
  end
  for _, entry in ipairs(storage.autoEquip) do
    if entry.on then add(entry.item1, true) add(entry.item2, true) end
  end
  for _, setting in ipairs(storage.newHealer.settings) do
    if setting.type == "HealItem" then add(setting.value, storage.newHealer.enabled) end
  end
  local combo, push, extras = storage.combobot, storage.pushmax, storage.extras
  add(combo.item, combo.enabled and combo.attackItemEnabled)
  add(SUDDEN_DEATH, combo.enabled and combo.commandsEnabled)
  add(push.pushMaxRuneId, push.enabled and push.isUsed)
  add(DESTROY_FIELD, push.enabled and push.isUsed)
  add(MAGIC_WALL, extras.holdMwall and extras.holdMwHot ~= "")
  add(WILD_GROWTH, extras.holdMwall and extras.holdWgHot ~= "")
  add(DISINTEGRATE, false)  -- the walker can do without
  for id in pairs(Ulvane.Bags.idSet(storage.foodItems)) do add(id, storage._macros["Eat Food"]) end
  for _, tool in ipairs({"rope", "shovel", "machete", "scythe"}) do add(extras[tool], true) end
  for _, id in ipairs(PLAIN_TOOLS) do add(id, true) end
  for _, row in ipairs(CaveBot.actionList:getChildren()) do
    if row.action == "usewith" then add(tonumber(row.value:match("^%s*(%d+)")), true) end
  end
  for _, id in ipairs(itemsOnActionBars()) do add(id, true) end
  return ids
end

-- What the tools and he himself put on, as it lies in the bags: rings and amulets are used up.
local function wornOutItems()
  local ids = Ulvane.Bags.idSet(itemsOnActionBars())
  for _, entry in ipairs(storage.autoEquip) do
    if entry.on then ids[entry.item1], ids[entry.item2] = true, true end
  end
  for _, rule in ipairs(storage.EquipperPanel.rules) do
    for place, position in ipairs(Ulvane.Equipment.positions) do
      local id = rule.enabled and rule.data[place]
      if position.id == "neck" or position.id == "finger" then ids[getInactiveItemId(id)] = true end
    end
  end
  return ids
end

local FOOD_FOR_HUNT = 20  -- pieces; for longer he finds new food

-- The kinds that he eats, and how many pieces he has beyond what a hunt takes. Supplies have a maximum of their own.
function CaveBot.FoodToSpare()
  local isFood, supplies, spare = Ulvane.Bags.idSet(storage.foodItems), Supplies.getItemsData(), -FOOD_FOR_HUNT
  for id in pairs(isFood) do
    if supplies[tostring(id)] then isFood[id] = nil else spare = spare + Carried.count(id) end
  end
  return isFood, math.max(spare, 0)
end

-- Those from which loot goes into the depot. Whoever names no loot containers has it in any of his bags.
local function containersWithLoot()
  return lootList("containers")[1] and CaveBot.GetOpenedLootContainers(true) or CaveBot.ContainersOutsideDepot()
end

-- The first item that is loot, and how many of it are: what lies in the loot containers beyond what he needs. He needs
-- supplies up to their maximum, some food, all of what else is used up, and one of a tool or a piece of equipment, but
-- each of a higher tier. Where every item is looted, the list names those that are not.
-- Ids among the keys of `passedOver` are left out.
function CaveBot.FindLootItem(passedOver)
  local isListed, takesAll = setOf(CaveBot.GetLootItems()), lootSettings().everyItem == true
  local isNeeded  -- asked for the first item that is loot
  local supplies, isUsedUp = Supplies.getItemsData(), wornOutItems()
  local isFood, spareFood = CaveBot.FoodToSpare()
  local function spareCount(item)
    local id = item:getId()
    isNeeded = isNeeded or setOf(CaveBot.NeededItems(not takesAll))
    if not isNeeded[id] then return item:getCount() end
    local carried, supply = player:getInventoryCount(id, item:getTier()), supplies[tostring(id)]
    if supply then return supply.max > 0 and carried - Supplies.fullStock(supply) or 0 end
    if isFood[id] then return spareFood end
    return (item:isStackable() or isUsedUp[id] or item:getTier() > 0) and 0 or carried - 1
  end
  local function lootCount(item)
    local id = item:getId()
    local isLoot = isListed[id]
    if takesAll then isLoot = not isListed[id] and not item:isContainer() end
    if not isLoot or passedOver and passedOver[id] then return 0 end
    if Ulvane.isCoin(id) and CaveBot.HasWaypoint(NEEDS_MONEY) then return 0 end
    return math.min(item:getCount(), spareCount(item))
  end
  for _, container in ipairs(containersWithLoot()) do
    for _, item in ipairs(container:getItems()) do
      local count = lootCount(item)
      if count > 0 then return item, count end
    end
  end
end

-- Whether the targeting profile loots anything.
function CaveBot.IsLooting() return lootSettings().everyItem == true or #CaveBot.GetLootItems() > 0 end

function CaveBot.HasLootItems() return CaveBot.FindLootItem() and true end

function CaveBot.GetOpenedLootContainers(asList)
  local isForLoot = setOf(CaveBot.GetLootContainers())
  local open = CaveBot.Containers(function(container) return isForLoot[container:getContainerItem():getId()] end)
  return asList and open or #open
end

function CaveBot.CloseLootContainer()
  local first = CaveBot.GetOpenedLootContainers(true)[1]
  return not first or g_session.closeContainer(first)
end

function CaveBot.CloseAllLootContainers() return closeAll(CaveBot.GetOpenedLootContainers(true)) end

function CaveBot.OpenLootContainer()
  local isWanted, open = setOf(CaveBot.GetLootContainers()), CaveBot.Containers()
  for _, container in ipairs(open) do isWanted[container:getContainerItem():getId()] = nil end
  for _, container in ipairs(open) do
    for _, item in ipairs(container:getItems()) do
      if isWanted[item:getId()] then return g_session.openContainer(item) end
    end
  end
  return true
end

-- Walking

function CaveBot.MatchPosition(position, distance) return getDistanceBetween(pos(), position) <= (distance or 1) end

-- Round whoever stands in the way, or else up to him: he may step aside.
function CaveBot.GoTo(position, precision)
  precision = precision or 3
  return CaveBot.walkTo(position, SEARCH_RANGE, {precision = precision}) or
         CaveBot.walkTo(position, SEARCH_RANGE, {ignoreCreatures = true, precision = precision})
end

function CaveBot.ReachNPC(name)
  local position
  for _, creature in ipairs(getSpectators()) do
    if creature:isNpc() and creature:getName():lower() == name:lower() then position = creature:getPosition() end
  end
  if not position then return end
  if CaveBot.MatchPosition(position, 3) then return true end
  CaveBot.GoTo(position, 3)
end

-- The depot

local chosenLocker, approaches = nil, 0

local function lockerOn(tile)
  for _, item in ipairs(tile:getItems()) do
    if LOCKERS[item:getId()] then return item end
  end
end

local function isFreeAndReachable(locker, position)
  local side = LOCKERS[locker:getId()]
  local access = g_world.getTile({x = position.x + side.x, y = position.y + side.y, z = position.z})
  return access and #access:getCreatures() == 0 and
         findPath(pos(), position, SEARCH_RANGE, {ignoreCreatures = true, precision = 1}) ~= nil
end

local function nearestFreeLocker()
  local best, bestDistance = nil, math.huge
  for _, tile in ipairs(g_world.getTilesOfFloor(posz())) do
    local locker = lockerOn(tile)
    local position = locker and tile:getPosition()
    if locker and distanceFromPlayer(position) < bestDistance and isFreeAndReachable(locker, position) then
      best, bestDistance = position, distanceFromPlayer(position)
    end
  end
  return best
end

local function forgetLocker() chosenLocker, approaches = nil, 0 end

function CaveBot.ReachDepot()
  for _, tile in ipairs(getNearTiles(pos())) do
    if lockerOn(tile) then
      forgetLocker()
      return true
    end
  end
  if approaches > MOST_APPROACHES then forgetLocker() end
  chosenLocker = chosenLocker or nearestFreeLocker()
  if not chosenLocker then return end
  if CaveBot.MatchPosition(chosenLocker, 1) then
    forgetLocker()
    return true
  end
  approaches = approaches + 1
  return CaveBot.GoTo(chosenLocker, 1)
end

function CaveBot.OpenLocker()
  if getContainerByName("Locker") then return true end
  for _, tile in ipairs(getNearTiles(pos())) do
    local locker = lockerOn(tile)
    if locker then
      local top = tile:getTopUseThing()
      if top:isNotMoveable() then return g_session.openContainer(locker) end
      g_session.move(top, pos(), top:getCount())
    end
  end
end

local function openInLocker(name, id, replacesLocker)
  if getContainerByName(name) then return true end
  local locker = getContainerByName("Locker")
  if not locker then return CaveBot.OpenLocker() end
  local item = CaveBot.FindItemIn(locker, id)
  return item and g_session.openContainer(item, replacesLocker and locker or nil)
end

function CaveBot.OpenDepotChest() return openInLocker("Depot chest", DEPOT_CHEST, true) end
function CaveBot.OpenInbox() return openInLocker("Your inbox", INBOX, false) end

function CaveBot.ReachAndOpenDepot() return CaveBot.ReachDepot() and CaveBot.OpenDepotChest() and true or false end
function CaveBot.ReachAndOpenInbox() return CaveBot.ReachDepot() and CaveBot.OpenInbox() and true or false end

function CaveBot.OpenDepotBox(number)
  local chest = getContainerByName("Depot chest")
  if not chest then return CaveBot.ReachAndOpenDepot() end
  if named("depot box")[1] then return true end
  local box = chest:getItems()[number]
  return box and g_session.openContainer(box)
end

-- The whole stack, or `count` of it. The slot counts from 0. What is dropped on a depot box lands inside it.
function CaveBot.StashItem(item, slot, destination, count)
  destination = destination or getContainerByName("Depot chest")
  if not destination then return false end
  return g_session.move(item, destination:getSlotPosition(slot), count or item:getCount())
end

-- From this depot box, or without one from the inbox. The destination is a container or its name, and optional. Gives
-- true when he carries so many, and false when he cannot carry more.
function CaveBot.WithdrawItem(id, amount, boxNumber, destination)
  if type(destination) == "string" then destination = getContainerByName(destination) end
  -- An inbox that an earlier waypoint has left open must not stand in for the box.
  local source = named("depot box", not boxNumber and "your inbox" or nil)[1]
  if not source then
    if boxNumber then CaveBot.OpenDepotBox(boxNumber) else CaveBot.ReachAndOpenInbox() end
    return
  end
  local missing = amount - Carried.count(id)
  if missing <= 0 then return true end
  local item = CaveBot.FindItemIn(source, id)
  destination = destination or CaveBot.FindDestination()
  if item and destination then return CaveBot.TakeInto(item, destination, missing) end
end

-- Talking

function CaveBot.TalkDelay() return storage.extras and storage.extras.talkDelay or 1000 end

function CaveBot.Conversation(...)
  for i, phrase in ipairs({...}) do
    CaveBot.schedule((i - 1) * CaveBot.TalkDelay(), function() NPC.say(tostring(phrase)) end)
  end
end

function CaveBot.OpenNpcTrade() CaveBot.Conversation("hi", "trade") end

-- Before a trade: one that is still open may be another trader's. True when there was one to close.
function CaveBot.EndTrade()
  if not NPC.isTrading() then return false end
  NPC.closeTrade()
  CaveBot.delay(ping() + 300)
  return true
end

function CaveBot.Travel(destination) CaveBot.Conversation("hi", destination, "yes") end
