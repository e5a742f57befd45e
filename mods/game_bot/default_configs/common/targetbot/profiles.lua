-- The targeting profiles: their files, the list of rules and its buttons.

local Creature, Looting = TargetBot.Creature, TargetBot.Looting

local PROFILE_FOLDER = "targetbot_configs"

local selector, onLoad
local skippedProfile -- its name, while its file holds something that could not be loaded
local isUnsaved = false -- what was made before there was a profile for it, and goes into the first one

function TargetBot.profilePath(profile) return configDir .. "/" .. PROFILE_FOLDER .. "/" .. profile .. ".json" end

-- False when a part of it had to be skipped.
local function loadRules(rules)
  Creature.resetConfigs()
  if type(rules) ~= "table" then return rules == nil end
  local loaded = 0
  for _, rule in ipairs(rules) do
    if Creature.addConfig(rule) then loaded = loaded + 1 end
  end
  return loaded == table.size(rules)
end

local function loadProfile(profile, isOn, data)
  if profile and isUnsaved and data and table.size(data) == 0 then
    TargetBot.save()
    data = Config.load(PROFILE_FOLDER, profile)
  end
  isUnsaved = false
  isOn = isOn and data ~= nil
  if not profile then data = {} end
  if data then
    local hasAllRules = loadRules(data.targeting)
    local isNew = profile and table.size(data) == 0 -- it begins with the loot that the panel shows
    local hasAllLooting = isNew or Looting.update(data.looting or {})
    skippedProfile = not (hasAllRules and hasAllLooting and #data == 0) and profile or nil
    -- Just added: one that cannot be read is empty here, too, and stays as it is.
    if isNew and selector and Config.loadRaw(PROFILE_FOLDER, profile) == "[]" then TargetBot.save() end
  end
  onLoad(isOn)
end

local function keepSkippedProfile()
  local path = TargetBot.profilePath(skippedProfile)
  local aside, text = path .. "." .. os.time() .. ".broken", g_files.read(path)
  if text and not g_files.write(aside, text) then return false end
  info("A part of this profile could not be loaded. Its old file is kept as " .. aside)
  skippedProfile = nil
  return true
end

function TargetBot.save()
  local profile = selector.getActiveConfigName()
  if not profile then
    isUnsaved = true
    return info("Add a TargetBot profile first: without one, nothing is saved.")
  end
  if profile == skippedProfile and not keepSkippedProfile() then return error("Can't save config " .. profile) end
  local data = {targeting = {}, looting = {}}
  for i, entry in ipairs(TargetBot.targetList:getChildren()) do data.targeting[i] = entry.value end
  Looting.save(data.looting)
  selector.save(data)
end

-- The rules

-- A dialog's rule belongs to the profile for which it was opened. `change` gets the rules of that profile's file, and
-- answers whether it has changed them.
function TargetBot.changeOtherProfile(profile, change)
  local data = g_files.exists(TargetBot.profilePath(profile)) and Config.load(PROFILE_FOLDER, profile)
  if not data or type(data.targeting) ~= "table" or not change(data.targeting) then
    return info("The rule is no longer in its list.")
  end
  Config.save(PROFILE_FOLDER, profile, data, "json")
end

function TargetBot.profileInList() return selector.getActiveConfigName() end

-- Gives the selector. `whenLoaded` gets whether the targeting is on.
function TargetBot.setupProfiles(widget, buttons, whenLoaded)
  onLoad = whenLoaded
  buttons.add.onClick = function()
    local profile = TargetBot.profileInList()
    Creature.edit(nil, function(rule)
      if profile ~= TargetBot.profileInList() then
        return TargetBot.changeOtherProfile(profile, function(rules)
          table.insert(rules, rule)
          return true
        end)
      end
      Creature.addConfig(rule, true)
      TargetBot.save()
    end)
  end

  buttons.edit.onClick = function()
    local entry = TargetBot.targetList:getFocusedChild()
    if entry then Creature.editEntry(entry) end
  end

  buttons.remove.onClick = function()
    local entry = TargetBot.targetList:getFocusedChild()
    if not entry then return end
    entry:destroy()
    Creature.resetConfigsCache()
    TargetBot.save()
  end

  selector = Config.setup(PROFILE_FOLDER, widget, "json", loadProfile)
  return selector
end
