-- A copy of the client starts against an update service, again and again.
local world = drive.world()
local round = drive.restarted or 0
local function again() drive.restart(round + 1, {"--copy"}) end
local function trust(key)
  drive.distribute("services:\n  updater: http://127.0.0.1:7172/updates\nkeys:\n  updater: " .. key)
end
local function hasStarted() return g_application.hasStarted() and modules.client_entergame end
local function logged(text)
  for _, line in ipairs(drive.log()) do
    if line:find(text, 1, true) then return true end
  end
end
local function failsWith(beginning)
  assert(drive.waitFor(function() return drive.findText("Updater Error") end, 60000), "no error: " .. beginning)
  local text = drive.findText("Updater Error"):getParent():descendantById("content"):getText()
  assert(text:sub(1, #beginning) == beginning, text)
  drive.clickText("Ok")
  assert(drive.waitFor(hasStarted) and not drive.find("updaterWindow"))
end
local picture = "/images/ui/window.png"

if round == 0 then
  assert(hasStarted() and not Services.updater and #world:webRequests() == 0)
  assert(Services.clientAssets.enabled == false and Servers_init["127.0.0.1"].port == 7171)
  trust(world:updateKey())
  world:publishFile(picture, g_files.read("/images/ui/progress.png"))
  again()
elseif round == 1 then
  -- The address is changed while it waits, also when the service then fails, and the picture arrives.
  world:setConditions({web = {slow = "/updates", delay = 2000, missing = "/updates"}})
  assert(drive.waitFor("updaterWindow") and not hasStarted())
  drive.pause(300)
  drive.shot("updater.png")
  drive.click("changeUrlButton")
  drive.shot("updater-address.png")
  drive.pause(3000)
  assert(drive.find("urlInput"), "the dialog has closed while the player types")
  local address = drive.find("urlInput"):getText()
  drive.find("urlInput"):setText("http:///nowhere")
  drive.click("okButton")
  world:setConditions({})
  drive.find("urlInput"):setText(" " .. address .. "?again ")
  drive.click("okButton")
  assert(drive.waitFor(hasStarted, 60000) and Services.updater == address .. "?again")
  assert(g_files.read(picture) == g_files.read("/images/ui/progress.png"))
  drive.openLogin()
  world:publishFile("/data/things/860/notes", "new")
  trust("A" .. ("B"):rep(41) .. "A=")
  again()
elseif round == 2 then
  failsWith("The update is not signed")
  trust("")
  Updater.check()
  failsWith("The update is not signed")
  assert(#world:webRequests() == 2)

  trust(world:updateKey())
  world:setConditions({web = {damaged = "notes"}})
  Updater.check()
  failsWith("Can't download file: /data/things/860/notes.\nError: Invalid checksum of: ")
  assert(#world:webRequests() == 2 + 1 + 6 and not g_files.exists("/data/things/860/notes"))

  drive.holdOpen()
  world:setConditions({})
  Updater.check()
  assert(drive.waitFor(function() return not drive.find("updaterWindow") end, 60000))
  assert(g_files.read("/data/things/860/notes") == "new" and not logged("restarts"))

  -- One file that cannot be put in place keeps all others out.
  g_files.write("/program", "old program")
  world:publishProgram("new program")
  world:publishFile("/data/things/860/notes", "newer")
  world:publishFile("/blocked/file", "new")
  g_files.makeFolder("/blocked/file")
  Updater.check()
  failsWith("The update cannot be installed")
  assert(g_files.read("/program") == "old program" and g_files.read("/data/things/860/notes") == "new")

  -- What hides a file of the client is replaced itself, or the update would come at every start.
  g_files.removeFolder("/blocked/file")
  g_files.write("/blocked/file", "old")
  Updater.check()
  assert(drive.waitFor(function() return logged("The client restarts") end, 60000))
  assert(g_files.read("/program") == "new program" and g_files.read("/blocked/file") == "new")
  again()
elseif round == 3 then
  assert(drive.waitFor(hasStarted, 60000) and #world:webRequests() == 1)
  again()
else
  -- Whatever logs an error ends the update.
  world:setConditions({web = {slow = "/updates", delay = 600000}})
  drive.expectLog("Something broke")
  perror("Something broke")
  failsWith("Something broke")
end
