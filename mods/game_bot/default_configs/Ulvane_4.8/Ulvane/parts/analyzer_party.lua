-- The hunting figures of all who are in the team's channel.

local Forms, Hunt, Channel = Ulvane.Forms, Ulvane.Hunt, Ulvane.Channel

local TOPIC = "partyHunt"
local ASK_FIGURES, ORDER_RESET = true, false
-- A member's message is a list of these. He may leave out those that have a default.
local FIELDS = {
  {"damage", "number"}, {"heal", "number"}, {"balance", "number", 0}, {"hp", "number"}, {"mana", "number"},
  {"outfit", "table"}, {"leader", "boolean", false}, {"loot", "number", 0}, {"waste", "number", 0}, {"stamina", "string"},
  {"expGained", "string"}, {"expH", "string"}, {"balanceH", "string"}, {"session", "string"},
}
local INACTIVE_AFTER = 10000
local GREY, LEADER_COLOR, HEALTH_COLOR, MANA_COLOR = "#aeaeae", "#f8db38", "#00c000", "#0000FF"

local page = Hunt.pages.PartyHunt
local membersData = {} -- by name

local function balanceColor(balance) return balance < 0 and Hunt.LOSS or balance > 0 and Hunt.GAIN or "white" end

local function partySums()
  local loot, waste = 0, 0
  for _, member in pairs(membersData) do loot, waste = loot + member.loot, waste + member.waste end
  return loot, waste, loot - waste
end

local function report()
  local loot, waste, balance = partySums()
  local lines = {
    "", "Session data: From " .. HuntingSessionStart .. " to " .. Hunt.dateText(), "Session: " .. sessionTime(),
    "Loot Type: Market", "Loot " .. format_thousand(loot, true), "Supplies " .. format_thousand(waste, true),
    "Balance " .. format_thousand(balance, true),
  }
  for memberName, member in pairs(membersData) do
    table.insertall(lines, {
      memberName, "\tLoot " .. member.loot, "\tSupplies " .. member.waste, "\tBalance " .. member.balance,
      "\tDamage " .. member.damage, "\tHealing " .. member.heal,
    })
  end
  return table.concat(lines, "\n")
end

local function sendFigures()
  local damage, heal, loot, waste, balance = getHuntingData()
  local outfit, minutes = player:getOutfit(), player:getStamina()
  outfit.mount = 0
  Channel.send(TOPIC, {
    damage, heal, balance, hppercent(), manapercent(), outfit, player:isPartyLeader(), loot, waste,
    ("%d:%02d"):format(math.floor(minutes / 60), minutes % 60), format_thousand(Analyzer.getXpGained()),
    Analyzer.getXpHour(), Hunt.balanceText(), sessionTime(),
  })
end

-- The window's head

UI.Button("Copy to Clipboard", function() g_window.setClipboardText(report()) end, page)
UI.Button("Reset Sessions", function() Channel.send(TOPIC, ORDER_RESET) end, page)
Forms.bindSwitch(addSwitch("sendData", "Send Analyzer Data", nil, page), storage, "sendPartyAnalyzerData")
UI.Separator(page)
local sessionLabel = Hunt.addRow(page, "Session:", "00:00h")
local lootLabel = Hunt.addRow(page, "Loot:")
local wasteLabel = Hunt.addRow(page, "Supplies:")
local balanceLabel = Hunt.addRow(page, "Balance:")
UI.Separator(page)

macro(2000, function()
  if not Channel.isUp() then return end
  if storage.sendPartyAnalyzerData then sendFigures() end
  local loot, waste, balance = partySums()
  sessionLabel:setText(sessionTime())
  lootLabel:setText(format_thousand(loot))
  wasteLabel:setText(format_thousand(waste))
  balanceLabel:setText(format_thousand(balance))
  balanceLabel:setColor(balanceColor(balance))
end)

-- The members' rows

local function rowOf(memberName)
  local row = page:childById("Widget" .. memberName)
  if row then return row end
  row = UI.createWidget("MemberWidget", page)
  row:setId("Widget" .. memberName)
  row.onDoubleClick = function()
    membersData[memberName] = nil
    row:destroy()
    return true
  end
  return row
end

local function showMember(memberName, member, isActive)
  local ui = Forms.parts(rowOf(memberName))
  ui.name:setText(isActive and memberName or memberName .. " [inactive]")
  ui.name:setColor(not isActive and GREY or member.leader and LEADER_COLOR or "white")
  ui.health:setPercent(member.hp)
  ui.health:setBackgroundColor(isActive and HEALTH_COLOR or GREY)
  ui.mana:setPercent(member.mana)
  ui.mana:setBackgroundColor(isActive and MANA_COLOR or GREY)
  for id, value in pairs({balance = member.balance, damage = member.damage, healing = member.heal}) do
    ui[id]:childById("value"):setText(isActive and format_thousand(value) or "-")
  end
  ui.balance:childById("value"):setColor(balanceColor(isActive and member.balance or 0))
  pcall(ui.creature.setOutfit, ui.creature, member.outfit) -- another's table need not be an outfit
  ui.creature:setEnabled(isActive)
  ui.creature:setTooltip(("Session: %s\nStamina: %s\nExp Gained: %s\nExp per Hour: %s\nBalance: %s"):format(
    member.session, member.stamina, member.expGained, member.expH, member.balanceH))
end

-- Nothing for a message of another shape.
local function readMember(message)
  if type(message) ~= "table" then return end
  local member = {}
  for i, field in ipairs(FIELDS) do
    local value = message[i]
    if value == nil or value == json.null then value = field[3] end
    if type(value) ~= field[2] then return end
    member[field[1]] = value
  end
  return member
end

Channel.listen(TOPIC, function(sender, message)
  if message == ASK_FIGURES then return sendFigures() end
  if message == ORDER_RESET then return resetAnalyzerSessionData() end
  local member = readMember(message)
  if not member then return end
  membersData[sender] = member
  showMember(sender, member, true)
  schedule(INACTIVE_AFTER, function()
    if membersData[sender] == member then showMember(sender, member, false) end
  end)
end)
