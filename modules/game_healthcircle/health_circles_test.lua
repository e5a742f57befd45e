-- The ring around the character in a player's hands: what it shows, its two pages of options, and the next start.
drive.atVersions(860, 1525)
local world, isNewest = drive.world(), drive.version == 1525
local function part(arc, id) return drive.find(arc):childById(id or "filled") end
local function at(x, y) return {x = x, y = y, z = 7} end
local function openPage(title)
  assert(modules.client_options.openOptionsCategory("Interface", title))
  drive.pause(50)
end
local function pick(box, entry)
  drive.click(box)
  drive.choose(entry)
end
local function icons()
  drive.pause(400)
  local ids = {}
  for _, child in ipairs(StatusIconBar.getPanel():getChildren()) do ids[#ids + 1] = child.conditionId end
  return (table.concat(ids, " "):gsub("condition_", ""))
end
local function row(id) return drive.find("conditionsList"):childById("condition_" .. id) end

if not drive.restarted then
  local player = drive.enterGame("Mira")
  world:setHealth("Mira", math.ceil(player:getMaxHealth() / 2))
  assert(drive.waitFor(function() return part("healthArc"):getHeight() == 100 end))
  assert(not part("expArc"):isVisible() and not StatusIconBar.isVisible())
  g_session.talk("utamo vita")
  drive.pause(2100)
  assert(part("manaArc"):getHeight() < 200 and part("manaShieldArc"):isVisible() == isNewest)

  -- Hasted and drunk; neither an arc nor an icon is in the way of a click.
  world:setMana("Mira", player:getMaxMana())
  g_session.talk("utani hur")
  world:place(player:getPosition(), {id = 2880})
  drive.pause(100)
  g_session.useWith(g_world.getTile(player:getPosition()):getTopUseThing(), player)
  assert(icons() == (isNewest and "drunk NewManaShield haste" or "drunk haste"), icons())
  for _, widget in ipairs({part("healthArc"), drive.find("stateicon_condition_drunk")}) do
    drive.click(widget, "right")
    assert(drive.menu(), widget:getId())
    drive.press("Escape")
  end
  local drunk, uses = drive.find("stateicon_condition_drunk"), #drive.requests("useWith")
  modules.game_interface.startUseWith(g_world.getTile(player:getPosition()):getTopUseThing())
  drive.click(drunk)
  assert(drive.waitFor(function() return #drive.requests("useWith") > uses end), "an icon has caught the crosshair")
  for _, pointed in ipairs({part("manaArc"), drunk, part("manaArc")}) do
    drive.move(pointed)
    drive.pause(200)
    local tooltip = drive.findText(drunk:getTooltip())
    assert((tooltip and tooltip:getOpacity() or 0) == (pointed == drunk and 1 or 0), pointed:getId())
  end

  openPage("HP/MP Circle")
  drive.click("experienceCheckBox")
  drive.click("skillCheckBox")
  pick("chooseSkillComboBox", "Fishing")
  pick("chooseStatsBarDimension", "Large")
  assert(modules.game_interface.StatsBar.getCurrentStatsBarWithPositionName() == "LargeOnTop")
  assert(drive.find("opacityScrollbar"):getText() == "Opacity: 0.35")
  local left = drive.find("healthArc"):getX()
  drive.find("distFromCenScrollbar").valueBar:setValue(12)
  drive.find("opacityScrollbar").valueBar:setValue(80)
  assert(drive.find("healthArc"):getX() == left - 12)
  drive.shot("arcs-page.png")

  openPage("HUD")
  assert(not drive.find("upButton"):isEnabled())
  drive.click(row("burning"))
  drive.click("upButton")
  drive.click(row("poisoned").showInBarCheckBox)
  drive.click(row("electrified").showInHudCheckBox)
  world:setStates("Mira", PlayerStates.Poison + PlayerStates.Burn + PlayerStates.Energy)
  assert(icons() == "burning poisoned", icons())
  local strip = modules.game_interface.StatsBar.getCurrentStatsBarWithPosition()
  assert(not strip:descendantById("condition_poisoned"):isVisible())
  drive.shot("arcs-conditions.png")
  drive.press("Escape")
  drive.shot("arcs.png")
  openPage("HUD")
  drive.click("hudMasterCheckBox")
  assert(icons() == "" and not StatusIconBar.isVisible() and not row("burning").showInHudCheckBox:isEnabled())
  drive.restart()
end

drive.enterGame("Mira")
openPage("HP/MP Circle")
assert(drive.find("chooseSkillComboBox"):getText() == "Fishing" and part("skillArc"):isVisible())
assert(drive.find("opacityScrollbar"):getText() == "Opacity: 0.8")
assert(drive.find("distFromCenScrollbar"):getText() == "Distance: 12")
openPage("HUD")
world:setStates("Mira", PlayerStates.Poison + PlayerStates.Burn + PlayerStates.Energy)
assert(icons() == "")
drive.click("hudMasterCheckBox")
assert(icons() == "burning poisoned")
assert(ConditionsHUD.getOrderedConditions()[1].id == "condition_burning")
drive.press("Escape")

world:setStates("Mira", 0)
ConditionsHUD.changeVisibilityInHud("condition_restingarea", true)
world:moveTo("Mira", at(1110, 1091))
assert(icons() == "")
world:moveTo("Mira", at(1100, 1084))
assert(icons() == "restingarea" or not isNewest)

if isNewest then
  drive.logOut()
  drive.enterGame("Joss")
  assert(drive.waitFor(function() return part("monkArc", "serene"):getOpacity() == 1 end))
  assert(part("monkArc"):isVisible() and not part("healthArc"):isVisible())
  drive.send("onHarmonyChange", {harmony = 3})
  drive.shot("arcs-monk.png")
end
