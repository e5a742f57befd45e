-- The practice world plays fair: whoever learns the game in it finds what any other would do.
drive.atVersions(1525)
local world = drive.world()
local player = drive.enterGame("Sorrel")
world:keepPeace()
local mira, corvin = drive.join("Mira"), drive.join("Corvin")
local function at(x, y, z) return {x = x, y = y, z = z or 7} end
local function slot(number) return at(65535, number, 0) end

--- What somebody hears after a request.
local function texts(who, name)
  local all = {}
  for _, message in ipairs(who.heard(name)) do all[#all + 1] = message.text end
  return table.concat(all, "\n")
end
local function after(who, request, fields, ms)
  who.forget()
  who.send(request, fields)
  drive.pause(ms or 200)
  return texts(who, "onTextMessage") .. texts(who, "onTalk")
end
local function says(who, text) return after(who, "talk", {text = text}) end
local function hears(text, part) assert(text:find(part), text) end

-- Citizens hear whoever stands near, and the others learn why they do not.
world:moveTo("Mira", at(1068, 1109))
says(mira, "hi")
hears(says(mira, "withdraw 20,000"), "withdraw 20,?000 gold")
world:moveTo("Corvin", at(1067, 1109))
says(corvin, "Hello Mira!")
hears(says(mira, "yes"), "Here you are: 20,?000 gold")
world:moveTo("Mira", at(1068, 1112))
world:moveTo("Mira", at(1100, 1100))
hears(says(mira, "hello"), "too far away to hear you")

-- A fist weapon is worn, and a worn ring becomes itself again when another takes its place.
local joss = drive.join("Joss")
world:give("Joss", 50170)
assert(after(joss, "equipItem", {itemId = 50170}) == "")
local kLifeRing, kPowerRing = 3052, 3050
for _, ring in ipairs {kLifeRing, kPowerRing} do
  world:give("Mira", ring)
  assert(after(mira, "equipItem", {itemId = ring}) == "")
end
assert(after(mira, "equipItem", {itemId = kLifeRing}) == "")

-- Gold that nobody can carry stays in the bank. A trader leaves him the better of two blades.
for _ = 1, 40 do world:give("Joss", 2956) end
world:moveTo("Joss", at(1068, 1109))
local saved = world:balanceOf("Joss", 0)
for _, text in ipairs {"hi", "withdraw 5000", "yes"} do says(joss, text) end
assert(world:balanceOf("Joss", 0) == saved)
world:give("Mira", 3276)
world:give("Mira", {id = 3276, topics = {wear = {tier = 3}}})
world:moveTo("Mira", at(1120, 1091))
for _, text in ipairs {"hi", "trade"} do says(mira, text) end
local sale = {item = {id = 3276}, amount = 1, ignoreEquipped = true}
hears(after(mira, "sellToNpc", sale), "Sold 1x fire blade")
hears(after(mira, "sellToNpc", sale), "not have so many")

-- An imbued scroll is used up on an item.
world:give("Mira", 3357, InventorySlotBody)
world:give("Mira", {id = 51443, text = "Basic Vigour"})
local scroll = {itemId = 51443, target = {pos = slot(InventorySlotBody), itemId = 3357}}
hears(after(mira, "useInventoryItemWith", scroll), "imbued with Basic Vigour")
hears(after(mira, "useInventoryItemWith", scroll), "none of these")

-- Sergeant Holt remembers what he owes.
world:moveTo("Mira", at(1107, 1130))
for _, text in ipairs {"hi", "task", "rats", "yes"} do says(mira, text) end
world:slay(world:addMonster("Rat", at(1100, 1140)), "Mira")
hears(says(mira, "task"), "have your task already")
says(mira, "report")
hears(says(mira, "task"), "Rats killed: 1")

-- What he uses from afar he walks to: here down into the sewer.
world:moveTo("Sorrel", at(1096, 1101))
drive.pause(500)
drive.click(at(1094, 1104), "right")
drive.choose("Use")
drive.pause(5000)
assert(player:getPosition().z == 8)

-- What was called at the obelisk goes with its challenger.
local linnet = drive.join("Linnet")
world:moveTo("Linnet", at(1107, 1091))
world:moveTo("Sorrel", at(1105, 1094))
local function inSight()
  drive.pause(300)
  return #g_world.getSpectators(player:getPosition(), false)
end
local alone = inSight()
linnet.send("fightSoulseal", {raceId = 33})
assert(inSight() == alone + 1)
linnet.leave()
assert(inSight() == alone - 1)

-- No fire burns a fire elemental; a party shares the experience for it, and nobody empties another's corpse.
world:moveTo("Corvin", at(1110, 1090))
world:moveTo("Mira", at(1112, 1091))
local elemental = world:addMonster("Fire Elemental", at(1111, 1090))
world:give("Corvin", {id = 3189, count = 5})
local rune = {itemId = 3189, target = {pos = at(1111, 1090), creatureId = elemental, itemId = 99}}
assert(not after(corvin, "useInventoryItemWith", rune):find("You hit a fire elemental for [1-9]"))
corvin.send("inviteToParty", {creature = 1002})
mira.send("joinParty", {creature = 1103})
corvin.send("sharePartyExperience", {on = true})
drive.pause(100)
mira.forget()
world:slay(elemental, "Corvin")
drive.pause(200)
hears(texts(mira, "onTextMessage"), "You gained %d+ experience")
hears(after(mira, "quickLoot", {kind = 2}), "You are not the owner")

-- The stash takes nothing that it would spoil.
local rowan = drive.join("Rowan")
world:moveTo("Rowan", at(1076, 1088))
rowan.send("move", {thing = {pos = slot(6), itemId = 3264}, toPos = slot(3), count = 1})
after(rowan, "stowInStash", {pos = slot(3), itemId = 2854, count = 1, stackPos = 0, kind = 1})
assert(after(rowan, "equipItem", {itemId = 3264, tier = 0}) == "")  -- the imbued sword is still there

-- A new name changes nothing about what somebody owes and owns.
local function houses(who, town)
  after(who, "requestHouses", {town = town or ""})
  local lists = who.heard("onHouseList")
  return lists[#lists].houses
end
after(rowan, "browseMarket", {kind = 2})
assert(#rowan.heard("onMarketReadOffer") > 0)
local free
for _, house in ipairs(houses(rowan, "Alderbrook")) do free = house.owner == "" and house.houseId or free end
after(rowan, "searchStoreOffers", {search = "Name Change"})
local offer = rowan.heard("onParseStoreCreateProducts")[1].offers[1].id
after(rowan, "buyStoreOffer", {offerId = offer, offerType = 1, name = "Bertram"})
world:setMoney("Rowan", 1000000)
after(rowan, "bidHouse", {houseId = free, limit = 5000}, 200000)
local left = world:balanceOf("Rowan", 0)
assert(left < 1000000)
local due = houses(rowan)[1].paidUntil
rowan.leave()
rowan = drive.join("Bertram")
world:moveTo("Bertram", at(1088, 1113))
after(rowan, "talk", {text = "guests"})
assert(#rowan.heard("onGameEditList") == 1)
world:setMoney("Mira", 1000000)
after(mira, "bidHouse", {houseId = 1, limit = 5000}, 200000)  -- the Rose House, in which he stands
left = world:balanceOf("Mira", 0)
assert(after(rowan, "talk", {text = "guests"}):find("not your house"))

-- The rent is paid each month, or the house is let to somebody else. An empty world lets a month pass in moments.
local wren = drive.join("Wren")
local hers = houses(wren)[1].houseId
world:setMoney("Wren", 0)
for _, player in ipairs {mira, corvin, joss, rowan, wren} do player.leave() end
drive.logOut()
drive.setHidden(true)
for _ = 1, 4 do drive.pause(9 * 24 * 3600 * 1000) end
drive.setHidden(false)
drive.enterGame("Sorrel")
rowan = drive.join("Bertram")
drive.pause(1000)
mira = drive.join("Mira")
assert(houses(rowan)[1].paidUntil > due and world:balanceOf("Mira", 0) < left)
local owner
for _, house in ipairs(houses(rowan, "Alderbrook")) do owner = house.houseId == hers and house.owner or owner end
assert(owner == "")
wren = drive.join("Wren")
drive.pause(200)
hears(texts(wren, "onTextMessage"), "You have lost the house")
after(rowan, "browseMarket", {kind = 2})
assert(#rowan.heard("onMarketReadOffer") == 0)
after(rowan, "browseMarket", {kind = 3, itemId = 236})
assert(rowan.heard("onMarketReadOffer")[1].timestamp > os.time())
