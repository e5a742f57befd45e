-- For played tests: writes script sets and switches them on. See README.md.

local sets = {}

-- What the running set's scripts reach as `modules.game_bot.probe`: they put there what the test is to see.
sets.probe = {}

-- Makes "/bot/name" of these files and no others: {["main.lua"] = "macro(100, function() end)"}
function sets.write(name, files)
  g_files.removeFolder("/bot/" .. name)
  for file, text in pairs(files) do assert(g_files.write("/bot/" .. name .. "/" .. file, text)) end
end

-- A child of the bot's window, which is opened for it.
function sets.part(id)
  if not modules.game_bot.botWindow:isVisible() then drive.click("botButton") end
  return modules.game_bot.contentsPanel[id]
end

-- The text of the status line; nil while it is hidden.
function sets.status()
  local label = modules.game_bot.contentsPanel.statusLabel
  return label:isShown() and label:getText() or nil
end

-- The texts of the message strip, oldest first.
function sets.messages()
  local texts = {}
  for i, line in ipairs(modules.game_bot.contentsPanel.messages:getChildren()) do texts[i] = line:getText() end
  return texts
end

-- Chooses a set of "/bot" in the window and switches it on, or loads it anew. With files, it writes the set first.
function sets.start(name, files)
  modules.game_bot.probe = sets.probe
  drive.pause(30)
  if modules.game_battle then modules.game_battle.close() end  -- the bot's window needs its room
  drive.pause(300)  -- he looks where it stands now
  if sets.part("enableButton"):isOn() then drive.click(sets.part("enableButton")) end
  if files then sets.write(name, files) end
  modules.game_bot.loadConfigsList()
  sets.part("config"):setCurrentOption(name)
  drive.pause(300)  -- he looks where it stands now
  drive.click(sets.part("enableButton"))
end

-- Starts a set as `sets.start` does. Gives a function that runs statements as the set's own code and gives their result.
function sets.open(name, files)
  if files then sets.write(name, files) end
  -- A handler of the set's runs them, so that the timers and handlers which they make end with the set.
  g_files.write("/bot/" .. name .. "/0_probe.lua", [[
    local probe = modules.game_bot.probe or {}
    probe.door = g_widgets.createWidget("UIWidget")
    probe.door.onIdChange = function() probe.works, probe.result = pcall(function() return load(probe.code)() end) end
  ]])
  sets.start(name)
  assert(not sets.status(), sets.status())
  return function(code)
    local probe = sets.probe
    probe.code, probe.works, probe.result = code, false, "the set does not run"
    probe.door:setId(probe.door:getId() == "a" and "b" or "a")
    if not probe.works then error(probe.result, 2) end
    return probe.result
  end
end

-- How often the character has said these words.
function sets.timesSaid(words)
  local count = 0
  for _, talk in ipairs(drive.requests("talk")) do
    if talk.text == words then count = count + 1 end
  end
  return count
end

return sets
