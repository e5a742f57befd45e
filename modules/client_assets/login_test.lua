-- A player chooses a version whose data he lacks: he declines, cancels, meets a broken service, and plays at last.
local assets, world = modules.client_assets, drive.world()
if drive.restarted then
  assert(assets.isClientVersionInstalled("1520") and assets.getInstalledClientVersions()["1520"])
  return
end
local function sees(text) assert(drive.waitFor(function() return drive.findText(text) end, 60000), text) end
local function logIn()
  assert(drive.waitFor("enterGame"))
  drive.press("Enter")
  sees("Assets for client 15.20 are not installed.\nDownload them now?")
end

drive.openLogin()
assert(not assets.isEnabled() and not drive.find("clientComboBox"):isOption("1520"))
Services.clientAssets.enabled = true
assert(assets.isEnabled())
drive.distribute(g_files.read("/data/newest.qnml"))
modules.client_locales.selectFirstLocale("de")  -- builds the login window anew
drive.pause(100)
modules.client_locales.selectFirstLocale("en")
assert(drive.waitFor("enterGame"))
drive.find("clientComboBox"):setCurrentOption("1520")
drive.find("serverPortTextEdit"):setText(tostring(world:getWebPort()))
drive.find("accountNameTextEdit"):setText("practice")
drive.find("accountPasswordTextEdit"):setText("practice")

logIn()
drive.shot("assets-question.png")
drive.press("Escape")
sees("Assets are required for this client version.")
drive.press("Enter")

world:setConditions({web = {slow = "client-15.20.zip", delay = 600000}})
logIn()
drive.clickText("Download")
assert(drive.waitFor("assetDownloadBusyIndicator", 60000))
drive.shot("assets-busy.png")
drive.expectLog("[client_assets] Download cancelled.")
drive.press("Enter")
sees("Download cancelled.")
assert(not drive.find("assetDownloadWindow") and not assets.isClientVersionInstalled(1520))
drive.press("Enter")

-- All of the game's data has arrived when the last extra does not come: that is no install.
world:setConditions({web = {missing = "town.zip"}})
drive.expectLog("[client_assets] 404 Not Found")
logIn()
drive.press("Enter")
sees("404 Not Found")
assert(g_files.exists("/data/things/1520/catalog-content.json") and not assets.isClientVersionInstalled(1520))
drive.press("Enter")

world:setConditions({})
logIn()
drive.press("Enter")
assert(drive.waitFor("charactersWindow", 60000))
drive.press("Enter")
assert(drive.waitFor(function() return g_session.isOnline() end))
assert(g_session.getClientVersion() == 1520)
for _, path in ipairs({"/data/things/1520/.client-assets-complete", "/data/sounds/1520/1.wav", "/bin/about.txt", "/guides/town.txt"}) do
  assert(g_files.exists(path), path)
end
drive.restart()
