-- The inspector over a running game.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local tools, shot = modules.dev_qnui, function(name) drive.shot("inspector-" .. name .. ".png") end
local function holds(text, ...)
  for _, part in ipairs {...} do assert(text:find(part), part .. " is not in " .. text) end
end

drive.press("Ctrl+Alt+I")
local place = player:getPosition()
drive.click({x = place.x + 2, y = place.y, z = place.z})
drive.press("Up", 400)
assert(player:getPosition().x == place.x and player:getPosition().y == place.y)

local button = drive.find("minimapWindow"):descendantById("upLayer")
drive.move(button)
drive.click(button)
holds(drive.find("inspectorMode"):getText(), "SELECTED FIXED")
drive.click(button, "right")
holds(g_window.clipboardText(), "^QNUI Runtime Widget\n", "Id: upLayer", "Source: /modules/game_minimap/minimap.qnui:%d+$")
drive.clickText("Copy report")
holds(g_window.clipboardText(), "Mapping status: runtime source", "Role: primary context match", "Function: Minimap")
shot("pinned")
drive.click("scriptReferencesBtn")
holds(drive.find("referencesSubtitle"):getText(), "minimap.qnui %- line %d+")
assert(drive.findText("OWNER MODULE"))
shot("references")
drive.press("Escape", 5)
assert(not drive.find("qnuiInspectLayer"))

-- An element of a template, which has no attribute that its style would need.
loadModule("game_htmlsample")
drive.pause(100)
drive.press("Ctrl+Alt+I")
drive.move("players")
drive.click("players")
holds(tools.buildGlobalInspectorDetails(drive.find("examplePreview")), "Source: /modules/game_htmlsample/htmlsample.html:%d+",
      "Match: id", "Function: HtmlSample::renderSelectedExample")

-- A pinned widget that ends is dropped.
modules.game_htmlsample.close()
drive.pause()
drive.move({x = 5, y = 5})
holds(drive.find("inspectorMode"):getText(), "HOVER MODE")

-- The keys are the character's again.
drive.press("Ctrl+Alt+I")
assert(not drive.find("qnuiInspectLayer"))
drive.press("Ctrl+Left")
assert(drive.waitFor(function() return player:getDirection() == West end))
