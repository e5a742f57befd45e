-- A set's button walks to Sela, opens her trade and buys potions; then the set sells some back.
drive.atVersions(860, 1525)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Mira")
world:moveTo("Mira", {x = 1133, y = 1091, z = 7})
world:setMoney("Mira", 1000)

local run = sets.open("errand", {["main.lua"] = [[
  local errand = macro(500, function(self)
    local sela = getCreatureByName("Sela"):getPosition()
    if NPC.isTrading() then
      NPC.buy(268, 3)
      self.setOff()
    elseif getDistanceBetween(pos(), sela) > 2 then
      autoWalk(sela, 20, {precision = 1})
    else
      NPC.say("hi")
      NPC.say("trade")
    end
  end)
  errand.setOff()
  UI.Button("Potions", function() errand.setOn() end)
]]})
local function potions() return player:getInventoryCount(268) end
local before = potions()
drive.clickText("Potions", modules.game_bot.botWindow)
assert(drive.waitFor(function() return potions() == before + 3 end, 30000))

run [[
  local offer
  for _, entry in ipairs(NPC.getBuyItems()) do offer = entry.id == 268 and entry or offer end
  assert(offer.name == "mana potion" and offer.price == 56 and offer.weight < 10 and offer.item:getId() == 268)
  assert(#NPC.getSellItems() > 0 and NPC.canTradeItem(268) and NPC.getSellQuantity(3457) == 0)
  NPC.sell(268, 0)
]]
assert(drive.waitFor(function() return potions() == before + 2 end))
assert(run("return NPC.getSellQuantity(268)") == before + 2)
run("NPC.sell(268)")
assert(drive.waitFor(function() return potions() == 0 end))
run("NPC.endTrade()")
assert(drive.waitFor(function() return not run("return NPC.hasTrade()") end))
