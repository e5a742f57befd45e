-- A right click on an empty part of the game screen, such as the margin beside the map, opens the bot's menu.

local RIGHT_BUTTON = 2

local screen = modules.game_interface

local function isEmptyAt(point)
  local widget, map = rootWidget:widgetAt(point), screen.getMapPanel()
  return widget == screen.gameRootPanel or widget == map and not map:positionAt(point)
end

local function addToggle(menu, text, engine)
  menu:addOption(text, function()
    if engine.isOn() then engine.setOff() else engine.setOn() end
  end, engine.isOn() and "ON " or "OFF ")
end

modules.game_bot.connect(screen.gameRootPanel, {onMouseRelease = function(_, point, button)
  if button ~= RIGHT_BUTTON or not isEmptyAt(point) then return false end
  local menu = Ulvane.Forms.menu()
  menu:addOption("AttackBot", function() AttackBot.show() end, "Drevik")
  menu:addOption("HealBot", function() HealBot.show() end, "Drevik")
  menu:addOption("Conditions", function() Conditions.show() end, "Drevik")
  menu:addSeparator()
  addToggle(menu, "CaveBot", CaveBot)
  addToggle(menu, "TargetBot", TargetBot)
  menu:display(point)
  return true
end})
