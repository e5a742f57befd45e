-- A player's conditions as a bit set. The other bit functions only work up to 2^32.

function Player.isStateActive(states, state)
  return states ~= nil and state > 0 and math.floor(states / state) % 2 == 1
end

-- callback(state) for each that holds in one of the two only, the lowest first.
function Player.iterateChangedStates(now, old, callback)
  local state = 1
  while state <= math.max(now, old) do
    if Player.isStateActive(now, state) ~= Player.isStateActive(old, state) then callback(state) end
    state = state * 2
  end
end

-- The conditions by their states. Of several that share one, the last counts.
Icons = {}
for _, condition in ipairs(ConditionIcons) do
  if condition.state then Icons[condition.state] = condition end
end
