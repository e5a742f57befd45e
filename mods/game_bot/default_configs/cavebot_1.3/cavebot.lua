-- Loads the route walker into the tab "Cave" and the target engine into the tab "Target".

local function loadFolder(folder, layouts, scripts)
  for _, name in ipairs(layouts) do importStyle(folder .. name .. ".qnui") end
  for _, name in ipairs(scripts) do dofile(folder .. name .. ".lua") end
end

setDefaultTab("Cave")
CaveBot = {Extensions = {}}
loadFolder("/cavebot/", {"cavebot", "config", "editor", "supply"}, {
  "actions", "positions", "config", "editor", "example_functions", "recorder", "walking", "blocked", "retreat",
  -- Extensions. Write your own after extension_template.lua and name it here.
  "depositer", "supply",
  -- The engine sets up all of the above, so it comes last.
  "cavebot",
})

setDefaultTab("Target")
TargetBot = {}
loadFolder("/targetbot/", {"looting", "target", "creature_editor"}, {
  "creature", "creature_attack", "creature_editor", "creature_priority", "looting", "walking", "target",
})
