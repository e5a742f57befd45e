-- Presets are made, switched, shared and kept; another player's wheel leaves them alone.
drive.world(1525):setConditions({delay = 150})
drive.enterGame("Aldric")
drive.look()
local module = modules.game_wheel
local wheel = module.WheelOfDestiny

local function names()
  local list = {}
  for _, preset in ipairs(wheel.internalPreset) do list[#list + 1] = preset.presetName .. " " .. preset.usedPoints end
  return table.concat(list, ", ")
end
local function current() return drive.find("presetLabel"):getText():match("^Current Preset: (.*)") end
local function openPresets()
  drive.click("wheelButton")
  assert(drive.waitFor("wheelWindow"))
  drive.click("managePresetsButton")
end
local function ok() return (drive.find("newPresetWindow") or drive.find("renamePresetWindow")).contentPanel.ok end

openPresets()
if drive.restarted then
  assert(names() == "Copy 125, Hunt 50, shared 175" and current() == "Hunt", names())
  return
end
assert(current() == "Default-Preset" and not drive.find("deletePreset"):isEnabled())

-- A plan, renamed and copied
for _, slice in ipairs{15, 14} do drive.click("icon" .. slice, "right") end
assert(not drive.find("renamePreset"):isEnabled())
drive.click("applyPresetChanges")
drive.click("renamePreset")
assert(not ok():isEnabled())
drive.write("Hunt")
drive.press("Enter")
drive.click("newPreset")
drive.write("Hunt")
assert(not ok():isEnabled() and drive.find("presetNameTooltip"):isVisible())
drive.find("presetName"):setText("Copy")
drive.clickText("Copy preset 'Hunt'")
drive.click(ok())

-- The code of a plan that is not applied comes back as a preset; a paladin's does not.
drive.click("icon22", "right")
drive.click("hotCopy")
local code = g_window.clipboardText()
assert(#code == 58)
drive.click("importPreset")
drive.write("P" .. code:sub(2))
assert(drive.find("importTooltip"):getTooltip() == "Export code does not match the character's vocation.")
drive.find("presetCode"):setText("")
drive.press("Ctrl+V")
drive.click("presetName")
drive.write("shared")
drive.click(ok())
assert(current() == "shared" and wheel.usedPoints == 175)
drive.click("exportPreset")
g_window.setClipboardText("")
drive.clickText("URL")
drive.clickText("Code")
assert(g_window.clipboardText() == code)

-- An empty one, deleted again
drive.click("newPreset")
drive.write("Empty")
drive.press("Enter")
assert(names() == "Copy 125, Empty 0, Hunt 125, shared 175" and wheel.usedPoints == 0, names())
drive.click("icon22", "right")
drive.click("applyPresetChanges")
drive.click("deletePreset")
drive.clickText("Yes")
assert(current() == "Copy" and wheel.usedPoints == 125)

-- The server still has its plan, which no other preset takes over. Closing asks whether the chosen one shall be active.
drive.click(drive.find("wheelWindow").footer.close)
assert(drive.findText("Preset 'Copy' is not active yet.\nDo you want to activate it?"))
drive.clickText("No")
openPresets()
assert(names() == "Copy 125, Hunt 125, shared 175" and wheel.usedPoints == 50, names())
drive.clickText("Copy", "presetList")

-- Switching with changes: No drops them, Yes applies them first.
drive.click("icon16", "right")
drive.clickText("Hunt", "presetList")
drive.clickText("No")
assert(current() == "Hunt" and wheel.usedPoints == 125)
drive.click("icon14", "right")
drive.clickText("shared", "presetList")
drive.clickText("Yes")
drive.pause()
assert(current() == "shared" and wheel.usedPoints == 175 and names() == "Copy 125, Hunt 50, shared 175", names())

-- Outside the temple no preset is deleted: the next one could not be loaded in its place.
local temple = g_session.getLocalPlayer():getPosition()
drive.world():keepPeace()
drive.world():moveTo("Aldric", {x = temple.x, y = temple.y + 14, z = temple.z})
drive.pause(500)
drive.click("deletePreset")
assert(not drive.findText("Yes") and not drive.find("managePresetsButton"):isEnabled())
drive.world():moveTo("Aldric", temple)

-- Another player's wheel
local corvin = drive.join("Corvin")
local plan = {}
for slice = 1, 36 do plan[slice] = slice == 21 and 30 or 0 end
corvin.send("applyWheel", {points = plan})
assert(drive.waitFor(function() return #corvin.heard("onDestinyWheel") > 0 end))
module.showWheelOf(corvin.heard("onDestinyWheel")[1].playerId)
drive.pause(500)
assert(wheel.vocationId == 3 and wheel.usedPoints == 30 and drive.find("presetLabel"):getText() == "Corvin")
drive.click("icon21", "right")
assert(wheel.usedPoints == 30 and not drive.find("managePresetsButton"):isEnabled())
assert(names() == "Copy 125, Hunt 50, shared 175")
drive.click(drive.find("wheelWindow").footer.close)

-- What he was planning when the connection broke waits for him, whoever opens a wheel meanwhile.
local function openWheel()
  drive.click("wheelButton")
  drive.pause(500)
end
openWheel()
local applied = wheel.usedPoints
drive.click("icon21", "right")
local planned = wheel.usedPoints
assert(planned > applied)
drive.click("managePresetsButton")
drive.click("newPreset")
openWheel()
assert(drive.find("newPresetWindow") and not drive.find("wheelWindow"):isVisible(), "the plan waits for his answer")
g_session.forceLogout()
drive.pause(100)
drive.enterGame("Linnet")
openWheel()
drive.logOut()
drive.enterGame("Aldric")
openWheel()
assert(wheel.usedPoints == planned, wheel.usedPoints)
module.showWheelOf(corvin.heard("onDestinyWheel")[1].playerId)  -- from the inspection
drive.clickText("Cancel")
assert(drive.find("wheelWindow"):isVisible() and wheel.usedPoints == planned, "another wheel has taken the place of his plan")
drive.logOut()
drive.restart()
