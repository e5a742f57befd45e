-- Greets a trader who is targeted, and asks for his offer.

local TALK_RANGE = 3

onAttackingCreatureChange(function(creature)
  local position = creature and creature:isNpc() and creature:getPosition()
  if position and distanceFromPlayer(position) <= TALK_RANGE then CaveBot.Conversation("hi", "trade") end
end)
