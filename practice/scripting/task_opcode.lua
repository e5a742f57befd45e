-- The kill tasks' own scripts leave it to the server how the client's requests reach them.

Game.onExtendedJson(215, function(player, data) TaskSystem.onAction(player, data) end)
