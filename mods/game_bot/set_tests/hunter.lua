-- For the played tests of targeting and looting: a character on a quiet meadow, with one of the shipped sets.

local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()

local hunter = {sets = sets, world = drive.world(), said = sets.timesSaid}
local world = hunter.world

-- The square at this offset from the meadow's middle.
function hunter.at(x, y) return {x = 1066 + x, y = 1132 + y, z = 7} end

function hunter.enter(character)
  world:keepPeace()
  hunter.player, hunter.name = drive.enterGame(character), character
  hunter.goHome()
  return hunter.player
end

function hunter.goHome()
  drive.pause(1000)
  world:moveTo(hunter.name, hunter.at(0, 0))
  world:setHealth(hunter.name, hunter.player:getMaxHealth())
  drive.pause(100)
end

function hunter.open(set)
  hunter.set, hunter.run = set, sets.open(set)
  modules.game_bot.botWindow:setHeight(640)
  return hunter.run
end

-- Shows a tab and gives its page.
function hunter.tab(name)
  drive.clickText(name, sets.part("botTabs"))
  return sets.part("botPanel")
end

function hunter.profilePath(name) return "/bot/" .. hunter.set .. "/targetbot_configs/" .. name .. ".json" end

-- Writes a targeting profile and runs it.
function hunter.hunt(targeting, looting)
  g_files.write(hunter.profilePath("test"), json.encode({targeting = targeting, looting = looting}))
  hunter.run("TargetBot.setOff() storage._configs.targetbot_configs.selected = 'test' TargetBot.setOn()")
end

-- One that stands still until it is hurt or the peace ends.
function hunter.monster(race, x, y)
  local id = world:addMonster(race, hunter.at(x, y))
  return hunter.await(function() return g_world.getCreature(id) end)
end

-- One that no rule of the world moves or harms.
function hunter.dummy(name, x, y, fields)
  local data = {name = name, type = CreatureTypeMonster, healthPercent = 100, outfit = {type = 21}}
  for key, value in pairs(fields or {}) do data[key] = value end
  local id = world:addCreature(data, hunter.at(x, y))
  return hunter.await(function() return g_world.getCreature(id) end)
end

-- Gives what it waited for.
function hunter.await(what, ms)
  if drive.waitFor(what, ms or 20000) then return what() end
  error("waited in vain; the bot says: " .. tostring(hunter.run and hunter.run("return TargetBot.getStatus()")), 2)
end

function hunter.distanceTo(creature)
  local here, there = hunter.player:getPosition(), creature:getPosition()
  return math.max(math.abs(here.x - there.x), math.abs(here.y - there.y))
end

return hunter
