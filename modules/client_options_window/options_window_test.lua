-- The options window in a player's hands: its pages, its buttons and keys, pages of scripts, and what a restart keeps.

drive.atVersions(860, 1525)
local options = modules.client_options
local get = options.getOption
local function isOpen() return drive.find('optionsWindow'):isVisible() end
local function open(...)
  for _, title in ipairs {...} do drive.clickText(title, drive.find('optionsTabBar')) end
end
local function pick(box, text)
  drive.click(box)
  drive.choose(text)
end
local function toolbarHas(id) return modules.game_mainpanel.getButton(id):isVisible() end

if drive.restarted then
  drive.openLogin()
  assert(get('soundMaster') == 1 and get('mouseControlMode') == 2 and get('actionBarShowLeft2'))
  drive.click('audioButton')
  assert(get('soundMaster') == 40)
  options.openOptionsCategory('Interface', 'Console')
  assert(not drive.find('showLevelsInConsole'):isChecked())
  return
end

drive.openLogin()
assert(not drive.find('optionsWindow'), 'it is made when it is first opened')
drive.click('optionsButton')
assert(isOpen() and drive.find('optionsButton'):isOn())
pick('mouseControlMode', 'Classic Controls')
assert(get('classicControl') and drive.find('lootControlMode'):isVisible())
pick('mouseControlMode', 'Left Smart-Click')
assert(get('smartLeftClick') and not drive.find('lootControlMode'):isVisible())
drive.click(drive.find('walkTurnDelay').valueBar.incrementButton)
assert(get('walkTurnDelay') > 100)

open('Interface')
drive.click('nativeCursor')
assert(not drive.find('showAnimatedCursor'):isChecked())
g_window.resize({width = 2560, height = 1440})
open('HUD')
local width = rootWidget:getWidth()
drive.click(drive.find('hudScale').valueBar.incrementButton)
drive.pause(300)
assert(rootWidget:getWidth() < width, 'the first step changes nothing')
drive.click(drive.find('hudScale').valueBar.decrementButton)
drive.pause(300)
drive.equal(get('hudScale'), 0)
local knob = drive.pointOf(drive.find('hudScale').valueBar.sliderButton)
drive.holdMouse(knob, true)
for x = knob.x + 60, knob.x + 62 do
  drive.move({x = x, y = knob.y})
  drive.pause(300)
end
drive.holdMouse({x = knob.x + 62, y = knob.y}, false)
drive.pause(300)
assert(get('hudScale') == 2 and rootWidget:getWidth() < width, 'the slider has slipped under the mouse')
-- As far as there is room
for _ = 1, 4 do drive.click(drive.find('hudScale').valueBar.incrementButton) end
drive.pause(300)
drive.equal(get('hudScale'), 4)
drive.equal(drive.find('hudScale'):getText(), 'HUD Scale: ' .. g_window.scale .. 'x')
g_window.resize({width = 1020, height = 644})
drive.pause(300)
drive.equal(drive.find('hudScale'):getText(), 'HUD Scale: 1x')
assert(not drive.find('hudScale').valueBar:isVisible())
options.setOption('hudScale', 0)
open('Chat')
drive.click('showLevelsInConsole')
open('Action Bars')
drive.click('actionBarShowLeft2')
assert(not get('actionBarShowLeft2'), 'its side is off')
drive.click('allActionBar46')
drive.click('actionBarShowLeft2')

options.setOption('soundDevice', 'USB Headset')
open('Sound')
assert(drive.waitFor(function() return drive.find('soundDevice'):getText() == 'USB Headset (missing)' end))
drive.shot('missing-device.png')
pick('soundDevice', '(auto-select)')
drive.equal(get('soundDevice'), '(auto-select)')
open('Battle Sounds')
drive.click('battleSoundOwnBattlesubChannelsSpells')
options.setOption('soundMaster', 40)
options.toggleMute()
assert(options.panels.battleSoundsPanel.info:isVisible() and not drive.find('battleSoundCreature'):isEnabled())
options.toggleMute()
assert(drive.find('battleSoundCreature'):isEnabled() and not drive.find('panelOwnBattleSubChannels'):isEnabled())
options.toggleMute()
drive.press('Escape')
assert(not isOpen() and not drive.find('optionsButton'):isOn())

-- A page of a script
local page, opened = g_widgets.createWidget('OptionsPage', options.getPanel()), 0
options.addButton('Misc.', 'Mine', page, function() opened = opened + 1 end)
assert(not page:isVisible())
assert(options.openOptionsCategory('Misc.', 'Mine') and page:isVisible() and opened == 1)
options.removeButton('Misc.', 'Mine')
assert(page:isVisible() and not drive.findText('Mine') and not options.panels[options.getPanelName(page)])
options.createCategory('Extras', '/images/icons/icon_misc', page, {{title = 'More', panel = 'miscHelp'}})
open('Extras', 'More')
assert(options.panels.miscHelp:isVisible() and not page:isVisible())
options.removeCategory('Extras')
assert(not options.openOptionsCategory('Extras'))
drive.clickText('Close')

-- In the game
drive.enterGame('Rowan')
for _, name in ipairs {'frags', 'prey'} do
  modules.game_mainpanel.addToggleButton(name, 'Our ' .. name, '/images/options/button_' .. name, function() end)
end
drive.pause(100)
for _, wanted in ipairs {{false, true}, {false, false}, {true, false}, {true, true}} do
  drive.press('Ctrl+N')
  assert(get('displayNames') == wanted[1] and get('displayHealth') == wanted[2] and get('displayMana') == wanted[2])
end

if drive.version == 1525 then
  drive.click('controButtons')
else
  drive.click('optionsMainButton')
  open('Interface', 'Control Buttons')
end
local window = drive.find('optionsWindow')
for _ = 1, 30 do drive.wheel('panelDisplayedButtons', 'down') end
drive.clickText('Our prey', window)
local place
for i, button in ipairs(modules.game_mainpanel.getDisplayedButtons()) do place = button.id == 'prey' and i or place end
drive.click('moveButtonUp')
assert(modules.game_mainpanel.getDisplayedButtons()[place - 1].id == 'prey')
drive.click('moveToAvailable')
assert(not toolbarHas('prey'))
drive.clickText('Our prey', drive.find('panelAvailableButtons'))
drive.click('moveToDisplayed')
assert(toolbarHas('prey'))
drive.logOut()
assert(isOpen(), 'it outlives the game')
drive.restart()
