-- Attacks a lost target again when it comes back into sight within a minute, until Escape is pressed.

local LONGEST_ABSENCE = 60000 -- ms
local heldId, seenAt

onKeyPress(function(keys)
  if keys == "Escape" then heldId = nil end
end)

setDefaultTab("Tools")
macro(100, "Hold Target", function()
  local victim = target()
  if victim then
    local position = victim:getPosition()
    if position and position.z == posz() and not victim:isNpc() then heldId, seenAt = victim:getId(), now end
  elseif heldId and not g_session.getFollowedCreature() and now - seenAt < LONGEST_ABSENCE then
    local held = getCreatureById(heldId)
    if held then attack(held) end
  end
end)
