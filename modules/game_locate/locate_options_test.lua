-- Who may locate a character is kept for him alone.
local locate = modules.game_locate
local function sent() return table.remove(drive.requests("sendLocateOptions")) end
drive.enterGame("Rowan", 1525)
drive.click("exivaOption")
assert(not drive.find("allVipCheckBox"):isEnabled())
drive.click("allowOnlyCheckBox")
drive.find("charWhiteListTextEdit"):setText("Mira\n\nTam") -- which ticks the box above it
drive.clickText("Apply")
drive.shot("locate-options.png")
assert(not sent().allowAll and sent().allowCharacterWhiteList and #sent().characterWhiteList == 2)

drive.find("charWhiteListTextEdit"):setText("Mira")
drive.find("guildWhiteListTextEdit"):setText(("Guild\n"):rep(201))
drive.clickText("Ok", drive.find("locateWindow"))
assert(drive.findText("Guild whitelist exceeds the maximum allowed 200 lines."))
drive.press("Enter")
drive.find("guildWhiteListTextEdit"):setText(("Guild\n"):rep(200))
drive.clickText("Ok", drive.find("locateWindow"))
assert(sent().removeCharacter[1] == "Tam" and not drive.find("locateWindow"))

for _, case in ipairs({{"Mira", ""}, {"Rowan", "Mira"}}) do
  drive.logOut()
  drive.enterGame(case[1])
  locate.toggle()
  assert(drive.find("charWhiteListTextEdit"):getText() == case[2])
end
