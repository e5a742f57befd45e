-- The larger set in a team: the channel, the party hunt and combos. Mira, the leader, is a bare client of the relay.
drive.atVersions(860, 1525)
if not drive.restarted then drive.restartWithServices() end
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Rowan")
me.at = function(x, y) return {x = 1066 + x, y = 1132 + y, z = 7} end -- a meadow, with room all around
local world, run = drive.world(), me.run
local mira = drive.join("Mira")
world:moveTo("Rowan", me.at(0, 0))
world:moveTo("Mira", me.at(2, 0))

local channel = me.storage.BotServerChannel
assert(channel:find("^[1-9]" .. ("%d"):rep(12) .. "$"))
local heard = {}
local socket = HTTP.webSocketJSON(Services.botServer, {onMessage = function(frame)
  if frame.name == "Rowan" then heard[frame.topic] = frame.message end
end})
socket.send({type = "init", name = "Mira", channel = channel, lastMessage = 0})
local function send(topic, message)
  socket.send({type = "message", topic = topic, message = message})
  drive.pause(200)
end

-- The channel, which works without a new load however often it is switched.
me.press("Main", "BotServer")
local window = rootWidget.botServerWindow
for _ = 1, 3 do drive.click(window:childById("enabled")) end
assert(window.Data.ServerStatus:getText() == "CONNECTING...")
me.await(function() return window.Data.Participants:getText() == "2" and heard.voc and heard.mana end, 30000)
me.type(window.Features.broadcastText, "Pull!")
drive.shot("bot-server.png")
drive.click(window.Features.Broadcast)
me.await(function() return heard.broadcast == "Pull!" end)
drive.click(window.closeButton)

for _, topic in ipairs({"mwall", "mana", "voc", "broadcast", "partyHunt", "target", "useWith"}) do
  for _, junk in ipairs({{}, {pos = {}, mana = "x", x = 1}, {"a", 2}}) do send(topic, junk) end
end
assert(not run("return isFriend('Mira')"))
send("voc", 13)
send("mana", {mana = 40})
send("broadcast", "Wait")
me.await(function() return drive.findText("Mira: Wait") end)
assert(run("return isFriend('Mira') and getPlayerByName('Mira'):getManaPercent()") == 40)

