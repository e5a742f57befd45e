-- A heal that he asks for himself is the next one, in both sets. What the game cannot give him holds no other heal up.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local world = hunter.world
local player = hunter.enter("Rowan")
world:setLevel("Rowan", 80)

local WEAK, STRONG = "exura fero", "exura fero dun" -- he can say the strong one once a minute
local POTION, STRONG_POTION, HEALING_RUNE = 266, 236, 3160
Keybind.selectPreset("Knight")
drive.pause(300)
modules.game_actionbar.ApiJson.createOrUpdateText(1, 9, STRONG, true)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 10, "UseOnYourself", STRONG_POTION)
modules.game_actionbar.ApiJson.createOrUpdateAction(1, 11, "UseOnYourself", HEALING_RUNE)

local cast
connect(g_session, {onTalk = function(_, _, _, text) cast[text] = (cast[text] or 0) + 1 end})

-- For six seconds he is badly hurt, and presses a key.
local function press(key, mana)
  cast = {[WEAK] = 0, [STRONG] = 0}
  for _ = 1, 15 do
    world:setMana("Rowan", mana or player:getMaxMana())
    drive.press(key)
    world:setHealth("Rowan", math.floor(player:getMaxHealth() * 0.2))
    drive.pause(400)
  end
end

-- How many of an item are gone after that.
local function pressAndCount(key, id)
  world:setHealth("Rowan", player:getMaxHealth())
  drive.pause(1000)
  local before = player:getInventoryCount(id)
  press(key)
  return before - player:getInventoryCount(id)
end

for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
  world:give("Rowan", {id = POTION, count = 100})
  hunter.open(set)
  press("F9", 100)
  assert(cast[STRONG] == 0 and cast[WEAK] >= 4, set .. ": he lacks the mana, and nothing heals him")
  press("F9")
  assert(cast[STRONG] == 1, set .. ": his own heal is refused")
  assert(cast[WEAK] >= 3, set .. ": his own heal cools down, and nothing heals him")

  world:give("Rowan", {id = HEALING_RUNE, count = 20})
  assert(pressAndCount("F11", HEALING_RUNE) >= 4, set .. ": his own rune is refused")
  assert(pressAndCount("F10", POTION) > 0, set .. ": he has no strong potion left, and drinks no other")
  world:give("Rowan", {id = STRONG_POTION, count = 20})
  assert(pressAndCount("F10", POTION) == 0, set .. ": it drinks while he does")
  drive.pause(60000)
end
