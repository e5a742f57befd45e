-- The library's spells: may these words be said now?

dofile("/turns.lua")
local SHORTEST_PACE, ATTACK_GROUP = 100, 1

-- The spells that `cast` rate-limits: words -> {t = when they were last said, d = their delay}
SpellCastTable = {}

local spellsByWords -- made when it is first asked
local lastPhrase = ""

onTalk(function(speaker, _, _, text)
  if speaker ~= name() then return end
  lastPhrase = text:lower()
  if SpellCastTable[lastPhrase] then SpellCastTable[lastPhrase].t = now end
end)

-- Cooldowns of spells that the client does not know are learned from the game. They may come before the words that
-- caused them, hence the wait.

onSpellCooldown(function(iconId)
  schedule(1, function()
    Ulvane.customCooldowns[lastPhrase] = Ulvane.customCooldowns[lastPhrase] or {id = iconId}
  end)
end)

onGroupSpellCooldown(function(groupId, duration)
  schedule(2, function()
    local learned = Ulvane.customCooldowns[lastPhrase]
    if learned then Ulvane.customCooldowns[lastPhrase] = {id = learned.id, group = {[groupId] = duration}} end
  end)
end)

local function knownSpell(words)
  if not spellsByWords then
    spellsByWords = {}
    for _, spell in pairs(modules.gamelib.SpellInfo.Default) do spellsByWords[spell.words] = spell end
  end
  return spellsByWords[words]
end

-- The spell's row of the client's table, or what was learned of it; false for unknown words.
function getSpellData(words)
  if type(words) ~= "string" then return false end
  words = words:lower()
  local learned = Ulvane.customCooldowns[words]
  return knownSpell(words) or learned and {id = learned.id, mana = 1, level = 1, group = learned.group} or false
end

-- Whether the spell or one of its groups is cooling down.
function getSpellCoolDown(words)
  if not words then return end
  local spell = getSpellData(words)
  return spell and Turns.isCoolingDown(spell)
end

-- Says so when the client does not know the words that a player has typed. A game may have spells of its own.
function Ulvane.checkWords(tool, words)
  if not getSpellData(words:match('^[^"]*'):trim()) then warn("[" .. tool .. '] "' .. words .. '" is no spell that the client knows.') end
end

local function isOfAnotherVocation(spell)
  local own = modules.game_actionbar.translateVocation(voc())
  return spell.vocations and own ~= 0 and not table.contains(spell.vocations, own)
end

local function isDue(pace) return now - pace.t > pace.d end

-- `ignoreRL` skips the test of vocation, level and mana, `ignoreCd` that of the cooldown. Unknown words are only held back by a
-- pause of their own.
function canCast(words, ignoreRL, ignoreCd)
  if type(words) ~= "string" then return end
  local pace = SpellCastTable[words:lower()]
  if pace and not ignoreCd and not isDue(pace) then return false end
  local spell = getSpellData(words)
  if not spell then return true end
  if not ignoreCd and getSpellCoolDown(words) then return false end
  return ignoreRL and true or (level() >= spell.level and mana() >= spell.mana and not isOfAnotherVocation(spell))
end

-- Says the words; with a delay, only when that long has passed since the game last showed them.
function cast(words, wait)
  if type(words) ~= "string" then return end
  words = words:lower()
  if not wait or wait < SHORTEST_PACE then return say(words) end
  local pace = SpellCastTable[words]
  if not pace or pace.d ~= wait then
    SpellCastTable[words] = {t = now - wait, d = wait}
    return say(words)
  end
  if isDue(pace) then return say(words) end
end

function castSpell(words)
  if canCast(words) then say(words) end
end

-- Some that begin like one make food or arrows.
function isAttSpell(text)
  local spell = knownSpell(text)
  return (text:starts("exori") or text:starts("exevo")) and (not spell or spell.group[ATTACK_GROUP] ~= nil)
end

-- How many unjustified kills are left before a red skull; nothing when the game has not told.
function Ulvane.killsLeft()
  local points, least = g_session.getUnjustifiedPoints(), nil
  for _, period in ipairs({"day", "week", "month"}) do
    if points[period] then least = math.min(least or math.huge, points[period]) end
  end
  return least
end

-- The same, but 0 then.
function killsToRs() return Ulvane.killsLeft() or 0 end
