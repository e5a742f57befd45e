-- The tab "Tools": scripts of your own, and small helpers.

dofile("/turns.lua")
dofile("/carried.lua")

local MONEY = {[3031] = true, [3035] = true}
local FULL_STACK = 100
local DROP_ITEMS = {283, 284, 285}
local MANA_TRAINING = {on = false, title = "MP%", text = "utevo lux", min = 80, max = 100}
local TRADE_MESSAGE = "I'm using QNClient Solvance!"

local EDITORS = {
  {
    key = "ingame_macros", button = "Ingame macro editor", title = "Macro editor",
    description = "You can add your custom macros (or any other script code) here",
  },
  {
    key = "ingame_hotkeys", button = "Ingame hotkey editor", title = "Hotkeys editor",
    description = "You can add your custom hotkeys/singlehotkeys here",
  },
}

local function isHunting() return TargetBot and TargetBot.isActive() end

local function isBag(container) return Carried.includes(container) and not Carried.isQuiver(container) end

-- Gives each item of the open containers that pass the test to `act`, until that answers true.
local function visitItems(test, act)
  for _, container in pairs(getContainers()) do
    if test(container) then
      for slot, item in ipairs(container:getItems()) do
        if act(item, container, slot - 1) then return end
      end
    end
  end
end

setDefaultTab("Tools")

-- Scripts of your own

for _, editor in ipairs(EDITORS) do
  UI.Button(editor.button, function()
    UI.MultilineEditorWindow(storage[editor.key] or "", {title = editor.title, description = editor.description}, function(text)
      storage[editor.key] = text
      reload()
    end)
  end)
end

UI.Separator()
for _, editor in ipairs(EDITORS) do runTypedScript(storage[editor.key]) end
setDefaultTab("Tools") -- they may have chosen another
UI.Separator()

UI.Button("Zoom In map [ctrl + =]", function() zoomIn() end)
UI.Button("Zoom Out map [ctrl + -]", function() zoomOut() end)

-- Tidying up

UI.Separator()
-- On for a new character: stacks of gold would fill his bag within hours, and then he takes no more loot or food.
if storage._macros["Exchange money"] == nil then storage._macros["Exchange money"] = true end
macro(1000, "Exchange money", function()
  visitItems(Carried.includes, function(item)
    if not MONEY[item:getId()] or item:getCount() ~= FULL_STACK then return false end
    if item:isMultiUse() then g_session.useWith(item, item) else g_session.use(item) end
    return true
  end)
end)

macro(1000, "Stack items", function()
  local stacks = {} -- item type -> the first stack with room
  visitItems(isBag, function(item, container, slot)
    if not item:isStackable() or item:getCount() >= FULL_STACK then return false end
    local stack = stacks[item:getId()]
    if not stack then
      stacks[item:getId()] = {place = container:getSlotPosition(slot), room = FULL_STACK - item:getCount()}
      return false
    end
    g_session.move(item, stack.place, math.min(stack.room, item:getCount()))
    return true
  end)
end)

macro(10000, "Anti Kick", function()
  local facing = direction()
  turn((facing + 1) % 4)
  turn(facing)
end)

UI.Separator()
UI.Label("Drop items:")
keepByCharacter("storage.dropItems")
if type(storage.dropItems) ~= "table" then storage.dropItems = DROP_ITEMS end
local dropGrid = UI.Container(function(_, items) storage.dropItems = items end, true)
dropGrid:setHeight(35)
dropGrid:setItems(storage.dropItems)

macro(5000, "drop items", function()
  if not storage.dropItems[1] or isHunting() then return end
  visitItems(Carried.includes, function(item)
    if not table.findbyfield(storage.dropItems, "id", item:getId()) then return false end
    Carried.drop(item)
    return true
  end)
end)

-- Training

UI.Separator()
UI.Label("Mana training")
local training = toolSettings("storage.manaTrain", MANA_TRAINING)
-- Between two spells there is time for one of his own that shares their cooldown.
local trainer = macro(4000, function()
  local value = math.min(100, manapercent())
  if isHunting() or value < training.min or value > training.max then return end
  if Turns.isReady(training.text) then say(training.text) end
end)
trainer.setOn(training.on == true)
UI.DualScrollPanel(training, function() trainer.setOn(training.on == true) end)

-- Advertising

UI.Separator()
keepByCharacter("storage.autoTradeMessage")
macro(60000, "Send message on trade", function()
  local channel, message = getChannelId("advertising") or getChannelId("trade"), storage.autoTradeMessage or ""
  if channel and message ~= "" then sayChannel(channel, message) end
end)
UI.TextEdit(storage.autoTradeMessage or TRADE_MESSAGE, function(_, text) storage.autoTradeMessage = text end)
UI.Separator()
