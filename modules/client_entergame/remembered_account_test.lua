-- The player's own account outlasts a refused login, also in the window, and scripts lead him back to the login window.
local world = drive.world()
local name = function() return drive.find("accountNameTextEdit") end

drive.openLogin()
if drive.restarted then return assert(name():getText() == "mine") end

drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
g_settings.set("autoReconnect", true)
CharacterList.showAgain()
CharacterList.hide(true)
drive.pause(5000)
assert(drive.find("enterGame"):isVisible() and not g_session.isOnline(), "the reconnection went on")

name():setText("mine")
drive.click("rememberEmailBox")
assert(g_settings.exists("account") and g_settings.get("account") ~= "mine")
for _, isOn in ipairs({true, false}) do
  drive.click("autoLoginBox")
  drive.equal(g_settings.getBoolean("autologin"), isOn)
end
for _ = 1, 2 do
  drive.press("Enter")
  assert(drive.waitFor(function() return drive.findText("Login Error") end))
  drive.press("Enter")
  assert(drive.waitFor("enterGame") and name():getText() == "mine")
end
drive.restart()
