-- An entry in the minimap's menu that adds the clicked square to the route. It ends with the set.

if not modules.game_minimap then return end

modules.game_bot.connect(modules.game_minimap.getMiniMapUi(), {
  onMenuOpen = function(menu, position)
    menu:addOption("Add CaveBot GoTo", function() CaveBot.Editor.add("goto", CaveBot.positionText(position)) end)
  end,
})
