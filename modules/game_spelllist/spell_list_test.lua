-- The player looks through the spells.
drive.atVersions(860, 1525)
drive.enterGame("Rowan")
drive.press("Alt+L")
if drive.version == 860 then
  assert(not drive.find("spelllistButton") and not drive.find("spelllistWindow"))
  return
end

local function detail(name) return drive.find("label" .. name .. "Value"):getText() end
--- Steps through the whole list.
local function listed()
  local names = {}
  drive.press("Home")
  while detail("Name") ~= "" and detail("Name") ~= names[#names] do
    names[#names + 1] = detail("Name")
    local text, card = drive.find("labelDescriptionValue"), drive.find("spelllistWindow").details
    assert(text:getY() + text:getHeight() <= card:getY() + card:getHeight() - 8, names[#names] .. " is cut off")
    drive.press("Down")
  end
  return table.concat(names, ", ")
end

assert(drive.find("spelllistButton"):isOn() and drive.find("vocationBoxKnight"):isChecked())
drive.click("vocationBoxAny")
drive.equal(#listed():split(","), #Spells.getSpellList())
drive.click("vocationBoxKnight")
drive.click("groupBoxAttack")
drive.click("buttonFilterLevel")
drive.equal(listed(), "Flying Blade, Heavy Blow, Round Swing")
drive.press("Up")
drive.equal({detail("Formula"), detail("Cooldown"), detail("Vocation")}, {"exori ico", "6s / 2s", "Knight"})

drive.click("groupBoxSupport")
drive.click("premiumBoxYes")
drive.equal(listed(), "Levitate, Taunt")
drive.click("vocationBoxMonk")
drive.equal(listed(), "Levitate")
drive.click("premiumBoxNo")
assert(listed():find("Virtue of Calm"))
drive.click("buttonFilterVocation")
drive.equal(listed(), "Glimmer, Lantern, Quicken, Seek Person")
drive.click("groupBoxAttack")
assert(listed() == "" and drive.find("noSpells"):isVisible())

drive.press("Escape")
assert(not drive.find("spelllistWindow"):isVisible() and not drive.find("spelllistButton"):isOn())
drive.click("spelllistButton")
assert(drive.find("vocationBoxKnight"):isChecked() and drive.find("groupBoxAttack"):isChecked())

drive.logOut()
drive.enterGame("Mira")
assert(not modules.game_spelllist.isOpen())
drive.press("Alt+L")
assert(drive.find("vocationBoxSorcerer"):isChecked() and drive.find("groupBoxAny"):isChecked())
assert(not drive.find("buttonFilterLevel"):isOn())

-- A new level leaves the list where it is.
drive.world():setLevel("Mira", 100)
drive.click("vocationBoxAny")
drive.click("buttonFilterLevel")
local bar = drive.find("spellList"):descendantById("scrollBar")
bar:setValue(bar:getMaximum())
local place = bar:getValue()
drive.world():setLevel("Mira", 101)
drive.pause()
assert(place > 0 and bar:getValue() == place)
