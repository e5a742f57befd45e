-- A player keeps a list of friends, and sees them come and go.
local version = drive.atVersions(860, 1525)
drive.enterGame("Rowan")
if not drive.restarted then drive.press("Ctrl+P") end
local window = drive.find("vipWindow")

local function shown()
  local rows = {}
  for _, row in ipairs(window:descendantById("viewport"):getChildren()) do
    if row:isVisible() then rows[#rows + 1] = row end
  end
  table.sort(rows, function(a, b) return a:getY() < b:getY() end)
  for i, row in ipairs(rows) do rows[i] = row.group:isVisible() and "[" .. row.group:getText() .. "]" or row:getText() end
  return table.concat(rows, " ")
end
local function expect(rows) assert(drive.waitFor(function() return shown() == rows end), shown()) end
local function menu(on, entry)
  drive.look()
  if on then drive.click(drive.findText(on, window), "right") else drive.click(window.contextMenuButton) end
  drive.choose(entry)
end

if drive.restarted then
  expect("Tam Mira")
  local tam = drive.findText("Tam", window)
  assert(tam.iconId == 5 and tam.notifyLogin and tam.tooltip == (version == 860 and "has paid" or "owes me gold"))
  return
end

for _, name in ipairs({"wren", "Tam", "Nobody", "Mira"}) do
  menu(nil, "Add new VIP")
  drive.write(name)
  drive.press("Enter")
end
expect(version == 860 and "Mira Tam Wren" or "Wren Tam Mira")
menu("Tam", "Sort by status")
expect("Mira Tam Wren")
drive.send("onAddVip", {id = 5000, name = "TAM", state = 0, description = "", icon = 0, notify = false, groups = {}})
expect("Mira TAM Tam Wren")
menu("TAM", "Remove TAM")
local long = "Maximilian Brandenburg Weston"
drive.send("onAddVip", {id = 5001, name = long, state = 0, description = "", icon = 0, notify = false, groups = {}})
drive.pause()
assert(drive.findText(long, window).tooltip == long, "nothing tells the rest of a name that is cut")
menu(long, "Remove " .. long)

-- Tam comes while he is being edited.
menu("Tam", "Edit Tam")
drive.click(version == 860 and "icon4" or "icon5")
drive.click("checkBoxNotify")
drive.write("owes me gold")
local tam = drive.join("Tam")
drive.shot("friend-edit.png")
drive.press("Enter")
expect("Tam Mira Wren")
drive.look()
drive.doubleClick(drive.findText("Tam", window))
assert(drive.requests("openPrivateChannel")[1].name == "Tam")
menu(nil, "Hide offline VIPs")
expect("Tam")
tam.leave()
assert(drive.waitFor(function() return drive.findText("Tam has logged out.") end))
expect("")
drive.click(window:descendantById("list"), "right")
drive.choose("Show offline VIPs")
menu("Wren", "Remove Wren")
menu(nil, "Sort by type")
expect("Tam Mira")

if version == 860 then
  -- Another client changes the note, and this one then only the icon.
  g_settings.save()
  g_files.write("/config.qnml", (g_files.read("/config.qnml"):gsub("owes me gold", "has paid")))
  menu("Tam", "Edit Tam")
  drive.click("icon5")
  drive.press("Enter")
else
  menu(nil, "Add new group")
  drive.write("Hunters")
  drive.press("Enter")
  menu(nil, "Show groups")
  menu("Tam", "Edit Tam")
  drive.clickText("Hunters", drive.find("editVipWindow"))
  drive.press("Enter")
  expect("[Hunters] Tam [No group] Mira")
  menu("Hunters", "Edit group Hunters")
  drive.write("Guild")
  drive.press("Enter")
  expect("[Guild] Tam [No group] Mira")
  drive.join("Mira")
  drive.shot("friend-groups.png")
  menu("Guild", "Remove group Guild")
  expect("[No group] Tam Mira")
  menu(nil, "Hide groups")
end
drive.restart()
