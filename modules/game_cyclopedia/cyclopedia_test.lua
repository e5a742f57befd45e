-- The window and its ways in, after a game of a version that has none.
local function tab(key) return drive.find("buttonSelection"):descendantById(key) end
local function toolbar(id) return modules.game_mainpanel.getButton(id) end
local function counters()
  local shown = {}
  for _, counter in ipairs(drive.find("cyclopediaWindow").footer:getChildren()) do
    if counter:isVisible() then shown[#shown + 1] = counter:getId() end
  end
  return table.concat(shown, " ")
end

drive.enterGame("Rowan", 860)
drive.pause(200)
assert(not modules.game_cyclopedia and not toolbar("CyclopediaButton"))
drive.logOut()
drive.enterGame("Rowan", 1525)
drive.world():keepPeace()
local cyclopedia = modules.game_cyclopedia

for button, key in pairs({CyclopediaButton = "items", bossSlot = "bossSlot", bosstiary = "bosstiary"}) do
  drive.click(toolbar(button))
  assert(tab(key):isOn() and toolbar(button):isOn(), key)
  cyclopedia.toggle("map")
  assert(not cyclopedia.isVisible() and not toolbar(button):isOn(), key)
end

local WAY = {
  {"map", "GoldBase"},
  {"items", ""},
  {"bestiary", "GoldBase CharmsBase BestiaryTrackerButton"},
  {"charms", "GoldBase CharmsBase CharmsBase1410"},
  {"houses", "GoldBase"},
  {"bosstiary", ""},
  {"bossSlot", "GoldBase"},
  {"magicalArchives", ""},
  {"character", "GoldBase CharmsBase CharmsBase1410"},
}
drive.click("cyclopediaMap")
for _, step in ipairs(WAY) do
  drive.click(tab(step[1]))
  assert(tab(step[1]):isOn() and counters() == step[2], step[1])
end
drive.world():setMoney("Rowan", 1234000)
drive.pause()
assert(drive.find("GoldBase").Value:getText() == cyclopedia.formatGold(g_session.getLocalPlayer():getTotalMoney()))
assert(drive.find("GoldBase").Value:getText():find("^1,234,"))
for i = #WAY - 1, 1, -1 do
  drive.click("BackButton")
  assert(tab(WAY[i][1]):isOn(), WAY[i][1])
end
assert(not drive.find("BackButton"):isEnabled())

drive.click(tab("items"))
drive.press("Escape")
assert(not cyclopedia.isVisible())
modules.game_skills.open()
drive.click(drive.find("skillWindow").newWindowButton)
assert(tab("character"):isOn() and not drive.find("BackButton"):isEnabled())
assert(cyclopedia.Cyclopedia.openTab("character") and not drive.find("BackButton"):isEnabled())

drive.logOut()
assert(not drive.find("cyclopediaWindow") and not cyclopedia.openTab("items"))
