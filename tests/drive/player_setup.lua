-- What a player sets up for himself, for tests/evening.lua: how he does it, and what can be seen of it afterwards.

local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local FOUNTAIN, ROPE = {x = 1108, y = 1085, z = 7}, 3003

local function part(window, id) return drive.find(window):descendantById(id) or error("there is no " .. id) end
local function menu(what, entry)
  drive.click(what, "right")
  drive.choose(entry)
end
local function answer(text)
  drive.write(text)
  drive.press("Enter")
end
local function dragTo(id, point)
  local bar = part(id, "miniwindowTopBar"):getRect()
  drive.drag({x = bar.x + 30, y = bar.y + 8}, point)
end
local function inLeftColumn(y) return {x = drive.find("gameLeftPanel"):getX() + 40, y = y} end

-- `see` gives what is `wanted`, or without that whatever it gave at first. What `isOwn` belongs to one character.
local things = {
  {name = "options", wanted = "true false", make = function()
    windows.open("options-action-bars")
    drive.click("actionBarShowBottom2")
    windows.open("options-console")
    drive.click("showLevelsInConsole")
    windows.close("options-console")
  end, see = function()
    return tostring(drive.find("2.1"):isVisible()) .. " " .. tostring(modules.client_options.getOption("showLevelsInConsole"))
  end},

  -- Keys belong to the set that is named after the character's vocation.
  {name = "a key", isOwn = true, wanted = true, make = function()
    windows.open("options-general-hotkeys")
    drive.click(part("optionsWindow", "field"))
    drive.write("lag indicator")
    drive.pause(300)
    for _, row in ipairs(part("optionsWindow", "keybinds").viewport:getChildren()) do
      if row:isVisible() then drive.click(row.primary.edit) break end
    end
    drive.press("Ctrl+F7")
    drive.clickText("Ok")
    windows.close("options-general-hotkeys")
  end, see = function()
    local before = modules.client_options.getOption("showPing")
    drive.press("Ctrl+F7")
    local hasChanged = modules.client_options.getOption("showPing") ~= before
    drive.press("Ctrl+F7")
    return hasChanged
  end},

  {name = "an action bar's slot", isOwn = true, wanted = "Good hunting Ctrl+F5", make = function()
    menu("2.1", "Assign Text")
    answer("Good hunting")
    menu("2.1", "Assign Hotkey")
    drive.press("Ctrl+F5")
    drive.click(part("assignHotkeyWindow", "buttonOk"))
  end, see = function() return (drive.find("2.1").cache.param or "") .. " " .. (drive.find("2.1").cache.hotkey or "") end},

  {name = "a hotkey", isOwn = true, wanted = true, make = function()
    drive.press("Ctrl+K")
    drive.click("F2")
    answer("Hello")
  end, see = function() return modules.game_hotkeys.isHotkeyUsedByManager("F2") end},

  {name = "a channel", isOwn = true, wanted = true, make = function()
    drive.press("Ctrl+H")
    drive.waitFor(function() return modules.game_console.getTab("Help") end)
    drive.clickText("Local Chat")
  end, see = function() return modules.game_console.getTab("Help") ~= nil end},

  {name = "the ignore list", wanted = true, make = function()
    windows.open("ignore-list")
    answer("Joss")
    drive.click("buttonSave")
  end, see = function() return modules.game_console.isIgnored("Joss") and true end},

  {name = "a friend", isOwn = true, wanted = "owes me gold", make = function()
    drive.click("leftIncreaseSidePanels")
    windows.open("edit-friend")
    answer("owes me gold")
    dragTo("vipWindow", inLeftColumn(100))
  end, see = function()
    local row = drive.find("vipWindow") and drive.findText("Tam", "vipWindow")
    return row and row:getTooltip():match("owes me gold")
  end},

  {name = "a mark on the map", wanted = "Fountain", make = function()
    drive.find("minimap"):createFlagWindow(FOUNTAIN)
    answer("Fountain")
  end, see = function() return drive.find("minimap"):getFlag(FOUNTAIN).description end},

  {name = "the battle list", wanted = "Prey true", make = function()
    windows.open("battle-name")
    answer("Prey")
    drive.click(part("battleWindow", "hideNPCs"))
    dragTo("battleWindow", inLeftColumn(400))
  end, see = function()
    return part("battleWindow", "miniwindowTitle"):getText() .. " " .. tostring(part("battleWindow", "hideNPCs"):isChecked())
  end},

  {name = "the way he fights", isOwn = true, wanted = ChaseOpponent, make = function()
    drive.click(part("inventoryWindow", "followPosture"))
  end, see = function() return g_session.getChaseMode() end},

  {name = "an analyser's target", isOwn = true, wanted = 5000, make = function()
    windows.open("analyser-target")
    answer("5000")
    dragTo("lootAnalyser", {x = 400, y = 200})
    drive.click(part("lootAnalyser", "minimizeButton"))
    windows.close("analysers")
  end, see = function() return modules.game_analyser.LootAnalyser:getTarget() end},

  {name = "the loot list", from = 1332, isOwn = true, wanted = true, make = function() QuickLoot.addLootList(ROPE) end,
   see = function() return QuickLoot.lootExists(ROPE) end},

  {name = "an outfit", isOwn = true, wanted = true, make = function()
    local window = windows.open("outfit")
    drive.click(window.appearance.settings.preset)
    drive.click("presetNew")
    drive.click("presetRename")
    answer("Sunday")
    drive.click(window:descendantById("okButton"))
  end, see = function()
    local window = windows.open("outfit")
    drive.click(window.appearance.settings.preset)
    local isThere = drive.findText("Sunday", window) ~= nil
    windows.close("outfit")
    return isThere
  end},

  {name = "the bot", isOwn = true, make = function()
    sets.start(drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8")
    modules.game_bot.botWindow:setHeight(400)
    windows.open("battle")
    drive.clickText("Tools", sets.part("botTabs"))
    drive.clickText("Exchange money", sets.part("botPanel"))
  end, see = function()
    local panel = modules.game_bot.contentsPanel
    if not panel or not panel.enableButton:isOn() then return "off" end
    drive.clickText("Tools", panel.botTabs)
    return panel.config:getText() .. " " .. tostring(drive.findText("Exchange money", panel.botPanel):isOn())
  end},

  {name = "the panels' order", wanted = true, make = function()
    local rect = drive.find("inventoryWindow"):getRect()
    drive.drag({x = rect.x + 60, y = rect.y + rect.height - 3}, {x = rect.x + 60, y = 20})
  end, see = function() return drive.find("gameMainRightPanel"):getChildren()[1]:getId() == "inventoryWindow" end},

  {name = "the windows' places", isOwn = true, make = function() end, see = function()
    local places = {}
    for _, window in ipairs(windows.list(function(row) return row.kind == "side" and row.name ~= "container" end)) do
      local widget = drive.find(window.id)
      if windows.isShown(widget) then
        places[#places + 1] = string.format("%s in %s at %d, %d, %d high", window.id, widget:getParent():getId(),
                                            widget:getX(), widget:getY(), widget:getHeight())
      end
    end
    return table.concat(places, "; ")
  end},
}

local setup = {}

local function each(visit)
  for _, thing in ipairs(things) do
    if drive.version >= (thing.from or 0) then visit(thing) end
  end
end

function setup.make() each(function(thing) thing.make() end) end

local first = {}

-- Fails unless all is as wanted, and as an earlier check has found it. Gives what it has found.
function setup.check(when, earlier)
  local found, faults = {}, {}
  each(function(thing)
    local now, wanted = thing.see(), thing.wanted or earlier and earlier[thing.name]
    found[thing.name] = now
    if wanted ~= nil and now ~= wanted then
      faults[#faults + 1] = string.format("%s %s: %s, and not %s", thing.name, when, tostring(now), tostring(wanted))
    end
  end)
  assert(#faults == 0, "\n" .. table.concat(faults, "\n"))
  first = found
  return found
end

-- Another character finds what is shared, and nothing of the first one's own.
function setup.checkOther()
  local faults = {}
  each(function(thing)
    if (thing.see() == first[thing.name]) == (thing.isOwn or false) then
      faults[#faults + 1] = thing.name .. (thing.isOwn and " is another character's too" or " is not shared")
    end
  end)
  assert(#faults == 0, "\n" .. table.concat(faults, "\n"))
end

return setup
