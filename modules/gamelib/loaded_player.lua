-- The character that is being played, for data that is stored per character.

LoadedPlayer = LoadedPlayer or {playerId = 0, playerName = "", playerVocation = 0}

function LoadedPlayer:getId() return self.playerId end
function LoadedPlayer:getName() return self.playerName end
function LoadedPlayer:getVocation() return self.playerVocation end
function LoadedPlayer:setId(id) self.playerId = id end
function LoadedPlayer:setName(name) self.playerName = name end
function LoadedPlayer:setVocation(vocation) self.playerVocation = vocation end
function LoadedPlayer:isLoaded() return self.playerId > 0 end

connect(g_session, {
  onGameStart = function()
    local player = g_session.getLocalPlayer()
    LoadedPlayer:setId(player:getId())
    LoadedPlayer:setName(player:getName())
    LoadedPlayer:setVocation(player:getVocation())
  end,
  onGameEnd = function() LoadedPlayer:setId(0) end,
})
connect(LocalPlayer, {onVocationChange = function(_, vocation) LoadedPlayer:setVocation(vocation) end})
