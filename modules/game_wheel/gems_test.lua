-- Gems are revealed, sorted out and placed, and their mods enhanced.
drive.atVersions(1332, 1525)
drive.enterGame("Aldric")
drive.click("wheelButton")
assert(drive.waitFor("wheelWindow"))

local module, window = modules.game_wheel, drive.find("wheelWindow")
local wheel, gems = module.WheelOfDestiny, module.GemAtelier
local function menu(id)
  drive.click(window.optionsTabBar[id])
  return window.mainPanel[id]
end
local atelier = menu("gemMenu")
local function part(id, within) return (within or atelier):descendantById(id) end
local function entry(position) return atelier.gemContent:childAt(position) end
local function pages(within) return part("pagesLabel", within):getText() end
-- Two clicks within half a second pay once.
local function pay(button)
  drive.pause(600)
  drive.click(button)
end
local function choose(box, option)
  drive.click(box)
  drive.choose(option)
end

-- Pages, filters and the search
assert(pages() == "Page 1 / 3 (Gems: 40)" and not part("leftArrow"):isOn())
drive.click(part("rightArrow"))
assert(entry(1).gemID == 15 and entry(1):isChecked())
choose(part("affinitiesBox"), "Top Right")
choose(part("qualitiesBox"), "Greater")
assert(pages() == "Page 1 / 1 (Gems: 3)" and entry(1).gemID == 5)
drive.click(part("searchText"))
drive.write("EXECUTIONER")
assert(pages() == "Page 1 / 1 (Gems: 1)")
drive.write("(")
assert(pages() == "Page 1 / 1 (Gems: 0)" and part("cleanContent"):isVisible())

-- Lock, switch, destroy
menu("gemMenu")
pay(entry(1).locker)
assert(entry(1).locker:isChecked() and not part("destroy"):isOn())
assert(part("destroy"):getTooltip() == "Before you can destroy the gem, you must unlock it.")
drive.click(part("lockedOnly"))
assert(pages() == "Page 1 / 1 (Gems: 1)")
pay(entry(1).locker)
drive.click(part("lockedOnly"))
choose(part("affinitiesBox"), "Top Left")
for _, domain in ipairs{1, 3, 2, 0} do  -- the gem stays selected when it leaves the list
  pay(part("switch"))
  assert(gems.getGemDomainById(0) == domain)
end
assert(window.footer.moneyPanel.gold:getText() == "199,500,050")
drive.click(part("destroy"))
assert(not window:isVisible())
drive.press("Escape")
assert(window:isVisible() and #wheel.atelierGems == 40)
pay(part("destroy"))
drive.press("Enter")
assert(not gems.getGemDataById(0) and window.footer.lesserFragmentPanel.gold:getText() == "102")
assert(not part("destroy"):isVisible(), "no other gem takes the place of a destroyed one")
menu("gemMenu")

-- A greater gem in its vessel: its mods light up one by one.
drive.click(entry(8))
local gem = gems.getGemDataById(entry(8).gemID)
assert(gem.gemType == 2 and gem.gemDomain == 0)
drive.click(part("placeVessel"))
assert(part("removeVessel"):isVisible() and part("gemItem0").gemID == gem.gemID)
drive.click(window.footer.apply)
drive.click(part("removeVessel"))
drive.equal(part("switch"):getTooltip():match("Apply[^\n]*"),
  "Apply your changes first. Until then the gem stays in its vessel.")
drive.click(part("placeVessel"))
menu("wheelMenu")
for count, way in ipairs{{15}, {9, 3}, {8, 7}} do
  for _, slice in ipairs(way) do drive.click("icon" .. slice, "right") end
  assert(drive.find("icon" .. way[#way]).modIcon:isVisible() and gems.getFilledVesselCount(0) == count)
end
drive.click(window.footer.apply)
drive.click("gemSocket0")
assert(drive.find("sealedInfo"):getText() == "Radiant Vessel (VR III)")
drive.clickText("Change Gem")
assert(pages() == "Page 1 / 1 (Gems: 9)" and part("removeVessel"):isVisible() and part("selectVessel0"):isVisible())

-- From its first mod to the workshop, and up to grade IV
drive.click(part("fragmentType0", part("gemMods")))
local workshop = window.mainPanel.fragmentMenu
assert(workshop:isVisible() and part("bonus0", workshop):getText() == part("modLabel0"):getText())
local page = pages(workshop)
for _ = 1, 3 do pay(part("enhanceButton", workshop)) end
assert(not part("enhanceButton", workshop):isVisible() and pages(workshop) == page)
drive.pause(600)

-- With a filter, the next click raises the same mod.
choose(part("affinitiesBox", workshop), "Grade I")
local raised = #drive.requests("sendGemAction")
for _ = 1, 2 do pay(part("enhanceButton", workshop)) end
drive.equal(drive.requests("sendGemAction")[raised + 2], drive.requests("sendGemAction")[raised + 1])

-- What is offered follows the purse.
drive.world():setBalance("Aldric", 0, 0)
drive.pause(50)
assert(not part("enhanceButton", workshop):isOn())
drive.world():setBalance("Aldric", 0, 190000000)
drive.pause(50)
assert(drive.waitFor(function() return part("enhanceButton", workshop):isOn() end))
choose(part("affinitiesBox", workshop), "Grade IV")
assert(pages(workshop) == "Page 1 / 1 (Mods: 1)")
choose(part("affinitiesBox", workshop), "In-Vessel Mods")
assert(pages(workshop) == "Page 1 / 1 (Mods: 3)")
drive.click(part("searchText", workshop))
drive.write("nothing like it")
assert(part("noModGrade", workshop):isVisible())
menu("wheelMenu")
assert(drive.find("modification0"):getText():find("%(IV%)$") and drive.find("selection").points:getText() == "876 / 1,351")

-- One of each quality is revealed; the greater ones run out.
menu("gemMenu")
for _, quality in ipairs{0, 1, 2, 2, 2} do pay(part("revealButton" .. quality)) end
assert(#wheel.atelierGems == 43 and part("gemInfo2"):getText() == "Greater Bulwark Gem (x 0)")
assert(not part("revealButton2"):isOn() and gems.getGemDataById(0).gemType == 0)

-- A scroll counts once.
drive.click(window.footer.close)
drive.world():give("Aldric", 52118, 1)
for _ = 1, 2 do
  g_session.useInventoryItem(52118)
  drive.pause(1000)
end
drive.click("wheelButton")
assert(wheel.scrollPoints == 8 and drive.find("pointsDesc"):getTooltip():find("scroll of ascent (8 points)", 1, true))

-- On a slow line, he goes on before the new gem comes.
drive.logOut()
drive.world():setConditions({delay = 300})
drive.enterGame("Aldric")
drive.pause(1000)
drive.click("wheelButton")
drive.pause(1000)
window = drive.find("wheelWindow")
atelier = menu("gemMenu")
local count = #wheel.atelierGems
local function chosen()
  for _, panel in ipairs(atelier.gemContent:getChildren()) do if panel:isChecked() then return panel.gemID end end
end
pay(part("revealButton0"))
drive.click(entry(3))
local kept = chosen()
assert(#wheel.atelierGems == count)
drive.pause(1000)
assert(#wheel.atelierGems == count + 1 and chosen() == kept)
