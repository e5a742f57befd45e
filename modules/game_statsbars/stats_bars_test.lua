-- The strip in a player's hands: its menu, what it shows of him, and that he finds it as he left it.
drive.atVersions(860, 1525)
local bars, world = modules.game_interface.StatsBar, drive.world()
local isNewest, kHam = drive.version == 1525, 3582
local function part(id) return bars.getCurrentStatsBarWithPosition():descendantById(id) end
local function textOf(bar) return part(bar):descendantById("text"):getText() end
local function choose(entry)
  drive.click(part("health"), "right")
  drive.choose(entry)
end
local function waitForIcon(id, isShown)
  assert(drive.waitFor(function() return (part(id) ~= nil) == isShown end, 30000), id)
end
local function at(x, y) return {x = x, y = y, z = 7} end

if not drive.restarted then
  local player = drive.enterGame("Mira")
  assert(bars.getCurrentStatsBarWithPositionName() == "CompactOnTop" and bars.getHeight() == 25)
  world:setHealth("Mira", 90)
  assert(drive.waitFor(function() return textOf("health") == "90/" .. player:getMaxHealth() end))

  -- Safe in the temple, bitten outside, and cured.
  world:moveTo("Mira", at(1100, 1084))
  waitForIcon("condition_Pigeon", true)
  world:moveTo("Mira", at(1110, 1091))
  waitForIcon("condition_Pigeon", false)
  world:addMonster("Snake", at(1110, 1090))
  waitForIcon("condition_poisoned", true)
  assert(modules.game_inventory.getIconsPanelOn():childById("condition_poisoned"))
  world:moveTo("Mira", at(1100, 1084))
  drive.pause(100)
  g_session.talk("exana pox")
  waitForIcon("condition_poisoned", false)

  drive.pause(2000)
  g_session.talk("utamo vita")
  drive.pause(100)
  assert(part("manashield"):isVisible() == isNewest)
  if isNewest then
    assert(textOf("manashield"):match("^%d+/%d+ %([1-9]%d+/%d+$"), textOf("manashield"))
    assert(part("condition_hungry"))
    world:give("Mira", kHam)
    g_session.useInventoryItem(kHam)
    waitForIcon("condition_hungry", false)
  end

  choose("Switch to Default Style")
  for _, row in ipairs({"Level", "Magic Level", "Axe Fighting Skill"}) do choose("Show " .. row) end
  assert(bars.getHeight() == 97)
  assert(part("statsbar_skill_experience").level:getText() == tostring(player:getLevel()))
  assert(part("statsbar_skill_magic"):getY() == part("statsbar_skill_axe"):getY())
  drive.shot("statsbars.png")
  choose("Hide Axe Fighting Skill")
  local chat = drive.find("gameBottomPanel")
  local chatHeight = chat:getHeight()
  choose("Switch to Bottom Style")
  assert(bars.getHeight() == 0 and chat:getHeight() == chatHeight, "the strip takes its room from the map")
  drive.restart()
end

drive.enterGame("Joss")
assert(bars.getCurrentStatsBarWithPositionName() == "DefaultOnBottom")
assert(part("statsbar_skill_magic") and not part("statsbar_skill_axe"))
assert(part("monkStats"):isVisible() == isNewest)
if isNewest then
  assert(part("serene"):isOn())
  world:moveTo("Joss", at(1115, 1091))
  local sheep = world:addMonster("Sheep", at(1114, 1091))
  assert(drive.waitFor(function() return g_world.getCreature(sheep) end))
  g_session.attack(g_world.getCreature(sheep))
  g_session.setChaseMode(1)
  assert(drive.waitFor(function() return part("harmonies"):getChildren()[1]:isOn() end, 60000))

  -- A member of his party in sight ends his serenity.
  local wren = drive.join("Wren")
  world:moveTo("Wren", at(1115, 1090))
  wren.send("inviteToParty", {creature = g_session.getLocalPlayer():getId()})
  g_session.joinParty(1004)
  assert(drive.waitFor(function() return not part("serene"):isOn() end))
end

choose("Hide Customisable Status Bars")
assert(not bars.getCurrentStatsBar() and drive.find("gameBottomStatsBarPanel"):getHeight() == 0)
modules.game_interface.updateStatsBar("large")
assert(bars.getCurrentStatsBarWithPositionName() == "LargeOnBottom")
