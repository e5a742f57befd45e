-- The larger set's player lists, its alarms, and the exit after a murder.
drive.atVersions(860, 1525)
local me = assert(loadstring(g_files.read("/mods/game_bot/set_tests/tool_player.lua")))()("Rowan")
local world, run = drive.world(), me.run
local mira = drive.join("Mira")
drive.join("Tam")
world:moveTo("Mira", me.at(1, 0))
world:moveTo("Tam", me.at(-1, 0))

-- Lists
me.press("Main", "Player Lists")
local window = rootWidget.playerListWindow
drive.click(window.settings.Outfit)
drive.click(window.settings.Highlight)
drive.expectLog("Player Mira is already added!")
me.type(window:descendantById("FriendsTab"):childById("name"), "Mira, Wren,,Mira")
drive.press("Enter")
assert(table.concat(me.storage.playerList.friendList, " ") == "Mira Wren")
assert(run("return getPlayerByName('Mira'):getOutfit().head") == 88)
drive.click(drive.findText("Wren", window), "right")
drive.choose("Copy Name")
assert(g_window.clipboardText() == "Wren")
drive.shot("bot-player-lists.png")
drive.click(drive.findText("Wren", window).remove)
assert(not run("return isFriend('Wren')"))
drive.clickText("Enemies", window)
me.type(window:descendantById("EnemiesTab"):childById("name"), "Tam")
drive.clickText("Add", window)
assert(run("return getPlayerByName('Tam'):getOutfit().feet") == 94)
drive.click(window.settings.AutoAdd)
drive.click(window.closeButton)

-- Alarms
run([[
  storage.extras.title = false
  function g_window.setTitle(text) titles[text] = true end
  function g_window.flash() hasFlashed = true end
  titles = {}
]])
getfenv(run("return Ulvane.createProfiles")).playSound = function(file) run("played = '" .. file .. "'") end
local function expectAlarm(text, sound, cause)
  drive.pause(2100)
  run("titles, played = {}, nil")
  cause()
  me.await(function() return run("return played") end, 5000)
  assert(run("return played") == "sounds/" .. sound .. ".ogg" and run("return titles")["Rowan - " .. text], text)
end

me.press("Main", "Edit", "alarms")
window = rootWidget.alarmsWindow
for _, id in ipairs({"privateMsg", "playerAttack", "lowHealth", "customMessage", "flashClient"}) do
  drive.click(window:descendantById(id).tick)
end
me.type(window.list.customMessage:childById("text"), "raid [, Dragons")
drive.shot("bot-alarms.png")
drive.click(window.closeButton)
me.press("Main", "Alarms")

expectAlarm("Private Message!", "Private_Message", function()
  mira.send("talkPrivately", {mode = 5, receiver = "Rowan", text = "Are you there?"})
end)
assert(run("return hasFlashed"))
expectAlarm("Special Message!", "magnum", function() drive.send("onTextMessage", {mode = 19, text = "The dragons come."}) end)
expectAlarm("Player Attack!", "Player_Attack", function()
  mira.send("setSafeFight", {on = false})
  mira.send("attack", {creature = me.player:getId()})
end)
mira.send("cancelAttack")
drive.shot("bot-timed-square.png")
drive.pause(1100)
assert(not run("return getPlayerByName('Mira'):showsTimedSquare()"))
expectAlarm("Low Health!", "Low_Health", function() world:setHealth("Rowan", 20) end)

-- A warning on a letter is none; a real one lists the victim, takes the weapon off and ends the client.
me.press("Tools", "AntiRS & Msg")
run([[
  function modules.game_interface.forceExit() hasExited = true end
  CaveBot.isOff, TargetBot.isOff = function() end, function() end
]])
drive.send("onTextMessage", {mode = 33, text = "You see a letter.\nYou read: Warning! The murder of Joss was not justified."})
drive.pause(500)
assert(not run("return hasExited"))
world:give("Rowan", {id = 3264, topics = {wear = {tier = 2}}}, InventorySlotLeft)
world:slay(run("return getPlayerByName('Tam'):getId()"), "Rowan")
me.await(function() return run("return hasExited") and not me.player:getInventoryItem(InventorySlotLeft) end)
assert(table.concat(me.storage.playerList.blackList) == "Tam")

-- Mira looks as she wishes again when the set ends.
run("getPlayerByName('Mira'):setText('friend')")
local friend = run("return getPlayerByName('Mira')")
assert(friend:getOutfit().head == 88 and friend:getText() == "friend")
drive.click(me.sets.part("enableButton"))
assert(friend:getOutfit().head ~= 88 and friend:getText() == "")
