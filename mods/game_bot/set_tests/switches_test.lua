-- Whatever acts by itself is on only for those who have switched it on: a new character finds each tool's switches as at
-- the set's very first start. What leads him about is in functions/own_values_test.lua.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local set = drive.version == 860 and "cavebot_1.3" or "Ulvane_4.8"
local BAG_SWITCHES = {"purse", "sort", "forceOpen", "lootBag"}
drive.world():keepPeace()

local function switches()
  local found = {}
  local function add(place, widgets)
    for i, widget in ipairs(widgets) do
      if widget.styleName:find("Switch") or widget.styleName:find("ExtrasCheckBox") then found[place .. i] = widget end
    end
  end
  for _, tab in ipairs {"Main", "HP", "Tools"} do
    drive.clickText(tab, sets.part("botTabs"))
    add(tab, sets.part("botPanel"):descendants())
  end
  if set ~= "Ulvane_4.8" then return found end
  add("extras", drive.find("extrasWindow"):descendants())
  for _, id in ipairs(BAG_SWITCHES) do found[id] = drive.find("containersWindow"):descendantById(id) end
  return found
end

local function states()
  local found = {}
  for name, switch in pairs(switches()) do
    found[name] = switch:getText() .. ": " .. tostring(switch:isOn() or switch.isChecked and switch:isChecked() or false)
  end
  return found
end

drive.enterGame("Rowan")
sets.open(set)
local first = states()
for _, switch in pairs(switches()) do switch:click() end
local chosen = states()
for name, state in pairs(first) do assert(chosen[name] ~= state, state) end
drive.logOut()

drive.enterGame("Aldric")
sets.open(set)
local new = states()
for name, state in pairs(first) do assert(new[name] == state, state .. " for the first, " .. tostring(new[name])) end
drive.logOut()

drive.enterGame("Rowan")
sets.open(set)
local kept = states()
for name, state in pairs(chosen) do assert(kept[name] == state, state .. " as he left it, " .. tostring(kept[name])) end
