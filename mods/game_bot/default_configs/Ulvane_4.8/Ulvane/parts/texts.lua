-- Reading what the game and other players write.

local LOOK_MODE = 33

-- Capitals play no part, here and in names.
function Ulvane.hasPhrase(text, phrase) return text:lower():find(phrase:lower(), 1, true) ~= nil end

-- Ignores look messages: anybody can write the warning's words on a letter.
function Ulvane.isMurderWarning(mode, text)
  return mode ~= LOOK_MODE and not text:starts("You see") and text:find("Warning! The murder of", 1, true) ~= nil
end

function Ulvane.positionText(position) return position.x .. "," .. position.y .. "," .. position.z end
