-- The character grows, and the window says so; what he hides stays hidden for him alone.
drive.atVersions(860, 1525)
local isNew = drive.version == 1525
local skills, world = modules.game_skills, drive.world()
local function row(id) return modules.game_skills.skillsWindow.contentsPanel[id] end
local function value(id) return row(id).value:getText() end
local function openMenu() drive.click(modules.game_skills.skillsWindow.contextMenuButton) end

g_window.resize({width = 1020, height = 900})  -- room for the battle list too
local player = drive.enterGame("Rowan")
if drive.restarted then
  assert(not row("level").percent:isVisible() and row("level"):getHeight() == 15, "the hidden bar is back")
  assert(not skills.isSkillPercentBarVisible("skillId2") and skills.isSkillPercentBarVisible("skillId1"))
  drive.logOut()
  drive.enterGame("Mira")
  assert(skills.areAllSkillBarsVisible(), "Mira has Rowan's bars")
  return
end

assert(skills.isOpen())
drive.press("Alt+S")
assert(not skills.isOpen())
drive.press("Alt+S")
assert(value("level") == "20" and value("experience") == "98,800" and value("stamina") == "42:00")
assert(row("experience"):getTooltip() == "17,200 XP for next level", row("experience"):getTooltip())
assert(row("xpGainRate"):isVisible() == isNew and row("offlineTraining"):isVisible() == isNew)

-- Experience per hour
drive.pause(31000)
world:addExperience("Rowan", 8600)
drive.pause(30000)
assert(row("level").percent:getPercent() == 50)
assert(row("experience"):getTooltip():find("of experience per hour\nNext level in 0 h "))
openMenu()
drive.choose("Reset Experience Counter")
assert(row("experience"):getTooltip() == "8,600 XP for next level")
assert(drive.findText("Experience counter has been reset."))

-- Food brings health back.
world:setHealth("Rowan", 100)
drive.pause(10)
g_session.useInventoryItem(3585)
drive.pause(10000)
assert(player:getHealth() > 100 and value("health") == tostring(player:getHealth()))

-- Gear raises skills and speed above their base.
world:give("Rowan", 3050, InventorySlotFinger)
world:give("Rowan", 3556, InventorySlotFeet)
drive.pause(10)
assert(row("skillId2"):getTooltip() == "10 +4" and row("speed"):getTooltip() == "240 +40")

if isNew then
  local attack = tonumber(value("attackValue"))
  assert(not row("convertedElement"):isVisible() and not row("IceResist"):isVisible())
  world:give("Rowan", 3276, InventorySlotLeft)  -- a fire blade
  world:give("Rowan", 3417, InventorySlotRight)  -- a frost shield
  drive.pause(10)
  assert(tonumber(value("attackValue")) > attack and row("IceResist"):isVisible() and value("IceResist") == "+ 10%")
  assert(value("convertedDamage") == "+ 30%" and value("convertedElement") == "Fire")

  assert(value("regenerationTime"):find("^00:00:5%d$"), value("regenerationTime"))
  assert(value("xpGainRate") == "150%" and skills.getTotalExpRateMultiplier() == 1.5)

  -- An hour at the statue
  local sword = tonumber(value("skillId2"))
  local statue = {x = 1097, y = 1091, z = 7}
  world:moveTo("Rowan", {x = statue.x, y = statue.y + 1, z = 7})
  drive.pause(500)
  drive.click(statue, "right")
  drive.choose("Use")
  drive.waitFor("offlineTrainingWindow")
  assert(drive.find("swordValue"):getText() == tostring(sword))
  drive.click("swordButton")
  assert(not drive.find("offlineTrainingWindow"))
  drive.logOut()
  drive.pause(3600 * 1000)
  drive.enterGame("Rowan")
  assert(tonumber(value("skillId2")) > sword and value("offlineTraining") == "11:00")
end

drive.click(row("level"))
openMenu()
drive.click("showSword")
assert(not drive.menu())
drive.restart()
