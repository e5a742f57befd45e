-- Loads the route walker into the tab "Cave", and the target engine into "Target" or below the walker.

local function loadFolder(folder, layouts, scripts)
  for _, name in ipairs(layouts) do importStyle(folder .. name .. ".qnui") end
  for _, name in ipairs(scripts) do dofile(folder .. name .. ".lua") end
end

setDefaultTab("Cave")
CaveBot.Extensions = {}
loadFolder("/cavebot/", {"cavebot", "config", "editor"}, {
  "actions", "positions", "config", "editor", "example_functions", "recorder", "walking", "blocked", "retreat",
  "minimap", "additions", "searches", "unstuck",
  -- Extensions
  "sell_all", "depositor", "buy_supplies", "d_withdraw", "supply_check", "travel", "doors", "pos_check", "withdraw",
  "inbox_withdraw", "lure", "bank", "clear_tile", "tasker", "imbuing", "stand_lure",
  -- The engine sets up all of the above, so it comes last.
  "cavebot",
})

if storage.extras.joinBot then UI.Label("-- [[ TargetBot ]] --") else setDefaultTab("Target") end
TargetBot = {}
loadFolder("/targetbot/", {"looting", "target", "creature_editor"}, {
  "creature", "creature_attack", "creature_editor", "creature_priority", "looting", "walking", "target",
})
