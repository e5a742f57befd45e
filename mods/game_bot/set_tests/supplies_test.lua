-- "Supply Settings" in a player's hands, and the supply check that reads them.
drive.atVersions(860, 1525)
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local MANA_POTION = 268
local FILE = "/bot/Ulvane_4.8/Ulvane_configs/profile_1/Supplies.json"
local world = drive.world()
local function stored() return json.decode(g_files.read(FILE)).supplies end
drive.enterGame("Rowan")
g_window.resize({width = 1020, height = 1000})  -- room for the bag beside the bot
routes.openBackpack()

-- A file of the older form, from when all characters shared it
g_files.write("/bot/Ulvane_4.8/storage/profile_1.json", '{"_macros": {}}')
g_settings.setNode("bot", {["Rowan_" .. drive.version] = {enabled = false}})
g_files.write(FILE, json.encode({supplies = {
  currentProfile = "gone",
  Old = {item1 = 237, item1Min = 0, item1Max = 200, item2 = 0, item3 = 238, item5 = 239, capValue = "150"},
}}))
local run = routes.open("Ulvane_4.8")
assert(table.size(stored().Old.items) == 2 and stored().Old.items["237"].max == 200 and stored().Old.capValue == "150")

routes.press("Supply Settings")
local window = drive.find("suppliesWindow")
local function slot(row) return row:childById("id") end
local function write(field, text)
  drive.click(field)
  drive.press("Ctrl+A")
  drive.write(text)
end
local function profile(name) return drive.findText(name, window.profiles) end

local row = window.items:lastChild()
drive.drag(routes.slotOf(MANA_POTION), slot(row))
write(row.min, "6")
write(row.max, "20")
write(row.avg, "30")
drive.expectLog("Ulvane[Drop Tracker]: Item already added!")
drive.drag(routes.slotOf(MANA_POTION), slot(window.items:lastChild()))
assert(window.items:childCount() == 4 and run("return getEmptyItemPanels()") == 1)
drive.wheel(window.increment, "up")
assert(run("return Supplies.isSupplyItem(268).max") == 50)
drive.wheel(window.increment, "down")
drive.click(window.decrement)
assert(run("return Supplies.isSupplyItem(268).max") == 36 and run("return Supplies.isSupplyItem('237').max") == 200)
slot(window.items:firstChild()):setItemId(0)
assert(window.items:childCount() == 3 and not run("return Supplies.isSupplyItem(237)"))

-- Profiles
drive.click(window.newProfile)
drive.click(window.newProfile)
drive.shot("bot-supplies.png")
drive.click(profile("Profile #2"))
assert(window.items:childCount() == 1 and stored().Old.items["268"].min == 6 and stored().currentProfile == "Profile #2")
drive.click(profile("Profile #2").remove)
assert(stored().currentProfile == "Old" and window.items:childCount() == 3)
drive.click(window.newProfile)
assert(profile("Profile #2") and profile("Profile #3"))
drive.expectLog("A profile cannot be named")
for _, name in ipairs({" ", "Profile #3", "currentProfile", "item1", "Rats"}) do
  drive.pause(600)
  drive.doubleClick(profile("Old"))
  routes.answer(name)
end
assert(stored().currentProfile == "Rats" and stored().Rats.items["268"] and not stored().Old)

-- Each shortage sends the walker to refill.
local function check()
  routes.play("gotolabel:check\nlabel:hunt\nfunction:CaveBot.gotoLabel('end') return true\n" ..
              "label:check\nsupplycheck:hunt\nlabel:end")
  for i = #drive.log(), 1, -1 do
    local text = drive.log()[i]:match("CaveBot%[SupplyCheck%]: (.*) Last round took: %d+s")
    if text then return text end
  end
end
assert(check() == "Not enough item: 268(only 5 left). Going on refill.")
write(window.items:childById("268").min, "5")
assert(check() == "Enough supplies. Hunting. Round (0/50).")
write(window.capValue, "099999")
write(window.staminaValue, "x")
assert(window.staminaValue:getText() == "0" and run("return Supplies.getAdditionalData().capacity.value") == "99999")
write(window.staminaValue, "9999")
for _, case in ipairs({
  {"capSwitch", "Not enough capacity"}, {"SoftBoots", "No soft boots left"}, {"staminaSwitch", "Stamina ran out"},
  {"imbues", "Imbues ran out"},
}) do
  drive.click(window[case[1]])
  assert(check() == case[2] .. ". Going on refill.", case[1])
end

-- Far from its spot the check goes back four times.
assert(routes.play("label:hunt\nsupplycheck:hunt,1000,1000,7") and routes.logged("Missed supply check!") == 4)

-- What was typed is kept, also when the set ends while the window is open.
write(window.items:childById("268").max, "77")
run = routes.open("Ulvane_4.8")
assert(run("return Supplies.isSupplyItem(268).max") == 77 and run("return Supplies.getAdditionalData().imbues.enabled"))

-- The TargetBot, switched off when supplies ran short, comes on again with them, also after a new login.
run("storage.extras.suppliesControl = true TargetBot.setOn()")
run("Supplies.show()")
drive.find("suppliesWindow").items:childById("268").min:setValue(9)
routes.start("delay:1000")
assert(drive.waitFor(function() return run("return TargetBot.isOff()") end, 5000))
run = routes.open("Ulvane_4.8")
drive.pause(1500)
assert(run("return TargetBot.isOff()"))
world:give("Rowan", {id = MANA_POTION, count = 20})
assert(drive.waitFor(function() return run("return TargetBot.isOn()") end, 5000))
run("CaveBot.setOff()")

-- Each character has profiles of his own, and a new one buys what heals him. When the chosen one is gone, the route ends.
drive.logOut()
drive.enterGame("Mira")
run = routes.open("Ulvane_4.8")
routes.press("Supply Settings")
window = drive.find("suppliesWindow")
assert(window.profiles:childCount() == 1 and window.items:childById("266") and not window.items:childById("268"))
for _ = 1, 7 do drive.click(window.newProfile) end
assert(window.profiles:childCount() == 7)
routes.start("delay:100000")
drive.expectLog('The hunt has ended: the chosen supply profile is gone. Choose another one, or it buys by "Profile #2".')
drive.click(profile("Default").remove)
assert(run("return CaveBot.isOff()"))

-- An archer buys what she shoots, too. Without it there is no hunt.
drive.logOut()
drive.enterGame("Wren")
run = routes.open("Ulvane_4.8")
assert(run("return Supplies.isSupplyItem(3447)"))
drive.expectLog("The targeting is off")
drive.expectLog("The hunt has ended: the character has nothing left to shoot.")
world:give("Wren", 3052, InventorySlotAmmo)
routes.start("function:return CaveBot.isFitToHunt()")
assert(drive.waitFor(function() return run("return CaveBot.isOff()") end, 2000))
