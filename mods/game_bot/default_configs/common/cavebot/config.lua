-- The walker's settings and their panel. Each route has its own, kept in its file.

local SETTINGS = {
  {"ping", "Server ping", 100},
  {"walkDelay", "Walk delay", 10},
  {"mapClick", "Use map click", false},
  {"mapClickDelay", "Map click delay", 100},
  {"ignoreFields", "Ignore fields", false},
  {"skipBlocked", "Skip blocked path", false},
  {"useDelay", "Delay after use", 400},
}

local Settings = {values = {}, default_values = {}, value_setters = {}}
CaveBot.Config = Settings

function Settings.setup()
  Settings.ui = UI.createWidget("CaveBotConfigPanel")
  for _, setting in ipairs(SETTINGS) do Settings.add(setting[1], setting[2], setting[3]) end
end

function Settings.show() Settings.ui:show() end
function Settings.hide() Settings.ui:hide() end

-- These two wire a row's control, and give the function that puts a value into it.

local function bindNumber(id, field)
  local isFilling = false
  field.onTextChange = function(_, text)
    local number = tonumber(text)
    if isFilling or not (number and math.abs(number) < math.huge) then return end
    Settings.values[id] = number
    CaveBot.save()
  end
  return function(value)
    Settings.values[id] = value
    isFilling = true
    field:setText(tostring(value))
    isFilling = false
  end
end

local function bindFlag(id, switch)
  local function setter(value)
    Settings.values[id] = value
    switch:setOn(value)
  end
  switch.onClick = function()
    setter(not switch:isOn())
    CaveBot.save()
  end
  return setter
end

local ROWS = {
  number = {style = "CaveBotConfigNumberValuePanel", bind = bindNumber},
  boolean = {style = "CaveBotConfigBooleanValuePanel", bind = bindFlag},
}

function Settings.add(id, title, defaultValue)
  if Settings.value_setters[id] then return CaveBot.report("Duplicated config key: " .. id) end
  local kind = ROWS[type(defaultValue)]
  if not kind then
    return CaveBot.report("Invalid default value of config for key " .. id .. ", should be number or boolean")
  end
  local row = UI.createWidget(kind.style, Settings.ui)
  row:setId(id)
  row.title:setText(title .. ":")
  Settings.default_values[id] = defaultValue
  Settings.value_setters[id] = kind.bind(id, row.value)
  Settings.value_setters[id](defaultValue)
end

function Settings.get(id)
  if Settings.values[id] == nil then return CaveBot.report("Invalid CaveBot.Config.get, id: " .. tostring(id)) end
  return Settings.values[id]
end

function Settings.save() return Settings.values end

function Settings.onConfigChange(configName, isEnabled, configData)
  local stored = type(configData) == "table" and configData or {}
  for id, default in pairs(Settings.default_values) do
    local value = stored[id]
    if type(default) == "number" then value = tonumber(value) end
    if type(value) ~= type(default) then value = default end
    Settings.value_setters[id](value)
  end
end
