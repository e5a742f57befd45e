-- A charm's whole life, with tiers and without.
drive.atVersions(1332, 1525)
local world = drive.world()
drive.enterGame("Wren")
world:keepPeace()
local function offer() return drive.find("UnlockButton") end
local function confirm(button, question)
  drive.pause(600)  -- longer than a double click
  drive.click(button)
  assert(not question or drive.findText(question), question)
  drive.clickText("Yes")
end
local function pick(name)
  drive.look()
  for _ = 1, 20 do
    local item, list = drive.findText(name, "CharmList"), drive.find("CharmList"):getRect()
    if item and item:getRect().y + 60 < list.y + list.height then return drive.click(item) end
    drive.wheel("CharmList", "down")
  end
  error(name .. " is not listed")
end

modules.game_cyclopedia.show("charms")
drive.pause()
assert(drive.findText(drive.find("InformationBase"):getText(), "CharmList"), "it opens on a charm that is listed")
pick("Wound")
confirm(offer(), "Do you want to unlock the Charm Wound? This will cost you 240 Charm Points.")
assert(drive.find("InformationBase"):getText() == "Wound")
local select = drive.version == 1525 and drive.find("SelectButton") or offer()
assert(not select:isEnabled())
drive.clickText("Rat", "CreatureList")
confirm(select)
assert(drive.requests("buyCharmRune")[2].raceId == 1 and not drive.find("SelectButton"):isEnabled())
drive.shot("charms.png")

if drive.version == 1332 then
  assert(offer():getText() == "Remove")
  confirm(offer())
  assert(offer():getText() == "Select")
  return
end

pick("Poison")
confirm(offer())
pick("Wound")
world:setBalance("Wren", 0, 0)
drive.pause(50)
assert(not drive.find("ClearButton"):isEnabled() and not drive.find("ResetButton"):isEnabled())
world:setBalance("Wren", 0, 1000000)
drive.pause(50)
confirm("ClearButton")
assert(not drive.find("ClearButton"):isEnabled() and drive.find("InformationBase"):getText() == "Wound")
assert(offer():getText() == "Upgrade to 10%")
confirm(offer(), "Do you want to upgrade the Charm Wound? This will cost you 360 Charm Points.")
drive.click("MinorCharms")
pick("Cripple")
confirm(offer(), "Do you want to unlock the Charm Cripple? This will cost you 40 Minor Charm Echoes.")
assert(drive.find("CharmsBase1410").Value:getText() == "160/200")
confirm("ResetButton")
assert(offer():getText() == "Unlock" and drive.find("CharmsBase1410").Value:getText() == "0/0")

drive.send("onCharmData", {finishedRaceIds = {9999}, charms = {{id = 30}, {id = 6, tier = 9}}})
assert(offer():getText() == "Fully Unlocked")
modules.game_cyclopedia.resetAllCharms()
drive.logOut()
assert(not drive.findText("Yes"))
