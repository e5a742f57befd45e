-- The five profiles of a rule tool, with their panel and the operations by which scripts switch them.

local Forms = Ulvane.Forms
local COUNT = 5

local function isProfileNumber(n) return type(n) == "number" and n % 1 == 0 and n >= 1 and n <= COUNT end

-- The tool gives:
--   name            of its switch and in its messages
--   panel           a BotProfilePanel
--   config, configName, kind   its rule table, the name of that, and what UlvaneConfigSave calls it
--   listKey, numberKey   where the table holds the profiles and the number of the active one
--   defaults()      a new profile without its name
-- The result has `active`, the profile in use. Call `start` with the tool's window and a function that shows a profile
-- in it; that gives the tool's public object.
function Ulvane.createProfiles(tool)
  local profiles, config, panel = {}, tool.config, Forms.parts(tool.panel)
  local showInWindow

  local function fresh(number) return Forms.withDefaults({name = "Profile #" .. number}, tool.defaults()) end

  local place = tool.configName .. "." .. tool.listKey
  local list = toolSettings(place)
  for number = 1, COUNT do toolSettings(place .. "." .. number, fresh(number)) end
  keepByCharacter(tool.configName .. "." .. tool.numberKey)
  if not isProfileNumber(config[tool.numberKey]) then config[tool.numberKey] = 1 end

  function profiles.save() UlvaneConfigSave(tool.kind) end
  function profiles.showName() panel.name:setText(profiles.active.name) end

  local function activate(number)
    config[tool.numberKey], profiles.active = number, list[number]
    for each = 1, COUNT do panel[tostring(each)]:setOn(each == number) end
    Forms.bindSwitch(panel.title, profiles.active, "enabled", profiles.save)
    profiles.showName()
    showInWindow(profiles.active)
  end

  function profiles.reset()
    local number = config[tool.numberKey]
    list[number] = fresh(number)
    activate(number)
  end

  local function setEnabled(on)
    profiles.active.enabled = on
    panel.title:setOn(on)
    profiles.save()
  end

  local function setActiveProfile(n)
    if not isProfileNumber(n) then
      return error("[" .. tool.name .. "] wrong profile parameter! should be 1 to 5 is " .. tostring(n))
    end
    activate(n)
    profiles.save()
  end

  function profiles.start(window, showProfile)
    showInWindow = showProfile
    panel.title:setText(tr(tool.name))
    panel.settings.onClick = function() Forms.show(window) end
    for number = 1, COUNT do panel[tostring(number)].onClick = function() setActiveProfile(number) end end
    activate(config[tool.numberKey])
    return {
      isOn = function() return profiles.active.enabled end,
      isOff = function() return not profiles.active.enabled end,
      setOn = function() setEnabled(true) end,
      setOff = function() setEnabled(false) end,
      getActiveProfile = function() return config[tool.numberKey] end,
      setActiveProfile = setActiveProfile,
      show = function() Forms.show(window) end,
    }
  end

  return profiles
end
