-- A whole extension, to copy from. To try it, add "extension_template" to the list in ../cavebot.lua, before "cavebot".
-- An extension may leave out any of its functions.

local Example = {}
CaveBot.Extensions.Example = Example

local textEdit

-- Once, while the set loads: build widgets, register actions and their buttons.
function Example.setup()
  textEdit = UI.createWidget("BotTextEdit")
  textEdit:setText("Hello")
  textEdit.onTextChange = function() CaveBot.save() end

  CaveBot.registerAction("sayhello", "orange", function(value, retries)
    if retries >= tonumber(value) then return true end
    say("hello " .. retries + 1)
    delay(250)
    return "retry"
  end)
  CaveBot.Editor.registerAction("sayhello", "say hello", {
    value = "5", title = "Say hello", description = "Says hello x times", validation = "[0-9]{1,5}",
  })
end

-- A route is loaded. `data` is what `onSave` gave when it was saved, or nil.
function Example.onConfigChange(configName, isEnabled, data)
  if data and data.text then textEdit:setText(data.text) end
end

-- The route is saved: this table goes into its file.
function Example.onSave() return {text = textEdit:getText()} end

-- For a function waypoint: return Example.run(retries, prev)
function Example.run(retries, prev)
  if retries > 10 then return true end
  say(textEdit:getText() .. " x" .. retries)
  delay(100 + 100 * retries)
  return "retry"
end
