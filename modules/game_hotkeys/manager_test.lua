-- The hotkeys manager: a text, an item and an action, kept for one character; and who gets a key that two want.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local manager, bars = modules.game_hotkeys, modules.game_actionbar
drive.world():keepPeace()
local function count(request) return #drive.requests(request) end
local function press(key)
  drive.pause(200)
  drive.press(key)
end
local function add(key)
  drive.click("addHotkeyButton")
  drive.press(key)
  drive.click("addButton")
end
local function slotKey(id) return drive.find(id).cache.hotkey end

drive.press("Ctrl+K")
assert(drive.findText("F1: (Action Bars)"), "it looks free")
drive.press("Down")
drive.write("dropped")
assert(drive.findText("F1: dropped") and drive.find("keyWarning"):getText():find("Action Bar"))
drive.click("cancelButton")
assert(slotKey("1.1") == "F1" and not manager.isHotkeyUsedByManager("F1"))

drive.press("Ctrl+K")
drive.click("F2")
drive.write("No")
drive.click("sendAutomatically")
for _ = 1, 2 do drive.press("Backspace") end
drive.write("Hello")
for _, way in ipairs {"down", "up"} do drive.wheel("hotkeyActionCombo", way) end
add("Ctrl+J")
drive.write("later")
add("Alt+C")
drive.click("hotkeyActionCombo")
drive.choose("Toggle chase mode")
add("F9")
assert(slotKey("1.9") == "F9", "the slot loses a key that does nothing yet")
local ground = player:getPosition()
ground.x = ground.x + 1
drive.world():place(ground, {id = 266, count = 3})
drive.click("selectObjectButton")
drive.click(ground)
assert(drive.findText("F9: (use object with crosshair)"))
drive.click("useOnSelf")
press("F9")
assert(count("useInventoryItemWith") == 0 and count("talk") == 1, "until Ok, the slot has its key")
drive.click("okButton")
assert(not slotKey("1.2") and not slotKey("1.9") and slotKey("1.3") == "F3", "only entries that do something take their keys")

press("F2")
drive.press("F9")  -- at the same time
assert(count("talkInChannel") == 1 and drive.requests("talkInChannel")[1].text == "Hello" and count("useInventoryItemWith") == 1)
drive.press("F9")
press("Alt+C")
assert(count("useInventoryItemWith") == 1 and g_session.getChaseMode() == ChaseOpponent)
press("Ctrl+J")
drive.pause(10)
assert(drive.find("consoleTextEdit"):getText() == "later")

-- Closed by its key, it keeps what was set up.
drive.press("Ctrl+K")
add("Alt+B")
drive.write("Bye")
drive.click("sendAutomatically")
drive.press("Ctrl+K")
press("Alt+B")
assert(drive.requests("talkInChannel")[2].text == "Bye")

drive.drag(ground, player:getPosition())
assert(drive.find("countWindow"))
press("F2")
press("F3")
assert(count("talkInChannel") == 3 and count("talk") == 2, "who is asked for a count cannot heal himself")
drive.press("Escape")

bars.assignHotkey(drive.find("1.1"))
drive.press("Alt+C")
assert(drive.find("warning"):getText():find("Hotkeys Manager"))
drive.press("Enter")

drive.logOut()
drive.enterGame("Mira")
assert(not manager.isHotkeyUsedByManager("F2") and slotKey("1.2") == "F2", "one character's key takes another's")
drive.logOut()
drive.enterGame("Rowan")
assert(manager.isHotkeyUsedByManager("F2") and not manager.isHotkeyUsedByManager("Alt+C"))
assert(slotKey("1.1") == "Alt+C" and slotKey("1.3") == "F3")
