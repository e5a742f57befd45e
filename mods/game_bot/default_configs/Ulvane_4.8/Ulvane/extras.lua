-- The settings that several scripts share.

local DEFAULTS = {
  rope = 9596, shovel = 9596, machete = 9596, scythe = 9596, pathfinding = true, talkDelay = 1000, looting = 40,
  lootDelay = 200, huntRoutes = 50, killUnder = 1, gotoMaxDistance = 30, lootLast = true, joinBot = false,
  reachable = false, checkPlayer = false,
}

storage.extras = storage.extras or {}
for key, default in pairs(DEFAULTS) do
  if storage.extras[key] == nil then storage.extras[key] = default end
end

setDefaultTab("Tools")
