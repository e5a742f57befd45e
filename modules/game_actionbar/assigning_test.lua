-- Bars are switched on, scrolled and locked; slots are filled by menu and mouse, get keys, and are there again.
drive.atVersions(860, 1525)
local player = drive.enterGame("Sorrel")
local world, setOption, bars = drive.world(), modules.client_options.setOption, modules.game_actionbar
world:keepPeace()
local function cache(id) return drive.find(id).cache end
local function menu(id, entry)
  drive.click(id, "right")
  drive.choose(entry)
end
local function tells(id, part)
  drive.move("gameMapPanel")
  drive.move(id)
  local tip = drive.find(id):getTooltip():gsub("\n +", "\n")
  assert(tip:find(part, 1, true), tip)
end
local function said() return drive.requests("talkInChannel") end

if drive.restarted then
  assert(Keybind.currentPreset == "Hunt" and cache("2.1").param == 'exura sio "Mira"' and cache("2.1").hotkey == "F1")
  assert(drive.find("4.1"):isVisible() and drive.find("leftLock"):isOn() and not drive.find("7.1"):isVisible())
  Keybind.removePreset("Hunt")
  assert(cache("2.1").actionType == 0 and cache("1.1").hotkey == "F1", "the bars did not follow to the next preset")
  return
end

assert(Keybind.copyPreset("Druid", "Copy") and Keybind.selectPreset("Copy") and Keybind.renamePreset("Copy", "Hunt"))
modules.client_options.openOptionsCategory("Interface", "Action Bars")
for _, box in ipairs {"actionBarShowBottom2", "allActionBar46", "actionBarShowLeft1"} do drive.click(box) end
drive.press("Escape")
setOption("actionBarShowRight1", true)
assert(drive.find("4.1"):isVisible() and not drive.find("7.1"):isVisible(), "the right side is off")
assert(drive.find("bottomLock"):getHeight() == 70 and drive.find("gameLeftActionPanel"):getWidth() == 37)

local bar = drive.find("actionbar.2")
local room = bar.lastVisibleIndex
for _, step in ipairs {{"prev", 1}, {"next", 2}, {"last", 51 - room}, {"next", 51 - room}, {"prev", 50 - room}, {"first", 1}} do
  drive.click(bar:descendantById(step[1]))
  assert(bar.firstVisibleIndex == step[2] and drive.find("2." .. step[2]):getX() == drive.find("1.1"):getX(), step[1])
  assert(bar:descendantById("first"):isOn() == (step[2] > 1))
end
setOption("showRightExtraPanel", true)
drive.pause()
assert(bar.lastVisibleIndex < room, "a narrower bar shows as many slots")

-- Every kind of content
menu("2.9", "Assign Spell")
drive.write("exura")
drive.press("Enter")
drive.equal(cache("2.9").param, "exura")
menu("2.9", "Edit Spell")
drive.write("exura vitaa")
drive.press("Enter")
assert(drive.find("searchText"), "a spell that was not found is assigned")
drive.press("Escape")
drive.equal(cache("2.9").param, "exura")
menu("2.9", "Assign Text")
drive.write("thanks")
drive.press("Enter")
drive.equal(cache("2.9").param, "thanks")
menu("2.1", "Assign Spell")
drive.write("heavy b")
assert(not drive.findText("Heavy Blow\nexori ico"), "a knight's spell is listed")
drive.click("dev")
assert(drive.findText("Heavy Blow\nexori ico"))
drive.find("searchText"):setText("mend fr")
drive.clickText("Mend Friend\nexura sio")
drive.click("paramText")
drive.write('"Mira')
drive.press("Enter")
tells("2.1", 'Cast Mend Friend\nFormula:  exura sio "Mira"\nCooldown:  1s\nMana:  110')

menu("2.2", "Assign Text")
assert(not drive.find("buttonOk"):isEnabled())
drive.write("Good hunting to you all")
drive.click("tick")
drive.click("buttonOk")
assert(drive.find("2.2").item.text:getText() == "Good hunti...", "a word is broken")
drive.click("2.2")
assert(said()[1].text == "Good hunting to you all")

-- Its letters are wider at another scale.
bars.ApiJson.createOrUpdateText("2", "8", "abcdefghijklmnopq", false)
drive.equal(drive.find("2.8").item.text:getText(), "abcdef...")
g_window.resize({width = 2040, height = 1288})
setOption("hudScale", 2)
drive.pause(300)
drive.equal(drive.find("2.8").item.text:getText(), "abcde...")
setOption("hudScale", 0)
g_window.resize({width = 1020, height = 644})
drive.pause(300)

