-- Members of a team join their leader's party by telling him the channel's id.

local config = storage.combobot

local PRIVATE_MODE, PARTY_MODE = 4, 20
local PARTY_CHANNEL = 1
local REQUEST = "request invite"

local hasInvited, isClosingList = false, false

local function isInServerMode() return config.enabled and config.serverEnabled end
local function accessKey() return tostring(storage.BotServerChannel or "") end

-- The game lets nobody into a channel before he has asked for the list, whose window is then closed again.
local function openPartyChannel()
  g_session.requestChannelList()
  g_session.joinChannel(PARTY_CHANNEL)
  isClosingList = true
end

macro(10, function()
  local list = isClosingList and isInServerMode() and modules.game_console.channelsWindow
  local cancel = list and list:childById("buttonCancel")
  if not cancel then return end
  isClosingList = false
  cancel:click()
end)

-- The member

function Ulvane.askToJoinParty()
  if not isInServerMode() then return end
  if config.serverLeader == "" or accessKey() == "" then return error("Request failed. Lack of data.") end
  talkPrivate(config.serverLeader, REQUEST .. " " .. accessKey())
end

onTextMessage(function(mode, text)
  if mode ~= PARTY_MODE or not isInServerMode() then return end
  local inviter = text:match("^(.-) has invited you to") or text:match("^(.-) invited you to")
  local leader = inviter and inviter:lower() == config.serverLeader:lower() and getCreatureByName(inviter)
  if not leader then return end
  g_session.joinParty(leader:getId())
  openPartyChannel()
end)

-- The leader

onTalk(function(sender, _, mode, text)
  if mode ~= PRIVATE_MODE or not isInServerMode() or not text:find(REQUEST, 1, true) then return end
  if text:match(REQUEST .. " (.+)") ~= accessKey() then return talkPrivate(sender, "Incorrect access key!") end
  local member = getCreatureByName(sender)
  if not member then return end
  g_session.inviteToParty(member:getId())
  if not hasInvited then openPartyChannel() end
  hasInvited = true
end)
