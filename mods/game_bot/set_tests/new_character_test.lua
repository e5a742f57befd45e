-- Nobody has set up anything but the two clicks: the hunt does not kill a new character, though he has no armour and
-- begins hurt, another one has changed his own heal rules and switched them off, and a script of the player's takes names
-- of the bot's functions.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local set = drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8"

local function begin(character)
  local player = drive.enterGame(character)
  drive.world():setLevel(character, 8)
  drive.world():setHealth(character, 60)
  drive.world():setMana(character, 0)
  local run = hunter.open(set)
  for _, tab in ipairs {"Target", "Cave"} do drive.click(hunter.tab(tab):descendantById("botConfig").switch) end
  return player, run
end

local POTION, MIDDLE_POTION, STRONG_POTION = 266, 236, 7643
local RULE = set == "Ulvane_4.8" and "HealBotConfig.healbot[1].itemTable[1]" or "storage.hpitem1"

-- A potion that he is too low for keeps nobody from the others.
drive.world():keepPeace()
local rowan = drive.enterGame("Rowan")
drive.world():setLevel("Rowan", 1)
local bag = {{id = POTION, count = 5}, {id = MIDDLE_POTION, count = 5}, {id = STRONG_POTION, count = 2}}
drive.world():give("Rowan", {id = 2854, contents = bag}, InventorySlotBack)
hunter.open(set)(RULE .. ".item = " .. STRONG_POTION)
drive.world():setHealth("Rowan", math.floor(rowan:getMaxHealth() * 0.3))
hunter.await(function() return rowan:getInventoryCount(POTION) < 5 end)

-- Nor does a later rule for it, when the rules take no heed of what he has.
local function drinks(id)
  drive.world():setHealth("Rowan", math.floor(rowan:getMaxHealth() * 0.3))
  local before = rowan:getInventoryCount(id)
  hunter.await(function() return rowan:getInventoryCount(id) < before end)
end
if set == "Ulvane_4.8" then
  hunter.run(([[
    local profile = HealBotConfig.healbot[1]
    profile.Visible, profile.itemTable[1].item = false, %d
    table.insert(profile.itemTable, {enabled = true, origin = "HP%%", sign = "<", value = 40, item = %d})
  ]]):format(POTION, STRONG_POTION))
  drinks(POTION)
  hunter.run("HealBotConfig.healbot[1].Visible = true")
end

-- Who cannot use what his rules name drinks the strongest that he may.
drive.world():setLevel("Rowan", 60)
drive.world():setMana("Rowan", 0)
hunter.run(RULE .. ".item = " .. STRONG_POTION)
drinks(MIDDLE_POTION)

-- But not what another rule keeps for a worse moment.
hunter.run((set == "Ulvane_4.8" and [[
  table.insert(HealBotConfig.healbot[1].itemTable, {enabled = true, origin = "HP%%", sign = "<", value = 5, item = %d})
]] or "storage.hpitem2.on, storage.hpitem2.max, storage.hpitem2.item = true, 5, %d"):format(MIDDLE_POTION))
local kept = rowan:getInventoryCount(MIDDLE_POTION)
drinks(POTION)
assert(rowan:getInventoryCount(MIDDLE_POTION) == kept)

-- When he rests he drinks, and after a while he goes on, though a little more would still come back by itself.
drive.expectLog("The character rests until he is well.")
drive.world():setHealth("Rowan", math.floor(rowan:getMaxHealth() * 0.55))
assert(hunter.run("return CaveBot.rest()") == "retry" and hunter.sets.messages()[1]:find("rests", 1, true))
hunter.await(function() return hunter.run("return CaveBot.rest()") == true end)
assert(rowan:getHealthPercent() >= 70)
drive.pause(6000)
drive.world():give("Rowan", {id = 3577, count = 5})
hunter.await(function() return rowan:getInventoryCount(3577) < 5 end)
drive.world():setHealth("Rowan", math.floor(rowan:getMaxHealth() * 0.75))
hunter.await(function() return hunter.run("return CaveBot.rest()") == true end)

-- His rules are those of an older client, which kept them for all characters. They still heal him, also when a new
-- character is the first to use this one.
if set == "Ulvane_4.8" then hunter.run("UlvaneConfigSave('heal')") end
drive.logOut()
local path = "/bot/" .. set .. "/storage/profile_1.json"
local storage = json.decode(g_files.read(path))
storage._byCharacter, storage._cameWithSet = nil, nil
g_files.write(path, json.encode(storage))
g_settings.setNode("bot", {["Rowan_" .. drive.version] = {enabled = false, config = set}})
for _, character in ipairs {"Mira", "Rowan"} do
  drive.enterGame(character)
  hunter.open(set)
  assert(hunter.run(set == "Ulvane_4.8" and "return HealBot.isOn()" or "return storage.hpitem1.on"), character)
  assert((hunter.run("return " .. RULE .. ".item") == STRONG_POTION) == (character == "Rowan"))
  if character == "Mira" then drive.logOut() end
end
hunter.run(set == "Ulvane_4.8" and "HealBot.setOff()" or "storage.healing2.on, storage.hpitem1.on = false, false")
drive.logOut()
drive.world():keepPeace(false)
drive.allowLog("The hunt has ended")  -- when he has eaten all that he found
local player = begin("Sorrel")
assert(hunter.run("mana = 100 return " .. RULE .. ".item") == POTION)
assert(drive.waitFor(function() return player:getInventoryCount(POTION) < 5 end))
local before = player:getExperience()
for minute = 1, 20 do
  drive.pause(60000)
  assert(player:getHealth() > 0, "dead after " .. minute .. " minutes")
end
assert(player:getExperience() > before + 500 and hunter.said("exura") > 0)

-- A death ends the hunt: the route would lead back to what has killed him.
hunter.run("CaveBot.setOn()")
drive.expectLog("The hunt has ended: you died at")
drive.world():setHealth("Sorrel", 0)
assert(drive.waitFor("deathWindow"))

-- The dead do not heal themselves.
drive.world():give("Sorrel", {id = POTION, count = 5})
drive.world():setMana("Sorrel", player:getMaxMana())
local function heals() return hunter.said("exura") + #drive.requests("useInventoryItemWith") end
local healsAlive = heals()
drive.pause(5000)
assert(heals() == healsAlive)
g_session.forceLogout()
drive.pause(1000)
drive.enterGame("Sorrel")
drive.pause(1000)
assert(hunter.run("return CaveBot.isOff() and TargetBot.isOff()"))
assert(hunter.sets.messages()[1]:find("you died at", 1, true))

-- He need not be told again after he has gone on by himself.
g_session.walk(South)
drive.pause(1000)
drive.logOut()
drive.enterGame("Sorrel")
drive.pause(1000)
assert(not hunter.sets.messages()[1])

-- So does one that this client has not seen.
hunter.run("CaveBot.setOn()")
drive.logOut()
local elsewhere = drive.join("Sorrel")
drive.world():setHealth("Sorrel", 0)
elsewhere.leave()
drive.pause(500)
drive.enterGame("Sorrel")
drive.pause(1000)
assert(hunter.run("return CaveBot.isOff()") and hunter.sets.messages()[1]:find("you died while you were away", 1, true))
g_session.forceLogout()
drive.pause(1000)

-- Tam knows no spell and has no potion.
drive.expectLog("A hunt may kill him: the character knows no healing spell")
drive.expectLog("The hunt has ended: the character knows no healing spell")
local said = hunter.said("exura")
local tam, run = begin("Tam")
drive.pause(60000)
assert(tam:getPosition().z == 7 and run("return CaveBot.isOff()") and hunter.said("exura") == said)
