-- Whatever a player opens in the side columns, nothing goes that a column has room for. When all is closed again, and at
-- the next login, his windows are as he had them.
local version = drive.atVersions(860, 1525)
local PLAYERS = {{"Rowan", 1020, 644}, {"Aldric", 1366, 768}, {"Linnet", 1600, 900}, {"Wren", 1920, 1080},
                 {"Sorrel", 1366, 705}}
local COLUMNS = {"gameRightPanel", "gameRightExtraPanel", "gameLeftPanel", "gameLeftExtraPanel"}

-- How each is opened, in this order. Old versions have no purse and no quest tracker.
local function toggled(id, button) return {id, function() drive.click(button) end} end
local function analyser(id, button) return {id, function() modules.game_analyser.toggleAnalysers(button) end} end
local WINDOWS = {
  {"container0", function() drive.click(drive.find("onPanel").backpack.item, "Ctrl") end},
  {"container1", function() drive.click("purseButton") end, version == 1525},
  {"battleWindow_1", function() drive.click(drive.find("battleWindow"):descendantById("newWindowButton")) end},
  {"vipWindow", function() drive.press("Ctrl+P") end},
  toggled("analyserSelector", "analyzerButton"),
  analyser("lootTracker", "dropButton"),
  {"tradeWindow", function() drive.send("onGameCounterTrade", {name = "Mira", items = {{id = 3264}}}) end},
  {"questTrackerWindow", function()
    drive.send("onUpdateQuestTracker", {questId = 4, missionId = 12, questName = "Rats", missionName = "The cellar", description = "Go down."})
  end, version == 1525},
  toggled("botWindow", "botButton"),
}

local function lowest(window)
  local border = window.bottomResizeBorder
  return border:isShown() and border:isEnabled() and math.min(window:getMinimumHeight(), window:getHeight()) or window:getHeight()
end

-- Fails when a window is cut off, or hidden although a column has room for it. For the quest tracker, which a message
-- opens, no other window is made lower.
local function check(wanted, what)
  local room, freeAsTheyAre = 0, 0
  for _, id in ipairs(COLUMNS) do
    local column = drive.find(id)
    local free, freeNow = column:getHeight(), column:getHeight()
    for _, window in ipairs(column:isVisible() and column:getChildren() or {}) do
      if window:isShown() then
        free, freeNow = free - lowest(window), freeNow - window:getHeight()
        assert(window:getY() + window:getHeight() <= column:getY() + column:getHeight(), window:getId() .. " is cut off after " .. what)
      end
    end
    if column:isVisible() then room, freeAsTheyAre = math.max(room, free), math.max(freeAsTheyAre, freeNow) end
  end
  for _, id in ipairs(wanted) do
    local window = assert(drive.find(id), id .. " is closed after " .. what)
    local free = id == "questTrackerWindow" and freeAsTheyAre or room
    assert(window:isVisible() or free < lowest(window), id .. " has gone after " .. what .. ", though there is room")
  end
end

local function describe()
  local lines = {}
  for _, column in ipairs(COLUMNS) do
    for _, window in ipairs(drive.find(column):getChildren()) do
      if window:isShown() then
        lines[#lines + 1] = ("%s in %s at %d, %d high"):format(window:getId(), column, window:getY(), window:getHeight())
      end
    end
  end
  return table.concat(lines, "\n")
end

for number, player in ipairs(PLAYERS) do
  local name, width, height = unpack(player)
  local size = width .. "x" .. height .. "-" .. version
  modules.client_options.setOption("showLeftPanel", false)
  g_settings.remove("leftColumnOffered")
  g_window.resize({width = width, height = height})
  drive.enterGame(name)
  drive.pause(300)
  local wanted = {"battleWindow", "skillWindow"}
  for _, id in ipairs(wanted) do assert(drive.find(id):isVisible(), "a new character has no " .. id .. " at " .. size) end
  check(wanted, "the login")

  local opened, before = {}, nil
  for _, window in ipairs(WINDOWS) do
    local id, open, isThere = unpack(window)
    id = id:gsub("_1$", "_" .. number)  -- each has a list of his own
    if isThere ~= false then
      open()
      drive.pause(50)
      local shown = drive.find(id)
      assert(id == "questTrackerWindow" or (shown and shown:isVisible()), id .. " does not open at " .. size)
      wanted[#wanted + 1], opened[#opened + 1] = id, id
      check(wanted, id .. " at " .. size)
    end
    if id == "container0" then before = describe() end
  end
  drive.shot("side-windows-" .. size .. ".png")

  while opened[2] do
    drive.find(table.remove(opened)):close()
    table.remove(wanted)
    drive.pause(50)
    check(wanted, "closing at " .. size)
  end
  assert(describe() == before, describe() .. "\nand not\n" .. before)
  for _ = 1, 2 do
    drive.click(drive.find("skillWindow").minimizeButton)
    drive.pause(500)
  end
  assert(describe() == before, "folded and unfolded at " .. size .. ": " .. describe() .. "\nand not\n" .. before)
  drive.find("container0"):close()
  drive.pause(50)
  before = describe()
  drive.logOut()
  drive.enterGame(name)
  drive.pause(300)
  assert(describe() == before, describe() .. "\nand not\n" .. before)
  drive.logOut()
end
