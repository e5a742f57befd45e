-- Whoever writes scripts is told of his mistakes, and none of them locks him out of the bot's window.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
drive.world():keepPeace()
drive.enterGame("Mira")

-- What he has typed in the game and keeps the set from starting, he can take out there.
local function press(text)
  drive.clickText("Tools", sets.part("botTabs"))
  local button = assert(drive.findText(text, "botWindow"))
  local page = button
  while page:getId() ~= "content" do page = page:getParent() end
  page:ensureChildVisible(button)
  drive.click(button)
end
local function switch() drive.click(sets.part("enableButton")) end
local BROKEN = "UI.Container = nil"
local LEFT_OUT = "The last start failed, so the scripts that you typed in the game were left out."
for name, editor in pairs({["cavebot_1.3"] = "Ingame macro editor", ["Ulvane_4.8"] = "Ingame script editor"}) do
  sets.start(name)
  drive.expectLog("attempt to call")
  press(editor)
  drive.write(BROKEN)
  drive.clickText("Ok")
  drive.pause(300)
  assert(sets.status():find("^Error:"), sets.status())
  switch()
  drive.expectLog(LEFT_OUT)
  switch()
  assert(not sets.status() and sets.messages()[1]:find(LEFT_OUT, 1, true), sets.status())
  press(editor)
  assert(rootWidget:getFocusedChild().text:getText() == BROKEN)
  drive.press("Ctrl+A")
  drive.write("typed = true")
  drive.clickText("Ok")
  drive.pause(300)
  assert(not sets.status() and #sets.messages() == 0)

  -- The same after a start that never ended.
  switch()
  g_files.write("/bot.starting/" .. name, "1 0")
  switch()
  assert(sets.status():find("was starting") and not sets.part("enableButton"):isOn())
  drive.expectLog(LEFT_OUT)
  switch()
  assert(not sets.status() and sets.part("enableButton"):isOn())
end

-- However much a set says, its switch can be reached, and the text be read.
sets.start("mine", {["main.lua"] = "info(string.rep('many lines\\n', 50)) addTab('Mine')"})
for _, height in ipairs({400, 250}) do
  modules.game_bot.botWindow:setHeight(height)
  drive.pause(100)
  local messages = sets.part("messages")
  assert(messages:getY() >= sets.part("botTabs"):getY() + sets.part("botTabs"):getHeight())
  local line = messages:getChildren()[1]
  local before = line:getY()
  drive.wheel(messages, "down")
  assert(line:getY() < before)
end
switch()
assert(not sets.part("enableButton"):isOn())

-- Each mistake is shown with its place.
for _, case in ipairs({
  {"HTTP.get('http://127.0.0.1:1/x', function() nothing() end)", "main.lua:1: attempt to call global 'nothing'"},
  {"hotkey('F5', 'Heal', heal)", "main.lua:1: Invalid callback for hotkey: nil"},
  {"schedule(100, say('hi'))", "main.lua:1: expected a function, got nothing"},
  {"setupUI('Panel\\n  heigth: 20')", 'main.lua:1: layout:2: there is no "heigth"'},
  {"setupUI('Panel\\n\\theight: 20')", "2: a tab does not indent a line"},
  {"storage.a = {b = {player}}", "storage.a.b.1: JSON cannot carry an object"},
  {"playSound('missing.wav')", "There is no sound missing.wav"},
}) do
  local code, mistake = unpack(case)
  drive.expectLog(mistake)
  sets.start("mine", {["main.lua"] = code})
  drive.pause(3000)
  local shown = (sets.status() or "") .. table.concat(sets.messages(), "\n")
  assert(shown:find(mistake, 1, true), code .. ": " .. shown)
end

-- A window of the client that a script has put into a widget of its own is there when the set has gone.
for _, parent in ipairs({"addTab('Other')", "UI.createWindow('MainWindow')"}) do
  modules.game_skills.open()
  sets.start("mine", {["main.lua"] = ([[
    local skills = rootWidget:descendantById("skillWindow")
    skills:setParent(%s)
    UI.Label("Loot per hour", skills)
  ]]):format(parent)})
  switch()
  assert(drive.find("skillWindow"):getParent():getClassName() == "UIMiniWindowContainer")
  assert(not drive.findText("Loot per hour"))
end

-- A window of a script's leaves the player his keys, unless he has opened it.
sets.start("mine", {["main.lua"] = [[
  function show() window = UI.createWindow("MainWindow") end
  schedule(100, show)
  singlehotkey("F7", show)
]]})
local run = sets.open("mine")
drive.pause(500)
assert(run("return window") and rootWidget:getFocusedChild() ~= run("return window"))
drive.press("F7")
assert(rootWidget:getFocusedChild() == run("return window"))

-- Escape hides it, or does what the script says.
drive.press("Escape")
assert(not run("return window:isShown()"))
drive.press("F7")
run("window.onEscape = function() window:destroy() end")
drive.press("Escape")
assert(run("return window:isDestroyed()"))

-- A library's loader runs before the scripts that use it, whatever they are called.
sets.start("mine", {["_Loader.lua"] = "function double(n) return 2 * n end", ["1_mine.lua"] = "info(double(21))"})
assert(sets.messages()[1] == "42", sets.status())
