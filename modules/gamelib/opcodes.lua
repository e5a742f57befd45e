-- The fixed first bytes of game messages, for scripts that read or send their own.

GameServerOpcodes = {
  GameServerSessionCreatureData = 3,
  GameServerSessionDumpStart = 4,
  GameServerInitGame = 10,
  GameServerGMActions = 11,
  GameServerEnterGame = 15,
  GameServerUpdateNeeded = 17,
  GameServerLoginError = 20,
  GameServerLoginAdvice = 21,
  GameServerLoginWait = 22,
  GameServerAddCreature = 23,
  GameServerSessionEnd = 24,
  GameServerStoreButtonIndicators = 25,
  GameServerBugReport = 26,
  GameServerMultiOfflineTrainingDialog = 27,
  GameServerNpcChatWindow = 28,
  GameServerPingBack = 29,
  GameServerPing = 30,
  GameServerChallenge = 31,
  GameServerDeath = 40,
  GameServerSupplyStash = 41,
  GameServerSpecialContainer = 42,
  GameServerPartyAnalyzer = 43,
  GameServerTeamFinderTeamLeader = 44,
  GameServerTeamFinderTeamMember = 45,
  GameServerFirstGameOpcode = 50,
  GameServerExtendedOpcode = 50,
  GameServerChangeMapAwareRange = 51,
  GameServerAttchedEffect = 52,
  GameServerDetachEffect = 53,
  GameServerCreatureShader = 54,
  GameServerMapShader = 55,
  GameServerStoreCompletePurchase = 254,
}

ClientOpcodes = {ClientEnterAccount = 1, ClientRequestTransactionHistory = 254}

-- The same in a login server's answer.
LoginServerError = 10
LoginServerRetry = 10
LoginServerErrorNew = 11
LoginServerTokenSuccess = 12
LoginServerTokenError = 13
LoginServerUpdate = 17
LoginServerMotd = 20
LoginServerUpdateNeeded = 30
LoginServerSessionKey = 40
LoginServerCharacterList = 100
LoginServerExtendedCharacterList = 101
