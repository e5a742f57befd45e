-- What a set gets of the client under the client's own names. These are the very objects, not copies.

local shared = {
  "print", "pairs", "ipairs", "tostring", "tonumber", "type", "pcall", "assert", "setmetatable", "collectgarbage",
  "gcinfo", "math", "table", "string", "bit", "bit32",
  "tr", "Directions", "rootWidget", "json", "base64", "regexSearch",
  "g_keyboard", "g_settings", "g_files", "g_session", "g_world", "g_widgets", "g_sound", "g_window", "g_mouse",
  "g_types", "g_clock",
  "GameColorizedLootValue", "AutoFocusNone",
  "OutputMessage", "Item", "Creature", "ThingType", "Effect", "Missile", "Player", "Monster", "StaticText",
}
for _, name in ipairs(shared) do sandbox[name] = _G[name] end

sandbox.os = {time = os.time, difftime = os.difftime, date = os.date, clock = os.clock}
sandbox.g_system = {openWebAddress = g_system.openWebAddress, openFolder = g_system.openFolder}
