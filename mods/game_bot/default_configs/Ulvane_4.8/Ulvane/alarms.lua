-- Calls the player to the keys: with a sound, the window's title and a flash of the window.

local Forms = Ulvane.Forms

local SAY_MODE, PRIVATE_MODE, DAMAGE_MODE = 1, 4, 22
local PAUSE, PAUSE_AFTER_FALLBACK = 2000, 6000 -- ms between two alarms
local FALLBACK_SOUND = "sounds/alarm.ogg"
local ALARMS = {
  damageTaken = {"sounds/magnum.ogg", "Damage Received!"},
  customMessage = {"sounds/magnum.ogg", "Special Message!"},
  defaultMsg = {"sounds/magnum.ogg", "Default Message!"},
  privateMsg = {"sounds/Private_Message.ogg", "Private Message!"},
  lowHealth = {"sounds/Low_Health.ogg", "Low Health!"},
  lowMana = {"sounds/Low_Mana.ogg", "Low Mana!"},
  creatureDetected = {"sounds/magnum.ogg", "Creature Detected!"},
  playerAttack = {"sounds/Player_Attack.ogg", "Player Attack!"},
  playerDetected = {"sounds/Player_Detected.ogg", "Player Detected!"},
  creatureName = {FALLBACK_SOUND, "Special Creature Detected!"},
}
local TICK, NUMBER, TEXT = 1, 2, 3
local STYLES = {"AlarmCheckBox", "AlarmCheckBoxAndSpinBox", "AlarmCheckBoxAndTextEdit"}
local LIST, SETTINGS = 1, 2

local config = toolSettings("storage.alarms", {enabled = false})

-- The window

local window = Forms.window("AlarmsWindow")
local panels = {window.list, window.settingsList}

local button = Forms.toolPanel("alarms", tr("Alarms"), config, window).settings
button:setId("alerts")
button:setText("Edit")

function addAlarm(id, caption, default, kind, panel, tooltip)
  config[id] = Forms.withDefaults(config[id], kind == TICK and {} or {value = default})
  local row = UI.createWidget(STYLES[kind], panels[panel])
  local ui = Forms.parts(row)
  row:setId(id)
  ui.tick:setText(caption)
  ui.tick:setTooltip(tooltip)
  Forms.bindCheck(ui.tick, config[id], "enabled")
  if kind == NUMBER then Forms.bindValue(ui.value, config[id], "value") end
  if kind == TEXT then Forms.bindText(ui.text, config[id], "value") end
end

addAlarm("ignoreFriends", "Ignore Friends", nil, TICK, SETTINGS)
addAlarm("flashClient", "Flash Client", nil, TICK, SETTINGS)
addAlarm("damageTaken", "Damage Taken", nil, TICK, LIST)
addAlarm("lowHealth", "Low Health", 20, NUMBER, LIST)
addAlarm("lowMana", "Low Mana", 20, NUMBER, LIST)
addAlarm("playerAttack", "Player Attack", nil, TICK, LIST)
UI.Separator(window.list)
addAlarm("privateMsg", "Private Message", nil, TICK, LIST)
addAlarm("defaultMsg", "Default Message", nil, TICK, LIST)
addAlarm("customMessage", "Custom Message:", "", TEXT, LIST,
  "You can add text, that if found in any incoming message will trigger alert.\n You can add many, just separate them by comma.")
UI.Separator(window.list)
addAlarm("creatureDetected", "Creature Detected", nil, TICK, LIST)
addAlarm("playerDetected", "Player Detected", nil, TICK, LIST)
addAlarm("creatureName", "Creature Name:", "", TEXT, LIST,
  "You can add a name or part of it, that if found in any visible creature name will trigger alert.\n" ..
  "You can add many, just separate them by comma.")

-- Raising one

local silentUntil = now + PAUSE

local function isTicked(id) return config[id].enabled end

-- The client's own sounds are ".wav" files, which `playSound` finds too.
local function soundExists(file)
  return g_files.exists("/" .. file) or g_files.exists("/" .. file:gsub("%.ogg$", ".wav"))
end

local function raise(id)
  if not id or now < silentUntil then return end
  local sound, text = ALARMS[id][1], ALARMS[id][2]
  silentUntil = now + PAUSE
  if not soundExists(sound) then sound, silentUntil = FALLBACK_SOUND, now + PAUSE_AFTER_FALLBACK end
  if isTicked("flashClient") then g_window.flash() end
  g_window.setTitle(name() .. " - " .. text)
  playSound(sound)
end

-- What calls for one. Each of these gives the alarm's id, or a false value.

local function when(id, holds) return holds and isTicked(id) and id end
local function whenBelow(id, percent) return when(id, percent < (tonumber(config[id].value) or 0)) end

local function whenNamedIn(id, text)
  if not isTicked(id) then return end
  for _, phrase in ipairs(tostring(config[id].value):split(",")) do
    phrase = phrase:trim()
    if phrase ~= "" and Ulvane.hasPhrase(text, phrase) then return id end
  end
end

local function alarmOfCreature(creature)
  if creature:isLocalPlayer() or isTicked("ignoreFriends") and isFriend(creature) then return end
  return when("creatureDetected", true) or when("playerAttack", creature:isPlayer() and creature:showsTimedSquare())
    or when("playerDetected", creature:isPlayer()) or whenNamedIn("creatureName", creature:getName())
end

local function alarmOfSpectators()
  for _, creature in ipairs(getSpectators()) do
    local id = alarmOfCreature(creature)
    if id then return id end
  end
end

onTextMessage(function(mode, text)
  if config.enabled then raise(when("damageTaken", mode == DAMAGE_MODE) or whenNamedIn("customMessage", text)) end
end)

onTalk(function(speaker, _, mode, text)
  if not config.enabled or speaker == name() or isTicked("ignoreFriends") and isFriend(speaker) then return end
  raise(whenNamedIn("customMessage", text) or when("defaultMsg", mode == SAY_MODE) or
    when("privateMsg", mode == PRIVATE_MODE))
end)

macro(100, function()
  if not config.enabled or now < silentUntil then return end
  raise(whenBelow("lowHealth", hppercent()) or whenBelow("lowMana", manapercent()) or alarmOfSpectators())
end)
