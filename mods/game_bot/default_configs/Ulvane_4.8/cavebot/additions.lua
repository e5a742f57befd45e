-- What this set adds to the plain walker: warnings in place of errors, a memory of the last label, delays that vary,
-- following, words to NPCs, and more examples.

CaveBot.report, CaveBot.reportWord = warn, "warn"

function CaveBot.Config.set(id, value)
  if CaveBot.Config.get(id) == nil then return end
  CaveBot.Config.value_setters[id](value)
  CaveBot.save()
end

-- Actions

Ulvane.lastLabel = ""

function CaveBot.Actions.label.callback(value)
  Ulvane.lastLabel = value
  return true
end

function CaveBot.lastReachedLabel() return Ulvane.lastLabel end

function CaveBot.Actions.delay.callback(value, retries)
  if retries > 0 then return true end
  local fields = CaveBot.Fields(value)
  local ms, percent = tonumber(fields[1]), #fields == 2 and tonumber(fields[2])
  if percent then
    local spread = math.abs(ms * percent / 100)
    ms = math.random(math.floor(ms - spread), math.floor(ms + spread))
  end
  CaveBot.delay(ms)
  return "retry"
end

CaveBot.registerAction("follow", "#FF8400", function(value)
  local creature = getCreatureByName(value)
  if not creature then
    print("CaveBot[follow]: can't find creature to follow")
    return false
  end
  if distanceFromPlayer(creature:getPosition()) < 2 then
    cancelFollow()
    return true
  end
  if g_session.getFollowedCreature() ~= creature then follow(creature) end
  delay(200)
  return "retry"
end)

CaveBot.registerAction("npcsay", "#FF55FF", function(value)
  NPC.say(value)
  return true
end)

-- Their dialogs

local kinds = CaveBot.Editor.BuiltIn

local delayDialog = table.findbyfield(kinds, "action", "delay")
delayDialog.description = "Delay next action (in milliseconds), and optionally by how many percent it varies: 500,10"
delayDialog.validation = "^[0-9]{1,10}$|^[0-9]{1,10},[0-9]{1,4}$"

-- Before the last one, "function".
table.insert(kinds, #kinds, {
  action = "follow", text = "follow", value = "NPC name", title = "Follow creature",
  description = "Follow this creature until it is near",
})
table.insert(kinds, #kinds, {
  action = "npcsay", text = "npcsay", value = "text", title = "NPC say", description = "Enter the text to say to NPCs",
})

-- Examples

CaveBot.Editor.addExample("Check for PZ and wait until dropped", [[
local CURE_POISON = "exana pox"
if retries > 25 or not isPzLocked() then return true end
if isPoisioned() then say(CURE_POISON) end
delay(8000)
return "retry"
]], 2)

CaveBot.Editor.addExample("Check for stamina and imbues", [[
local IMBUED_SKILL = 11
local hasImbuements = g_session.getClientVersion() >= 1100
if stamina() < 900 then
  endHunt("stamina is below 15 hours.")
  return false
elseif hasImbuements and player:getSkillLevel(IMBUED_SKILL) == 0 then
  endHunt("the imbuements have run out.")
  return false
end
return true
]], 3)

CaveBot.Editor.addExample("Close Loot Containers", [[
CaveBot.CloseAllLootContainers()
delay(3000)
return true
]])
