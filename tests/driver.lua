-- The driver's own promises, which the tests of modules lean on: time that runs forward for client and world, a second
-- player, and a restart that finds client and world as they were left.
local version = drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
assert(g_session.getClientVersion() == version)

if not drive.restarted then
  assert(not g_settings.getBoolean("was-here"), "each version begins anew")
  g_settings.set("was-here", true)

  local mira = drive.join("Mira")
  local began, ticks = os.time(), 0
  cycleEvent(function() ticks = ticks + 1 end, 60 * 1000)
  drive.pause(3600 * 1000)
  assert(ticks == 60 and math.abs(os.time() - began - 3600) <= 1)
  assert(g_session.isOnline(), "the connection does not outlast an hour")

  mira.send("talk", {text = "Still here"})
  assert(mira.heard("onTalk")[1].text == "Still here")
  mira.leave()

  local goal = player:getPosition()
  goal.y = goal.y + 2
  drive.click(goal)
  assert(drive.waitFor(function() return player:getPosition().y == goal.y end), "a click on a square leads elsewhere")

  local menu, chosen = g_widgets.createWidget("PopupMenu"), nil
  for i = 1, 80 do menu:addOption("Entry " .. i, function() chosen = i end) end
  menu:display({x = 300, y = 100})
  drive.choose("Entry 70")
  assert(chosen == 70)

  drive.logOut()
  drive.restart({y = goal.y, time = os.time()})
end

assert(g_settings.getBoolean("was-here"))
assert(player:getPosition().y == drive.restarted.y)
assert(os.time() >= drive.restarted.time, "the clock goes back")
