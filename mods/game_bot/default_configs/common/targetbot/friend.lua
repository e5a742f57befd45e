-- The game's "Follow": a fight ends it. He follows his friend again when she goes on, unless he has gone his own way.

local Looting = TargetBot.Looting
local LEASH, LONGEST_WAY = 4, 12 -- squares
local TO_FRIEND = {ignoreLastCreature = true, ignoreCost = true}

local screen = modules.game_interface
local friend -- whom he followed when the fight began
local notedAt = 0 -- when he had last clicked or walked himself then: it may have been the click on "Follow"

function TargetBot.noteFriend()
  local followed = g_session.getFollowedCreature()
  if followed then friend, notedAt = followed, screen.lastManualWalk end
end
function TargetBot.forgetFriend() friend = nil end

onKeyPress(function(keys)
  if keys == "Escape" then friend = nil end
end)

-- Whether she is so far ahead that he leaves the monsters alone.
function TargetBot.isLedOn()
  local followed = g_session.getFollowedCreature()
  local attacked = g_session.getAttackedCreature()
  local isWalkedOff = TargetBot.isOwnStep() and screen.lastManualWalk ~= notedAt
  local isOnHisOwn = attacked and attacked ~= TargetBot.ordered or isWalkedOff
  if CaveBot.isOn() or not followed and isOnHisOwn then friend = nil end
  local leader = CaveBot.isOff() and (followed or friend)
  if not leader then return false end
  local way = (followed or leader:isWalking()) and findPath(pos(), leader:getPosition(), LONGEST_WAY, TO_FRIEND)
  local isLeftBehind = way and #way > LEASH
  if not followed and leader:isWalking() and (isLeftBehind or not TargetBot.isActive()) then
    if g_world.getCreature(leader:getId()) then follow(leader) end
    friend = nil
  end
  if followed and leader:isWalking() then Looting.dropBeyond(0) end -- they lie behind him soon
  return isLeftBehind
end
