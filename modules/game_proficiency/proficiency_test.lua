-- A knight trains his sword; the warden, who has trained for long, looks through the weapons and chooses perks.
drive.atVersions(1525)
local SWORD, DAGGER, FIRE_BLADE, WAND, WRAPS = 3264, 3266, 3276, 3071, 3340
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
drive.pause(200)

local proficiency = modules.game_proficiency
local function within(id) return drive.find("proficiencyWindow"):descendantById(id) end
local function isOpen() return drive.find("proficiencyWindow"):isVisible() end
local function inBar(id) return modules.game_interface.StatsBar.getCurrentStatsBarWithPosition():descendantById(id) end
local function perk(level, position) return within("perkColumn_" .. level).currentPerkPanel["bonusIcon" .. position - 1] end
local function detail(level) return within("bonusDetail_" .. level).bonusName:getText() end
local function box(id)
  for _, each in ipairs(within("itemList").viewport:getChildren()) do
    if each:isVisible() and each.item:getItemId() == id then return each end
  end
end
local function slay()
  local at = player:getPosition()
  local rat = world:addMonster("Rat", {x = at.x + 1, y = at.y, z = at.z})
  assert(drive.waitFor(function() return g_world.getCreature(rat) end))
  g_session.attack(g_world.getCreature(rat))
  assert(drive.waitFor(function() return not g_session.isAttacking() end, 120000))
end

-- Scripts need no window to look a weapon up.
assert(proficiency.WeaponProficiency:findMarketItem(SWORD).originalId == SWORD)

-- The stats bar
world:moveTo("Rowan", {x = 1109, y = 1100, z = 7})
drive.pause(500)
assert(inBar("proficiencyLabel"):getText() == "0%")
slay()
assert(inBar("proficiencyLabel"):getText() == "16%", inBar("proficiencyLabel"):getText())
world:setProficiency("Rowan", SWORD, 1200)
slay()
assert(drive.find("ProficiencyButton").highlight:isVisible() and inBar("highlightProficiencyButton"):isVisible())
for _, dimension in ipairs({"large", "default", "compact"}) do
  modules.game_interface.StatsBar.updateStatsBarOption(dimension)
  assert(inBar("proficiencyProgress"):isVisible() and inBar("highlightProficiencyButton"):isVisible(), dimension)
  drive.shot("proficiency-" .. dimension .. ".png")
end
drive.click(inBar("proficiencyButton"))
assert(isOpen() and proficiency.selectedItemId == SWORD and within("classFilter"):getText() == "Weapons: Swords")
drive.click(perk(2, 1))
assert(not within("apply"):isEnabled(), "its level is locked")
drive.click(perk(1, 1))
drive.click(within("ok"))
assert(not isOpen() and not drive.find("ProficiencyButton").highlight:isVisible())
modules.game_interface.StatsBar.updateStatsBarOption("default")
g_session.move(player:getInventoryItem(InventorySlotLeft), player:getPosition(), 1)
assert(drive.waitFor(function() return not inBar("proficiencyProgress"):isVisible() end))

-- A fist weapon, by its menu and by inspection
world:give("Rowan", WRAPS, InventorySlotRight)
drive.pause(50)
drive.click(drive.find("onPanel").shield.item, "right")
drive.choose("Weapon Proficiency")
assert(proficiency.selectedItemId == WRAPS and within("vocationWarning"):isVisible())
drive.press("Escape")
drive.click(drive.find("onPanel").shield.item, "right")
drive.choose("Inspect")
drive.click("proficiencyLink")
assert(isOpen() and proficiency.selectedItemId == WRAPS)
drive.logOut()

-- The list
drive.enterGame("Warden")
drive.pause(200)
drive.click("ProficiencyButton")
drive.click(within("classFilter"))
drive.choose("Weapons: All")
assert(within("itemList").viewport:getChildren()[1].item:getItemId() == DAGGER)

