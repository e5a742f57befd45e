-- What a new player meets first: the choice of a language, the bar at the top, and the picture behind it all.

-- At both scales that pictures are made for, and in a large window.
local function see(name)
  for _, view in ipairs {{'', 1, {width = 1020, height = 644}}, {'-large', 1, {width = 1680, height = 900}},
                         {'-fine', 2, {width = 2040, height = 1288}}} do
    g_window.resize(view[3])
    g_window.scale = view[2]
    drive.pause(100)
    drive.shot(name .. view[1] .. '.png')
  end
  g_window.scale = 1
  g_window.resize({width = 1020, height = 644})
  drive.pause(50)
end

assert(drive.waitFor('localesPanel'))
drive.pause(1600)  -- the version fades in
see('language')
drive.click('de')
assert(drive.waitFor(function() return tr('Cancel') == 'Abbrechen' end))
assert(not drive.find('localesPanel'))

local topMenu, options = modules.client_topmenu, modules.client_options
local clicks = 0
for _, icon in ipairs {'button_options', 'button_mute_up'} do
  topMenu.addTopRightToggleButton(icon, 'Does ' .. icon, '/images/topbuttons/' .. icon, function() clicks = clicks + 1 end,
                                  true)
end
topMenu.addTopRightRegularButton('account', 'Manage Account', nil, function() end)
topMenu.setPlayersOnline('1289')
topMenu.setDiscordStreams('12')
topMenu.setYoutubeStreams('3')
topMenu.setYoutubeViewers('47')
options.setOption('showFps', true)
assert(drive.waitFor('fpsLabel'))
drive.pause(1100)
drive.click('button_mute_up', 'right')
drive.click('button_mute_up', 'middle')
assert(clicks == 1)
drive.move('button_options')
drive.pause(700)
see('topmenu')

drive.press('Ctrl+Shift+T')
assert(not drive.find('topMenu'):isVisible())
drive.press('Ctrl+Shift+T')
assert(drive.find('topMenu'):isVisible())
