-- Waypoint "travel": asks an NPC for a journey.   Captain Brand,Westshore

local FARTHEST_FROM_CAPTAIN = 7  -- squares, while he has not left

local log, complain = CaveBot.Reporters("Travel")

local askedAt  -- where he stood then

local function hasLeft() return posz() ~= askedAt.z or getDistanceBetween(pos(), askedAt) > FARTHEST_FROM_CAPTAIN end

local function travel(value, retries)
  local fields = CaveBot.Fields(value)
  if #fields < 2 then return complain("incorrect travel value!", false) end
  local captain, destination = fields[1], fields[2]
  if retries == 0 then askedAt = nil end
  if askedAt and hasLeft() then return log("travel action finished", true) end
  if askedAt then return complain(captain .. " has not taken him to " .. destination .. ", proceeding", false) end
  if retries > 5 then return log("too many tries, can't travel", false) end
  if not getCreatureByName(captain) then return log("NPC not found, can't travel", false) end
  if not CaveBot.ReachNPC(captain) then return "retry" end

  askedAt = pos()
  CaveBot.Travel(destination)
  CaveBot.delay(3 * CaveBot.TalkDelay() + 2 * ping())
  return "retry"
end

CaveBot.Extensions.Travel = {
  setup = function()
    CaveBot.registerAction("Travel", "#db5a5a", travel)
    CaveBot.Editor.registerAction("travel", "travel", {
      value = "NPC name, city", title = "Travel", description = "NPC name, City name, delay in ms(default is 200ms)",
    })
  end,
}
