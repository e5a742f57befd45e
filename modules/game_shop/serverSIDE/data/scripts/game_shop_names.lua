-- What a character may be called.

minChars, maxLength, maxWords = 2, 20, 5
chars = " abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ"

-- Nobody passes for one of the staff, or for a creature.
forbiddenWords = {"gm", "adm", "tutor", "god", "cm", "admin", "owner", "g m", "g o d", "g0d", "g 0 d", "c m",
                  "administrator", "senior", "a d m"}

local function tchelper(first, rest) return first:upper() .. rest:lower() end

--- With `opt` every word begins with a capital and goes on in lower case; without, only the first letter changes.
function getValid(name, opt)
  if opt then return (name:gsub("(%a)([%w_']*)", tchelper)) end
  return (name:gsub("^%l", string.upper))
end

for _, name in ipairs(Game.getCreatureNames()) do table.insert(forbiddenWords, getValid(name, true)) end

local function hasWholeWord(text, word)
  local from, to = text:find(word, 1, true)
  while from do
    if not text:sub(from - 1, from - 1):find("%a") and not text:sub(to + 1, to + 1):find("%a") then return true end
    from, to = text:find(word, from + 1, true)
  end
  return false
end

function validName(name)
  if not name or #name < minChars or #name > maxLength or name:find("  ", 1, true) then return false end
  local _, blanks = name:gsub(" ", "")
  if blanks + 1 > maxWords then return false end
  for _, word in ipairs(forbiddenWords) do
    if hasWholeWord(name:lower(), word:lower()) then return false end
  end
  for character in name:gmatch(".") do
    if not chars:find(character, 1, true) then return false end
  end
  return true
end
