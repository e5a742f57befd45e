-- Waypoint "supplycheck": ends a round of the hunt. The route goes back to the label, or else on, to refill.
-- The label, optionally where the character should be:   startHunt,1086,1112,8
-- After a refill he hunts one round, whatever he could not get, and then tries again.

local SOFT_BOOTS, WORN_SOFT_BOOTS = 6529, 3549
local IMBUED_SKILL = 11  -- it is 0 when the imbuements have run out
local FARTHEST_FROM_SPOT = 10
local MOST_MISSED_CHECKS = 5

local log = CaveBot.Reporters("SupplyCheck")

local supplyRetries, missedChecks = 0, 0
local lastCheck, lastExperience = now, exp()

-- The analyser shows these.
Ulvane.CaveBotData = Ulvane.CaveBotData or {refills = 0, rounds = 0, time = {}, lastRefill = os.time(), refillTime = {}}

-- What is short now, as the reason to refill; nil while he has enough of everything.
local function shortage()
  local conditions = Supplies.getAdditionalData()
  local function isBelow(condition, value) return condition.enabled and value < (tonumber(condition.value) or 0) end

  if conditions.imbues.enabled and player:getSkillLevel(IMBUED_SKILL) == 0 then return "Imbues ran out" end
  if isBelow(conditions.stamina, stamina()) then return "Stamina ran out" end
  if conditions.softBoots.enabled and not Carried.has(SOFT_BOOTS) and not Carried.has(WORN_SOFT_BOOTS) then
    return "No soft boots left"
  end
  if TargetBot.lacksAmmunition() then return "Nothing left to shoot" end
  local supply = Supplies.missing()[1]
  if supply then return "Not enough item: " .. supply.id .. "(only " .. supply.amount .. " left)" end
  if isBelow(conditions.capacity, freecap()) then return "Not enough capacity" end
end

function CaveBot.NeedsRefill() return shortage() ~= nil end

local function reasonToRefill()
  local mostRounds = storage.extras.huntRoutes or 0
  if mostRounds ~= 0 and supplyRetries > mostRounds then return "Round limit reached, going back on refill. " end
  local reason = shortage()
  return reason and reason .. ". Going on refill. "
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
  setup = function()
    CaveBot.registerAction("supplyCheck", "#db5a5a", checkSupplies)
    CaveBot.Editor.registerAction("supplycheck", "supply check", {
      value = function() return CaveBot.Editor.nearLabel("startHunt") .. "," .. CaveBot.Editor.here() end,
      title = "Supply check label", description = "Insert here hunting start label",
      validation = [[[^,]+,\d{1,5},\d{1,5},\d{1,2}$]],
    })
  end,
}
