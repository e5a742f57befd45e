-- Waypoint "poscheck": sends the route back unless the character is near a position.
-- Label (or "last" for the last goto in reach), distance, x, y, z, optionally how often:   boat,5,1061,1172,7,inf

local DEFAULT_MAX_RETRIES = 10
local WRONG_FORMAT = "wrong poscheck format, should be: label, distance, x, y, z[, maxRetries]"

local log = CaveBot.Reporters("CheckPos")

local posCheckRetries, lastPosCheckValue = 0, ""

local function maxRetriesOf(text)
  if text == "" then return DEFAULT_MAX_RETRIES end
  if text == "inf" or text == "infinity" then return math.huge end
  local number = tonumber(text)
  if number and number > 0 and number < math.huge and number == math.floor(number) then return number end
  warn("wrong poscheck format, maxRetries must be a positive integer or 'inf', is: " .. text)
end

local function goBack(label)
  if label == "last" then
    CaveBot.gotoFirstPreviousReachableWaypoint()
    return log("position not-reached, going back to first reachable waypoint.", false)
  end
  CaveBot.gotoLabel(label)
  return log("position not-reached, going back to label: " .. label, false)
end

local function checkPosition(value)
  local fields = value:split(",")
  local distance, position = tonumber(fields[2]), CaveBot.PositionIn(fields, 3)
  if #fields > 6 or not distance or not position then
    warn(WRONG_FORMAT)
    return false
  end
  local maxRetries = maxRetriesOf((fields[6] or ""):trim():lower())
  if not maxRetries then return false end
  if value ~= lastPosCheckValue then lastPosCheckValue, posCheckRetries = value, 0 end

  if posCheckRetries >= maxRetries then
    posCheckRetries = 0
    return log("waypoints locked, too many tries, unclogging cavebot and proceeding", false)
  end
  if position.z == posz() and CaveBot.MatchPosition(position, distance) then
    posCheckRetries = 0
    return log("position reached, proceeding", true)
  end
  posCheckRetries = posCheckRetries + 1
  return goBack(fields[1])
end

CaveBot.Extensions.PosCheck = {
  setup = function()
    CaveBot.registerAction("PosCheck", "#00FFFF", checkPosition)
    CaveBot.Editor.registerAction("poscheck", "pos check", {
      value = function() return "last,10," .. CaveBot.Editor.here() .. "," .. DEFAULT_MAX_RETRIES end,
      title = "Location Check",
      description = "label name, accepted dist from coordinates, x, y, z, " ..
                    "maxRetries (positive integer, 'inf' for infinite)",
    })
  end,
}
