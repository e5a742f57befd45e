-- A script of your own that is typed in the game. It runs at each load, as if it were a file of the set.

setDefaultTab("Tools")

UI.Button("Ingame script editor", function()
  local options = {title = "Hotkeys editor", description = "You can add your custom scripts here"}
  UI.MultilineEditorWindow(storage.ingame_hotkeys or "", options, function(text)
    storage.ingame_hotkeys = text
    reload()
  end)
end)

UI.Separator()
if type(storage.ingame_hotkeys) == "string" and #storage.ingame_hotkeys > 3 then
  local hasRun, failure = pcall(function() assert(load(storage.ingame_hotkeys))() end)
  if not hasRun then error("Ingame edior error:\n" .. tostring(failure)) end
end
setDefaultTab("Tools")
UI.Separator()
