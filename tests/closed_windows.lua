-- A closed window costs no timer and no picture: neither before it is first opened, nor after it has been closed.
drive.atVersions(860, 1525)
local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
drive.census()
drive.openLogin()

-- In a quiet place, with the mouse on nothing that moves, and when all that was under way has ended.
local function count()
  drive.world():moveTo(g_session.getCharacterName(), {x = 1066, y = 1132, z = 7})
  drive.move({x = 1, y = 1})
  drive.pause(11000)
  drive.pause(60000)
  return drive.census()
end

drive.enterGame("Rowan")
drive.world():keepPeace()
local atStart = count()
for picture in pairs(atStart.largePictures) do
  assert(picture:find("/spells/"), picture .. " is loaded, though only the action bars show a large picture")
end

local faults = {}
for _, window in ipairs(windows.list(windows.isOfGame)) do
  windows.open(window)
  windows.close(window)
  local grown = drive.growth(atStart, count(), {"timers", "largePictures"})
  if grown ~= "" then
    faults[#faults + 1] = window.name .. " leaves " .. grown
    atStart = count()
  end
end
assert(#faults == 0, "\n" .. table.concat(faults, "\n"))
