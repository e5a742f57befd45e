drive.atVersions(860, 1525)
drive.enterGame("Rowan")
assert(not drive.find("htmlSample") and loadModule("game_htmlsample"))
local sample, shot = modules.game_htmlsample, function(name) drive.shot("sample-" .. name .. ".png") end
local window = drive.find("htmlSample")

for _, player in ipairs {{"Ann", "128"}, {"<b>Bo</b>", "tall"}, {"Cy", "129"}, {"", "1"}} do
  drive.click("lookType")
  drive.find("lookType"):setText("")
  drive.write(player[2])
  drive.click("playerName")
  drive.write(player[1])
  drive.click("addPlayer")
  drive.pause(100)
end
assert(#sample.players == 3 and drive.findText("<b>Bo</b>"))
local bar = window:findFirst(".line")
local before = bar:getRect()
drive.pause(30)
assert(bar:getHeight() ~= before.height and bar:getY() + bar:getHeight() == before.y + before.height)
shot("main")
drive.clickText("Remove", drive.findText("Ann"):getParent())
sample.removePlayer()
sample.removePlayer(7)
assert(#sample.players == 2 and sample.players[2].name == "Cy")
sample.players = {{name = "Di", lookType = 128}}
sample.addPlayer("Ed")
assert(#sample.players == 2 and sample.players[1].name == "Di")

drive.clickText("Examples", window)
drive.pause(200)
local box, preview = drive.find("exampleComboBox"), drive.find("examplePreview")
assert(#box:getOptions() >= 6)
for index, option in ipairs(box:getOptions()) do
  box:setCurrentIndex(index)
  assert(preview:findFirst(".box"):getBackgroundColor().a == 255, option.text)
  if option.text == "05_wrap.html" then
    assert(drive.findText("Caf\233", preview):getWidth() == 190)
    shot("example")
  end
end
sample.selectedExampleFile = "<b>.html"
sample.renderSelectedExample()
assert(drive.findText("File not found: <b>.html"))

drive.clickText("Responsive", window)
assert(drive.waitFor(function() return drive.findText("Width: 220px") end))
assert(drive.find("responsiveViewport"):getWidth() == 220 and #window:findAll(".responsiveBox") == 30)
assert(not preview:isVisible() and sample.isResponsiveTab and not sample.isExamplesTab)
drive.pause(900)
shot("responsive")
drive.clickText("Close", window)
assert(drive.waitFor(function() return not drive.find("htmlSample") end))
