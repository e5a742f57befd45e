-- Clients know a mount by its look type, the server by an id of its own.

local MOUNTS_FILE = "data/XML/mounts.xml"

function readFile()
  local text = Game.readFile(MOUNTS_FILE)
  if not text then print("Error opening the file: " .. MOUNTS_FILE) end
  return text
end

--- The server's id of the first mount with this look type, or nil.
function Game.getMountIdByClientId(clientId)
  for id, lookType in (readFile() or ""):gmatch('<mount id="(%d+)" clientid="(%d+)"') do
    if tonumber(lookType) == clientId then return tonumber(id) end
  end
end
