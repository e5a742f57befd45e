-- Counts kills, loot and used supplies, and copies loot messages into a tab of the console.

local Hunt = Ulvane.Hunt

local AMMUNITION = {
  16143, 763, 761, 7365, 3448, 762, 21470, 7364, 14251, 3447, 3449, 15793, 25757, 774, 35901, 6528, 7363, 3450, 16141,
  25758, 14252, 3446, 16142, 35902, 3451,
}
local LOOT_WORDS, REWARD_WORDS = "Loot of", "The following items are available in your reward chest"
local LOOT_TAB = "Ulvane Loot"
local WHITE = "#FFFFFF"

local lootedItems, usedItems = {}, {} -- {count, name} by item id
local killList = {} -- kills by creature name
local useData = {} -- how many were left, by supply name

-- Worth

local function worthOf(items, prices)
  local sum = 0
  for _, item in pairs(items) do sum = sum + (prices[item.name] or LootItems[item.name] or 0) * item.count end
  return sum
end

local function lootWorth() return worthOf(lootedItems, LootItems) end
-- An older items.lua has no prices for supplies.
local function wasteWorth() return worthOf(usedItems, SupplyPrices or LootItems) end

function bottingStats()
  Hunt.lootWorth, Hunt.wasteWorth = lootWorth(), wasteWorth()
  Hunt.balance = Hunt.lootWorth - Hunt.wasteWorth
  return Hunt.lootWorth, Hunt.wasteWorth, Hunt.balance
end
bottingStats()

function lootHour() return Hunt.perHour(Hunt.lootWorth) end
function wasteHour() return Hunt.perHour(Hunt.wasteWorth) end

function Analyzer.getTotalProfit() return lootWorth() end
function Analyzer.getTotalWaste() return wasteWorth() end
function Analyzer.getBalance() return lootWorth() - wasteWorth() end
function Analyzer.getKillsAmount(creatureName) return killList[creatureName] or 0 end

function Analyzer.getLootedAmount(nameOrId)
  for id, item in pairs(lootedItems) do
    if id == nameOrId or type(nameOrId) == "string" and item.name == nameOrId:lower() then return item.count end
  end
  return 0
end

-- The windows

local function fillPage(page, worth, perHour, graphTitle)
  Hunt.addNumber(page, "Gold Value:", function() return Hunt[worth] end)
  Hunt.addNumber(page, "Per Hour:", perHour)
  UI.Separator(page)
  local grid = Hunt.addGrid(page)
  Hunt.addGraph(page, graphTitle, perHour)
  return grid
end

local lootGrid = fillPage(Hunt.pages.LootAnalyzer, "lootWorth", lootHour, "Loot/h")
local killLines = Hunt.addList(Hunt.pages.HuntingAnalyzer, "Killed Monsters:")
local lootLines = Hunt.addList(Hunt.pages.HuntingAnalyzer, "Looted items:")

-- Each grid of supplies, and a function that gives the number by which it divides the counts.
Hunt.supplyGrids = {
  [fillPage(Hunt.pages.SupplyAnalyzer, "wasteWorth", wasteHour, "Waste/h")] = function() return 1 end,
}

local function showLoot(id)
  local item = lootedItems[id]
  lootGrid.put(id, item.name, item.count)
  lootLines.put(id, item.name, item.count)
end

local function showSupplies()
  for grid, divisor in pairs(Hunt.supplyGrids) do
    for id, item in pairs(usedItems) do grid.put(id, item.name, math.floor(item.count / divisor())) end
  end
end

function refreshLoot()
  lootGrid.clear()
  lootLines.clear()
  for id in pairs(lootedItems) do showLoot(id) end
end

function refreshKills()
  killLines.clear()
  for creatureName, kills in pairs(killList) do killLines.put(creatureName, creatureName, kills) end
end

function refreshWaste()
  for grid in pairs(Hunt.supplyGrids) do grid.clear() end
  showSupplies()
end

table.insert(Hunt.resetters, function()
  lootedItems, usedItems, killList, useData = {}, {}, {}, {}
  refreshLoot()
  refreshKills()
  refreshWaste()
end)

local function count(items, id, itemName, amount)
  items[id] = items[id] or {count = 0, name = itemName:lower()}
  items[id].count = items[id].count + amount
end

-- Loot: what comes into a loot container and makes the character heavier. The game may tell of his weight before or
-- after the item.

local WEIGHED_AFTER = 100 -- milliseconds
local EXCHANGED_WITHIN = 1000

local settledCap, seenCap = player:getFreeCapacity(), player:getFreeCapacity()
local gains = {} -- {id, amount} that are not weighed yet

-- Neither what he trades nor money that he has exchanged is loot.
local function isLoot(item, container)
  local isExchanged = Ulvane.isCoin(item:getId()) and now - Ulvane.exchangedAt < EXCHANGED_WITHIN
  return not isExchanged and not isInPz() and not NPC.isTrading() and
         table.contains(CaveBot.GetLootContainers(), container:getContainerItem():getId())
