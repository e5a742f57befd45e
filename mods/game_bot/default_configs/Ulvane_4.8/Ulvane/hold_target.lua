-- Attacks a lost target again as soon as it is in sight, until Escape is pressed.

local heldId

onKeyPress(function(keys)
  if keys == "Escape" then heldId = nil end
end)

setDefaultTab("Tools")
macro(100, "Hold Target", function()
  local victim = target()
  if victim then
    local position = victim:getPosition()
    if position and position.z == posz() and not victim:isNpc() then heldId = victim:getId() end
  elseif heldId then
    local held = getCreatureById(heldId)
    if held then attack(held) end
  end
end)
