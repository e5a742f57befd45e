-- A game master files a violation; anybody reports a bug.
drive.atVersions(860, 1525)
drive.enterGame("Warden")
local function refusal(text)
  drive.click(drive.find("ruleViolationWindow"):descendantById("okButton"))
  assert(drive.findText(text), text)
  drive.press("Enter")
end

drive.press("Ctrl+U")
refusal("You must select a reason.")
drive.clickText("2b) Spamming")
refusal("You must select an action.")
drive.clickText("Statement Report")
refusal("No statement has been selected.")
modules.game_ruleviolation.show("Tam", "buy gold")
refusal("You must enter a comment.")
drive.write("all day long")
drive.shot("rule-violation.png")
drive.click(drive.find("ruleViolationWindow"):descendantById("okButton"))
local filed = json.decode(drive.world():filedReports()).violation
assert(filed.target == "Tam" and filed.reason == 6 and filed.action == 6 and filed.comment == "all day long")

drive.press("Ctrl+U")
drive.logOut()
drive.enterGame("Rowan")
drive.press("Ctrl+U")
assert(not drive.find("ruleViolationWindow"), "the right outlived the session")

drive.press("Ctrl+Z")
drive.write("The well is dry.")
drive.shot("bug-report.png")
drive.clickText("Send")
assert(drive.findText("Bug report sent.") and drive.world():filedReports():find("The well is dry."))
