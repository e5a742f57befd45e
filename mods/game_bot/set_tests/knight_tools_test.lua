-- A knight challenges and empowers himself.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Rowan")
local world = drive.world()
world:setLevel("Rowan", 200)
world:setMana("Rowan", 9000)
local bear = me.addMonster("Polar Bear", 1, 0)
me.run("CaveBot.isOff = function() return false end TargetBot.isOff = CaveBot.isOff")

me.press("Cave", "Exeta when low hp")
drive.pause(6100)
world:setHealth(bear:getId(), 40)
drive.pause(500)
assert(me.timesSaid("exeta res") == 0)
world:setHealth(bear:getId(), 30)
drive.pause(3000)
world:setHealth(bear:getId(), 20)
drive.pause(500)
assert(me.timesSaid("exeta res") == 1)

me.press("Cave", "ExetaIfPlayer")
drive.pause(1000)
assert(me.timesSaid("exeta res") == 1)
drive.join("Tam")
world:moveTo("Tam", me.at(-4, 0))
drive.pause(3000)
assert(me.timesSaid("exeta res") == 2)
me.press("Cave", "ExetaIfPlayer")

-- The spell is not said again while it lasts.
local ui = me.setUp("Main", "attackBot", "attackWindow")
for _, id in ipairs({"previousCategory", "previousCategory", "orMore"}) do drive.click(ui[id]) end
me.type(ui.spellName, "utito tempo")
drive.click(ui.addEntry)
drive.click(ui.closeButton)
me.press("Main", "AttackBot")
g_session.attack(bear)
for _ = 1, 8 do
  world:setHealth(bear:getId(), 200)
  drive.pause(1000)
end
assert(me.timesSaid("utito tempo") == 1 and me.run("return isBuffed()"))
