-- The larger script set hunts and refills for an hour of the game's clock, with chat, battle list, nine full action bars
-- and all analysers open. The client's own work is measured frame by frame.
--
--   build/harvoqn-drive tests/benchmarks/long_hunt.lua 10      for ten minutes
local minutes = drive.option(1, 60)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local GOLD, MANA_POTION, BACKPACK = 3031, 268, 2854

g_window.resize({width = 1920, height = 1080})
local world = drive.world(1525)
local player = drive.enterGame("Rowan")
world:setLevel("Rowan", 100)
world:setMoney("Rowan", 1000000)
routes.openBackpack()

local function openWindows()
  local options, store = modules.client_options, modules.game_actionbar.ApiJson
  for bar = 1, 9 do
    for slot = 1, 50 do
      if slot % 3 == 0 then
        store.createOrUpdateAction(bar, slot, "UseOnYourself", MANA_POTION)
      else
        store.createOrUpdateText(bar, slot, slot % 3 == 1 and "exura" or "utani hur", true)
      end
    end
  end
  for _, name in ipairs({"showLeftPanel", "showLeftExtraPanel", "showRightExtraPanel", "allActionBar13", "allActionBar46",
                         "allActionBar79"}) do
    options.setOption(name, true)
  end
  for _, side in ipairs({"Bottom", "Left", "Right"}) do
    for number = 1, 3 do options.setOption("actionBarShow" .. side .. number, true) end
  end
  if not drive.find("battleWindow"):isVisible() then drive.click("battleButton") end
  for _, name in ipairs({"hunting", "loot", "supply", "impact", "damage", "xp", "drop", "party", "boss"}) do
    modules.game_analyser.toggleAnalysers(name .. "Button")
  end
end

local function startHunt()
  g_files.write("/bot/Ulvane_4.8/targetbot_configs/round.json", json.encode({
    targeting = {{name = "*", priority = 1, danger = 1, maxDistance = 6, chase = true}},
    looting = {items = {{id = GOLD}}, containers = {{id = BACKPACK}}, maxDanger = 10, minCapacity = 0},
  }))
  routes.open("Ulvane_4.8")("TargetBot.setCurrentProfile('round') Supplies.addSupplyItem(268, 4, 20)")
  local drink = "label:startHunt\nfunction:useWith(268, player) return true"
  routes.start((g_files.read(routes.path("Town_rats")):gsub("label:startHunt", drink)))
end

startHunt()
openWindows()
drive.setFrames("compared")
drive.pause(3000)

local kStep, kLimit = 50, 8000  -- microseconds
local frames, counts, longest, overLimit = 0, {}, 0, 0
local function hunt(ms)
  for _ = 1, ms / 17 do
    local before = drive.work()
    drive.pause()
    local work = drive.work() - before
    local step = math.ceil(work / kStep)
    frames, counts[step], longest = frames + 1, (counts[step] or 0) + 1, math.max(longest, work)
    if work > kLimit then overLimit = overLimit + 1 end
  end
end

local function workOfShare(share)
  local seen, step = 0, -1
  while seen < frames * share do
    step = step + 1
    seen = seen + (counts[step] or 0)
  end
  return step * kStep / 1000
end

-- Kilobytes in use, without what the practice world records for tests.
local function keptMemory()
  world:forgetRequests()
  collectgarbage()
  drive.pause()
  collectgarbage()
  return drive.allocated() + collectgarbage("count")
end

local experience, kept = player:getExperience(), {}
for minute = 1, minutes do
  world:setHealth("Rowan", 100000)
  for line = 1, 12 do
    drive.send("onTalk", {name = "Ann", mode = 1, text = "Minute " .. minute .. ", and line " .. line .. " of it."})
    hunt(5000)
  end
  kept[minute] = keptMemory()
end
assert(player:getExperience() > experience, "nothing was killed")

--- Caches fill and are emptied, so that only the least of several minutes tells what has really grown.
local function leastMemory(from, to)
  return math.min(unpack(kept, math.ceil(minutes * from), math.ceil(minutes * to)))
end

drive.figure("hunt: half of the frames", workOfShare(0.5), "ms")
drive.figure("hunt: 999 of 1000 frames", workOfShare(0.999), "ms")
drive.figure("hunt: the longest frame", longest / 1000, "ms", kLimit / 1000)
drive.figure("hunt: memory's growth in half its time", (leastMemory(0.75, 1) - leastMemory(0.25, 0.5)) / 1024, "MB", 1)
print(string.format("  %d of %d frames are over the limit; %d refills", overLimit, frames,
                    routes.run("return Ulvane.CaveBotData.refills")))
