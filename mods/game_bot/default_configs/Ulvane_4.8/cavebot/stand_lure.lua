-- Waypoint "rushlure": runs to a square, fighting only what bars the way, and makes a stand there.
-- x,y,z, then for how many milliseconds, then optionally whether the target engine is to be on ("yes") or off ("no")
-- once the waypoint after this one is done:   1100,1113,8,1000,no

local RANGE = 30
local DEFAULT_HOLD = 1000
local BLOCKER_COLOR = "#00FF00"

local pendingSwitch = nil  -- true, false, or nil for no change
local hasProgressed = false
local hasLeftRushLure = false

-- The stand before this one may have left him without a fight.
local function giveUp(reason)
  pendingSwitch = nil
  TargetBot.hold("route")
  if reason then warn("[Rush Lure] " .. reason) end
  return false
end

local function searchOptions(ignoreCreatures)
  return {ignoreFields = true, ignoreNonPathable = true, ignoreCreatures = ignoreCreatures, precision = 0}
end

local function goOn()
  hasProgressed = true
  delay(100)
  return "retry"
end

local function attackBlocker(monster)
  monster:mark(BLOCKER_COLOR)
  if g_session.getAttackedCreature() ~= monster then attack(monster) end
  g_session.setChaseMode(1)
  return goOn()
end

local function rushLure(value, retries)
  local fields = CaveBot.Fields(value)
  local spot = CaveBot.PositionIn(fields)
  if not spot then
    warn("Invalid cavebot lure action value. It should be position (x,y,z), delay(ms) is: " .. value)
    return false
  end
  if Supplies.hasEnough() ~= true then return giveUp() end
  pendingSwitch = fields[5] and fields[5] == "yes"

  delay(100)
  if retries > 50 and not hasProgressed then return giveUp("Too many tries, can't reach position") end
  hasProgressed = false
  if distanceFromPlayer(spot) > RANGE then return giveUp() end

  local path = findPath(pos(), spot, RANGE, searchOptions(true))
  if not path then return giveUp("No possible path to reach position, skipping.") end
  if not findPath(pos(), spot, RANGE, searchOptions(false)) then
    local monster = CaveBot.findBlockingMonster(path)
    if monster then return attackBlocker(monster) end
    if not g_session.isAttacking() then return giveUp("No path, no blocking monster, skipping.") end
  end

  if not CaveBot.MatchPosition(spot, 0) then
    TargetBot.delay(300)
    CaveBot.walkTo(spot, RANGE, searchOptions(false))
    return goOn()
  end
  CaveBot.setFighting(true)
  CaveBot.delay(tonumber(fields[4]) or DEFAULT_HOLD)
  return true
end

local function watchFocus(_, _, left)
  if left and left.action == "rushlure" then
    hasLeftRushLure = true
  elseif hasLeftRushLure then
    if pendingSwitch ~= nil then CaveBot.setFighting(pendingSwitch) end
    pendingSwitch, hasLeftRushLure = nil, false
  end
end

CaveBot.Extensions.StandLure = {
  setup = function()
    CaveBot.registerAction("rushlure", "#FF0090", rushLure)
    CaveBot.Editor.registerAction("rushlure", "rush lure", {
      value = function() return CaveBot.Editor.here() .. "," .. DEFAULT_HOLD end, title = "Stand Lure",
      description = "Run to position(x,y,z), delay(ms), targetbot on/off (yes/no)",
      validation = [[\d{1,5},\d{1,5},\d{1,2},\d{1,5}(?:,(yes|no)$|$)]],
    })
    modules.game_bot.connect(CaveBotList(), {onChildFocusChange = watchFocus})
  end,
}
