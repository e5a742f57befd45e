-- What the dialog of a `function` waypoint offers. The first one is the text of a new waypoint.

-- Without a place it comes last.
function CaveBot.Editor.addExample(title, text, place)
  local examples = CaveBot.Editor.ExampleFunctions
  table.insert(examples, place or #examples + 1, {title, text:trim()})
end
local addExample = CaveBot.Editor.addExample

addExample("Click to browse example functions", [[
-- A function can use all that the set's scripts can, and:
--   prev             the answer of the waypoint before this one: true or false
--   retries          how often in a row this function has answered "retry"
--   delay(500)       holds the route for so many milliseconds
--   gotoLabel("a")   the route goes on after this label
--   the route's extensions, each by its name
--   CaveBot, TargetBot and the set's other global tables
--   storage          a table that is kept from game to game
-- It must answer true (done), false (failed) or "retry" (run me again).
return true
]])

addExample("Buy 200 mana potions from NPC Sela", [[
local MANA_POTION = 268
if player:getInventoryCount(MANA_POTION) >= 100 then return true end
local npc = getCreatureByName("Sela")
if not npc or retries > 30 then return false end

if getDistanceBetween(pos(), npc:getPosition()) > 3 then
  autoWalk(npc:getPosition(), 20, {precision = 3})
  delay(300)
  return "retry"
end

if not NPC.isTrading() then
  NPC.say("hi")
  NPC.say("trade")
  delay(200 + 100 * retries)
  return "retry"
end

-- In small lots, for who cannot pay for all.
local function buyHundred()
  for _ = 1, 5 do NPC.buy(MANA_POTION, 20) end
end
buyHundred()
schedule(1000, function()
  buyHundred()
  NPC.closeTrade()
  NPC.say("bye")
end)
delay(1200)
return true
]])

addExample("Say hello 5 times with some delay", [[
if retries > 5 then return true end
say("hello")
delay(1000 + 100 * retries)
return "retry"
]])

addExample("Disable TargetBot", "TargetBot.setOff()\nreturn true")
addExample("Enable TargetBot", "TargetBot.setOn()\nreturn true")
addExample("Enable TargetBot luring", "TargetBot.enableLuring()\nreturn true")
addExample("Disable TargetBot luring", "TargetBot.disableLuring()\nreturn true")

addExample("Logout", [[
safeLogout()
delay(1000)
return "retry"
]])
