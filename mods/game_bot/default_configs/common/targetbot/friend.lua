-- The game's "Follow": a fight ends it. After that he follows his friend again, or sooner when she goes on without him.

local Looting = TargetBot.Looting
local LEASH, LONGEST_WAY = 4, 12 -- squares
local TO_FRIEND = {ignoreLastCreature = true, ignoreCost = true}

local friend -- whom he followed when the fight began

function TargetBot.noteFriend() friend = g_session.getFollowedCreature() or friend end
function TargetBot.forgetFriend() friend = nil end

onKeyPress(function(keys)
  if keys == "Escape" then friend = nil end
end)

-- Whether she is so far ahead that he leaves the monsters alone.
function TargetBot.isLedOn()
  local followed = g_session.getFollowedCreature()
  if CaveBot.isOn() or player:isAutoWalking() and not followed then friend = nil end
  local leader = CaveBot.isOff() and (followed or friend)
  if not leader then return false end
  local isGoing = followed or leader:isWalking()
  local way = isGoing and findPath(pos(), leader:getPosition(), LONGEST_WAY, TO_FRIEND)
  local isLeftBehind = way and #way > LEASH
  if not followed and (isLeftBehind or not TargetBot.isActive()) then
    if g_world.getCreature(leader:getId()) then follow(leader) end
    friend = nil
  end
  if followed and leader:isWalking() then Looting.list = {} end -- they lie behind him soon
  return isLeftBehind
end
