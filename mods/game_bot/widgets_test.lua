-- A set's grid, bars, named configs and icons in a player's hands, and again after a restart.

drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local UNKNOWN_ID = 59999

local SCRIPT = [[
storage.items = storage.items or {59999}
storage.heal = storage.heal or {title = "HP"}
grid = UI.Container(function(_, items) storage.items = items end, true)
grid:setItems(storage.items)
UI.DualScrollItemPanel(storage.heal)
storage.spell = storage.spell or {text = "exura"}
UI.DualScrollPanel(storage.spell)
local function cast() said = storage.spell.text end
UI.Button("Cast", cast)
singlehotkey("F12", cast)
chooser = UI.Config()
control = Config.setup("routes", chooser, "json", function(name, on, data) told = {name = name, on = on, data = data} end)
hunting = macro(100, "Hunt", function() end)
icon = addIcon("hunt", {item = 3031, text = "Hunt", hotkey = "F7"}, hunting)
addIcon("lamp", {outfit = player:getOutfit()}, function() end)
clicks = 0
button = addIcon("button", {switchable = false, item = {id = 3031, count = 50}}, function() clicks = clicks + 1 end)
]]

local player = drive.enterGame("Rowan")
local run = sets.open("mine", not drive.restarted and {["main.lua"] = SCRIPT} or nil)
local function get(expression) return run("return " .. expression) end
local backpack = player:getInventoryItem(InventorySlotBack):getId()

if drive.restarted then
  local items = get("grid:getItems()")
  assert(#items == 2 and items[1].id == UNKNOWN_ID and items[2].id == backpack)
  assert(get("storage.heal.min") == drive.restarted.min and drive.findText(drive.restarted.min .. "% <= HP <= 80%"):isOn())
  assert(get("told.name") == "my_route" and get("told.on") and get("told.data.steps") == 3)
  assert(get("hunting.isOn()") and math.abs(get("icon"):getX() - drive.restarted.x) <= 1)
  return
end

-- The grid closes its gaps, takes no id twice, and keeps what it cannot show.
local slots, worn = get("grid").items, drive.find("backpack").item
drive.drag(worn, slots:getChildren()[4])
drive.drag(worn, slots:getChildren()[5])
assert(get("#storage.items") == 2 and slots:getChildren()[2]:getItemId() == backpack and #slots:getChildren() == 10)

drive.clickText("20% <= HP <= 80%")
local bar = drive.findText("20% <= HP <= 80%"):getParent().scroll1
local from = drive.pointOf(bar.sliderButton)
drive.drag(from, {x = from.x + 10, y = from.y})
assert(get("storage.heal.on") and get("storage.heal.min") > 20)

-- Half a spell is none.
local words = drive.findText("exura")
drive.click(words)
drive.press("End")
for character in (" vita"):gmatch(".") do
  drive.write(character)
  drive.pause(500)
  assert(get("storage.spell.text") == "exura")
end
drive.press("Enter")
assert(get("storage.spell.text") == "exura vita")
drive.write("hello")
drive.equal(modules.game_console.getConsole():getText(), "hello")  -- he is back in the chat
drive.press("Ctrl+A")

-- What he uses next goes by what he has written, and pasted from a web page.
for _, use in ipairs({function() drive.clickText("Cast") end, function() drive.press("F12") end}) do
  drive.click(words)
  drive.press("Ctrl+A")
  g_window.setClipboardText("exura\160")
  drive.press("Ctrl+V")
  drive.click(words)
  assert(get("storage.spell.text") == "exura vita", "he goes on in the same field")
  drive.press("End")
  drive.write("gran")
  use()
  assert(get("said") == "exura gran")
  run("storage.spell.text = 'exura vita'")
end

-- Named configs
local chooser = get("chooser")
local function answer(text)
  local dialog = rootWidget:getFocusedChild()
  dialog.text:setText(text)
  drive.click(dialog:descendantById("ok"))
end
assert(get("told.name") == nil)
for _, name in ipairs({"my  route", "spare"}) do
  drive.click(chooser.add)
  answer(name)
end
drive.click(chooser.remove)
assert(drive.findText("Do you want to remove config spare from routes?"))
drive.pause(500)
drive.clickText("Yes")
assert(get("told.name") == "my_route" and #get("Config.list('routes')") == 1)

drive.click(chooser.edit)
drive.expectLog("Invalid config format")
answer('{"steps": 3')
assert(g_files.read("/bot/mine/routes/my_route.json") == "[]")
assert(rootWidget:getFocusedChild().text:getText() == '{"steps": 3', "what was typed can be mended")
answer('{"steps": 3}')
drive.click(chooser.switch)
assert(get("told.on") and get("told.data.steps") == 3 and chooser.switch:getText() == "On")

-- Icons
local icon, stood = get("icon"), player:getPosition()
drive.click(icon)
assert(get("hunting.isOn()"))
drive.clickText("Hunt", sets.part("botPanel"))
assert(not icon.status:isOn())
drive.press("F7")
drive.click(get("button"))
assert(get("hunting.isOn()") and get("clicks") == 1)

local place, middle = icon:getX(), drive.pointOf(icon)
drive.drag(icon, {x = middle.x + 200, y = middle.y + 30})
assert(icon:getX() == place, "only with Ctrl")
run("hunting.setOn()")
drive.drag(icon, {x = middle.x + 200, y = middle.y + 30}, "Ctrl")
assert(math.abs(icon:getX() - place - 200) < 20 and get("hunting.isOn()"))
drive.pause(1000)
assert(player:getPosition().x == stood.x and player:getPosition().y == stood.y, "no click reached the map")
drive.shot("bot-widgets.png")

drive.restart({min = get("storage.heal.min"), x = icon:getX()})
