-- The toolbar: its buttons, the player's arrangement of them, and their way into the top bar and back.

local toolbar, topMenu = modules.game_mainpanel, modules.client_topmenu
local ours, clicked = {}, nil
local function add(name, index, front)
  ours[name] = true
  return toolbar.addToggleButton(name, name:upper(), '/images/options/button_' .. name, function() clicked = name end,
                                 front, index)
end
-- Of the buttons that this test has added, those that are shown.
local function expect(wanted, panel)
  local names = {}
  for _, button in ipairs((panel or drive.find('mainoptionspanel').onPanel.options):getChildren()) do
    if ours[button:getId()] and button:isVisible() then table.insert(names, button:getId()) end
  end
  if table.concat(names, ' ') ~= wanted then error('the buttons are: ' .. table.concat(names, ' '), 2) end
end
local function enter()
  drive.enterGame()
  drive.pause(100)
end
local function leave()
  g_session.safeLogout()
  assert(drive.waitFor(function() return not g_session.isOnline() end))
end

drive.openLogin()
add('prey')
add('spells', 4)
local skills = add('skills', 1)
add('vip', 3)
assert(add('skills', 9, true) == skills and skills.index == 1)
enter()
expect('skills vip spells prey')
add('frags', 1000, true)
expect('frags skills vip spells prey')
drive.click('vip', 'right')
drive.click(skills, 'middle')
assert(clicked == 'vip')

-- It is as high as its buttons need, also when one goes.
local panel = drive.find('mainoptionspanel')
local height = panel:getHeight()
local more = {}
for k, name in ipairs {'battlelist', 'questlog', 'taskboard', 'proficiency', 'reward_wall'} do
  more[k] = topMenu.addRightGameToggleButton(name, name, '/images/options/button_' .. name, function() end)
end
assert(panel:getHeight() == height + 21)
skills:setOn(true)
drive.shots('toolbar')
for _, button in ipairs(more) do button:destroy() end
drive.pause(20)
assert(panel:getHeight() == height)

local asked
connect(toolbar, {onToggleShop = function() asked = 'shop' end, onToggleStore = function() asked = 'store' end})
drive.click('Store shop')
assert(asked == 'shop')

-- The player's arrangement
toolbar.initControlButtons()
toolbar.moveToAvailable('frags')
toolbar.moveToAvailable('skills')
toolbar.moveToDisplayed('skills')
for _ = 1, #toolbar.getDisplayedButtons() do toolbar.moveButtonUp('prey') end
expect('prey vip spells skills')
assert(toolbar.getAvailableButtons()[1].tooltip == 'FRAGS')

-- In the full view a button is still found, reused and configured.
modules.game_interface.setupViewMode(2)
drive.pause(20)
local bar = topMenu.getRightGameButtonsPanel()
assert(not panel:isVisible() and drive.find('Store shop'):getParent() == bar)
assert(add('skills') == skills and toolbar.getButton('skills') == skills)
add('questlog')
toolbar.initControlButtons()
toolbar.moveToAvailable('vip')
expect('prey spells skills questlog', bar)
local focused = rootWidget:getFocusedChild()
drive.click('spells')
assert(clicked == 'spells')
assert(rootWidget:getFocusedChild() == focused, 'the keys stay with the game')
drive.shots('toolbar-full-view')
g_window.scale = 8  -- one row is too short for them
drive.pause(100)
local first, last = toolbar.getButton('prey'), toolbar.getButton('questlog')
assert(first:getX() >= 0 and first:getY() < last:getY())
g_window.scale = 1
drive.pause(100)
leave()
enter()
expect('prey spells skills questlog')
assert(panel:getY() >= drive.find('minimapWindow'):getY() + drive.find('minimapWindow'):getHeight())

-- All of it is there again for a toolbar that starts anew.
drive.click(panel.onPanel.resizer)
assert(panel:getHeight() == panel.panelHeight and not skills:isVisible())
drive.shots('toolbar-shrunk')
modules.client_locales.selectFirstLocale('de')
drive.pause(100)
toolbar = modules.game_mainpanel
for _, name in ipairs {'skills', 'vip', 'frags', 'prey'} do add(name) end
local strip = drive.find('mainoptionspanel').offPanel
assert(drive.waitFor(function() return strip:isVisible() end))
drive.click(strip)
expect('prey skills')
toolbar.reset()
assert(#toolbar.getAvailableButtons() == 0 and toolbar.getButton('vip'):isVisible())

-- The buttons window adopts nothing unless it is in use.
local buttonsWindow = modules.game_buttons.buttonsWindow
modules.game_buttons.takeButton(toolbar.getButton('vip'))
assert(toolbar.getButton('vip') and not buttonsWindow:isVisible())
buttonsWindow.forceOpen = true
buttonsWindow:open()
modules.game_buttons.takeButtons {add('spells', 4), add('vip', 3)}
expect('vip spells', buttonsWindow.contentsPanel.buttons)
drive.shot('toolbar-buttons-window.png')

drive.click(drive.find('specials').logoutButton)
drive.press('Enter')
assert(drive.waitFor(function() return not g_session.isOnline() end))

-- What only newer games offer does not stay for an older one.
local function order()
  drive.pause(100)
  local names = {}
  for _, button in ipairs(toolbar.getDisplayedButtons()) do table.insert(names, button.id) end
  return table.concat(names, ' ')
end
drive.enterGame('Rowan', 1525)
assert(toolbar.getButton('controButtons'))
toolbar.initControlButtons()
local usual = order()
drive.logOut()
drive.enterGame('Rowan', 860)
assert(not toolbar.getButton('controButtons'))
drive.logOut()

-- What another client has changed arrives while the buttons are still being added.
g_settings.save()
g_files.write('/config.qnml', g_files.read('/config.qnml') .. 'other: 1\n')
drive.enterGame('Rowan', 1525)
assert(g_settings.exists('other'))
toolbar.initControlButtons()
assert(order() == usual, order() .. '\n' .. usual)

-- Its "Reset" counts here too, also when this one arranges its buttons next.
toolbar.moveToAvailable('preyButton')
g_settings.save()
local settings = g_files.read('/config.qnml')
local first, last = settings:find('control_buttons:\n.-\n%f[%S]')
g_files.write('/config.qnml', settings:sub(1, first - 1) .. settings:sub(last + 1))
toolbar.moveToAvailable('questLogButton')
assert(toolbar.getButton('preyButton'):isVisible() and not toolbar.getButton('questLogButton'):isVisible())
