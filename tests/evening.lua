-- An evening of play on a new user folder, over a slow line. Whatever the player sets up is as he left it after a death,
-- a change of language, another character's game and a restart; and the log holds no warning.
local version = drive.atVersions(860, 1525)
if version == 1525 and not drive.restarted then drive.restartWithServices() end  -- as `./play --newest` begins
local function library(path) return assert(loadstring(g_files.read(path), "@" .. path))() end
local windows, setup = library("/tests/drive/windows.lua"), library("/tests/drive/player_setup.lua")
local hunter = library("/mods/game_bot/set_tests/hunter.lua")
local world = drive.world()
world:setConditions({delay = 300})
local BACKPACK = 2854

local function await(what, ms) assert(drive.waitFor(what, ms), "waited in vain") end
local function say(text)
  drive.write(text)
  drive.press("Enter")
end
local function linesOf(tab)
  local texts = {}
  for place, line in ipairs(assert(modules.game_console.getTab(tab), tab).tabPanel.consoleBuffer:getLines()) do
    texts[place] = line:getText()
  end
  return table.concat(texts, "\n")
end

local function choose(character)
  await("charactersWindow")
  drive.pause(100)
  local function isChosen()
    local row = drive.findText(character, "charactersWindow")
    while row and row:getId() ~= "characters" and not row:isFocused() and not row:isChecked() do row = row:getParent() end
    return row and row:getId() ~= "characters"
  end
  for _ = 1, 20 do drive.press("Up") end
  for _ = 1, 20 do
    if not isChosen() then drive.press("Down") end
  end
  drive.press("Enter")
  await(function() return g_session.isOnline() and g_session.getCharacterName() == character end)
  drive.pause(1000)
  return g_session.getLocalPlayer()
end

local function logIn(character)
  drive.openLogin()
  if version == 1525 then drive.find("serverPortTextEdit"):setText(tostring(world:getWebPort())) end
  drive.press("Enter")
  local player = choose(character)
  assert(g_session.getClientVersion() == version)
  return player
end

local function changeTo(character)
  drive.pause(65000)  -- until the last fight is forgotten
  drive.press("Ctrl+G")
  return choose(character)
end

local function speak(language)
  modules.client_locales.selectFirstLocale(language)
  drive.pause(600)
end

if type(drive.restarted) == "table" then
  assert(drive.findText(tr("Login")) and tr("Cancel") == "Abbrechen" and not drive.find("localesPanel"))
  logIn("Rowan")
  setup.check("after the restart", drive.restarted)
  changeTo("Mira")
  setup.checkOther()
  windows.visit(nil, windows.isOfGame)
  return
end

world:keepPeace()
logIn("Rowan")

-- In the smallest window a column has room for one side window, which is whole, and there at the next login.
local skills = windows.open("skills")
assert(skills:getY() + skills:getHeight() <= rootWidget:getHeight(), "the skills reach beyond the screen")
drive.logOut()
choose("Rowan")
assert(windows.isShown(drive.find("skillWindow")), "the skills were closed")

windows.visit(nil, windows.isOfGame)
drive.logOut()
g_window.resize({width = 1280, height = 1000})
local player = choose("Rowan")
world:setLevel("Rowan", 60)
world:setHealth("Rowan", 100000)
world:give("Rowan", BACKPACK, InventorySlotBack)
setup.make()
local left = setup.check("at once")

-- Talk

