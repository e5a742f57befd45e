-- Enter leads to the chat while a window is open that does nothing with it, and confirms any other.
drive.atVersions(860, 1525)
drive.enterGame("Rowan")
drive.world():keepPeace()
for _, word in ipairs({"writes", "walks"}) do
  drive.click("questLogButton")
  drive.pause(500)
  drive.press("Enter")
  drive.write(word)
  drive.press("Enter")
  local said = drive.requests("talkInChannel")
  assert(said[#said].text == word)
  drive.press("Escape")  -- the chat that Enter has opened, or the window
  drive.press("Escape")
  assert(not drive.find("questLogWindow"):isVisible())

  drive.press("Ctrl+K")
  assert(drive.find("hotkeysWindow"):isVisible())
  drive.press("Enter")
  assert(not drive.find("hotkeysWindow"):isVisible())
  drive.click("toggleChat")  -- his letters walk the second time
end
