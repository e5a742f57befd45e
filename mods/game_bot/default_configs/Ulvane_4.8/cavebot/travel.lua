-- Waypoint "travel": asks an NPC for a journey.   Captain Brand,Westshore

local log, complain = CaveBot.Reporters("Travel")

local function travel(value, retries)
  local fields = CaveBot.Fields(value)
  if #fields < 2 then return complain("incorrect travel value!", false) end
  local captain, destination = fields[1], fields[2]
  if retries > 5 then return log("too many tries, can't travel", false) end
  if not getCreatureByName(captain) then return log("NPC not found, can't travel", false) end
  if not CaveBot.ReachNPC(captain) then return "retry" end

  CaveBot.Travel(destination)
  delay(3 * CaveBot.TalkDelay())
  return log("travel action finished", true)
end

CaveBot.Extensions.Travel = {
  setup = function()
    CaveBot.registerAction("Travel", "#db5a5a", travel)
    CaveBot.Editor.registerAction("travel", "travel", {
      value = "NPC name, city", title = "Travel", description = "NPC name, City name, delay in ms(default is 200ms)",
    })
  end,
}
