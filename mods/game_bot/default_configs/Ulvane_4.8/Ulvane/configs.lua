-- The files of the heal rules, the attack rules and the supplies: three for each settings profile. Each is read into a
-- global table, which its tool changes in place and writes back with UlvaneConfigSave. Each character has rules and
-- supplies of his own; the files hold those of the last one.

local PROFILE_COUNT = 10
local MAX_BYTES = 100 * 1024 * 1024

local function profileFolder(number) return configDir .. "/Ulvane_configs/profile_" .. number end

for number = 1, PROFILE_COUNT do
  if not g_files.isFolder(profileFolder(number)) then g_files.makeFolder(profileFolder(number)) end
end

-- This client's: the settings file may already name another one's.
local profile = "Ulvane_configs/profile_" .. math.max(1, modules.client_options.getOption("profile") or 1)
local folder = configDir .. "/" .. profile .. "/"

-- The table, or nil and what is wrong.
local function decodeObject(text)
  if not text then return nil, "the file cannot be read" end
  local works, content = pcall(json.decode, text)
  if not works then return nil, content end
  -- An empty table may have been written as an empty list.
  if type(content) ~= "table" or #content > 0 then return nil, "the file holds no JSON object" end
  return content
end

local function read(file)
  local path = folder .. file
  if not g_files.exists(path) then return {} end
  local content, failure = decodeObject(g_files.read(path))
  assert(content, failure and "Error while reading config file (" .. path ..
    "). To fix this problem you can delete " .. file .. ". Details: " .. failure)
  return Config.load(profile, file:match("^%w+"))
end

HealBotConfig = read("HealBot.json")
AttackBotConfig = read("AttackBot.json")
SuppliesConfig = read("Supplies.json")

local KINDS = {
  heal = {file = "HealBot.json", content = function() return HealBotConfig end},
  atk = {file = "AttackBot.json", content = function() return AttackBotConfig end},
  supply = {file = "Supplies.json", content = function() return SuppliesConfig end},
}

-- Writes the table of "heal", "atk" or "supply". When that fails, the file keeps what it held.
function UlvaneConfigSave(kindName)
  local kind = type(kindName) == "string" and KINDS[kindName:lower()]
  if not kind then return end
  local works, text = pcall(json.encode, kind.content(), 2)
  assert(works, not works and "Error while saving config. it won't be saved. Details: " .. text)
  assert(#text <= MAX_BYTES, "config file is too big, above 100MB, it won't be saved")
  Config.save(profile, kind.file:match("^%w+"), kind.content(), "json")
end

-- A file that is not there yet is written with the tools' defaults: by them, what each of two clients changes is told
-- from what neither did.
schedule(0, function()
  for name, kind in pairs(KINDS) do
    if not g_files.exists(folder .. kind.file) then UlvaneConfigSave(name) end
  end
end)
