-- The player tries every shader, and each of them paints.
drive.enterGame("Rowan")
drive.press("Ctrl+Y")
assert(drive.waitFor("mapComboBox"), "no window of shaders")
for _, id in ipairs {"clientComboBox", "mapComboBox", "outfitComboBox", "mountComboBox", "textComboBox"} do
  local box = drive.find(id)
  for _, option in ipairs(box:getOptions()) do
    box:setCurrentOption(option.text)
    drive.shot("shader.png")
  end
  box:setCurrentIndex(1)
end
for _, line in ipairs(drive.log()) do assert(not line:find("has errors"), line) end

-- What was chosen stays when the window closes.
drive.find("mapComboBox"):setCurrentOption("Map - Fog")
drive.press("Ctrl+Y")
assert(drive.waitFor(function() return not drive.find("mapComboBox") end))
assert(modules.game_interface.getMapPanel():getShader() == "Map - Fog")
drive.shot("shader.png")
