-- Whatever a player opens in the side columns, no window is cut off, and none is hidden for which its column has room.
-- What he sees follows from the open windows, their order and heights, and the one opened last, however it has come about.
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

local function check(wanted, what)
  local free = {}
  for _, id in ipairs(COLUMNS) do
    local column = drive.find(id)
    free[id] = column:getHeight()
    for _, window in ipairs(column:isVisible() and column:getChildren() or {}) do
      if window:isShown() then
        free[id] = free[id] - lowest(window)
        assert(window:getY() + window:getHeight() <= column:getY() + column:getHeight(), window:getId() .. " is cut off after " .. what)
      end
    end
  end
  for _, id in ipairs(wanted) do
    local window = assert(drive.find(id), id .. " is closed after " .. what)
    assert(window:isVisible() or free[window:getParent():getId()] < lowest(window) or id == "questTrackerWindow",
           id .. " has gone after " .. what .. ", though there is room")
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

local function shuffled(list)
  local all = {unpack(list)}
  for i = #all, 2, -1 do
    local j = math.random(i)
    all[i], all[j] = all[j], all[i]
  end
  return all
end

-- Those that were opened last.
local function reopen(ids)
  for _, id in ipairs(ids) do
    drive.find(id):close()
    drive.find(id):open()
  end
  drive.pause(50)
end

math.randomseed(version)
for number, player in ipairs(PLAYERS) do
  local name, width, height = unpack(player)
  local size = width .. "x" .. height .. "-" .. version
  g_window.resize({width = width, height = height})
  drive.enterGame(name)
  drive.pause(300)
  local wanted = {"battleWindow", "skillWindow"}
  for _, id in ipairs(wanted) do assert(drive.find(id):isVisible(), "a new character has no " .. id .. " at " .. size) end
  check(wanted, "the login")

  for _, window in ipairs(WINDOWS) do
    local id, open, isThere = unpack(window)
    id = id:gsub("_1$", "_" .. number)  -- each has a list of his own
    if isThere ~= false then
      open()
      drive.pause(50)
      local shown = drive.find(id)
      assert(id == "questTrackerWindow" or (shown and shown:isVisible()), id .. " does not open at " .. size)
      wanted[#wanted + 1] = id
      check(wanted, id .. " at " .. size)
    end
  end
  drive.shot("side-windows-" .. size .. ".png")

  local kept, last = {}, {}  -- without bags and the trade, which are new each time
  for _, id in ipairs(wanted) do
    if not id:find("^container") and id ~= "tradeWindow" and id ~= "questTrackerWindow" then
      kept[#kept + 1] = id
      last[drive.find(id):getParent():getId()] = id
    end
  end
  local lastOnes = {}
  for _, id in pairs(last) do lastOnes[#lastOnes + 1] = id end
  reopen(lastOnes)
  local before = describe()
  for _ = 1, 5 do
    for _, id in ipairs(shuffled(kept)) do
      drive.find(id):close()
    end
    g_window.resize({width = 1020, height = 600})
    for _, id in ipairs(shuffled(kept)) do drive.find(id):open() end
    g_window.resize({width = width, height = height})
    reopen(lastOnes)
    check(wanted, "another order at " .. size)
    assert(describe() == before, describe() .. "\nand not\n" .. before)
  end

  for _, id in ipairs(wanted) do
    if id:find("^container") or id == "tradeWindow" then drive.find(id):close() end
  end
  drive.pause(100)
  before = describe()
  drive.logOut()
  drive.enterGame(name)
  drive.pause(300)
  assert(describe() == before, describe() .. "\nand not\n" .. before)
  drive.logOut()
end
