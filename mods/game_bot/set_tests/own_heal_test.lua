-- A heal that he asks for himself is the next one, in both sets. What the game cannot give him holds no other heal up, nor
-- does one for a friend.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Rowan")
world:setLevel("Rowan", 80)
drive.join("Hazel")
world:moveTo("Hazel", hunter.at(1, 0))

local WEAK, STRONG = "exura fero", "exura fero dun" -- he can say the strong one once a minute
local POTION, STRONG_POTION, HEALING_RUNE = 266, 236, 3160
Keybind.selectPreset("Knight")
drive.pause(300)
modules.game_actionbar.ApiJson.createOrUpdateText(1, 9, STRONG, true)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 10, "UseOnYourself", STRONG_POTION)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 11, "UseOnYourself", HEALING_RUNE)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 12, "SelectUseTarget", HEALING_RUNE)

local cast
connect(g_session, {onTalk = function(_, _, _, text) cast[text] = (cast[text] or 0) + 1 end})

-- For six seconds he is badly hurt, and presses a key.
local function press(key, pause, mana)
  cast = {[WEAK] = 0, [STRONG] = 0}
  for _ = 1, 6000 / pause do
    world:setMana("Rowan", mana or player:getMaxMana())
    drive.press(key)
    if key == "F12" then drive.click(hunter.at(1, 0)) end
    world:setHealth("Rowan", math.floor(player:getMaxHealth() * 0.2))
    drive.pause(pause)
  end
end

-- How many of an item are gone after that.
local function pressAndCount(key, id, pause)
  world:setHealth("Rowan", player:getMaxHealth())
  drive.pause(1000)
  local before = player:getInventoryCount(id)
  press(key, pause)
  return before - player:getInventoryCount(id)
end

for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  hunter.open(set)
  press("F9", 400, 100)
  assert(cast[STRONG] == 0 and cast[WEAK] >= 4, set .. ": he lacks the mana, and nothing heals him")
  press("F9", 400)
  assert(cast[STRONG] == 1, set .. ": his own heal is refused")
  assert(cast[WEAK] >= 3, set .. ": his own heal cools down, and nothing heals him")

  world:give("Rowan", {id = HEALING_RUNE, count = 20})
  assert(pressAndCount("F11", HEALING_RUNE, 400) >= 4, set .. ": his own rune is refused")
  assert(pressAndCount("F11", HEALING_RUNE, 1500) == 4, set .. ": a rune that came too early is not used")
  assert(cast[WEAK] > 0, set .. ": it leaves every heal to him")
  assert(pressAndCount("F12", HEALING_RUNE, 750) > 0 and cast[WEAK] > 1, set .. ": he heals only his friend")

  world:setHealth("Rowan", player:getMaxHealth())
  drive.pause(2000)
  local runes = player:getInventoryCount(HEALING_RUNE)
  world:setHealth("Rowan", player:getMaxHealth() - 10)
  for _ = 1, 2 do
    drive.press("F11")
    drive.pause(200)
  end
  drive.pause(2000)
  assert(player:getInventoryCount(HEALING_RUNE) == runes - 1, set .. ": the second rune heals nothing")

  world:give("Rowan", {id = POTION, count = 100})
  assert(pressAndCount("F10", POTION, 400) > 0, set .. ": he has no strong potion left, and drinks no other")
  world:give("Rowan", {id = STRONG_POTION, count = 20})
  assert(pressAndCount("F10", POTION, 400) == 0, set .. ": it drinks while he does")
  drive.pause(60000)
end
