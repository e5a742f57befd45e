-- The player pages through the ranking, finds himself, and rises.
drive.enterGame("Rowan", 1525)

local function window() return drive.find("highscoreWindow") end
local function ownRank()
  drive.click("ownRankButton")
  local name = drive.findText("Rowan", window())
  assert(name:isOn() and name:getParent().voc:getText() == "Knight")
  return tonumber(name:getParent().rank:getText())
end

drive.click("highscore")
assert(window().page:getText() == "1 / 4" and not window().prev:isEnabled())
drive.click(window().nextLast)
assert(window().page:getText() == "4 / 4" and not window().next:isEnabled() and drive.findText("None", window().data))
drive.click(window().prev)
assert(window().page:getText() == "3 / 4")

local rank = ownRank()
drive.shot("highscores.png")
drive.world():setLevel("Rowan", 25)
assert(ownRank() < rank)

drive.click("vocationBox")
drive.choose("Knight")
drive.click("categoryBox")
drive.choose("Shielding")
drive.press("Enter")
local request = drive.requests("requestHighscore")[6]
assert(request.vocation == 1 and request.category == 7 and window().page:getText() == "1 / 1")

drive.send("onHighscores", {page = 1, pageCount = 1, time = os.time() - 90, entries = {{rank = 1, name = "Odd", vocation = 77}}})
assert(window().last_update:getText() == "Last update: 2 min ago" and drive.findText("All Vocations", window().data))

drive.logOut()
drive.enterGame("Rowan", 860)
modules.game_highscore.show()
assert(not drive.find("highscore") and not window())
