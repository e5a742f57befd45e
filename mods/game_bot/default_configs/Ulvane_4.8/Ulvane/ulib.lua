-- The set's library, for its tools and for scripts of your own. Here: the shared table `Ulvane`, and helpers for the
-- character, messages and single items. The rest stands in the files that are run at the end.

local POTION_SIGH = {mode = 34, text = "Aaaah...", lasts = 950}
local BURST_WINDOW = 3000 -- ms for which damage is remembered
local USE_LASTS = 1000
local CARRIED_X = 65000 -- positions beyond it are in the inventory or in a container
local LAST_FIGHTING_SKILL = 4

Ulvane = {BotServerMembers = {}, standTime = now, isUsing = false, isUsingPotion = false, customCooldowns = {}}

-- Messages

function logInfo(text)
  modules.client_terminal.addLine(os.date("%H:%M:%S") .. " [Ulvane]: " .. tostring(text), "orange")
end

function whiteInfoMessage(text) modules.game_textmessage.displayGameMessage(text) end
function broadcastMessage(text) modules.game_textmessage.displayBroadcastMessage(text) end

function statusMessage(text, logInConsole)
  local messages = modules.game_textmessage
  if logInConsole then messages.displayStatusMessage(text) else messages.displayFailureMessage(text) end
end

function scheduleNpcSay(text, wait)
  if not text or not wait then return false end
  schedule(wait, function() NPC.say(text) end)
end

-- Texts and lists

function getFirstNumberInText(text) return tonumber(tostring(text):match("%d+")) end

function reindexTable(records)
  if type(records) ~= "table" then return end
  for index, record in ipairs(records) do record.index = index end
end

-- Capitals play no part in names.

function Ulvane.placeOfName(names, wanted)
  wanted = wanted:lower()
  for place, each in ipairs(names) do
    if each:lower() == wanted then return place end
  end
end

function Ulvane.namedEntry(entries, wanted)
  wanted = wanted:lower()
  for each, entry in pairs(entries) do
    if each:lower() == wanted then return entry end
  end
end

-- The character

onPlayerPositionChange(function() Ulvane.standTime = now end)

-- Milliseconds since the last step.
function standTime() return now - Ulvane.standTime end

function target() return g_session.getAttackedCreature() end
getTarget = target

-- The attacked creature's position, or with `dist` its distance.
function targetPos(dist)
  local creature = target()
  if not creature then return end
  if dist then return distanceFromPlayer(creature:getPosition()) end
  return creature:getPosition()
end

-- Whether the party's buff raises the best fighting skill by about a third.
function isBuffed()
  if not hasPartyBuff() then return false end
  local best = 0
  for skill = 1, LAST_FIGHTING_SKILL do
    if player:getSkillBaseLevel(skill) > player:getSkillBaseLevel(best) then best = skill end
  end
  local base = player:getSkillBaseLevel(best)
  return (player:getSkillLevel(best) - base) * 3.05 > base
end

local function characterRow(rows, wanted)
  local containing
  for _, row in ipairs(rows) do
    local rowName = row.characterName:lower()
    if rowName == wanted then return row end
    containing = containing or rowName:find(wanted, 1, true) and row
  end
  return containing
end

-- Logs in to the account's character of that name, or else to the first whose name contains it.
function relogOnCharacter(characterName)
  local window = rootWidget.charactersWindow
  local row = window and type(characterName) == "string" and characterRow(window.characters:getChildren(), characterName:lower())
  if not row then return end
  row:focus()
  schedule(100, function() modules.client_entergame.CharacterList.doLogin() end)
end

-- Damage taken

local damages = {} -- {amount, time}, oldest first

onTextMessage(function(_, text)
  text = text:lower()
  if not (text:find("you lose", 1, true) and text:find("due to", 1, true)) then return end
  while damages[1] and now - damages[1].time > BURST_WINDOW do table.remove(damages, 1) end
  table.insert(damages, {amount = getFirstNumberInText(text) or 0, time = now})
  schedule(BURST_WINDOW + 50, function()
    if damages[1] and now - damages[#damages].time > BURST_WINDOW then damages = {} end
  end)
end)

-- Damage per second of the last moments, of which there is always one.
function burstDamageValue()
  if #damages < 2 then return 0 end
  local sum = 0
  for _, damage in ipairs(damages) do sum = sum + damage.amount end
  return math.ceil(sum * 1000 / math.max(1000, now - damages[1].time))
end

-- Uses, during which the game takes no potion

local usingUntil = now

macro(100, function() Ulvane.isUsing = now < usingUntil end)

onUse(function(position)
  if position.x > CARRIED_X or distanceFromPlayer(position) > 1 then return end
  local tile = g_world.getTile(position)
  if not tile then return end
  local thing = tile:getTopUseThing()
  if not (thing and thing:isContainer()) then usingUntil = now + USE_LASTS end
end)

onUseWith(function(position)
  if position.x < CARRIED_X then usingUntil = now + USE_LASTS end
end)

onTalk(function(speaker, _, mode, text)
  if mode ~= POTION_SIGH.mode or text ~= POTION_SIGH.text or speaker ~= name() then return end
  Ulvane.isUsingPotion = true
  schedule(POTION_SIGH.lasts, function() Ulvane.isUsingPotion = false end)
end)

-- Places and items

function getPos(x, y, z)
  if x and y and z then return {x = x, y = y, z = z} end
end

-- The place is a tile, a position, or x, y and z.
function isOnTile(id, place, y, z)
  if not id then return end
  if type(place) == "number" then place = getPos(place, y, z) end
  local tile = place
  if type(place) == "table" then tile = g_world.getTile(place) end
  if not tile then return end
  for _, item in ipairs(tile:getItems()) do
    if item:getId() == id then return true end
  end
  return false
end

function openPurse()
  if getPurse() then g_session.use(getPurse()) end
end

function containerIsFull(container)
  if not container then return false end
  return container:getItemsCount() >= container:getCapacity()
end

function dropItem(item)
  if type(item) == "number" then item = findItem(item) end
  if item then Carried.drop(item) end
end

dofile("/Ulvane/ulib_spells.lua")
dofile("/Ulvane/ulib_creatures.lua")
dofile("/Ulvane/ulib_items.lua")
dofile("/Ulvane/ulib_areas.lua")

-- What the tools have in common
for _, part in ipairs({"forms", "profiles", "bags", "vocations", "texts"}) do dofile("/Ulvane/parts/" .. part .. ".lua") end