-- The party hunt
modules.game_bot.botWindow:close()
local party = drive.find("PartyAnalyzerWindow")
party:setParent(modules.game_interface.gameRootPanel)
party:setRect({x = 20, y = 60, width = 176, height = 360})
party:open()
drive.clickText("Send Analyzer Data")
send("partyHunt", {9000, 120, -1500, 80, 40, {type = 138, head = 20}, true, 1000, 2500, "40:00", "0", "-", "", "00:10"})
me.await(function() return party:descendantById("WidgetRowan") and drive.findText("2.500", party) end)
assert(#heard.partyHunt == 14)
drive.shot("bot-party-hunt.png")
drive.clickText("Copy to Clipboard")
assert(g_window.clipboardText():find("\nLoot 1,000\nSupplies 2,500\nBalance -1,500\n", 1, true))
me.await(function() return drive.findText("Mira [inactive]", party) end, 12000)
drive.doubleClick(party:descendantById("WidgetMira"))
assert(not party:descendantById("WidgetMira"))
party:close()

-- Combos
local ui = me.setUp("Main", "combobot", "comboWindow")
for id, text in pairs({onSayLeader = "mira", onSayPhrase = "now (", attackSpell = "for the team", botServerLeader = "Mira"}) do
  me.type(ui[id], text)
end
for _, id in ipairs({"onSayToggle", "attackSpellToggle", "botServerToggle", "targetServerLeaderToggle"}) do drive.click(ui[id]) end
drive.click(ui.attackLeaderTarget)
drive.choose("COMMAND TARGET")
drive.shot("bot-combo.png")
drive.click(ui.closeButton)

local stray, rat = me.addMonster("Rat", -3, 3), me.addMonster("Rat", 4, 2)
send("target", "Rat")
assert(not g_session.getAttackedCreature(), "orders count only while ComboBot is on")
me.press("Main", "ComboBot")
send("target", "Rat")
me.await(function() return g_session.getAttackedCreature() == rat and heard.target == "Rat" end)
world:moveTo("Mira", me.at(-3, 2))
drive.pause(500)
send("target", "Rat")
assert(g_session.getAttackedCreature() == stray, "of two, the one that the leader fights")
world:moveTo("Mira", me.at(2, 0))
g_session.cancelAttack()

mira.send("talk", {text = "now (all)"})
me.await(function() return me.timesSaid("for the team") == 1 end)
drive.pause(1000)
send("trigger", "start")
me.await(function() return me.timesSaid("for the team") == 2 end)
world:addCreature({name = "Queen", type = CreatureTypeMonster, healthPercent = 100, outfit = {type = 21}}, me.at(-3, -3))
drive.pause(2000)
for _, chat in ipairs({"attention, Queen", "dont attack, Queen", "att, Rowan"}) do mira.send("talk", {text = chat}) end
drive.pause(500)
assert(not g_session.getAttackedCreature())
mira.send("talk", {text = "att, Queen"})
me.await(function() return run("return target() and target():getName()") == "Queen" end)
assert(me.timesSaid("for the team") == 2)
g_session.cancelAttack()

-- The party, and following its leader
local function miraHears(text)
  me.await(function() return table.findbyfield(mira.heard("onTalk"), "text", text) end)
end
ui = me.setUp("Main", "combobot", "comboWindow")
drive.click(ui.partyButton)
miraHears("request invite " .. channel)
mira.send("inviteToParty", {creature = me.player:getId()})
me.await(function() return me.player:isPartyMember() end)
drive.pause(500)
assert(not modules.game_console.channelsWindow and modules.game_console.getTab("Party"))
mira.send("talkPrivately", {mode = 5, receiver = "Rowan", text = "request invite 123"})
miraHears("Incorrect access key!")

drive.click(ui.followLeaderToggle)
ui.followLeader:setCurrentOption("SERVER LEADER")
world:moveTo("Mira", me.at(5, 1))
me.await(function() return run("return distanceFromPlayer(getPlayerByName('Mira'):getPosition())") == 1 end)

-- Where she was last seen he goes once.
world:moveTo("Mira", me.at(40, 0))
me.await(function() return table.equals(me.player:getPosition(), me.at(5, 1)) end)
drive.pause(500)
world:moveTo("Rowan", me.at(0, 0))
drive.pause(2000)
assert(table.equals(me.player:getPosition(), me.at(0, 0)))
drive.click(ui.followLeaderToggle)
world:moveTo("Rowan", me.at(0, 0))
world:moveTo("Mira", me.at(5, 1))
drive.pause(100)

-- His rune goes where the leader's has gone: by the channel, and by the missile that he sees.
local SUDDEN_DEATH = 3155
local function runesUsed() return #drive.requests("useInventoryItemWith") end
world:give("Rowan", {id = SUDDEN_DEATH, count = 5})
drive.click(ui.attackItemToggle)
send("useWith", rat:getPosition())
me.await(function() return runesUsed() == 1 end)
me.type(ui.onShootLeader, "Mira")
drive.click(ui.onShootToggle)
send("useWith", me.player:getPosition())
world:send("onMissle", {from = me.at(5, 1), to = me.player:getPosition(), type = 13}, "Rowan")
drive.pause(500)
drive.equal(runesUsed(), 1, "nobody throws one at himself")
world:give("Mira", 3350, InventorySlotLeft)
world:give("Mira", {id = 3447, count = 50}, InventorySlotAmmo)
local bears = {me.addMonster("Polar Bear", 2, 3), me.addMonster("Polar Bear", 4, 4)}
mira.send("attack", {creature = bears[1]:getId()})
me.await(function() return runesUsed() > 1 and me.timesSaid("for the team") > 2 end)

-- The targeting takes the leader's target, whatever its own rules say.
run("TargetBot.setOn() TargetBot.Creature.addConfig({name = 'Queen', priority = 9})")
me.await(function() return run("return target() and target():getName()") == "Queen" end)
drive.click(ui.attackItemToggle)
drive.click(ui.attackLeaderTargetToggle)
ui.attackLeaderTarget:setCurrentOption("LEADER TARGET")
for _, bear in ipairs(bears) do
  mira.send("attack", {creature = bear:getId()})
  me.await(function() return g_session.getAttackedCreature() == bear end)
end
me.await(function() return run("return distanceFromPlayer(target():getPosition())") == 1 end)
local attacks = #drive.requests("attack")
drive.pause(1000)
drive.equal(#drive.requests("attack"), attacks)

-- But not one that only the leader's arrows reach, while there is something else.
local FENCE = 2471
world:moveTo("Rowan", me.at(0, 0))
local fenced = me.addMonster("Polar Bear", 4, -3)
for x = 3, 5 do
  for y = -4, -2 do
    if x ~= 4 or y ~= -3 then world:place(me.at(x, y), FENCE) end
  end
end
mira.send("attack", {creature = fenced:getId()})
me.await(function() return run("return target() and target():getName()") == "Queen" end)
