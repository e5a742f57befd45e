-- For the played tests of routes: a shipped set in the hands of a test.

local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local routes = {sets = sets}

-- A square, counted as tools/practice/town.txt does.
function routes.at(x, y, z) return {x = 1000 + x, y = 1000 + y, z = z or 7} end

function routes.isAt(place) return table.equals(g_session.getLocalPlayer():getPosition(), place) end

-- Starts the set and shows its tab "Cave". Gives the function that runs statements in it.
function routes.open(name)
  routes.name, routes.run = name, sets.open(name)
  modules.game_bot.botWindow:setHeight(640)
  drive.look()
  drive.clickText("Cave", sets.part("botTabs"))
  return routes.run
end

function routes.path(name) return "/bot/" .. routes.name .. "/cavebot_configs/" .. name .. ".cfg" end

-- The widget that chooses the route.
function routes.selector() return drive.find("caveBotPanel"):previousSibling() end

-- The texts of the list's rows, a line each.
function routes.rows()
  local texts = {}
  for i, row in ipairs(routes.run("return CaveBot.actionList"):getChildren()) do texts[i] = row:getText() end
  return table.concat(texts, "\n")
end

local written = 0

-- Writes a new route, and switches it on.
function routes.start(text)
  written = written + 1
  routes.run("CaveBot.setOff()")
  g_files.write(routes.path("test" .. written), text:gsub("\n +", "\n"):trim() .. "\n")
  routes.run("storage._configs.cavebot_configs.selected = 'test" .. written .. "' CaveBot.setOn()")
end

-- Until the walker has switched itself off.
function routes.waitForStop(ms)
  for _ = 1, (ms or 60000) / 500 do
    if routes.run("return CaveBot.isOff()") then return end
    drive.pause(500)
  end
  error("the route still runs, at " .. routes.run("return CaveBot.currentRow():getText()"), 2)
end

-- Plays a route once through, and gives the answer of its last waypoint.
function routes.play(text, ms)
  routes.start("function:return true\n" .. text:trim() .. "\nfunction:lastAnswer = prev CaveBot.setOff() return true")
  routes.waitForStop(ms)
  return routes.run("return lastAnswer")
end

-- How many lines of the log hold this text.
function routes.logged(part)
  local count = 0
  for _, line in ipairs(drive.log()) do
    if line:find(part, 1, true) then count = count + 1 end
  end
  return count
end

-- What the character has said so far, with "|" between.
function routes.said()
  local texts = {}
  for _, name in ipairs({"talk", "talkInChannel"}) do
    for _, words in ipairs(drive.requests(name)) do table.insert(texts, words.text) end
  end
  return table.concat(texts, "|")
end

function routes.window(name)
  for _, container in pairs(g_session.getOpenContainers()) do
    if container:getName() == name then return container end
  end
end

function routes.countIn(name, id)
  local count = 0
  for _, item in ipairs(assert(routes.window(name), name .. " is not open"):getItems()) do
    if item:getId() == id then count = count + item:getCount() end
  end
  return count
end

-- With all its slots in sight.
function routes.openBackpack()
  g_session.openContainer(g_session.getLocalPlayer():getInventoryItem(3))
  drive.pause(100)
  drive.find("container" .. routes.window("backpack"):getId()):setHeight(180)
  drive.pause(100)
end

-- The slot of the backpack's window that shows this item.
function routes.slotOf(id)
  for _, slot in ipairs(drive.find("container" .. routes.window("backpack"):getId()):descendants()) do
    if slot.getItemId and slot:getItemId() == id then return slot end
  end
end

-- Scrolls the bot's tab to the button with this text, and clicks it.
function routes.press(text)
  drive.waitFor(function() return #sets.messages() < 2 end, 6000)  -- a message that goes makes the tab taller
  local button = assert(drive.findText(text, "botWindow"), text)
  local page = button
  while page:getId() ~= "content" do page = page:getParent() end
  page:ensureChildVisible(button)
  drive.pause(500)
  drive.click(button)
end

-- Types into the dialog that is open, in place of its text, and confirms.
function routes.answer(text)
  drive.pause(100)
  drive.press("Ctrl+A")
  drive.write(text)
  drive.clickText("Ok")
end

return routes
