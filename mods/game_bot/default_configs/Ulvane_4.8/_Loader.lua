-- Loads the library in the folder "Ulvane". Scripts of your own go beside this file, and run after it.

local SCRIPTS = {
  -- All others need these five while they load: keep them first, in this order.
  "main", "items", "ulib", "new_cavebot_lib", "configs",
  "extras", "cavebot", "playerlist", "BotServer", "alarms", "Conditions", "Equipper", "pushmax", "combo", "HealBot",
  "new_healer", "AttackBot", "ingame_editor", "Dropper", "Containers", "quiver_manager", "quiver_label", "tools",
  "antiRs", "depot_withdraw", "eat_food", "equip", "exeta", "analyzer", "spy_level", "supplies", "depositer_config",
  "npc_talk", "zedo_menu", "hold_target", "cavebot_control_panel",
}

local LAYOUT_EXTENSIONS = {ui = true, qnui = true}

for _, file in ipairs(g_files.list(configDir .. "/Ulvane")) do
  local extension = file:match("%.([^.]*)$") or ""
  local path = "/Ulvane/" .. file
  -- importStyle takes only names in ".qnui" for files, and anything else for the layout itself.
  if LAYOUT_EXTENSIONS[extension:lower()] then importStyle(extension == "qnui" and path or g_files.read(configDir .. path)) end
end

for _, name in ipairs(SCRIPTS) do dofile("/Ulvane/" .. name .. ".lua") end

setDefaultTab("Main")
UI.Separator()
UI.Label("Private Scripts:")
UI.Separator()
