-- The extras for the character and those around him: the window's title, blessings, staying online, marks on others.

local settings = storage.extras

-- By the vocation's number; a promoted one has 10 more.
local VOCATION_CODES = {"EK", "RP", "MS", "ED", "EM"}
local VOCATION_WORDS = {{"sorcerer", "MS"}, {"mage", "MS"}, {"druid", "ED"}, {"knight", "EK"}, {"paladin", "RP"}, {"monk", "EM"}}
local BLESS = {words = "!bless", answer = "you already have all blessings."}
local LONGEST_GUILD = 10

-- The window's title

local vocationCode = VOCATION_CODES[voc()] or VOCATION_CODES[voc() - 10]

macro(5000, function()
  local title = "Quend - " .. name()
  if settings.title and hppercent() > 0 then
    title = title .. " - " .. level() .. "lvl " .. (vocationCode and "- " .. vocationCode or "")
  elseif settings.title then
    title = title .. " - DEAD"
  end
  g_window.setTitle(title)
end)

-- Blessings

local blessed = false

onTextMessage(function(_, text)
  if settings.bless and text:lower() == BLESS.answer then blessed = true end
end)

if settings.bless and bless() == 0 then
  say(BLESS.words)
  schedule(2000, function()
    if g_session.getClientVersion() > 1000 and not blessed and bless() == 0 then warn("!! Blessings not bought !!") end
  end)
end

-- A turn now and then, so that the game does not take him for idle

macro(600000, function()
  if not settings.antiKick then return end
  local facing = player:getDirection()
  turn((facing + 1) % 4)
  schedule(50, function() turn(facing) end)
end)

-- Level, vocation and guild over other players

local lookedAt -- when the bot last looked by itself

local function inspect(creature)
  if not settings.checkPlayer or not creature:isPlayer() or creature:isLocalPlayer() then return end
  local position = creature:getPosition()
  if not position or position.z ~= posz() or creature:getText() ~= "" then return end
  g_session.look(creature, true)
  lookedAt = now
end

local function inspectAll()
  for _, creature in ipairs(getSpectators()) do inspect(creature) end
end

local function vocationIn(text)
  for _, row in ipairs(VOCATION_WORDS) do
    if text:lower():find(row[1], 1, true) then return row[2] end
  end
  return "?"
end

if settings.checkPlayer then schedule(500, inspectAll) end
onCreatureAppear(inspect)
onPlayerPositionChange(function(position, before)
  if position and before and position.z ~= before.z then schedule(20, inspectAll) end
end)

onTextMessage(function(_, text)
  if not settings.checkPlayer then return end
  local seenName, seenLevel, rest = text:match("You see ([^(]*) %(Level (%d+)%)(.*)")
  if not seenName then return end
  local guild = rest:match(".* of the ([%w_ ]*),") or ""
  if #guild > LONGEST_GUILD then guild = guild:sub(1, LONGEST_GUILD) .. "..." end
  local creature = getCreatureByName(seenName)
  if creature then creature:setText("\n" .. seenLevel .. vocationIn(text) .. "\n" .. guild) end
  if lookedAt and now - lookedAt < 500 then modules.game_textmessage.clearMessages() end
end)

-- The target's red frame, which is renewed since other tools mark creatures too

local highlighted

local function highlight(creature)
  if highlighted and highlighted ~= creature then highlighted:clearMark() end
  highlighted = creature
  if creature then creature:mark("red") end
end

onAttackingCreatureChange(function(creature) highlight(settings.highlightTarget and creature or nil) end)
macro(333, function() highlight(settings.highlightTarget and target() or nil) end)
