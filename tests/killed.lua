-- The client saves all that it can, again and again, and is killed at some moment of that. The next start finds every
-- file whole (or it would complain in the log), and in them what had been saved.

local KILLS, LONGEST_LIFE = drive.option(1, 8), 900000  -- real microseconds
local SET, SAVED = "Ulvane_4.8", "/saved.kept"

drive.world(1525)
local savedThings = assert(loadstring(g_files.read("/tests/drive/saved_things.lua"), "@saved_things.lua"))()
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local kills = drive.restarted and drive.restarted.kills or 0

local saved = json.decode(g_files.read(SAVED) or '{"number": 0, "files": []}')
for _, path in ipairs(saved.files) do assert(g_files.exists(path), path .. " is lost") end
assert(g_settings.getNumber("counted", 0) >= saved.number, "the settings have lost what was saved")

local function enter()
  drive.enterGame("Aldric")
  drive.world():keepPeace()
  local isOpen, run = pcall(sets.open, SET)
  return isOpen and run or sets.open(SET)  -- killed while it was starting, it waits to be switched on again
end

local function saveAll(run, number)
  g_settings.set("counted", number)
  run("storage.counted = " .. number .. " HealBotConfig.counted = storage.counted UlvaneConfigSave('heal') saveConfig()")
  for _, change in ipairs(savedThings.changes) do change(number) end
  drive.pause(4000)  -- the longest that a change waits
  drive.logOut()
  g_settings.save()
  local files = {}
  for _, path in ipairs(drive.userFiles()) do
    if not path:find("%.new$") then files[#files + 1] = path end
  end
  g_files.write(SAVED, json.encode({number = number, files = files}))
end

local run = enter()
assert(run("return math.min(storage.counted or 0, HealBotConfig.counted or 0)") >= saved.number, "the bot has lost what was saved")
if saved.number > 0 then
  local text = json.encode(modules.game_actionbar.ApiJson.getMapping(1, 1))
  assert(tonumber(text:match("word (%d+)")) >= saved.number, "the action bar has lost what was saved")
end

saveAll(run, saved.number + 1)
if kills == KILLS then return end
drive.kill({kills = kills + 1}, math.ceil(LONGEST_LIFE * (kills + 1) / KILLS))
for number = saved.number + 2, math.huge do saveAll(enter(), number) end
