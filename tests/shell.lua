-- What a new player meets first: a language, the bar at the top, and the picture behind it all.
local function see(name)
  for _, scale in ipairs {1, 2} do
    g_window.scale = scale
    drive.pause(100)
    drive.shot(name .. '@' .. scale .. 'x.png')
  end
  g_window.scale = 1
end

assert(drive.waitFor('localesPanel'))
drive.pause(1700)
see('chooser')
drive.click('de')
assert(drive.waitFor(function() return tr('Cancel') == 'Abbrechen' end))
assert(not drive.find('localesPanel'))
drive.pause(100)
see('shell')
