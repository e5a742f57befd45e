-- A new player makes an account and plays its character.
local version = drive.atVersions(860, 1525)
if not drive.restarted then drive.restartWithServices() end
local world = drive.world()
drive.openLogin()
EnterGame.setDefaultServer("127.0.0.1", version == 860 and world:getPort() or world:getWebPort(), version)
EnterGame.setHttpLogin(true)

local function isMet(panel) return drive.find(panel):descendantById("icons"):isEnabled() end
local function awaitText(text) assert(drive.waitFor(function() return drive.findText(text) end), text) end
local function awaitMark(panel) assert(drive.waitFor(function() return isMet(panel) end), panel) end
local function fill(id, text)
  drive.click(id)
  drive.find(id):setText("")
  drive.write(text)
end
local function requests()
  local count = 0
  for _, path in ipairs(world:webRequests()) do count = count + (path == "/create-account" and 1 or 0) end
  return count
end

-- Without the service, the login window comes back.
world:setConditions({web = {missing = "/create-account"}})
drive.expectLog("[Webscraping - getaccountcreationstatus]")
drive.click("btnCreateNewAccount")
drive.clickText("Ok")
world:setConditions({web = {noisy = "/create-account"}})
drive.click("btnCreateNewAccount")
assert(drive.waitFor("createAccountWindow"))
drive.press("Ctrl+G")
assert(not drive.find("enterGame"):isVisible())

local before = requests()
drive.write("ann@nowhere")
awaitText("This is not an e-mail address.")
assert(requests() - before <= 2, "every key was checked")
fill("textEditCharacter", "R\246w4an")
assert(drive.find("textEditCharacter"):getText() == "Rowan")
awaitText("This name is taken.")
fill("textEditPassword", "weak")
awaitMark("HasLowerCase")
assert(not isMet("HasNumber") and not isMet("panelPassword"))
drive.shot("wizard-faults.png")
drive.press("Tab")
assert(drive.find("passwordRequirements"):isVisible(), "nothing says what the password lacks")
drive.press("Shift+Tab")
drive.press("End")
drive.write("NoLonger7")
awaitMark("panelPassword")
drive.press("Tab")
assert(not drive.find("passwordRequirements"):isVisible())
drive.write("weakNoLonger")
awaitText("The two passwords do not match!")
drive.write("7")
fill("textEditEmail", "ann@example")
drive.click("buttonSuggestName")
drive.click("Female")
drive.click("checkboxPrivacy")
drive.write(".org")
for _, panel in ipairs({"panelEmail", "panelPassword", "panelRepeatPassword", "panelCharacterName"}) do awaitMark(panel) end
local start, name = drive.find("buttonStartPlaying"), drive.find("textEditCharacter"):getText()
assert(start:isEnabled())
fill("textEditRepeatPassword", "")
assert(not start:isEnabled(), "an empty repetition matches")
drive.write("weakNoLonger7")

assert(drive.find("worldLabel"):getText() == "Practice (Europe)")
drive.click("buttonChangeWorld")
drive.click("comboBoxPvp")
drive.choose("Optional PvP")
assert(not drive.find("Practice"):isVisible())
drive.click("Marshlight")
assert(drive.findText("initially protected") and drive.findText("Nov. 2023"))
drive.shot("wizard-worlds.png")
drive.click("buttonOkChangeWorld")
assert(drive.find("worldLabel"):getText() == "Marshlight (South America)")
drive.shot("wizard.png")

-- What the service refuses can be tried again.
world:setConditions({web = {missing = "/create-account"}})
drive.expectLog("[Webscraping - createaccountandcharacter]")
drive.click(start)
awaitText("Accounts cannot be created at the moment. Please try again later.")
drive.press("Enter")
assert(drive.find("createAccountWindow"):isVisible() and start:isEnabled() and not drive.find("enterGame"):isVisible())

world:setConditions({web = {slow = "/create-account", delay = 100}})
drive.doubleClick(start)
drive.press("Escape")  -- the account is on its way
assert(drive.waitFor("charactersWindow") and not drive.find("createAccountWindow"))
assert(drive.find("characters"):getChildren()[1].worldName == "Marshlight")
drive.press("Enter")
assert(drive.waitFor(function() return g_session.isOnline() end))
local player = g_session.getLocalPlayer()
assert(player:getName() == name and player:getOutfit().type == 136)
