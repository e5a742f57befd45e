-- Waypoint "supplycheck": ends a round of the hunt. The route goes back to the label, or else on, to refill.
-- The label, optionally where the character should be:   startHunt,1086,1112,8

local SOFT_BOOTS, WORN_SOFT_BOOTS = 6529, 3549
local IMBUED_SKILL = 11  -- it is 0 when the imbuements have run out
local FARTHEST_FROM_SPOT = 10
local MOST_MISSED_CHECKS = 5
local TRIES_AGAIN_AFTER = 600000  -- ms

local log, complain = CaveBot.Reporters("SupplyCheck")

local supplyRetries, missedChecks = 0, 0
local lastCheck, lastExperience = now, exp()

-- The analyser shows these.
Ulvane.CaveBotData = Ulvane.CaveBotData or {refills = 0, rounds = 0, time = {}, lastRefill = os.time(), refillTime = {}}

-- All that is short now, in the order in which it counts: {what, the reason to refill, the item's id}.
local function shortages()
  local conditions, found = Supplies.getAdditionalData(), {}
  local function add(what, reason, id) table.insert(found, {what = what, reason = reason, id = id}) end
  local function isBelow(condition, value) return condition.enabled and value < (tonumber(condition.value) or 0) end

  if conditions.imbues.enabled and player:getSkillLevel(IMBUED_SKILL) == 0 then add("imbuements", "Imbues ran out") end
  if isBelow(conditions.stamina, stamina()) then add("stamina", "Stamina ran out") end
  if conditions.softBoots.enabled and not Carried.has(SOFT_BOOTS) and not Carried.has(WORN_SOFT_BOOTS) then
    add("soft boots", "No soft boots left")
  end
  for _, supply in ipairs(Supplies.missing()) do
    add(Ulvane.itemName(supply.id), "Not enough item: " .. supply.id .. "(only " .. supply.amount .. " left)", supply.id)
  end
  if isBelow(conditions.capacity, freecap()) then add("capacity", "Not enough capacity") end
  return found
end

-- What has been short without a break since nobody in town had more of it for him, and until when that is no reason to go
-- there again.
local unfilled, knownRoutes = {}, {}

-- What he lacked for it, such as money, he may soon have. With an id it is about that item alone.
function CaveBot.NoteRefill(lacking, id)
  local till = lacking and now + TRIES_AGAIN_AFTER or math.huge
  for _, shortage in ipairs(shortages()) do
    if not id or shortage.id == id then
      unfilled[shortage.what] = math.min(unfilled[shortage.what] or math.huge, till)
    end
  end
end

-- Whether he is short of something that he may get now.
function CaveBot.IsRefillWorthIt()
  for _, shortage in ipairs(shortages()) do
    if (unfilled[shortage.what] or 0) <= now then return true end
  end
  return false
end

local function forgetFilled(found)
  local isShort = {}
  for _, shortage in ipairs(found) do isShort[shortage.what] = true end
  for what in pairs(unfilled) do unfilled[what] = isShort[what] and unfilled[what] or nil end
end

macro(1000, function()
  if table.size(unfilled) > 0 then forgetFilled(shortages()) end
end)

local function reasonToRefill()
  local found, names, new = shortages(), {}, nil
  forgetFilled(found)
  for _, shortage in ipairs(found) do
    local till = unfilled[shortage.what] or 0
    if till > 0 then table.insert(names, shortage.what) end
    if till <= now then new, unfilled[shortage.what] = new or shortage, nil end
  end
  if names[1] then complain("still short after the refill: " .. table.concat(names, ", ")) end

  local mostRounds = storage.extras.huntRoutes or 0
  if mostRounds ~= 0 and supplyRetries > mostRounds then return "Round limit reached, going back on refill. " end
  return new and new.reason .. ". Going on refill. "
end

local function countRound(seconds, refills)
  local data = Ulvane.CaveBotData
  table.insert(data.time, seconds)
  data.rounds = data.rounds + 1
  -- A round in which he has killed nothing does not count: a short one may take no time at all.
  missedChecks, supplyRetries = 0, refills and 0 or supplyRetries + (exp() > lastExperience and 1 or 0)
  lastExperience = exp()
  if not refills then return end
  table.insert(data.refillTime, os.time() - data.lastRefill)
  data.lastRefill, data.refills = os.time(), data.refills + 1
end

local function endRound(label)
  local seconds = math.ceil((now - lastCheck) / 1000)
  local ending = "Last round took: " .. seconds .. "s"
  lastCheck = now

  local order = CaveBot.TakeOrder()
  if order then
    supplyRetries, missedChecks = 0, 0
    return log("User forced, " .. order .. ". " .. ending, false)
  end
  local reason = reasonToRefill()
  local round = supplyRetries .. "/" .. (storage.extras.huntRoutes or 50)
  log((reason or "Enough supplies. Hunting. Round (" .. round .. "). ") .. ending)
  countRound(seconds, reason ~= nil)
  return not reason and CaveBot.gotoLabel(label)
end

local function checkSupplies(value)
  local fields = CaveBot.Fields(value)
  local label, spot = fields[1] or "", #fields == 4 and CaveBot.PositionIn(fields, 2)
  if spot and missedChecks >= MOST_MISSED_CHECKS - 1 then
    missedChecks, supplyRetries = 0, 0
    return log("Missed " .. MOST_MISSED_CHECKS .. " supply checks, proceeding with waypoints", true)
  end
  if spot and not CaveBot.MatchPosition(spot, FARTHEST_FROM_SPOT) then
    missedChecks = missedChecks + 1
    log("Missed supply check! " .. MOST_MISSED_CHECKS - missedChecks .. " tries left before skipping.")
    return CaveBot.gotoLabel(label)
  end
  return endRound(label)
end

CaveBot.Extensions.SupplyCheck = {
  onConfigChange = function(name)
    if not name or knownRoutes[name] then return end
    knownRoutes[name], unfilled = true, {} -- a new route has other traders
  end,
  setup = function()
    CaveBot.registerAction("supplyCheck", "#db5a5a", checkSupplies)
    CaveBot.Editor.registerAction("supplycheck", "supply check", {
      value = function() return CaveBot.Editor.nearLabel("startHunt") .. "," .. CaveBot.Editor.here() end,
      title = "Supply check label", description = "Insert here hunting start label",
      validation = [[[^,]+,\d{1,5},\d{1,5},\d{1,2}$]],
    })
  end,
}