local ground = player:getPosition()
ground.x = ground.x + 1
menu("2.3", "Assign Object")
drive.click(ground)
assert(drive.findText("Invalid object") and not drive.find("assignObjectWindow"))
world:place(ground, {id = 268, count = 2})
drive.pause(50)
menu("2.3", "Assign Object")
drive.click(ground)
drive.click("SelectUseTarget")
drive.click("buttonOk")
tells("2.3", "Use mana potion with Crosshair\nAmount:  5")

menu("2.4", "Assign Passive Ability")
drive.press("Enter")
tells("2.4", "Passive Ability:  Gift of Life")
bars.ApiJson.createOrUpdatePassive("2", "4", 9)
assert(cache("2.4").isPassive and not bars.ApiJson.getMapping("no bar", 4), "a script's mistake changes a slot")
menu("2.5", "Assign Action")
drive.choose("Toggle WASD chat mode")

drive.drag(ground, "2.6")
drive.press("Enter")
g_session.use(player:getInventoryItem(InventorySlotBack))
drive.pause(50)
drive.drag(drive.find("container0").contentsPanel.item2, "2.7")
drive.press("Enter")
assert(cache("2.6").itemId == 268 and cache("2.7").itemId == 266 and #drive.requests("move") == 0)

-- Of two vials, the slot uses the one with its fluid.
local BACKPACK, VIAL, WATER, MANA = 2854, 2874, 1, 7
world:give(player:getName(), {id = BACKPACK, contents = {{id = VIAL, count = WATER}, {id = VIAL, count = MANA}}},
           InventorySlotBack)
drive.pause(50)
drive.click(drive.find("inventoryWindow").onPanel.backpack.item, "Ctrl")
drive.pause(50)
drive.drag(drive.find("container0").contentsPanel.item1, "2.8")
drive.click("UseOnYourself")
drive.press("Enter")
drive.click("2.8")
drive.equal(drive.requests("useWith")[1].subType, MANA)

-- Keys
local function offer(id, key, warning)
  bars.assignHotkey(drive.find(id))
  drive.press(key)
  local shown = drive.find("warning")
  assert(warning and shown:getText():find(warning) or not warning and not shown:isVisible(), shown:getText())
  return drive.find("buttonOk"):isEnabled()
end
assert(not offer("2.1", "Ctrl+K", "cannot be") and not offer("2.1", "NHome", "cannot be"))
assert(offer("2.1", "F1", "in Action Bar") and #drive.requests("talk") == 0, "the key fired in its dialog")
drive.press("Enter")
assert(cache("2.1").hotkey == "F1" and not cache("1.1").hotkey)
assert(offer("2.5", "Ctrl+F5"))
drive.click("buttonOk")
assert(drive.find("2.5").hotkeyLabel:getText() == "CF5")
drive.press("Ctrl+F5")
assert(not modules.game_console.isChatEnabled() and cache("1.1").hotkey == "1" and cache("2.1").hotkey == "F1")
drive.press("F1")
assert(#drive.requests("talk") == 1, "the function keys end with the chat")

assert(offer("2.2", "S", "moves the character"))
drive.press("Enter")
drive.press("S")
assert(#said() == 2 and #drive.requests("walk") == 0, "the key did two things")
menu("2.2", "Edit Hotkey")
drive.click("buttonClear")
drive.press("S")
assert(#said() == 2 and #drive.requests("walk") == 1, "the key does not walk again")
drive.click("2.5")

-- Moving, and the lock
drive.drag("2.1", "2.2")
assert(cache("2.2").isSpell and cache("2.1").param == "Good hunting to you all" and cache("2.1").hotkey == "F1")
drive.drag("2.2", "2.1")
drive.drag("2.2", "4.1")
assert(cache("2.2").actionType == 0 and cache("4.1").sendAutomatic)
drive.click("leftLock")
drive.drag("4.1", "2.2")
drive.drag("2.1", "4.1")
assert(cache("2.2").actionType == 0 and cache("2.1").isSpell)
for _, entry in ipairs {"Assign Multi-Action", "Clear Action"} do
  menu("4.1", entry)
  assert(drive.findText("Action bar is locked") and cache("4.1").sendAutomatic, entry)
  drive.press("Enter")
end
drive.restart()
