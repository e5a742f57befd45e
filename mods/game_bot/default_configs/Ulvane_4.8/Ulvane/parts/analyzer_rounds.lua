-- How the route goes: rounds, refills, and the supplies that each takes. The supply check counts them.

local Hunt = Ulvane.Hunt

local page = Hunt.pages.Stats

function avgTable(list)
  if type(list) ~= "table" or #list == 0 then return 0 end
  local sum = 0
  for _, value in ipairs(list) do sum = sum + value end
  return sum / #list
end

local function addCount(caption, key)
  return Hunt.addFigure(page, caption, function() return Ulvane.CaveBotData[key] end)
end

local function addTime(caption, seconds)
  return Hunt.addFigure(page, caption, function() return niceTimeFormat(seconds(Ulvane.CaveBotData), true) end, "00:00h")
end

-- The counts of supplies begin anew with the session, those of rounds and refills do not.
local function addSupplies(caption, color, key)
  Hunt.addTitle(page, caption, color)
  local grid, before = Hunt.addGrid(page), 0
  Hunt.supplyGrids[grid] = function() return Ulvane.CaveBotData[key] - before + 1 end
  table.insert(Hunt.resetters, function() before = Ulvane.CaveBotData[key] end)
  UI.Separator(page)
  return grid
end

local labels = {}
labels.totalRounds = addCount("Total Rounds:", "rounds")
labels.avRoundTime = addTime("Time by Round:", function(data) return avgTable(data.time) end)
UI.Separator(page)
labels.totalRefills = addCount("Total Refills:", "refills")
labels.avRefillTime = addTime("Time by Refill:", function(data) return avgTable(data.refillTime) end)
labels.lastRefill = addTime("Time since Refill:", function(data) return os.time() - data.lastRefill end)
UI.Separator(page)
local byRound = addSupplies("Supplies by Round:", "#EC9706", "rounds")
local byRefill = addSupplies("Supplies by Refill:", "#ED7117", "refills")

function Analyzer.getCaveBotStats()
  local stats = {roundSupplies = table.copy(byRound.amounts), refillSupplies = table.copy(byRefill.amounts)}
  for key, label in pairs(labels) do stats[key] = label:getText() end
  return stats
end
