-- As `./play --newest` starts it: the login goes over HTTP, and the game is entered with the session's key.
if not drive.restarted then drive.restartWithServices() end
local world = drive.world()
drive.openLogin()
drive.find("serverPortTextEdit"):setText(tostring(world:getWebPort()))

local function confirm(text)
  assert(drive.waitFor(function() return drive.findText(text) end), text)
  drive.press("Enter")
end

local function logIn(account, password)
  assert(drive.waitFor("enterGame"))
  drive.find("accountNameTextEdit"):setText(account)
  drive.find("accountPasswordTextEdit"):setText(password)
  drive.press("Enter")
end

logIn("practice", "wrong")
confirm("The account name or the password is wrong.")
for id, wrong in pairs({serverHostTextEdit = "", serverPortTextEdit = "99999"}) do
  local right = drive.find(id):getText()
  drive.find(id):setText(wrong)
  logIn("practice", "practice")
  confirm("You must enter a valid server address and port.")
  drive.find(id):setText(right)
end

-- The answer to a cancelled login is not heard.
assert(drive.waitFor("boss"))
world:setConditions({web = {slow = "/", delay = 300}})
logIn("practice", "practice")
local cancelled = G.requestId
drive.hold("Escape", true)
drive.hold("Escape", false)
EnterGame.loginFailed(cancelled, "Too late", 3)
drive.pause(1000)
assert(drive.find("enterGame"):isVisible() and not drive.find("charactersWindow") and not drive.findText("Too late"))
world:setConditions({})

logIn("practice", "practice")
assert(drive.waitFor("charactersWindow"))
drive.shot("web-login-characters.png")
local function rowHeight() return drive.find("characters"):getChildren()[1]:getHeight() end
assert(rowHeight() == 64)
CharacterList.updateCharactersAppearances(false)
assert(rowHeight() == 29 and modules.client_options.getOption("showOutfitsOnList"))
CharacterList.create(G.characters, G.characterAccount)
CharacterList.show()
assert(rowHeight() == 64)
drive.press("Escape")

-- A second factor: no token, a wrong one, the right one.
logIn("guarded", "practice")
assert(drive.waitFor("tokenEdit"))
drive.press("Enter")
confirm("Token is required.")
drive.write("12345")
drive.shot("token.png")
drive.press("Enter")
confirm("The token you entered is incorrect.")
assert(drive.waitFor("tokenEdit"))
drive.write(world:token())
drive.press("Enter")
assert(drive.waitFor("charactersWindow"))
drive.press("Enter")
assert(drive.waitFor(function() return g_session.isOnline() end))
assert(g_session.getClientVersion() == 1525 and g_session.getLocalPlayer():getName() == "Keyholder")

-- "Auto reconnect" after a restart of the server, which knows no session any more: the client logs in again by itself.
local function logins()
  local count = 0
  for _, path in ipairs(world:webRequests()) do count = count + (path == "/" and 1 or 0) end
  return count
end
local function isOnline() return g_session.isOnline() end

g_settings.set("autoReconnect", true)
g_session.forceLogout()
assert(drive.waitFor("charactersWindow"))
drive.press("Escape")
logIn("practice", "practice")
assert(drive.waitFor("charactersWindow"))
drive.press("Enter")
assert(drive.waitFor(isOnline))
local name, before = g_session.getLocalPlayer():getName(), logins()
modules.client_locales.selectFirstLocale("de")  -- makes the login anew
drive.pause(3000)  -- a game that ends right after a logout is not entered again
local starting = "The server is starting."
world:setConditions({worldError = starting, loginError = starting})
world:drop(name)
drive.pause(60000)
assert(not isOnline() and logins() > before)
world:setConditions({})
assert(drive.waitFor(isOnline, 100000) and g_session.getLocalPlayer():getName() == name)

-- With a password that is wrong by now, it asks less and less often.
drive.pause(3000)
world:setConditions({worldError = "Your session has ended.", loginError = "The password has changed."})
world:drop(name)
drive.pause(1000000)
before = logins()
drive.pause(1000000)
assert(logins() - before < 5, logins() - before)
