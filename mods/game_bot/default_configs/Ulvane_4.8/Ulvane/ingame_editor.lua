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
runTypedScript(storage.ingame_hotkeys)
setDefaultTab("Tools")
UI.Separator()
