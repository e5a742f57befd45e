-- Actions and hotkeys that a script makes follow the preset and the chat mode.

local heard = ""
local function expect(combo, wanted)
  heard = ""
  drive.press(combo)
  if heard ~= wanted then error(combo .. " gave: " .. heard, 2) end
end
local function say(word) return function() heard = heard .. word end end

drive.enterGame()
Keybind.setChatMode(CHAT_MODE.ON)
Keybind.new("Test", "Ring", {[CHAT_MODE.ON] = "ctrl+alt+1", [CHAT_MODE.OFF] = "Ctrl+Alt+2"}, "")
Keybind.bind("Test", "Ring", {{type = KEY_DOWN, callback = say("down")}, {type = KEY_PRESS, callback = say("!")}})
expect("Ctrl+Alt+1", "down!")
Keybind.setChatMode(CHAT_MODE.OFF)
expect("Ctrl+Alt+1", "")
expect("Ctrl+Alt+2", "down!")

assert(Keybind.setSecondaryActionKey("Test", "Ring", "Druid", "Ctrl+Alt+2", CHAT_MODE.OFF))
Keybind.setPrimaryActionKey("Test", "Ring", "Druid", "Ctrl+Alt+3", CHAT_MODE.OFF)
expect("Ctrl+Alt+3", "")
assert(Keybind.selectPreset("Druid") and Keybind.presets[Keybind.presetToIndex.Druid] == Keybind.currentPreset)
expect("Ctrl+Alt+3", "down!")
assert(Keybind.getKeybindKeys("Test", "Ring", nil, nil, true).primary == "Ctrl+Alt+2")
assert(Keybind.isKeyComboUsed("Ctrl+Alt+3") and not Keybind.isKeyComboUsed("Ctrl+Alt+3", "Test", "Ring"))

Keybind.delete("Test", "Ring")
expect("Ctrl+Alt+3", "")
assert(not Keybind.getAction("Test", "Ring") and not Keybind.isKeyComboUsed("Ctrl+Alt+3"))

Keybind.newHotkey(HOTKEY_ACTION.TEXT_AUTO, {text = "first"}, "Ctrl+Alt+4")
Keybind.newHotkey(HOTKEY_ACTION.TEXT_AUTO, {text = "second"})
Keybind.editHotkeyKeys(2, "alt+ctrl+5")
Keybind.removeHotkey(1)
assert(Keybind.getHotkeyKeys(1).primary == "Ctrl+Alt+5" and Keybind.getHotkeyKeys(1, "Knight").primary == "")
drive.press("Ctrl+Alt+4")
drive.press("Ctrl+Alt+5")
Keybind.hotkeyCallback(1)
drive.pause(20)
local said = drive.requests("talk")
assert(#said == 2 and said[1].text == "second" and said[2].text == "second")
assert(#Keybind.hotkeys[CHAT_MODE.OFF].Druid == 1)
