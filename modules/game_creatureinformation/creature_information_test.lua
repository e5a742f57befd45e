-- Names, bars and marks as widgets: they are filled, walk with their creatures and follow the options.
drive.atVersions(860, 1525)
drive.allowLog("Creature Information By Widget is enabled")
if not drive.restarted then
  drive.restart(true, {"--distribution", "/modules/game_creatureinformation/by_widgets.qnml"})
end

local world, player = drive.world(), drive.enterGame("Rowan")
world:moveTo("Rowan", {x = 1110, y = 1091, z = 7})
local id = world:addCreature({name = "Stranger", healthPercent = 50, skull = SkullRed, outfit = player:getOutfit()},
                             {x = 1112, y = 1091, z = 7})
drive.pause(200)
local stranger = g_world.getCreature(id)
local own, his = player:getInformationWidget(), stranger:getInformationWidget()
assert(own.name:getText() == "Rowan" and own.manaBar:isVisible())
assert(his.lifeBar:getValue() == 50 and not his.manaBar:isVisible() and his.icons.skull:isVisible())

local before = his:getX()
world:moveTo("Rowan", {x = 1111, y = 1091, z = 7})
assert(drive.waitFor(function() return his:getX() < before end))

drive.send("onShieldChange", {creature = id, shield = ShieldYellowNoSharedExpBlink})
drive.pause(50)
local opacity = his.icons.shield:getOpacity()
drive.pause(500)
assert(his.icons.shield:getOpacity() == 1 - opacity)
drive.shot("creature-information.png")

for option, part in pairs({displayNames = own.name, displayHealth = his.lifeBar, displayMana = own.manaBar}) do
  modules.client_options.setOption(option, false)
  drive.pause(50)
  assert(not part:isVisible(), option)
end
