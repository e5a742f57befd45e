-- Makes the client of a running game at 1525 write as many of its files as it can, each with something of the player's.

local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local GOLD, SWORD = 3031, 3264

local function useWindow(name, use)
  return function(number)
    local widget = windows.open(name)
    if use then use(widget, number) end
    windows.close(name)
  end
end

-- Each takes a number, and makes another change for the next one.
local changes = {
  function(number)
    Keybind.newHotkey(HOTKEY_ACTION.TEXT_AUTO, {text = "word " .. number}, "Ctrl+Alt+4")
    Keybind.setPrimaryActionKey("Windows", "Show/hide skills windows", Keybind.currentPreset, "Ctrl+Alt+" .. number % 3, CHAT_MODE.OFF)
  end,
  function(number)
    local slots = modules.game_actionbar.ApiJson
    slots.createOrUpdateText(1, 1, "word " .. number, true)
    slots.createOrUpdateAction(1, 2, "Equip", SWORD, 0)
  end,
  function(number)
    local analysers, isOn = modules.game_analyser, number % 2 == 0
    analysers.XPAnalyser:setGaugeVisible(isOn)
    analysers.LootAnalyser:setLootPerHourGauge(isOn)
    analysers.InputAnalyser:setDamageGraph(isOn)
    analysers.ImpactAnalyser:setDPSGauge(isOn)
    analysers.managerDropTracker(GOLD, true)
  end,
  function(number) modules.game_cyclopedia.Items.addToDropTracker(SWORD + number % 2) end,
  function(number) QuickLoot.addLootList(GOLD + number) end,
  function(number) ConditionsHUD.changeVisibilityInHud("condition_hungry", number % 2 == 0) end,
  function(number) drive.find("minimap"):addFlag({x = 1100 + number, y = 1090, z = 7}, 3, "A mark") end,
  function(number) ServerList.add("server" .. number .. ".test", 7171, 860) end,
  function(number)
    drive.send("onGameEditText", {id = 1, itemId = 2814, maxLength = 500, text = "", writer = "", time = ""})
    drive.pause()
    drive.find("textWindow").text:setText("word " .. number)
    modules.game_textwindow.destroyWindows()
  end,
}

-- These read or write a file only with their window.
local visits = {
  useWindow("hotkeys", function(_, number)
    modules.game_hotkeys.addKeyCombo("Ctrl+F5", {value = "word " .. number})
    modules.game_hotkeys.save()
  end),
  useWindow("quest-log", function()
    drive.click(drive.find("areaPanelQuestList").questList:getChildren()[1])
    drive.click("checkboxShowInQuestTracker")
  end),
  useWindow("outfit"),
  useWindow("wheel-presets"),
  useWindow("analyser-drop"),
  useWindow("cyclopedia-items"),
  useWindow("battle"),
  useWindow("terminal"),
  useWindow("options-general-hotkeys"),
}

return {changes = changes, visits = visits}
