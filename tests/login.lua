-- From the login window into the town: Enter for the practice account, Enter for its first character.
drive.openLogin()
drive.shots("login")
drive.click("rememberEmailBox")
drive.click("autoLoginBox")
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.shots("characters")

-- Whoever wants it is logged in as the client starts. His password is not to be read in the settings.
drive.press("Escape")
assert(drive.waitFor("enterGame"))
EnterGame.firstShow()
assert(drive.waitFor("charactersWindow"))
local kept = g_settings.getNode("ServerList")["127.0.0.1"]
assert(#kept.password > 20 and not kept.password:find("practice", 1, true))

drive.press("Enter")
assert(drive.waitFor(function() return g_session.isOnline() end))
assert(not drive.find("charactersWindow"):isVisible())
