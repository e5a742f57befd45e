-- Waypoint "opendoors": uses a door until it can be crossed.   x,y,z   or   x,y,z,2956 (with this key)

local log, complain = CaveBot.Reporters("OpenDoors")

local function openDoors(value, retries)
  local fields = CaveBot.Fields(value)
  local position, key = CaveBot.PositionIn(fields), #fields == 4 and tonumber(fields[4])
  if not position then return complain("invalid value. It should be position (x,y,z), is: " .. value, false) end
  if retries >= 5 then return log("too many tries, can't open doors", false) end
  local tile = position.z == posz() and g_world.getTile(position)
  if not tile then return false end
  if tile:isWalkable(true) then return log("possible to cross, proceeding", true) end

  if key then useWith(key, tile:getTopUseThing()) else use(tile:getTopUseThing()) end
  delay(200)
  return "retry"
end

CaveBot.Extensions.OpenDoors = {
  setup = function()
    CaveBot.registerAction("OpenDoors", "#00FFFF", openDoors)
    CaveBot.Editor.registerAction("opendoors", "open doors", {
      value = CaveBot.Editor.here, title = "Door position",
      description = "doors position (x,y,z) and key id (optional)",
      validation = [[\d{1,5},\d{1,5},\d{1,2}(?:,\d{1,5}$|$)]],
    })
  end,
}
