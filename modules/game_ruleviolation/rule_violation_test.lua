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

-- Nobody is reported with another's words, not even with a part of them.
local function fill(id, text)
  drive.click(id)
  drive.press("Ctrl+A")
  drive.write(text)
end
for _, accuseMira in ipairs {function() fill("nameText", "Mira") end, function() modules.game_ruleviolation.show("Mira") end} do
  modules.game_ruleviolation.show("Tam", "buy gold at my place")
  fill("statementText", "buy gold")
  modules.game_ruleviolation.show("Tam")
  drive.equal(drive.find("statementText"):getText(), "buy gold")
  accuseMira()
  drive.equal(drive.find("statementText"):getText(), "")
end
fill("statementText", "sells accounts")
fill("nameText", "Tamara")
drive.equal(drive.find("statementText"):getText(), "sells accounts")
drive.logOut()
drive.enterGame("Rowan")
drive.press("Ctrl+U")
assert(not drive.find("ruleViolationWindow"), "the right outlived the session")

drive.press("Ctrl+Z")
assert(not drive.find("sendButton"):isEnabled())
drive.write("The well ")
drive.press("Escape")
drive.press("Ctrl+Z")
drive.write("is dry.")
drive.shot("bug-report.png")
drive.clickText("Send")
assert(drive.findText("Bug report sent.") and drive.world():filedReports():find("The well is dry."))
