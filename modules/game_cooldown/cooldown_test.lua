-- Spells are paid for and cool down; the strip shows it where the game has one.
drive.atVersions(860, 1525)
local player = drive.enterGame("Mira")
local cooldown, strip = modules.game_cooldown, drive.find("cooldownWindow")
local function say(words)
  g_session.talk(words)
  drive.pause(50)
end

local ward, mana = Spells.getSpellByWords("utamo vita"), player:getMana()
say("Utamo Vita")
say("utani hur")
assert(player:getMana() == mana - ward.mana, "the second spell of the group did not wait")
assert(strip:isVisible() == (drive.version == 1525))
assert(modules.client_options.getOption("showSpellGroupCooldowns"))
if drive.version == 860 then return end

local function icon() return drive.find("cooldownPanel"):childById(tostring(ward.id)) end
assert(drive.find("groupIconSupport"):isOn() and not drive.find("groupIconHealing"):isOn())
assert(cooldown.isCooldownIconActive(ward.id) and cooldown.isGroupCooldownIconActive(3))
drive.pause(ward.exhaustion / 2)
assert(not drive.find("groupIconSupport"):isOn() and not cooldown.isGroupCooldownIconActive(3))
local veil = icon():childById(tostring(ward.id))
assert(math.abs(veil:getPercent() - 50) < 5 and veil:getTooltip() == "Mana Ward (14 sec. cooldown)")
drive.pause(ward.exhaustion / 2 + 100)
assert(not icon() and not cooldown.isCooldownIconActive(ward.id))

modules.client_options.setOption("showSpellGroupCooldowns", false)
assert(not strip:isVisible() and drive.find("gameBottomCooldownPanel"):getHeight() == 0)
say("utamo vita")
assert(cooldown.isCooldownIconActive(ward.id), "a hidden strip has forgotten the spell")

drive.send("onSpellCooldown", {spellId = ward.id, delay = 600000})
drive.logOut()
drive.enterGame("Rowan")
assert(not icon() and not cooldown.isCooldownIconActive(ward.id), "Rowan waits for Mira's spell")
