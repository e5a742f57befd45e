-- The larger set attacks by rules, and spares strangers.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Mira")
local world, player = drive.world(), me.player
local STRIKE, WAVE, RUNE = "exori vis", "exevo gran flam hur", 3161
world:setLevel("Mira", 100)
world:setMana("Mira", 9000)
world:give("Mira", {id = RUNE, count = 20})

local ui = me.setUp("Main", "attackBot", "attackWindow")
local function click(id, times)
  for _ = 1, times or 1 do drive.click(ui[id]) end
end
local function texts()
  local list = {}
  for i, row in ipairs(ui.entryList:getChildren()) do list[i] = row:getText() end
  return table.concat(list, "\n")
end

drive.expectLog("[AttackBot]: please fill spell words!")
click("addEntry")
me.type(ui.spellName, STRIKE)
me.type(ui.monsters, "Rat, Polar Bear")
click("addEntry")

click("previousCategory")
click("previousRange", 3)
me.type(ui.spellName, WAVE)
me.type(ui.creatures, "3")
click("addEntry")

click("nextCategory")
drive.expectLog("[AttackBot]: please fill item ID!")
click("addEntry")
ui.itemId:setItemId(RUNE)
me.type(ui.creatures, "3")
click("orMore")
click("addEntry")

drive.click(ui.entryList:getChildren()[1])
assert(not ui.up:isEnabled())
click("down", 2)
assert(not ui.down:isEnabled())
local EXPECTED = [[
[Huge Wave] 3+ Any Creatures: exevo gran flam hur, absolute (0%-100%)
[Ball] 3 Any Creatures: rune 3161, area (0%-100%)
[3 Sqm] 1+ Creatures: exori vis, targeted (0%-100%)]]
assert(texts() == EXPECTED, texts())
drive.shot("bot-attack-rules.png")

-- Rules that are opened and not added again return to their places.
drive.pause(1000)
drive.doubleClick(ui.entryList:getChildren()[2])
assert(ui.itemId:getItemId() == RUNE and ui.entryList:childCount() == 2)
drive.pause(1000)
drive.doubleClick(ui.entryList:getChildren()[1])
assert(ui.spellName:getText() == WAVE and ui.entryList:childCount() == 2)
click("closeButton")
assert(texts() == EXPECTED, texts())

-- What is changed in a window that is open when the set ends is kept.
me.setUp("Main", "attackBot", "attackWindow")
click("settings")
click("Rotate")
me.load()
ui = me.setUp("Main", "attackBot", "attackWindow")
assert(texts() == EXPECTED and ui.Rotate:isChecked())
click("closeButton")

-- A stranger at the wave's rim, outside its safe pattern, stops both wave and rune. The strike goes on.
local bears = {}
for i, place in ipairs({{3, -1}, {3, 0}, {3, 1}}) do
  bears[i] = me.addMonster("Polar Bear", place[1], place[2])
end
local function refresh()
  for _, bear in ipairs(bears) do world:setHealth(bear:getId(), 200) end
  world:setMana("Mira", 9000)
end
local function runesLeft() return me.run("return itemAmount(" .. RUNE .. ")") end
g_session.setChaseMode(0)
local tam = drive.join("Tam")
world:moveTo("Tam", me.at(5, 2))
drive.pause(100)
assert(me.run("return getMonstersInArea(5, pos(), getPattern(4, 3), 0, 100, false, true)") == 3)
me.run("AttackBotConfig.AttackBot[1].attackTable[2].enabled = false")
me.press("Main", "AttackBot")
g_session.attack(bears[2])
me.awaitWords(STRIKE)
assert(player:getDirection() == East and me.timesSaid(WAVE) == 0)
refresh()
tam.leave()
local function areAllHit() return bears[1]:getHealthPercent() < 100 and bears[3]:getHealthPercent() < 100 end
me.await(areAllHit)
assert(me.timesSaid(WAVE) > 0)

refresh()
me.run("local rules = AttackBotConfig.AttackBot[1].attackTable rules[1].enabled, rules[2].enabled = false, true")
me.await(function() return runesLeft() < 20 and areAllHit() end)

-- One of the black list stops the rune too, though he stands outside its area.
tam = drive.join("Tam")
world:moveTo("Tam", me.at(-4, 0))
me.run("addBlackListPlayer('Tam') AttackBotConfig.AttackBot[1].BlackListSafe = true")
drive.pause(500)
local runes, strikes = runesLeft(), me.timesSaid(STRIKE)
me.await(function() return refresh() or me.timesSaid(STRIKE) > strikes + 1 end)
assert(runesLeft() == runes)
tam.leave()
me.await(function() return refresh() or runesLeft() < runes end)
me.press("Main", "AttackBot")

-- A lost target is taken up again, until Escape.
refresh()
me.press("Tools", "Hold Target")
drive.pause(300)
g_session.attack(nil)
me.await(function() return g_session.getAttackedCreature() == bears[2] end, 500)
drive.press("Escape")
drive.pause(1000)
assert(not g_session.getAttackedCreature())

-- The hotkey marks a creature and a square. A field is removed first.
local bear = me.addMonster("Bear", -1, 0)
local function mark(x, y)
  drive.move(me.at(x, y))
  drive.press("PageUp")
  return g_world.getTile(me.at(x, y))
end
world:give("Mira", {id = 3148, count = 2})
world:place(me.at(-1, 1), 2118)
local from = mark(-1, 0)
assert(from:getText() == "TARGET")
mark(-1, 1)
me.await(function() return bear:getPosition().y == me.at(-1, 1).y end)
assert(from:getText() == "" and me.run("return itemAmount(3148)") == 1)
assert(me.run("return table.contains(CaveBot.NeededItems(true), 3148)"), "what he needs is stashed with the loot")

-- Held down, it keeps a square clear.
drive.pause(2100)
drive.move(me.at(0, -1))
drive.press("PageUp", 1000)
local clean = g_world.getTile(me.at(0, -1))
assert(clean:getText() == "CLEAR")
me.addMonster("Rat", 0, -1)
me.await(function() return #clean:getCreatures() == 0 end)
drive.click(me.sets.part("enableButton"))
assert(clean:getText() == "", "marks end with the set")