end

local function weighGains()
  for _, gain in ipairs(seenCap < settledCap and gains or {}) do
    count(lootedItems, gain.id, Ulvane.itemName(gain.id), gain.amount)
    showLoot(gain.id)
  end
  gains, settledCap = {}, seenCap
end

local function noteGain(id, amount)
  table.insert(gains, {id = id, amount = amount})
  if #gains == 1 then schedule(WEIGHED_AFTER, weighGains) end
end

onAddItem(function(container, slot, item)
  if slot == 0 and isLoot(item, container) then noteGain(item:getId(), item:getCount()) end
end)

onContainerUpdateItem(function(container, _, item, before)
  if not before then return end
  local gained = item:getCount() - before:getCount()
  if gained > 0 and isLoot(item, container) then noteGain(item:getId(), gained) end
  if gained == -1 and table.contains(AMMUNITION, item:getId()) then
    count(usedItems, item:getId(), Ulvane.itemName(item:getId()), 1)
    showSupplies()
  end
end)

-- What he drinks, shoots or sells makes him lighter: the next loot is weighed against that.
modules.game_bot.connect(player, {onFreeCapacityChange = function()
  local lighterBy = player:getFreeCapacity() - seenCap
  seenCap = player:getFreeCapacity()
  if gains[1] and lighterBy > 0 then settledCap = settledCap + lighterBy end
  settledCap = math.max(settledCap, seenCap)
  -- What he has bought or taken elsewhere is no loot.
  if not gains[1] and lighterBy < 0 then
    schedule(WEIGHED_AFTER, function()
      if not gains[1] then settledCap = seenCap end
    end)
  end
end})

-- Supplies: "Using one of 25 mana potions..."

local reported = {}

onTextMessage(function(_, text)
  text = text:lower()
  local supply = text:find("using one of", 1, true) and text:match("%d ([%a ]+)s...")
  if not supply then return end
  local id, left, before = WasteItems[supply], getFirstNumberInText(text), useData[supply]
  if not id then
    if not reported[supply] then print("[Analyzer] no data for item: " .. supply .. " inside items -> WasteItems") end
    reported[supply] = true
    return
  end
  useData[supply] = left
  if not before then return end
  if math.abs(before - left) == 1 then count(usedItems, id, supply, 1) end
  showSupplies()
end)

-- Loot messages: "Loot of a wolf: 2 gold coins, an axe."

local function countKill(text)
  local victim = text:match("Loot of ([^:]*)")
  if not victim then return end
  victim = victim:match("^an? (.*)") or victim:match("^the (.*)") or victim
  killList[victim] = (killList[victim] or 0) + 1
  killLines.put(victim, victim, killList[victim])
  return victim
end

-- The list's entries in the colours of their worth, and the worth of all.
local function appraise(list, victim)
  local segments, sum = {}, 0
  for entry in list:gmatch(" ([^,|^.]+)") do
    local base = entry:match("^[^(]*"):trim()
    local amount, price = getFirstNumberInText(base) or 1, Hunt.priceOf(base)
    if segments[1] then table.insertall(segments, {", ", WHITE}) end
    table.insertall(segments, {entry, Hunt.colorOf(price * amount)})
    sum = sum + price * amount
    Hunt.countDrop(base, amount, victim, Hunt.colorOf(price))
  end
  return segments, sum
end

local function headed(head, segments)
  local line = {head .. ": ", WHITE}
  table.insertall(line, segments)
  return line
end

local function writeToTab(text, line)
  local console = modules.game_console
  local tab = console.getTab(LOOT_TAB) or console.addTab(LOOT_TAB, false)
  tab.isLog = true
  console.addText(text, console.SpeakTypesSettings.say, LOOT_TAB)
  tab.tabPanel.consoleBuffer:lastChild():setColoredText(line)
end

onTextMessage(function(_, text)
  if not (storage.analyzers.lootChannel and (text:find(LOOT_WORDS, 1, true) or text:find(REWARD_WORDS, 1, true))) then return end
  text = text:gsub("{%d+|([^}]*)}", "%1") -- newer games write an item as {id|name}
  local victim, pieces = countKill(text), text:split(":")
  if not pieces[2] then return end
  local segments, sum = appraise(pieces[2], victim)

  local label = Hunt.mapLabel("highCenterLabel")
  if label:getText() == text then Hunt.showOverMap(label, headed(pieces[1], segments), math.max(#text * 50, 2000)) end

  local line = headed(os.date("%H:%M") .. " " .. pieces[1], segments)
  table.insertall(line, {" - (", WHITE, Hunt.goldText(sum), Hunt.colorOf(sum), ")", WHITE})
  writeToTab(text, line)
end)
