-- As `./play --newest` starts it: the login goes over HTTP, and the game is entered with the session's key.
if not drive.restarted then drive.restart(true, {"--distribution", "/data/newest.qnml"}) end
local world = drive.world()
drive.openLogin()
drive.find("serverPortTextEdit"):setText(tostring(world:getWebPort()))

drive.find("accountPasswordTextEdit"):setText("wrong")
drive.press("Enter")
assert(drive.waitFor(function() return drive.findText("The account name or the password is wrong.") end))
drive.press("Enter")
assert(drive.waitFor("enterGame"))
drive.find("accountPasswordTextEdit"):setText("practice")
drive.shot("web-login.png")

drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.shot("web-login-characters.png")
drive.press("Enter")
assert(drive.waitFor(function() return g_session.isOnline() end))
assert(g_session.getClientVersion() == 1525)
