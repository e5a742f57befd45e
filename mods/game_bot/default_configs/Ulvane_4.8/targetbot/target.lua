-- Which creatures this set looks at, and its profiles by name. The work is done in engine.lua.

-- With "Target only pathable mobs", a way that other creatures block is no way.
local function isReachable(creature)
  local way = {ignoreLastCreature = true, ignoreNonPathable = true, ignoreCost = true}
  return not storage.extras.reachable or findPath(pos(), creature:getPosition(), 10, way) ~= nil
end

TargetBot.Sight = {
  teamTarget = function() return Ulvane.teamTarget() end,

  isPrey = function(creature)
    return creature:getHealthPercent() > 0 and Ulvane.isWildMonster(creature) and isReachable(creature)
  end,
}

dofile("/targetbot/engine.lua")

function TargetBot.Danger() return TargetBot.lastPass.danger end
function TargetBot.lootStatus() return TargetBot.lastPass.lootStatus end

function TargetBot.getCurrentProfile() return storage._configs.targetbot_configs.selected end

function TargetBot.setCurrentProfile(profile)
  local isPlainName = type(profile) == "string" and not profile:find("[/\\]")
  if not isPlainName or not g_files.exists(TargetBot.profilePath(profile)) then
    return warn("there is no targetbot profile with that name!")
  end
  TargetBot.setOff()
  storage._configs.targetbot_configs.selected = profile
  TargetBot.setOn()
end
