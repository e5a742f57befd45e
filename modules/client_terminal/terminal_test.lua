-- A player reads the log, runs commands, and finds history and window as he left them.
drive.enterGame("Rowan", 1525)
local function shown() return drive.find("terminalSelectText"):getText() end
local function typed() return drive.find("commandTextEdit"):getText() end
local function lastLine() return shown():match("[^\n]*$") end
local function run(command)
  drive.write(command)
  drive.press("Enter")
  return lastLine()
end

-- The second start never opens it.
if drive.restarted and not drive.restarted.wasLeftAlone then
  drive.restart({width = drive.restarted.width, wasLeftAlone = true})
end
drive.press("Ctrl+T")
local window = drive.find("terminalWindow")
if drive.restarted then
  assert(window:isOn() and window:getWidth() == drive.restarted.width)
  drive.press("Up")
  assert(typed() == "ping")
  return
end
assert(shown():find("Operating system: "), "the start's log is missing")

for _, case in ipairs({
  {"=1+1", "2"},
  {"return 5", "5"},
  {"pcolored hello green", "hello"},
  {"nonsense", "ERROR: command not found"},
  {"error('no')", "ERROR: command failed: no"},
  {"ls /nowhere/", "ERROR: command failed: there is no folder /nowhere/"},
}) do
  assert(run(case[1]) == case[2], case[1] .. " gives " .. lastLine())
end
assert(run("nonsense word"):find("syntax"))
run("ls /data/")
assert(shown():find("\n/data/styles\n", 1, true))
run("mine = 3")
assert(commandEnv.mine == 3 and rawget(_G, "mine") == nil)

drive.write("abo")
drive.press("Tab")
assert(typed() == "about_" and lastLine() == "about_version")
drive.write("g")
drive.press("Tab")
assert(typed() == "about_graphics" and run(""):find("^Version "))

drive.write("tostri(5)")
for _, step in ipairs({{"Up", "about_graphics"}, {"Up", "mine = 3"}, {"Down", "about_graphics"}, {"Down", "tostri(5)"}}) do
  drive.press(step[1])
  assert(typed() == step[2])
end
for _ = 1, 3 do drive.press("Left") end
drive.press("Tab")
assert(typed() == "tostring(5)", typed())
drive.press("Ctrl+A")
drive.write("local a = 4")
drive.press("Shift+Enter")
drive.write("return a * a")
drive.shot("terminal.png")
assert(run("") == "16")

local rect = drive.find("terminalSelectText"):getRect()
local bottom = rect.y + rect.height
drive.drag({x = rect.x, y = bottom - 20}, {x = rect.x + 300, y = bottom - 4})
drive.press("Ctrl+C")
assert(g_window.clipboardText() == "return a * a\n16", g_window.clipboardText())

run("dialog = modules.client_textedit.show('one', {multiline = true})")
assert(commandEnv.dialog.text:getText() == "one", "the command's Enter went on into the dialog")
drive.press("Escape")

for i = 1, 130 do modules.client_terminal.addLine("line " .. i, "orange") end
drive.pause(20)
assert(shown():find("^line 3\n") and lastLine() == "line 130")
modules.client_locales.selectFirstLocale("de")
drive.pause(100)
drive.press("Ctrl+T")
window = drive.find("terminalWindow")
assert(shown():find("line 130"), "the lines went with the change of language")

drive.doubleClick("terminalSelectText")
local border = drive.pointOf(window.rightResizeBorder)
local width = window:getWidth()
drive.drag(border, {x = border.x + 80, y = border.y})
assert(window:isOn() and window:getWidth() > width)
run("ping")
assert(drive.waitFor(function() return lastLine():find("^Practice => %d+ ms$") end))
drive.shot("terminal-floating.png")
drive.press("Escape")
assert(not window:isVisible())
drive.restart({width = window:getWidth()})
