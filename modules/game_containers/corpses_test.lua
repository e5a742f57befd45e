-- In full columns, a corpse that the player opens takes its room from others. For one that a script opens, nothing moves.
g_window.resize({width = 1020, height = 644})
local player, world = drive.enterGame("Rowan", 1525), drive.world()
world:keepPeace()
for _, button in ipairs {"vipListButton", "botButton"} do drive.click(button) end
drive.click(drive.find("onPanel").backpack.item, "Ctrl")
drive.find("botWindow"):setHeight(640)
drive.look()

local function layout()
  local lines = {}
  for _, id in ipairs {"skillWindow", "battleWindow", "vipWindow", "botWindow", "container0"} do
    local window = drive.find(id)
    lines[#lines + 1] = string.format("%s at %d, %d high", id, window:getY(), window:getHeight())
  end
  return table.concat(lines, "\n")
end

local here = player:getPosition()
local beside = {x = here.x + 1, y = here.y, z = here.z}
world:slay(world:addMonster("Wolf", beside), "Rowan")
drive.pause(500)
local before = layout()
g_session.openContainer(g_world.getTile(beside):getTopUseThing())
drive.pause(500)
assert(g_session.getContainer(1))
drive.equal(layout(), before)

drive.click(beside, "Ctrl")
drive.pause(500)
assert(drive.find("container1"):isVisible() and layout() ~= before)
