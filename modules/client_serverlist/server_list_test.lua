-- Servers are added, chosen with their accounts and removed, and the next start knows of it.
if not drive.restarted then drive.restartWithServices() end
if drive.restarted ~= "again" then
  assert(drive.waitFor("localesPanel"), "he has not chosen a language at the first start, and is asked again")
  drive.press("Enter")
end
assert(drive.waitFor("serverPortTextEdit"))
assert(drive.restarted ~= "again" or drive.find("serverPortTextEdit"):getText() == "", "the port of the web is gone")
drive.openLogin()
assert(drive.waitFor("boss"))
local function text(id) return drive.find(id):getText() end
local function choose(host)
  drive.click("serverListButton")
  drive.doubleClick(host)
  assert(text("serverHostTextEdit") == host and not drive.find("serverListWindow"):isVisible())
end

if drive.restarted == "again" then
  choose("127.0.0.1")
  assert(text("accountNameTextEdit") == "old" and text("clientComboBox") == "860")
  assert(drive.find("example.org") and drive.find("http://localhost") and not drive.find("odd"))
  return
end

for host, account in pairs({["127.0.0.1"] = "old", localhost = "new"}) do
  choose(host)
  drive.find("accountNameTextEdit"):setText(account)
  drive.click("rememberEmailBox")
end
choose("127.0.0.1")
choose("localhost")
assert(text("accountNameTextEdit") == "new" and text("clientComboBox") == "1525")

drive.click("serverListButton")
AddServer.show()
for host, refusal in pairs({localhost = "Server already exists", [""] = "Required fields are missing"}) do
  drive.find("host"):setText(host)
  drive.press("Enter")
  assert(drive.findText(refusal), refusal)
  drive.press("Enter")
end
drive.find("host"):setText("")
drive.write("example.org")
drive.shot("add-server.png")
drive.press("Enter")
assert(drive.findText("example.org:7171") and not drive.find("addServerWindow"))

assert(ServerList.add("odd", "none", "neither"))
assert(select(2, ServerList.add("half")) == "Failed to load settings")
assert(ServerList.add("shown", 7171, 860, false, true) and drive.findText("shown:7171"))
assert(not ServerList.getServers().shown)
ServerList.setServerAccount("unlisted", "somebody")
ServerList.load()
assert(drive.findText("odd:none") and not drive.find("unlisted"))
drive.shot("server-list.png")
for _, case in ipairs({{"odd", "Escape", true}, {"odd", "Enter", false}, {"http://localhost", "Enter", false}}) do
  drive.click(drive.find(case[1]):descendantById("remove"))
  assert(drive.findText("Remove " .. case[1] .. "?"), case[1] .. case[2])
  drive.press(case[2])
  assert((drive.find(case[1]) ~= nil) == case[3])
end
drive.press("Escape")
choose("example.org")
drive.find("clientComboBox"):setCurrentOption("1525")
drive.find("serverPortTextEdit"):setText("")  -- that of the web
drive.find("accountNameTextEdit"):setText("web")
drive.click("rememberEmailBox")
drive.restartWithServices("again")
