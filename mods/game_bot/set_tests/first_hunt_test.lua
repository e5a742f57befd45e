-- With the shipped profiles a first hunt takes two clicks: the character finds the rats, kills and loots them.
drive.atVersions(860, 1525)
local hunter = assert(loadstring(g_files.read("/mods/game_bot/set_tests/hunter.lua")))()
local player = drive.enterGame("Rowan")
hunter.world:setLevel("Rowan", 60)
hunter.world:setHealth("Rowan", 100000)
hunter.world:give("Rowan", 2854, InventorySlotBack)
local run = hunter.open(g_session.getClientVersion() == 860 and "cavebot_1.3" or "Ulvane_4.8")

for _, tab in ipairs {"Target", "Cave"} do drive.click(hunter.tab(tab):descendantById("botConfig").switch) end

-- The route stands still while there is a fight or a corpse.
run([[
  local waitingAt
  macro(50, function()
    local row = TargetBot.isActive() and CaveBot.actionList:getFocusedChild()
    hasGoneOn = hasGoneOn or row and waitingAt and row ~= waitingAt
    waitingAt = row
  end)
]])
local function hasLoot()
  local backpack = g_session.getContainer(0)
  return backpack and backpack:getName():lower() == "backpack" and backpack:getItemsCount() > 0
end
for _ = 1, 300 do
  if hasLoot() then break end
  drive.pause(1000)
end
assert(player:getPosition().z == 8 and hasLoot() and not run("return hasGoneOn"))
drive.shot("bot-first-hunt.png")
