-- Queries over the spell catalogue (see spell_tables.cpp). They answer with the rows of SpellInfo themselves.

local byName, byWords, byId, byClientId = {}, {}, {}, {}
for profile, rows in pairs(SpellInfo) do
  for name, row in pairs(rows) do
    local entry = {row = row, profile = profile, name = name}
    byName[name:lower()], byWords[row.words], byId[row.id], byClientId[row.clientId] = entry, entry, entry, entry
  end
end

local missing = {}
local function rowProfileAndName(entry)
  if entry then return entry.row, entry.profile, entry.name end
end
local function folded(text) return text:lower():match("^%s*(.-)%s*$") end

-- The whole catalogue

function Spells.getSpellList()
  local rows = {}
  for _, row in pairs(SpellInfo.Default) do rows[#rows + 1] = row end
  return rows
end

function Spells.getSpellIconIds()
  local ids = {}
  for id in pairs(byId) do ids[#ids + 1] = id end
  return ids
end

function Spells.getSpellsByVocationId(vocationId)
  local rows = {}
  for _, entry in pairs(byId) do
    if table.contains(entry.row.vocations, vocationId) then rows[#rows + 1] = entry.row end
  end
  return rows
end

-- One spell

function Spells.getSpellProfileByName(name) return (byName[folded(name)] or missing).profile end

function Spells.getSpellByName(name)
  local profile = Spells.getSpellProfileByName(name)
  return profile and SpellInfo[profile][name]
end

function Spells.getSpellByWords(words) return rowProfileAndName(byWords[folded(words)]) end
function Spells.getSpellDataByWords(words) return (byWords[words] or missing).row end
function Spells.getSpellNameByWords(words) return (byWords[words] or missing).name end
function Spells.getSpellProfileByWords(words) return (byWords[words] or missing).profile end

function Spells.getSpellDataByParamWords(text)
  local said = Spells.parseWords(text)
  return Spells.getSpellDataById(said.id), said.parameter
end

function Spells.getSpellByIcon(id) return rowProfileAndName(byId[id]) end
function Spells.getSpellByClientId(clientId) return rowProfileAndName(byClientId[clientId]) end
function Spells.getSpellDataById(id) return (byId[id] or missing).row end
function Spells.getSpellProfileById(id) return (byId[id] or missing).profile end
function Spells.getRuneSpellByItem(itemId) return SpellRunesData[itemId] end

-- Groups, of a spell's row or a rune's

function Spells.getGroupIds(row)
  local ids = {}
  for id in pairs(row.group or missing) do ids[#ids + 1] = id end
  table.sort(ids)
  return ids
end

function Spells.getPrimaryGroup(row) return Spells.getGroupIds(row)[1] or -1 end

local function cooldownAt(place, row, groupId)
  return groupId and Spells.getGroupIds(row)[place] == groupId and row.group[groupId] or nil
end
function Spells.getCooldownByGroup(row, groupId) return cooldownAt(1, row, groupId) end
function Spells.getCooldownBySecondaryGroup(row, groupId) return cooldownAt(2, row, groupId) end

local function beginsWith(list, start)
  for place, id in ipairs(start) do
    if list[place] ~= id then return false end
  end
  return true
end

function Spells.filterSpellsByGroups(rows, groupIds)
  local passed = {}
  for _, row in pairs(rows) do
    if beginsWith(groupIds, Spells.getGroupIds(row)) then passed[#passed + 1] = row end
  end
  return passed
end

-- Pictures

function Spells.getIconFileByProfile(profile) return (SpelllistSettings[profile] or missing).iconFile end

local function clip(index, size) return ("%d 0 %d %d"):format(index * size.width, size.width, size.height) end
function Spells.getImageClip(index, profile) return clip(index, SpelllistSettings[profile or "Default"].iconSize) end
function Spells.getImageClipCooldown(index, profile)
  return clip(index, SpelllistSettings[profile or "Default"].iconSizeCooldown)
end
