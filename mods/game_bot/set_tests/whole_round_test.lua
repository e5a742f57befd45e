-- Nobody is at the keys: the larger set hunts rats until it is short of potions, refills in town, and returns.
local routes = assert(loadstring(g_files.read("/mods/game_bot/set_tests/routes.lua")))()
local logged = routes.logged
local GOLD, APPLE, MANA_POTION, STRONG_POTION, BACKPACK = 3031, 3585, 268, 236, 2854
local SWORD, ARROW, PEAR = 3264, 3447, 3584
local world = drive.world(1525)
local player = drive.enterGame("Rowan")
world:setLevel("Rowan", 100)
world:setHealth("Rowan", 100000)
world:setMoney("Rowan", 10000)
world:deliver("Rowan", {id = ARROW, count = 50})
routes.openBackpack()

g_files.write("/bot/Ulvane_4.8/targetbot_configs/round.json", json.encode({
  targeting = {{name = "*", priority = 1, danger = 1, maxDistance = 6, chase = true}},
  looting = {items = {{id = GOLD}, {id = SWORD}}, containers = {{id = BACKPACK}}, maxDanger = 10, minCapacity = 0},
}))
local run = routes.open("Ulvane_4.8")
run([[
  TargetBot.setCurrentProfile("round")
  Supplies.addSupplyItem(268, 4, 20)
  storage.cavebotSell = {}
]])
world:give("Rowan", SWORD)
world:give("Rowan", {id = PEAR, count = 3})

-- The shipped route, with a lure in its hunt, a potion drunk each round, and more errands.
local route = g_files.read(routes.path("Town_rats"))
local function after(row, more)
  local _, last = assert(route:find(row .. "\n", 1, true))
  route = route:sub(1, last) .. more .. "\n" .. route:sub(last + 1)
end
after("label:startHunt", "lure:start\ngoto:1089,1113,8\nrushlure:1093,1112,8,2000,yes\nlure:stop\nfunction:useWith(268, player) return true")
after("depositor:no", "withdraw:1,236,30\ninwithdraw:3447,20")
after("goto:1081,1099,7", "goto:1083,1103,7,0\nopendoors:1083,1104,7\ngoto:1083,1105,7,0\nsellall:Marga\ngoto:1083,1101,7")
after("bank:deposit,Gerold", "bank:withdraw,Gerold,40")
routes.start(route)

local function waitUntil(what, isDone)
  for _ = 1, 600 do
    if isDone() then return end
    drive.pause(1000)
  end
  error("never " .. what .. "; the route is at " .. run("return CaveBot.currentRow():getText()") .. ", he at " ..
        run("return CaveBot.positionText(pos())"), 2)
end
local function waitForLog(part, times) waitUntil(part, function() return logged(part) >= (times or 1) end) end

-- Monsters and citizens move at random, so a lure may have to be skipped.
drive.allowLog("[Rush Lure]")
local experience = player:getExperience()
waitForLog("Enough supplies. Hunting. Round (0/50).")
waitForLog("Not enough item: 268(only 3 left). Going on refill.")
assert(player:getExperience() > experience, "nothing was killed")

waitForLog("CaveBot[InboxWithdraw]: enough items")
assert(routes.countIn("backpack", SWORD) == 0, "the loot is not stashed")
assert(routes.countIn("backpack", GOLD) == 40, "what he has withdrawn is for the shop")
assert(routes.countIn("backpack", STRONG_POTION) == 30 and routes.countIn("backpack", ARROW) == 20)

waitForLog("CaveBot[SellAll]: Sold everything")
assert(routes.countIn("backpack", PEAR) == 0 and routes.countIn("backpack", APPLE) > 0, "he needs his food")
waitForLog("CaveBot[BuySupplies]: bought everything")
assert(routes.countIn("backpack", MANA_POTION) == 20 and logged("bought 17x 268") == 1)
assert(routes.said():find("hi|deposit all|yes|hi|withdraw|40|yes", 1, true))

waitForLog("Enough supplies. Hunting. Round (0/50).", 2)
local data = run("return Ulvane.CaveBotData")
assert(player:getPosition().z == 8 and data.refills == 1 and data.rounds == 3)
