-- A set looks around, finds its way, talks, uses things and changes its outfit.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Mira")
local function at(x, y, z) return {x = 1000 + x, y = 1000 + y, z = z or 7} end
local function last(name) return table.remove(drive.requests(name)) end
local run = sets.open("mine", {["main.lua"] = [[
  function at(x, y, z) return {x = 1000 + x, y = 1000 + y, z = z or 7} end
  function endOf(path, from)
    local dx, dy = {[0] = 0, 1, 0, -1, 1, 1, -1, -1}, {[0] = -1, 0, 1, 0, -1, 1, 1, -1}
    local x, y = from.x, from.y
    for _, step in ipairs(path) do x, y = x + dx[step], y + dy[step] end
    return x - 1000 .. "," .. y - 1000
  end
]]})

-- Readings
world:setMana("Mira", math.floor(player:getMaxMana() / 3))
drive.pause()
run [[
  assert(name() == "Mira" and hp() == player:getHealth() and hpmax() == player:getMaxHealth() and hppercent() == 100)
  assert(manapercent() == 33 and level() == player:getLevel() and freecap() < maxcap() and vocation() % 10 == 3)
  assert(posx() == pos().x and posz() == 7 and outfit().type > 0 and type(ping()) == "number")
  assert(isInPz() and hasCondition(16384 + 1) and not isPoisioned() and canLogout() and not isInFight())
  assert(getBack() == getSlot(SlotBack) and getBack():isContainer() and InventorySlotPurse == 11 and NorthWest == 7)
  assert(not findItem(3457) and not NPC.isTrading() and #NPC.getBuyItems() == 0 and NPC.sellAll() == false)
]]

-- Creatures and ways, on a street where nobody strolls
world:moveTo("Mira", at(100, 120))
local rat = world:addCreature({name = "Statue", type = 1, healthPercent = 100, outfit = {type = 20}}, at(100, 117))
drive.pause()
run("id = " .. rat)
run [[
  local statue = getCreatureByName("STATUE")
  assert(statue == getCreatureById(id) and not getCreatureById(tostring(id)) and not getPlayerByName("statue"))
  assert(table.find(getSpectators(), statue) and #getSpectators(5) == #getSpectators())
  assert(getSpectators(statue, "1")[1] == statue and getSpectators(at(100, 117), "1")[1] == statue)
  assert(getSpectators("1")[1] == player and canShoot(at(100, 118)) and not canShoot(at(0, 0)) and not isTrapped())

  local there = statue:getPosition()
  assert(#findPath(pos(), pos()) == 0 and not findPath(pos(), at(100, 120, 6)) and not findPath(pos()))
  assert(not findPath(pos(), there, 10))
  local parameters = {ignoreLastCreature = true, allowUnseen = false, maxDistanceFrom = {pos(), 5}}
  assert(endOf(findPath(pos(), there, 10, parameters), pos()) == "100,117")
  assert(parameters.ignoreLastCreature == 1 and parameters.allowUnseen == 0)
  assert(parameters.destination == "1100,1117,7" and parameters.maxDistanceFrom == "1100,1120,7,5")
  assert(endOf(translateAllPathsToPath(findAllPaths(pos(), 10, parameters), there), pos()) == "100,117")
  assert(endOf(getPath(pos(), there, 10, {precision = 1}), pos()) == "100,118")
  assert(endOf(findPath(pos(), there, 10, {minMargin = 4, marginMax = 5}), pos()) == "100,121")
  -- Of equally cheap ends the western one is taken.
  assert(endOf(findPath(pos(), pos(), 10, {marginMin = 1, marginMax = 1, ignoreCost = true}), pos()) == "99,120")
  assert(autoWalk({West, West}))
]]
assert(drive.waitFor(function() return player:getPosition().x == 1098 end))
assert(run("return autoWalk(at(100, 120)) and not autoWalk(at(100, 117))"))
assert(drive.waitFor(function() return player:getPosition().x == 1100 and not player:isWalking() end))
drive.move(at(101, 119))
assert(run("return getTileUnderCursor()") == g_world.getTile(at(101, 119)))
drive.move("botButton")
assert(not run("return getTileUnderCursor()"))

-- Talk, and the pace of spells and runes
g_session.joinChannel(5)
drive.pause()
run [[sayChannel(getChannelId("TRADE"), "wares") assert(not getChannelId("nowhere"))]]
drive.pause()
assert(last("talkInChannel").channelId == 5 and last("talkInChannel").mode == 7)
assert(run "return lastSpell == 0 and lastRuneUse == 0")
assert(run [[return saySpell("") == nil and saySpell("one") and saySpell("two") == false and lastSpell == now]])
drive.pause(1010)
assert(run [[return saySpell("three", 2000) == false and saySpell("four")]])
drive.pause(1510)
assert(run [[lastSpell = now + 20000 return saySpell("five")]], "a variable of his own")
world:give("Mira", {id = 268, count = 5})
drive.pause()
assert(run [[return useRune(268, player) and not userune(268, player)]])
assert(drive.waitFor(function() return run("return manapercent()") > 33 end))
assert(#drive.requests("talk") == 3 and #drive.requests("useInventoryItemWith") == 1)

-- She is hungry while the icon says so. Older games tell neither.
local function isIconShown() return drive.find("condition_hungry") ~= nil end
assert(run("return isHungry()") == (drive.version > 860) and isIconShown() == (drive.version > 860))
world:give("Mira", 3585)
drive.pause()
run("use(3585)")
drive.pause(500)
assert(not run("return isHungry()") and not isIconShown())

-- Those around hear a macro's words once a second, and all that the player says with a key. A spell that came too early
-- is tried again sooner.
run [[
  macro(50, function() if now < till then say("help") say("utevo lux") end end)
  singlehotkey("F9", "yes", function() say("yes") end)
  till = now + 800
]]
for _ = 1, 2 do
  drive.press("F9")
  drive.pause(400)
end
assert(sets.timesSaid("help") == 1 and sets.timesSaid("utevo lux") > 2 and sets.timesSaid("yes") == 2)

-- The outfit changes with no window.
run [[local look = outfit() look.head = 94 setOutfit(look)]]
assert(drive.waitFor(function() return player:getOutfit().head == 94 end))
assert(not drive.findText("Customise Character"))

-- A macro that sends him to a place again and again does not lead him past it, however late the client sees his steps.
world:moveTo("Mira", at(100, 120))
drive.logOut()
world:setConditions({delay = 300})
drive.enterGame("Mira")
run = sets.open("mine", {["main.lua"] = [[
  goal, steps = {x = 1097, y = 1120, z = 7}, {}
  onPlayerPositionChange(function(new) table.insert(steps, new.x - 1000) end)
  macro(200, function() if getDistanceBetween(pos(), goal) > 0 then autoWalk(goal) end end)
]]})
drive.pause(8000)
assert(run("return table.concat(steps, ' ')") == "99 98 97", run("return table.concat(steps, ' ')"))
