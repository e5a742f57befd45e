-- The server asks; the player answers by keys and by mouse, and never by accident.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local function answers() return drive.requests("answerModalDialog") end

for _, creature in ipairs(g_world.getSpectators(player:getPosition(), false)) do
  if creature:getName() == "Brother Anselm" then drive.world():moveTo("Rowan", creature:getPosition()) end
end
g_session.talk("hi")
g_session.talk("trip")
assert(drive.waitFor("modalDialog"))
drive.hold("Enter", true)
drive.hold("Enter", false)
drive.holdMouse(drive.find("modalDialog"):descendantById("buttonsPanel"):getChildren()[1], true)
drive.holdMouse(drive.find("modalDialog"):descendantById("buttonsPanel"):getChildren()[1], false)
assert(#answers() == 0, "it was answered in the moment in which it showed")
drive.look()
drive.press("Down")
g_session.talk("trip")  -- the same question again leaves his choice
drive.pause(600)
drive.shot("modal-dialog.png")
local before = player:getPosition()
drive.press("Enter")
assert(answers()[1].button == 1 and answers()[1].choice == 1)
assert(drive.waitFor(function() return math.abs(player:getPosition().x - before.x) > 10 end), "no trip")

local function ask(id)
  drive.send("onModalDialog", {id = id, title = "<b>{{1}}</b>", buttons = {{id = 4, text = "<i>{{2}}"}},
                               message = "<script>wasRun = true</script>Hello <b onclick='wasRun = true'>you</b>"})
end
ask(8)
ask(9)
assert(drive.waitFor("modalDialog"))
assert(drive.find("modalDialog"):getText() == "<b>{{1}}</b>")
drive.clickText("<i>{{2}}")
assert(#answers() == 2 and answers()[2].id == 9 and answers()[2].choice == 255 and not wasRun)

-- Names in angle brackets are no markup, and a choice has one line.
drive.send("onModalDialog", {id = 6, message = "<Mira> asks you to join <Guild of X>.", enterButton = 1, escapeButton = 1,
                             choices = {{id = 1, text = "Join\nnow"}}, buttons = {{id = 1, text = "Accept"}}})
assert(drive.waitFor("modalDialog"))
assert(drive.findText("<Mira> asks you to join <Guild of X>.") and drive.findText("Join now"))

-- What is longer than the screen scrolls above its buttons.
drive.send("onModalDialog", {id = 7, title = "Rules", message = ("Be kind to the other players of this world. "):rep(200),
                             buttons = {{id = 1, text = "Accept"}}, enterButton = 1, escapeButton = 1})
assert(drive.waitFor("modalDialog"))
drive.shot("modal-dialog-long.png")
local accept = drive.findText("Accept"):getRect()
assert(accept.y + accept.height < rootWidget:getHeight(), "the button is below the screen")
drive.pause(600)
drive.clickText("Accept")
assert(#answers() == 3)

ask(10)
drive.logOut()
drive.pause(500)
assert(not drive.find("modalDialog") and #answers() == 3)
