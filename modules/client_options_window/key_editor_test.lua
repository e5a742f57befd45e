-- The key editor: giving, refusing and clearing keys, and the presets.

local options = modules.client_options
local function openEditor() options.openOptionsCategory('Controls', 'General Hotkeys') end
local function part(id) return drive.find('optionsWindow'):descendantById(id) end
local function preset() return part('list'):getText() end
local function search(text)
  drive.click(part('clear'))
  drive.click(part('field'))
  drive.write(text)
end
local function row()
  for _, each in ipairs(part('keybinds').viewport:getChildren()) do
    if each:isVisible() then return each end
  end
end
local function choose(name)
  drive.click(part('list'))
  drive.choose(name)
end
local function answer(button, name)
  drive.click(part(button))
  assert(not drive.find('optionsWindow'):isVisible())
  if name then drive.write(name) end
  drive.press('Enter')
  assert(drive.find('optionsWindow'):isVisible())
end

drive.openLogin()
openEditor()
if drive.restarted then
  search('lag')
  assert(preset() == 'Mira' and row().primary:getText() == 'Ctrl+F7')
  drive.click(part('reset'))
  drive.press('Escape')
  assert(row().primary:getText() == 'Ctrl+F7', 'nobody was asked')
  answer('reset')
  assert(row().primary:getText() == '')
  -- Before the login nobody knows whose preset this is.
  choose('Knights')
  choose('Mira')
  options.hide()
  drive.press('Enter')
  drive.waitFor('charactersWindow')
  drive.wheel('characters', 'down')
  drive.doubleClick(drive.findText('Aldric', 'charactersWindow'))
  assert(drive.waitFor(function() return g_session.isOnline() end))
  openEditor()
  assert(preset() == 'Druid', 'he plays with her keys')
  return
end

search('no such action')
assert(not row())
search('LAG')
drive.click(row().secondary.edit)
for _, taken in ipairs {'Up', 'Ctrl+N'} do
  drive.press(taken)
  assert(drive.find('used'):getText() ~= '' and not drive.find('used'):getParent().buttons.ok:isEnabled())
end
drive.press('F6')
assert(drive.find('used'):getText():find('Action Bar'), 'a slot loses its key without a word')
assert(options.getOption('displayNames'), 'a captured key does nothing else')
drive.press('Ctrl+F7')
drive.clickText('Ok')
assert(row().secondary:getText() == 'Ctrl+F7')
drive.click(row().primary.edit)
drive.press('Ctrl+F7')
drive.clickText('Ok')
assert(row().primary:getText() == 'Ctrl+F7' and row().secondary:getText() == '')
options.hide()
drive.press('Ctrl+F7')
assert(options.getOption('showFps') and options.getOption('showPing'))

openEditor()
drive.click(part('off'))
assert(part('field'):getText() == '')
search('ctrl+f7')
assert(not row(), 'the other chat mode has its own keys')
drive.click(part('on'))
search('lag')

answer('copy', 'Anna')
answer('rename', 'Mira')
assert(preset() == 'Mira' and row().primary:getText() == 'Ctrl+F7')
for _, refused in ipairs {'Knight', ' '} do
  drive.click(part('add'))
  drive.write(refused)
  drive.press('Enter')
  assert(not drive.find('optionsWindow'):isVisible(), 'it closes, and nothing has happened')
  assert((drive.findText('This name is already in use.') ~= nil) == (refused == 'Knight'))
  drive.press('Escape')
end
assert(preset() == 'Mira' and #part('list'):getOptions() == 6)
answer('add', 'Spare')
assert(preset() == 'Spare' and row().primary:getText() == '')
answer('remove')
assert(preset() == 'Druid' and #part('list'):getOptions() == 6)
search('fullscreen')
options.editKeybindPrimary(row().primary.edit)
drive.clickText('Clear', drive.find('keyCombo'):getParent())
assert(row().primary:getText() == '')
options.removePreset()
options.cancelPresetWindow()
assert(preset() == 'Druid')
search('lag')

local function enterWith(character, expected)
  options.hide()
  if g_session.isOnline() then drive.logOut() end
  drive.enterGame(character)
  openEditor()
  drive.equal(preset(), expected)
end

-- Each character has the preset with which he last played, also under its new name.
enterWith('Sorrel', 'Druid')
choose('Paladin')
enterWith('Tam', 'Tam')  -- he has no vocation
assert(drive.find('1.1').cache.hotkey == 'F1' and drive.find('1.1').cache.actionType == 0)
choose('Knight')
enterWith('Sorrel', 'Paladin')
choose('Knight')
answer('rename', 'Knights')
choose('Paladin')
enterWith('Tam', 'Knights')
choose('Paladin')
answer('remove')
choose('Knights')
enterWith('Sorrel', 'Knights')  -- hers is gone
-- Unless he chooses one before he enters.
options.hide()
drive.logOut()
openEditor()
choose('Monk')
enterWith('Sorrel', 'Monk')
choose('Knights')

-- A character brings her preset, and the one that was chosen before can be chosen again.
drive.click('autoSwitchPreset')
enterWith('Mira', 'Mira')
enterWith('Rowan', 'Knights')  -- and not with her keys
choose('Mira')
drive.restart()