-- A new order waits until the pointer has left the list.
drive.move(box(DAGGER))
world:setProficiency("Warden", WAND, 90000000)
drive.pause(50)
assert(within("itemList").viewport:getChildren()[1].item:getItemId() == DAGGER)
drive.move(within("searchText"))
drive.pause(300)
assert(within("itemList").viewport:getChildren()[1].item:getItemId() == WAND)

drive.look()
drive.click(box(DAGGER))
assert(drive.findText("Mastery achieved") and not within("vocationWarning"):isVisible())
drive.shot("proficiency-mastery.png")
local bar = within("itemList"):descendantById("scrollBar")
bar:setValue(bar:getMaximum())
drive.click(within("oneButton"))
assert(bar:getMaximum() > 0 and bar:getValue() == 0, "other weapons are shown from the first one on")
drive.click(within("twoButton"))
assert(not within("oneButton"):isOn() and not box(DAGGER))
drive.click(within("twoButton"))
drive.click(within("searchText"))
drive.write("WAND")
assert(box(WAND) and not box(DAGGER))
drive.click(within("vocButton"))
assert(within("noWeapons"):isVisible())
drive.click(within("searchText").clearButton)
drive.click(within("levelButton"))

-- Perks. Another weapon does not drop them without a question.
drive.click(box(FIRE_BLADE))
drive.click(perk(1, 1))
drive.click(box(DAGGER))
assert(drive.findText("Save?") and proficiency.selectedItemId == FIRE_BLADE)
drive.press("Escape")
assert(proficiency.selectedItemId == FIRE_BLADE)
drive.click(box(DAGGER))
drive.clickText("No")
assert(proficiency.selectedItemId == DAGGER)
drive.click(box(FIRE_BLADE))
drive.click(perk(3, 2))
drive.click(perk(2, 1))
drive.click(perk(1, 1))
drive.click(perk(1, 1))
assert(detail(1) == "" and detail(2) == "+1 Fire magic level")
world:setProficiency("Warden", FIRE_BLADE, 150000)
drive.pause(50)
assert(perk(3, 2).icon:isVisible(), "what is pending stays drawn")
drive.shot("proficiency.png")
drive.click(within("apply"))
local applied = drive.requests("applyWeaponProficiency")[2]
assert(table.concat(applied.levels) == "12" and table.concat(applied.positions) == "01")
drive.pause(300)

local function reopen()
  proficiency.requestOpenWindow(g_world.createItem(FIRE_BLADE))
  drive.pause(300)
end
drive.click(perk(3, 1))
drive.click(within("closeButton"))
drive.clickText("No")
reopen()
assert(perk(3, 2).active)
drive.click(perk(3, 1))
drive.click(within("closeButton"))
drive.press("Enter")
assert(not isOpen())
drive.logOut()
drive.enterGame("Warden")
drive.pause(200)
reopen()
assert(perk(3, 1).active and perk(2, 1).active and within("levelButton"):isOn())
drive.click(within("reset"))
assert(detail(2) == "" and not within("reset"):isEnabled())

-- What the server refuses is not shown as saved.
drive.send("onWeaponProficiencyExperience", {itemId = FIRE_BLADE, experience = 9000000})
drive.click(perk(5, 1))
drive.click(within("apply"))
assert(perk(5, 1).active)
drive.pause(300)
assert(not perk(5, 1).active)

local data = proficiency.ProficiencyData
for _, case in ipairs({{0.05, false, 8, "5.00"}, {0.125, true, 8, "12.5"}, {0.0125, true, 8, "1.25"}, {3, false, 0, "3"},
                       {1, true, 8, "100"}}) do
  assert(data:formatFloatValue(unpack(case, 1, 3)) == case[4], case[4])
end
local name, description = data:getBonusNameAndTooltip({Type = 5, SpellId = 1, AugmentType = 6, Value = 2000})
assert(name == "Spell Augment" and description == "-2s cooldown for Mend")
