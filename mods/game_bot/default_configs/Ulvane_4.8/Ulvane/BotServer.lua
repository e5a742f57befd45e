-- The team's channel: its window, and what the members tell each other about mana, magic walls and vocations.

local Forms = Ulvane.Forms

local WALL = {id = 2129, lasts = 20000, latency = 150}
local STATES = {
  connecting = {"CONNECTING...", "#FFF380"}, connected = {"CONNECTED", "#03AC13"}, disconnected = {"DISCONNECTED", "#E3242B"},
}
local FEATURES = {"manaInfo", "mwallInfo", "vocation", "outfit", "broadcasts"}
local ASK_VOCATION = "yes"

-- Thirteen digits that nobody can guess: the id is also the key to the team's party.
local function newChannelId()
  local digits = ""
  while #digits < 13 do
    local byte = randomBytes(1):byte()
    if byte < 250 and (digits ~= "" or byte % 10 > 0) then digits = digits .. byte % 10 end
  end
  return digits
end

local config = toolSettings("storage.BOTserver",
  {enabled = false, manaInfo = true, mwallInfo = true, vocation = true, outfit = false, broadcasts = true})
storage.BotServerChannel = storage.BotServerChannel or newChannelId()
config.mwalls = {}
Ulvane.BotServerMembers = {}

-- `Ulvane.Channel` is how the set's scripts use the channel. Their listeners outlast switching it off and on.

local Channel = {}
Ulvane.Channel = Channel
local listeners, areRegistered = {}, false

function Channel.isUp() return BotServer._websocket ~= nil end

function Channel.send(topic, message)
  if Channel.isUp() then BotServer.send(topic, message) end
end

function Channel.listen(topic, listener)
  table.insert(listeners, {topic, listener})
  if areRegistered then BotServer.listen(topic, listener) end
end

function initBotServerListenFunctions()
  if not (Channel.isUp() and config.enabled) or areRegistered and BotServer.hasListen("voc") then return end
  areRegistered = true
  for _, entry in ipairs(listeners) do BotServer.listen(entry[1], entry[2]) end
end

local function join()
  BotServer.stopReconnect = false
  BotServer.init(name(), tostring(storage.BotServerChannel))
  initBotServerListenFunctions()
  if not config.vocation then return end
  Channel.send("voc", voc())
  Channel.send("voc", ASK_VOCATION)
end

-- The window

setDefaultTab("Main")
local button = setupUI([[
BotRow
  id: BOTserver

  BotButton
    id: botServer
    anchors.fill: parent
    margin-top: 0
    !text: tr('BotServer')
]]).botServer

botServerWindow = Forms.window("BotServerWindow")
local ui = Forms.parts(botServerWindow)
local members -- names, once the service has told them

local function showState(state)
  ui.ServerStatus:setText(state[1])
  ui.ServerStatus:setColor(state[2])
  button:setColor(state[2])
end

function updateStatusText()
  showState(Channel.isUp() and STATES.connected or STATES.disconnected)
  if not Channel.isUp() then return ui.Participants:setText("-") end
  if not members then return end
  ui.Participants:setText(#members)
  ui.Members:setTooltip(table.concat(members, "\n"))
end

button.onClick = function() Forms.show(botServerWindow) end

Forms.bindSwitch(ui.enabled, config, "enabled", function(isOn)
  if isOn then
    join()
    showState(STATES.connecting)
  else
    BotServer.terminate()
    BotServer.resetReconnect()
    areRegistered, members = false, {}
    ui.Members:setTooltip("")
    updateStatusText()
  end
  schedule(2000, updateStatusText)
end)

Forms.bindText(ui.Channel, storage, "BotServerChannel")
ui.Random.onClick = function() ui.Channel:setText(newChannelId()) end

for number, key in ipairs(FEATURES) do
  Forms.bindSwitch(ui["Feature" .. number], config, key, function(isOn)
    if key == "vocation" and isOn then Channel.send("voc", voc()) end
  end)
end

-- Members

Channel.listen("list", function(_, names)
  if type(names) ~= "table" then return end
  members = {}
  for _, member in pairs(names) do
    if type(member) == "string" then table.insert(members, member) end
  end
end)

macro(1000, function()
  Channel.send("list")
  updateStatusText()
  delay(9000)
end)

-- Magic walls

-- Whether it was news.
local function noteWall(place, lasts)
  if (config.mwalls[place] or -1) >= now then return false end
  config.mwalls[place] = now + lasts
  return true
end

onAddThing(function(tile, thing)
  if not (config.mwallInfo and thing:isItem() and thing:getId() == WALL.id and Channel.isUp()) then return end
  local place = Ulvane.positionText(tile:getPosition())
  if noteWall(place, WALL.lasts) then Channel.send("mwall", {pos = place, duration = WALL.lasts}) end
end)

Channel.listen("mwall", function(_, wall)
  if config.mwallInfo and type(wall) == "table" and type(wall.pos) == "string" and type(wall.duration) == "number" then
    noteWall(wall.pos, wall.duration - WALL.latency)
  end
end)

-- Mana

local manaSent = 0

macro(500, function()
  if not (config.manaInfo and Channel.isUp()) or manapercent() == manaSent then return end
  manaSent = manapercent()
  Channel.send("mana", {mana = manaSent})
end)

Channel.listen("mana", function(sender, message)
  if not (config.manaInfo and type(message) == "table" and type(message.mana) == "number") then return end
  local member = getPlayerByName(sender)
  if member then member:setManaPercent(math.floor(math.max(0, math.min(message.mana, 100)))) end
end)

-- Vocations

Channel.listen("voc", function(sender, message)
  if message == ASK_VOCATION and config.vocation then return Channel.send("voc", voc()) end
  if message == ASK_VOCATION or type(message) == "number" then Ulvane.BotServerMembers[sender] = message end
end)

-- Broadcasts

ui.Broadcast.onClick = function()
  Channel.send("broadcast", ui.broadcastText:getText())
  ui.broadcastText:setText("")
end

Channel.listen("broadcast", function(sender, text)
  if config.broadcasts and type(text) == "string" then broadcastMessage(sender .. ": " .. text) end
end)

if config.enabled then join() end
addSeparator()
