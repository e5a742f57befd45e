-- Whatever a server says, in whatever order, the client lives on. This opens each window in turn and lets a wrong server
-- (wrong_server.h) say every kind of message, most often those that filled the window, while a player goes on clicking.
--
--     harvoqn-drive tests/drive/wrong_messages.lua SEED 1 --time=2000000000    with the 1 it prints what is said and done
--     tools/seeds tests/drive/wrong_messages.lua 120                           that many runs
--
-- The seed also chooses the version, and which share of the windows is opened.

local seed, isTelling = drive.option(1, 1), drive.option(2, 0) == 1
local VERSIONS, SHARES = {860, 1332, 1525}, 4

drive.allowLog("")
drive.holdOpen()
drive.world(VERSIONS[seed % #VERSIONS + 1])

local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local player = assert(loadstring(g_files.read("/tests/drive/random_player.lua")))(seed, isTelling)
local random, pick = player.random, player.pick
local server = drive.wrongServer(seed, isTelling)

-- These end the game, or change what later messages look like.
local ENDING = {onGameSessionEnd = true, onGameLoginError = true, onGameUpdateNeeded = true, onLoginWait = true,
                loginSuccess = true}

local function shuffled(list)
  for i = #list, 2, -1 do
    local other = random(i)
    list[i], list[other] = list[other], list[i]
  end
  return list
end

local said = 0
local function say(name)
  local top, began = player.onTop(), drive.work()
  server.say(name)
  said = said + 1
  local opened = player.onTop()
  if opened ~= top or random(8) == 1 then drive.pause() end
  if drive.work() - began > 300000 then print("SLOW", name, drive.work() - began) end
  if opened ~= top then player.use(opened, random(4)) end
end

local function sayAll()
  for _, name in ipairs(shuffled(server.kinds())) do
    if not ENDING[name] then say(name) end
  end
end

drive.openLogin()
local shownOffline = {}
for _, widget in ipairs(rootWidget:getChildren()) do shownOffline[widget] = widget:isVisible() end

local function leave()
  if random(2) == 1 then say(pick({"onGameSessionEnd", "onGameLoginError", "onGameUpdateNeeded", "onLoginWait"})) end
  g_session.forceLogout()
  player.closeDialogs()
  -- What the player may have chosen, and would hide most buttons: a larger scale, and a toolbar that is folded up.
  g_window.scale = 1
  g_settings.remove("mainpanel_shrink_options")
  -- Tools outlast a game, and would lie in the way of later clicks.
  for _, widget in ipairs(rootWidget:getChildren()) do
    if widget:isVisible() and not widget:isPhantom() and not shownOffline[widget] and widget:getId() ~= "charactersWindow" then
      widget:hide()
    end
  end
end

local function enter(character)
  drive.enterGame(character)
  drive.world():keepPeace()
  drive.pause(300)
end

local function tryWindow(window)
  local first = windows.first(window)
  enter(first.character)
  if isTelling then print("window " .. window.name) end
  server.overheard()
  local isOpen, widget = pcall(windows.open, window)
  if not isOpen then print(widget) end
  local own = {}
  for _ = 1, isOpen and 12 or 0 do
    for _, name in ipairs(server.overheard()) do
      if not ENDING[name] and not name:find("^ping") then own[#own + 1] = name end
    end
    for _ = 1, math.min(#own, random(4)) do say(pick(own)) end
    -- The choices of these would hide the ways to later windows.
    if first.name ~= "options" and first.name ~= "layout-editor" then player.use(widget, 3) end
  end
  sayAll()
  if isOpen and first.name ~= "options" and first.name ~= "layout-editor" then player.use(widget, 6) end
  drive.pause(pick({100, 1100, 3000}))
  leave()
  return isOpen
end

-- With all windows closed, and the player busy on the game screen.
enter()
for _ = 1, 3 do
  sayAll()
  player.closeDialogs()
  player.use(modules.game_interface.getRootPanel(), 10)
end
drive.pause(61000)
say("loginSuccess")
sayAll()
leave()

local tried, opened = 0, 0
for place, window in ipairs(windows.list(windows.isOfGame)) do
  if place % SHARES == seed % SHARES then
    tried, opened = tried + 1, opened + (tryWindow(window) and 1 or 0)
  end
end

-- During the login: before the character is named, and before the game starts.
for _, isNamed in ipairs({false, true}) do
  drive.beginLogin("Rowan")
  if isNamed then server.say("loginSuccess") end
  for _, name in ipairs(shuffled(server.kinds())) do
    if not ENDING[name] and name ~= "onGameStart" then server.say(name) end
  end
  drive.pause(100)
  sayAll()
  leave()
end

print(("%d messages survived, with %d of %d windows"):format(said, opened, tried))
assert(opened >= tried / 2, "too few windows were reached")
