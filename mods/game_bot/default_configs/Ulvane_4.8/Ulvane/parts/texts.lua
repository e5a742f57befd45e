-- Reading what the game and other players write.

local LOOK_MODE = 33

-- A phrase is a Lua pattern. One that is no valid pattern is searched as it stands.
function Ulvane.hasPhrase(text, phrase)
  local isValid, found = pcall(string.find, text, phrase)
  return isValid and found ~= nil or not isValid and text:find(phrase, 1, true) ~= nil
end

-- Ignores look messages: anybody can write the warning's words on a letter.
function Ulvane.isMurderWarning(mode, text)
  return mode ~= LOOK_MODE and not text:starts("You see") and text:find("Warning! The murder of", 1, true) ~= nil
end

function Ulvane.positionText(position) return position.x .. "," .. position.y .. "," .. position.z end
