-- The shop's script inside the world, asked directly: coins are never lost, doubled or spent twice.
local world = drive.world()
local buyer = drive.join("Mira")

local function inside(expression, ...) return world:runScript(expression:format(...)) end
local function stored(account) return inside("db.query('SELECT points FROM accounts WHERE name = ?', %q)[1].points", account) end
local function sql(statement) assert(inside("db.execute(%q)", statement)) end
local function mira(call) return inside("Game.getPlayer(1002):" .. call) end

local function heard(action)
  local all = {}
  for _, message in ipairs(buyer.heard("onExtendedOpcode")) do
    local decoded = json.decode(message.text)
    if decoded.action == action then all[#all + 1] = decoded.data end
  end
  return all
end
--- The text of the answer; nil without one.
local function ask(action, data)
  buyer.forget()
  buyer.send("sendExtendedOpcode", {extendedOpcode = 201, text = json.encode({action = action, data = data})})
  return (heard("msg")[1] or {}).msg
end

ask("fetch", {})
local offers, count = {}, 0
for _, list in ipairs(heard("fetchOffers")) do
  for _, offer in ipairs(list.offers) do
    assert(not offer.description and not offer.ids)
    offers[offer.name], count = offers[offer.name] or offer, count + 1
  end
end
assert(count == 276 and #heard("fetchBase")[1].categories == 12 and offers["Royal Smith"].id % 2 == 1)

--- Buys, and checks that the price is taken exactly when it was delivered.
local function buy(name, outcome, changes)
  local request = table.copy(offers[name])
  for key, value in pairs(changes or {}) do request[key] = value end
  local before, answer = stored("practice"), ask("purchase", request)
  assert(answer and answer:find(outcome or "You've bought " .. name .. "!", 1, true), name .. ": " .. tostring(answer))
  assert(stored("practice") == before - (outcome and 0 or request.price), name)
end

-- Every look is in the game data under the offer's name, and can be had once.
drive.enterGame("Rowan")
sql("UPDATE accounts SET points = 1000000 WHERE name = 'practice'")
for name, offer in pairs(offers) do
  if offer.parent == "Mounts" or offer.parent == "Outfits" then
    assert(g_types.getThingType(offer.id, ThingCategoryCreature):getName() == name, name)
    buy(name)
  elseif type(offer.id) == "number" then
    assert(g_types.getThingType(offer.id, ThingCategoryItem):getName() == name:lower(), name)
  end
end
buy("Villager", "You already have this outfit.")
drive.logOut()

buy("Health Potion", "[#1]", {parent = "Mirefall Items"})
buy("Health Potion", "[#3]", {count = 300})
buy("Fire of the Suns")
buy("Fire of the Suns", "You already have this blessing.")
buy("All Blessings")
buy("All Blessings", "You already have all blessings.")
buy("Sex Change")
assert(mira("getOutfit()").type == 128)

-- A boost lasts its hour at any stamina.
world:setStamina("Mira", 100)
buy("XP Boost")
drive.pause(3590 * 1000)
buy("XP Boost", "You already have an XP boost active!")
drive.pause(20 * 1000)
buy("XP Boost")

-- 250 runes take three slots: they arrive whole or not at all.
while mira("getFreeBackpackSlots()") > 2 do mira("addItems(3031, 1)") end
buy("Death Rune", "item couldn't be added")
assert(mira("getFreeBackpackSlots()") == 2)
buy("Gold Converter")
buy("Premium Scroll")
buy("Gold Converter", "You don't have enough space in backpack.")

-- Outside the temple, and in a fight
local temple = mira("getPosition()")
world:setStates("Mira", PlayerStates.Swords)
buy("Temple Teleport", "battle sign")
world:setStates("Mira", 0)
world:keepPeace()
world:moveTo("Mira", {x = temple.x, y = temple.y + 12, z = temple.z})
buy("Sex Change", "You must be in protection zone.")
buy("Temple Teleport")
assert(mira("isInProtectionZone()"))

-- Names
for _, nick in ipairs({"A", ("a"):rep(21), "a b c d e f", "Two  Blanks", "The GM", "my god", "Mira2", "A-ha", "red DRAGON x",
                       "'); DROP TABLE--"}) do
  buy("Name Change", "You can't use this character name.", {nick = nick})
end
buy("Name Change", "You need to choose a new nickname.", {nick = 7})
buy("Name Change", "Character name already taken.", {nick = "rOWAN"})
sql("INSERT INTO player_deaths VALUES (1001, 0, 20, 'Wren', 'Mira')")
drive.expectLog("change_name_history")
sql("ALTER TABLE change_name_history RENAME TO away")
buy("Name Change", "the name couldn't be changed", {nick = "Godiva"})
assert(not inside("Game.findCharacter('Godiva')"))
sql("ALTER TABLE away RENAME TO change_name_history")
buy("Name Change", nil, {nick = " goDiva "})
assert(table.equal(inside("db.query('SELECT killed_by, mostdamage_by FROM player_deaths')[1]"),
                   {killed_by = "Wren", mostdamage_by = "goDiva"}))

-- The stored balance decides, whatever the cache says.
sql("UPDATE accounts SET points = 100 WHERE name = 'practice'")
buy("Sex Change", "You don't have enough points!")
for _, case in ipairs({
  {{amount = 1, amountSecond = 0}, "Target player not found!"},
  {{target = "Pip", amount = 0, amountSecond = 0}, "Choose how much you want to give!"},
  {{target = "Pip", amount = -5, amountSecond = 0}},
  {{target = "Pip", amount = 1.5, amountSecond = 0}},
  {{target = "Pip", amount = 1}},
  {{target = "Pip", amount = 101, amountSecond = 0}, "You don't have enough points!"},
  {{target = "Pip", amount = 1, amountSecond = 1}, "You don't have enough points!"},
  {{target = "MIRA", amount = 1, amountSecond = 0}, "You can't transfer coins to yourself."},
  {{target = "tam", amount = 1, amountSecond = 0}, "You can't transfer coins to yourself."},
  {{target = "' OR ''='", amount = 1, amountSecond = 0}, "Target player not found!"},
}) do
  assert(ask("transfer", case[1]) == case[2], json.encode(case[1]))
  assert(stored("practice") == 100 and stored("free") == 0)
end
assert(ask("transfer", {target = "Pip", amount = 60, amountSecond = 0}) == "You've sent 60 Quend coins  to Pip!")
drive.pause(1000)
assert(stored("free") == 60 and heard("points")[1].points == 40 and #heard("history")[1] == 50)
sql("DELETE FROM accounts WHERE name = 'free'")
assert(ask("transfer", {target = "Pip", amount = 40, amountSecond = 0}) == "Target player not found!")
assert(stored("practice") == 40)

-- Logging out does not bring the old name back.
buyer.leave()
drive.join("goDiva")
assert(mira("getName()") == "goDiva")
