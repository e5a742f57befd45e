-- In the smallest window that the client allows, no window has a text that is cut off or runs into another, and none
-- leaves the screen: neither in English nor in German, whose words are long.
--
--     harvoqn-drive tests/layouts.lua 2     the same at twice the scale, with a picture of each window
local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local scale = drive.option(1)

drive.atVersions(860, 1332, 1525)
drive.pause(400)  -- the options have set the scale by then
g_window.scale = scale or 1
g_window.resize({width = 1020 * g_window.scale, height = 644 * g_window.scale})
drive.openLogin()

-- The check sees what it is there for.
local crooked = g_widgets.loadLayoutText([[
MainWindow
  size: 200 100
  anchors.left: parent.right
  margin-left: -190

  Label
    size: 30 14
    anchors.top: parent.top
    anchors.left: parent.left
    text: Too long for it
  Button
    anchors.top: parent.top
    anchors.left: parent.left
    text: Over it
  Button
    anchors.top: parent.bottom
    anchors.left: parent.left
]], rootWidget)
local found = table.concat(drive.layoutFaults(crooked), "\n")
for _, fault in ipairs({"leaves the screen by 10 px", "px of width", "overlaps", "leaves its window by 8 px"}) do
  assert(found:find(fault, 1, true), found)
end
crooked:destroy()

local faults, isKnown = {}, {}
local function lookAtAll(language)
  windows.visit(function(_, window)
    for _, fault in ipairs(drive.layoutFaults()) do
      if not isKnown[fault] then faults[#faults + 1] = window.name .. ": " .. fault end
      isKnown[fault] = true
    end
    if scale then drive.shot(string.format("window-%s-%s@%dx.png", window.name, language, scale)) end
  end)
  assert(#faults == 0, "\n" .. table.concat(faults, "\n"))
end

lookAtAll("en")
drive.logOut()
modules.client_locales.selectFirstLocale("de")
drive.pause(500)
g_window.scale = scale or 1  -- the options have set it anew
CharacterList.hide(true)
drive.openLogin()
lookAtAll("de")
