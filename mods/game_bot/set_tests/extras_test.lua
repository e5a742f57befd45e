-- The larger set's extras, its script editor, the floor keys and the bot's menu.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Mira")
me.at = function(x, y) return {x = 1066 + x, y = 1132 + y, z = 7} end -- a meadow, with room all around
local world, player = drive.world(), me.player
local TOOL, STONES, HOLE, DOOR, OPEN_DOOR, WALL_RUNE, WALL, KNIFE, SLAIN_WOLF = 9596, 593, 594, 1629, 1630, 3180, 2129, 5908, 4025
local function has(id, x, y) return me.run(("return isOnTile(%d, %d, %d, 7)"):format(id, me.at(x, y).x, me.at(x, y).y)) end
world:moveTo("Mira", me.at(0, 0))
world:setLevel("Mira", 80)
for _, item in ipairs({{id = TOOL}, {id = KNIFE}, {id = WALL_RUNE, count = 20}}) do world:give("Mira", item) end
assert(me.timesSaid("!bless") == 1)

-- The window
me.press("Main", "Ulvane Settings and Scripts")
local window = rootWidget:childById("extrasWindow")
local function control(id)
  local widget = window:descendantById(id)
  window.content:ensureChildVisible(widget)
  drive.pause()
  return widget
end
drive.shot("bot-extras.png")
control("looting").scroll:setValue(0)
assert(me.storage.extras.looting == 1 and control("looting"):childById("text"):getText() == "Max Loot Distance: 0")
for _, id in ipairs({"checkPlayer", "stake", "separatePm", "antiKick"}) do drive.click(control(id)) end
assert(rootWidget:childById("newHealer"):descendantById("vocations").title:getTooltip() == "")
for id, key in pairs({useAll = "space", holdMwHot = "f5", holdWgHot = "F6"}) do me.type(control(id).textEdit, key) end
window:setHeight(420)
drive.pause()
drive.click(window.closeButton)
me.load()
assert(me.storage.extras.antiKick == false and me.storage.extras.stake and rootWidget.extrasWindow:getHeight() == 420)

-- Space digs only while the letters walk; a door opens as he walks at it.
world:place(me.at(1, 1), {id = STONES})
drive.press("Space")
assert(has(STONES, 1, 1))
modules.game_console.toggleChat()
drive.press("Space")
me.await(function() return has(HOLE, 1, 1) end)
world:place(me.at(0, -1), {id = DOOR})
drive.pause(1000)
drive.press("Up")
me.await(function() return has(OPEN_DOOR, 0, -1) end)
drive.pause(1000)
world:moveTo("Mira", me.at(0, 0))
drive.pause(1000)

-- A held wall counts down and comes back, until the key is held down.
for slot = 5, 6 do modules.game_actionbar.ApiJson.removeAction(1, slot) end  -- they have the same keys
local held = g_world.getTile(me.at(-2, 0))
drive.move(me.at(-2, 0))
drive.press("F5")
me.await(function() return has(WALL, -2, 0) end)
drive.pause(5000)
assert(held:getText() == "HOLD MW" and math.abs(held:getCountdown() - 15000) < 300, held:getCountdown())
drive.pause(17000)
assert(has(WALL, -2, 0) and held:getCountdown() > 15000)
drive.move(me.at(3, 3))
drive.press("F6", 1500)
assert(held:getText() == "")
drive.pause(21000)
assert(not has(WALL, -2, 0))

-- Skinning goes with the walker.
world:place(me.at(-1, 1), {id = SLAIN_WOLF})
drive.pause(1000)
assert(has(SLAIN_WOLF, -1, 1))
me.run("walkerIsOn, CaveBot.isOn = CaveBot.isOn, function() return true end")
me.await(function() return not has(SLAIN_WOLF, -1, 1) end)
me.run("CaveBot.isOn = walkerIsOn")

-- Another player wears level, vocation and guild, and gets a tab.
local rowan = drive.join("Rowan")
world:moveTo("Rowan", me.at(2, -1))
me.await(function() return me.run("local rowan = getPlayerByName('Rowan') return rowan and rowan:getText():find('^\\n%d+EK\\nAlderbrook%.%.%.$')") end)
rowan.send("talkPrivately", {mode = 5, receiver = "Mira", text = "Hello"})
me.await(function() return modules.game_console.getTab("Rowan") end)
drive.shot("bot-marks.png")

-- All nine taunts of a boss are answered.
local boss = world:addMonster("Ashmaw", me.at(1, 0))
me.await(function() return g_world.getCreature(boss) end)
g_session.attack(g_world.getCreature(boss))
me.await(function()
  world:setHealth("Mira", 9000)
  return world:tauntsAnswered("Mira") >= 9
end, 120000)
world:slay(boss, "Mira")

-- The floor keys stop at the world's ends, and a step brings the view back.
me.run([[
  floors = {}
  local map = {showOnlyFloor = function(_, floor) table.insert(floors, floor or "own") end}
  function modules.game_interface.getMapPanel() return map end
]])
for _ = 1, 8 do drive.press("=") end
drive.press("-")
world:moveTo("Mira", me.at(0, 1))
me.await(function() return me.run("return table.concat(floors, ' ')") == "6 5 4 3 2 1 0 0 1 own" end)

-- The editor
local function writeScript(text, isReplacing)
  me.press("Tools", "Ingame script editor")
  if isReplacing then drive.press("Ctrl+A") end
  drive.write(text)
  drive.clickText("Ok")
  drive.pause(300)
end
writeScript("macro(1000, function() say('mine') end)")
me.awaitWords("mine")
drive.expectLog("Ingame edior error:")
writeScript("this is no Lua", true)
assert(me.sets.status():find("Ingame edior error:") and drive.find("botAnalyzersButton"), "the set goes on loading")

-- The menu opens beside the map, not on it, and ends with the set.
local map = modules.game_interface.getMapPanel()
local margin = {x = map:getX() + 3, y = map:getY() + 100}
assert(not map:positionAt(margin))
drive.click(margin, "right")
drive.shot("bot-menu.png")
drive.choose("HealBot")
assert(rootWidget:getFocusedChild().botWidget)
drive.press("Escape")
drive.click(me.sets.part("enableButton"))
drive.click(margin, "right")
assert(not drive.menu())
