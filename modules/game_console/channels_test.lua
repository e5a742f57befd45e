-- Channels and private talk, two tabs side by side, the chat over the map, and the next login.
drive.atVersions(860, 1525)
drive.enterGame("Rowan")
local console = modules.game_console
local mira = drive.join("Mira")

local function lastLine(tab) return console.getTab(tab).tabPanel.consoleBuffer:lastChild():getText():sub(7) end
local function current() return console.getCurrentTab():getText() end
local function send(text)
  drive.write(text)
  drive.press("Enter")
end
local function open(channel)
  drive.press("Ctrl+O")
  drive.doubleClick(drive.findText(channel, "channelList"))
end

-- A channel for all
drive.press("Ctrl+H")
mira.send("joinChannel", {channelId = 9})
drive.pause()
assert(current() == "Help" and lastLine("Help") == "Mira joined the channel.")
send("Where is the depot?")
assert(mira.heard("onTalk")[1].channelId == 9)
drive.press("Ctrl+O")
drive.press("Down")
drive.shot("chat-channel-list.png")
drive.press("Enter")
assert(current() == "World Chat" and not console.channelsWindow)
mira.send("talkInChannel", {mode = MessageModes.Channel, channelId = 9, text = "West of the square."})
drive.pause(1100)
assert(console.getTab("Help").isOnRedMessage)
send("#b Listen, all")
assert(#mira.heard("onTalk") == 2, "only a game master broadcasts")

-- In private
send("*mira* 2*3")
assert(mira.heard("onTalk")[3].text == "2*3" and console.getConsole():getText() == "*mira* ")
drive.press("Ctrl+A")
drive.write("@") -- it has no key of its own
assert(console.getConsole():getText() == "@")
drive.press("Ctrl+A")
drive.press("Ctrl+O")
send("mIRA")
assert(current() == "Mira" and console.channels.Mira == "Mira" and console.channels[9] == "Help")
mira.send("talkPrivately", {mode = MessageModes.PrivateTo, receiver = "Rowan", text = "Six."})
drive.pause()
assert(lastLine("Mira"):match(": Six.$"))

drive.click("toggleChat")
assert(not console.isChatEnabled())
drive.press("Ctrl+O")
send("Wren")
assert(console.isChatEnabled(), "his letters would walk")

-- The own channel
open("Private Chat Channel")
drive.click(console.getOwnPrivateTab(), "right")
drive.choose("Invite player")
drive.write("Mira")
drive.shot("chat-invite.png")
drive.press("Enter")
mira.send("joinChannel", {channelId = 1000})
mira.send("talkInChannel", {mode = MessageModes.Channel, channelId = 1000, text = "Cosy."})
drive.pause()
assert(lastLine("Rowan's Channel"):match("Cosy.$"))
drive.click(console.getOwnPrivateTab(), "right")
drive.choose("Exclude player")
send("Mira")
assert(mira.heard("onCloseChannel")[1].channelId == 1000)

-- The hand of who clicks may shake.
local tab = drive.pointOf(console.getTab("Mira"))
drive.drag(tab, {x = tab.x + 14, y = tab.y + 6})
assert(current() == "Mira")

-- More tabs than fit, and two side by side
open("Tavern Tales")
open("Trade")
assert(not console.defaultTab:isVisible())
while current() ~= "Help" do drive.press("Shift+Tab") end
drive.drag(console.getTab("Help"), "readOnlyButton")
drive.press("Tab")
mira.send("talkInChannel", {mode = MessageModes.Channel, channelId = 9, text = ("You cannot miss it. "):rep(12)})
drive.pause(1100)
assert(not console.getTab("Help").isOnRedMessage)
assert(drive.find("readOnlyPanel").panel:lastChild():getText():match("cannot miss"))
drive.shot("chat-read-only.png")
drive.click("readOnlyButton", "right")
drive.choose("Close Read-Only Tab")
drive.press("Shift+Tab")

-- The full view
local frame = modules.game_interface.getBottomPanel()
local function dragFrame()
  local before, grip = frame:getY(), {x = frame:getX() + 100, y = frame:getY() + 1}
  drive.drag(grip, {x = grip.x, y = grip.y - 60})
  return before - frame:getY()
end
modules.game_interface.setupViewMode(2)
drive.pause()
assert(dragFrame() == 0)
drive.click("extendedViewDraggable")
assert(dragFrame() == 60)
local cooldowns = drive.find("gameBottomCooldownPanel")
assert(cooldowns:getY() + cooldowns:getHeight() == frame:getY())
drive.shot("chat-floating.png")
drive.click("extendedViewHide")
drive.click("seeThroughButton")
assert(not frame:isVisible() and drive.find("seeThroughLines"):lastChild():getText():match("cannot miss"))
assert(not cooldowns:isVisible())
drive.shot("chat-see-through.png")
local window, wide = rootWidget:getSize(), drive.find("seeThroughLines"):getWidth()
g_window.resize({width = window.width + 100, height = window.height})
drive.pause(100)
assert(drive.find("seeThroughLines"):getWidth() == wide + 100)
g_window.resize(window)
drive.pause(100)
drive.click("showChatButton")
send("Found it.")
assert(lastLine("Help"):match("Found it.$") and not drive.find("seeThroughLines"))
for _, choose in ipairs({function() open("World Chat") end, function() drive.press("Ctrl+O") send("Mira") end}) do
  drive.click("extendedViewHide")
  choose()
  assert(frame:isVisible())
end
for _ = 1, 2 do  -- with the chat on, and while letters walk
  drive.click("extendedViewHide")
  drive.press("Enter")
  drive.write("Hi")
  drive.equal(console.getConsole():getText(), "Hi")
  drive.press("Ctrl+A")
  drive.press("Escape")
end
drive.press("Enter")
drive.click("extendedViewHide")

-- The next login
drive.logOut()
drive.world():setConditions({delay = 300})
drive.enterGame("Rowan")
drive.pause(1000)
assert(frame:isVisible() and not frame:isDraggable() and not drive.find("showChatButton"))
assert(cooldowns:isVisible() and cooldowns:getY() + cooldowns:getHeight() == frame:getY())
assert(current() == "Local Chat" and console.getTab("Help") and console.getTab("Trade"))
assert(not console.getTab("Tavern Tales") and not console.getTab("Mira") and not console.getOwnPrivateTab())

-- What he writes before the conversation has opened belongs into it, also what he has sent.
for _, isSent in ipairs({false, true}) do
  drive.press("Ctrl+O")
  send("Wren")
  drive.write("Between us")
  if isSent then drive.press("Enter") end
  drive.pause(1000)
  assert(current() == "Wren" and console.getConsole():getText() == (isSent and "" or "Between us"))
  drive.press("Ctrl+A")
  if isSent then assert(lastLine("Wren"):match(": Between us$")) end
  drive.press("Ctrl+E")
end
