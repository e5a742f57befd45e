-- A script that has a stored password put into a field which it can read learns nothing.

local HOST = "login.example"
local login = modules.client_entergame
login.showServerList()
local list = modules.client_serverlist
list.setServerAccount(HOST, "rowan")
list.setServerPassword(HOST, "swordfish")
local stored, name = list.getServers()[HOST], drive.find("accountNameTextEdit")

login.setAccountName(stored.account)
assert(name:getText() == "rowan")
login.setAccountName(stored.password)
assert(name:getText() == "", name:getText())

g_settings.setNode("ServerList", {[HOST] = {account = stored.password}})
login.setDefaultServer(HOST, 7171, 860)
assert(name:getText() == "", name:getText())

local password = drive.find("accountPasswordTextEdit")
password:setPasswordMode(false)
login.setPassword(stored.password)
assert(password:getText() == "", password:getText())