local mira = drive.join("Mira")
say("Good evening")
say("*Mira* Shall we hunt?")
await(function() return #mira.heard("onTalk") > 0 and mira.heard("onTalk")[#mira.heard("onTalk")].text == "Shall we hunt?" end)
drive.press("Ctrl+O")
await("channelsWindow")
say("Mira")
mira.send("talkPrivately", {mode = MessageModes.PrivateTo, receiver = "Rowan", text = "Later."})
mira.leave()
drive.clickText("Local Chat")

-- A hunt by hand, and one by the bot

local function kills() return modules.game_analyser.HuntingAnalyser.killedMonsters end
world:moveTo("Rowan", hunter.at(0, 0))
local wolf = hunter.monster("Wolf", 1, 0)
drive.pause(500)
drive.clickText("Wolf", "battleWindow")
await(function() return not g_world.getCreature(wolf:getId()) end, 120000)
local experience = player:getExperience()

local function switchTargeting() drive.click(hunter.tab("Target"):descendantById("botConfig").switch) end
switchTargeting()
local rat = hunter.monster("Rat", 1, 1)
await(function() return not g_world.getCreature(rat:getId()) end, 120000)
assert(player:getExperience() > experience)
drive.pause(5000)
switchTargeting()

-- Trade

world:setMoney("Rowan", 1000)
local trader = windows.open("trader")
drive.clickText(version == 860 and "axe\n41.00 oz\n20 gold" or "axe", trader)
drive.click(trader:descendantById(version == 860 and "tradeButton" or "toggleButton"))
await(function() return linesOf("Server Log"):find("Bought 1x axe for 20 gold") end)
windows.close("trader")
drive.clickText("Local Chat")

-- The language changes in the middle of it all.

local function atHand()
  local hunt = modules.game_analyser.HuntingAnalyser
  return table.concat({linesOf(tr("Local Chat")), linesOf(tr("Server Log")), linesOf("Mira"), linesOf("NPCs"),
                       drive.find("consoleTextEdit"):getText(), hunt.session, hunt.xpGain, hunt.damage,
                       kills().Wolf or 0, kills().Rat or 0}, "\n")
end
drive.write("I was just say")
local before = atHand()
assert(before:find("Good evening.*Later%.") and kills().Wolf and kills().Rat, before)
modules.client_locales.selectFirstLocale("de")
await(function() return tr("Cancel") == "Abbrechen" end)
drive.pause(300)
assert(atHand() == before, atHand())
drive.press("Ctrl+A")
setup.check("in another language", left)

-- What he is in the middle of stays open too.
for _, case in ipairs {{"letter", "text", "Dear Mira"}, {"server-question"}, {"stash", "searchEdit", "pa"}, {"market"}} do
  local window = windows.list(function(row) return row.name == case[1] end)[1]
  if window then
    local widget = windows.open(window)
    if case[2] then widget:descendantById(case[2]):setText(case[3]) end
    speak("en")
    speak("de")
    widget = drive.find(window.id)
    assert(windows.isShown(widget), window.name .. " went with the language")
    assert(not case[2] or widget:descendantById(case[2]):getText() == case[3], window.name)
    windows.open(window)
    if case[2] then widget:descendantById(case[2]):setText("") end  -- a letter would ask what becomes of it
    windows.close(window)
  end
end

-- Death, and another character

world:setHealth("Rowan", 0)
await("deathWindow")
speak("en")
speak("de")
drive.click(drive.find("deathWindow").buttonOk)
await(function() return g_session.isOnline() and not g_session.isDead() end)
drive.pause(1000)
setup.check("after his death", left)
assert(linesOf(tr("Local Chat")):find("Good evening") and next(kills()), "his death has ended the talk or the hunt")

changeTo("Mira")
assert(linesOf(tr("Local Chat")) == "" and not next(kills()), "a new game begins with the last one's chat or hunt")
setup.checkOther()
changeTo("Rowan")
setup.check("after another character's game", left)

-- A server names its language with the login, before any module has begun the game.
changeTo("Mira")
speak("en")
local atLogin = {onGameStart = function()
  addEvent(function()
    modules.game_console.addText("Welcome back", {}, tr("Server Log"))
    modules.client_locales.selectFirstLocale("de")
  end, true)
end}
connect(g_session, atLogin)
changeTo("Rowan")
disconnect(g_session, atLogin)
setup.check("after a change of language at the login", left)
assert(linesOf(tr("Server Log")):find("Welcome back"))
assert(os.time() - modules.game_analyser.HuntingAnalyser.session < 60, "the hunt has begun before the login")

drive.restart(left)
