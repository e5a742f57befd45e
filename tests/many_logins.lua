-- Logging in and out a hundred times leaves no widget, handler or timer behind, whichever windows were open at the end.
drive.atVersions(860, 1525)
local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local inGame = windows.list(windows.isOfGame)
drive.census()
drive.openLogin()

local function endGame()
  g_session.forceLogout()
  assert(drive.waitFor(function() return not g_session.isOnline() end))
  windows.forget()
  drive.pause(100)
end

-- Each window is once closed by the player, and once still open when the game ends.
local function play(logins)
  local each = math.ceil(#inGame / logins)
  for login = 0, logins - 1 do
    for place = login * each, login * each + each - 1 do
      local window = inGame[place % #inGame + 1]
      windows.open(window)
      windows.close(window)
    end
    local last = inGame[login % #inGame + 1]
    local widget = windows.open(last)
    if windows.first(last).anyTime then windows.close(last) end
    endGame()
    assert(not windows.isShown(widget), last.name .. " is still open after the game")
  end
end

-- Counts after the same character has played last, and after pending timers have run.
local function count()
  if g_session.isOnline() then endGame() end
  drive.enterGame("Rowan")
  drive.pause(1000)
  endGame()
  drive.pause(600000)
  return drive.census()
end

-- What is built once and then kept is no leak; nor is the battle list's pool of rows, which a crowd fills first.
windows.open("battle")
drive.world():moveTo("Rowan", {x = 1066, y = 1132, z = 7})
for number = 0, 11 do
  drive.world():addCreature({name = "Beast", type = 1, healthPercent = 100, outfit = {type = 21}},
                            {x = 1061 + number, y = 1133, z = 7})
end
drive.pause(1000)
drive.world():moveTo("Rowan", {x = 1110, y = 1090, z = 7})
windows.visit(nil, windows.isOfGame)
local before = count()
play(math.max(100, #inGame))
local grown = drive.growth(before, count(), {"widgets", "handlers", "timers", "largePictures"})
assert(grown == "", "left behind:\n" .. grown)
