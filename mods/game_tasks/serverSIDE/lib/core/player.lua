-- Runs inside the game server, before taskSystem.lua.

local EXTENDED_OPCODE_MESSAGE = 0x32

--- Sends a table as one JSON text. False, and nothing sent, for a client that would not understand it.
function Player.sendExtendedJSONOpcode(self, opcode, value)
  if not self:usesCustomClient() then return false end
  local message = RawMessage.create()
  message:addU8(EXTENDED_OPCODE_MESSAGE)
  message:addU8(opcode)
  message:addString(json.encode(value))
  self:send(message)
  return true
end
