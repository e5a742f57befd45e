-- The settings that several scripts share, in `storage.extras`, and their window. The small tools that they switch
-- stand in the files that are run at the end.

local Forms = Ulvane.Forms

local ALL_IN_ONE_TOOL = 9596
local DEFAULT_HEIGHT = 360

local settings = toolSettings("storage.extras")

extrasWindow = Forms.window("ExtrasWindow")
local left, right = extrasWindow.content.left, extrasWindow.content.right

local height = tonumber(settings.height) or 0
extrasWindow:setHeight(height > 0 and height or DEFAULT_HEIGHT)
extrasWindow.onGeometryChange = function(_, rect, before)
  if before.height > 0 and rect.height ~= before.height then settings.height = rect.height end
end

-- Controls

local function addControl(style, id, title, default, column, tooltip)
  if type(settings[id]) ~= type(default) then settings[id] = default end
  local control = UI.createWidget(style, column)
  control:setId(id)
  local label = control:childById("text") or control
  label:setText(title)
  label:setTooltip(tooltip)
  return control, Forms.parts(control)
end

local function addCheckBox(id, title, default, column, tooltip, changed)
  Forms.bindSwitch(addControl("ExtrasCheckBox", id, title, default, column, tooltip), settings, id, changed)
end

local function addItem(id, title, default, column, tooltip)
  local _, ui = addControl("ExtrasItem", id, title, default, column, tooltip)
  ui.item:setTooltip(tooltip)
  Forms.bindItem(ui.item, settings, id)
end

local function addTextEdit(id, title, default, column, tooltip)
  local _, ui = addControl("ExtrasTextEdit", id, title, default, column, tooltip)
  Forms.bindText(ui.textEdit, settings, id)
end

-- The scripts that read these numbers never get 0, but for the rounds, where it means no limit.
local function addScrollBar(id, title, min, max, default, column, tooltip)
  local _, ui = addControl("ExtrasScrollBar", id, title, default, column, tooltip)
  local function changed(value)
    ui.text:setText(title .. ": " .. value)
    if value == 0 and id ~= "huntRoutes" then value = 1 end
    settings[id] = value
  end
  ui.scroll:setTooltip(tooltip)
  ui.scroll:setMinimum(min)
  ui.scroll:setMaximum(max)
  ui.scroll:setStep(max - min > 1000 and 100 or max - min > 100 and 10 or 1)
  Forms.bindValue(ui.scroll, settings, id, changed)
  changed(ui.scroll:getValue())
end

-- The friend healer tells vocations by the marks that "Check Players" writes.
local function warnHealer(areChecked)
  local healer = rootWidget:childById("newHealer")
  if not healer then return end
  local title = healer:descendantById("vocations"):childById("title")
  title:setColor(areChecked and "#dfdfdf" or "#d9321f")
  title:setTooltip(areChecked and "" or "! WARNING ! \nTurn on check players in extras to use this feature!")
end

for _, tool in ipairs({"rope", "shovel", "machete", "scythe"}) do
  addItem(tool, tool:capitalize() .. " Item", ALL_IN_ONE_TOOL, left,
    "This item will be used in various bot related scripts as default " .. tool .. " item.")
end
addCheckBox("pathfinding", "CaveBot Pathfinding", true, left,
  "Cavebot will automatically search for first reachable waypoint after missing 10 goto's.")
addScrollBar("talkDelay", "Global NPC Talk Delay", 0, 2000, 1000, left,
  "Breaks between each talk action in cavebot (time in miliseconds).")
addScrollBar("looting", "Max Loot Distance", 0, 50, 40, left,
  "Every loot corpse futher than set distance (in sqm) will be ignored and forgotten.")
addScrollBar("lootDelay", "Loot Delay", 0, 1000, 200, left,
  "Wait time for loot container to open. Lower value means faster looting. \n" ..
  " WARNING if you are having looting issues(e.g. container is locked in closing/opnening), increase this value.")
addScrollBar("huntRoutes", "Hunting Rounds Limit", 0, 300, 50, left,
  "Round limit for supply check, if character already made more rounds than set, on next supply check will return to city.")
addScrollBar("killUnder", "Kill monsters below", 0, 100, 1, left,
  "Force TargetBot to kill added creatures when they are below set percentage of health - will ignore all other TargetBot settings.")
addScrollBar("gotoMaxDistance", "Max GoTo Distance", 0, 127, 30, left,
  "Maximum distance to next goto waypoint for the bot to try to reach.")
addCheckBox("lootLast", "Start loot from last corpse", true, left,
  "Looting sequence will be reverted and bot will start looting newest bodies.")
addCheckBox("joinBot", "Join TargetBot and CaveBot", false, left, "Cave and Target tabs will be joined into one.")
addCheckBox("reachable", "Target only pathable mobs", false, left, "Ignore monsters that can't be reached.")
addCheckBox("title", "Custom Window Title", true, right, "Personalize Drevik window name according to character specific.")
addCheckBox("separatePm", "Open PM's in new Window", false, right,
  "PM's will be automatically opened in new tab after receiving one.")
addTextEdit("useAll", "Use All Hotkey", "", right,
  "Set hotkey for universal actions - rope, shovel, scythe, use, open doors")
addCheckBox("timers", "MW & WG Timers", true, right, "Show times for Magic Walls and Wild Growths.")
addCheckBox("antiKick", "Anti - Kick", true, right, "Turn every 10 minutes to prevent kick.")
addCheckBox("stake", "Skin Monsters", false, left, "Automatically skin & stake corpses when cavebot is enabled")
addCheckBox("oberon", "Auto Reply Oberon", true, right, "Auto reply to Grand Master Oberon talk minigame.")
addCheckBox("autoOpenDoors", "Auto Open Doors", true, right, "Open doors when trying to step on them.")
addCheckBox("bless", "Buy bless at login", true, right, "Say !bless at login.")
addCheckBox("reUse", "Keep Crosshair", false, right, "Keep crosshair after using with item")
addCheckBox("suppliesControl", "TargetBot off if low supply", false, left,
  "Turn off TargetBot if either one of supply amount is below 50% of minimum.")
addCheckBox("holdMwall", "Hold MW/WG", true, right,
  "Mark tiles with below hotkeys to automatically use Magic Wall or Wild Growth")
addTextEdit("holdMwHot", "Magic Wall Hotkey: ", "", right)
addTextEdit("holdWgHot", "Wild Growth Hotkey: ", "", right)
addCheckBox("checkPlayer", "Check Players", false, right,
  "Auto look on players and mark level and vocation on character model", warnHealer)
addCheckBox("nextBackpack", "Open Next Loot Container", true, left,
  "Auto open next loot container if full - has to have the same ID.")
addCheckBox("highlightTarget", "Highlight Current Target", true, right,
  "Additionaly hightlight current target with red glow")

setDefaultTab("Main")
UI.Button("Ulvane Settings and Scripts", function() Forms.show(extrasWindow) end)
UI.Separator()

setDefaultTab("Tools")
for _, part in ipairs({"fields", "use", "character", "chat"}) do dofile("/Ulvane/parts/extras_" .. part .. ".lua") end
