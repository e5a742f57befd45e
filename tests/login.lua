-- From the login window into the town: Enter for the practice account, Enter for its first character.
drive.openLogin()
drive.shots("login")
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.shots("characters")
drive.press("Enter")
assert(drive.waitFor(function() return g_session.isOnline() end))
assert(not drive.find("charactersWindow"):isVisible())
