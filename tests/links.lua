-- The menu entries and buttons of one module that lead to another, with all modules loaded.
drive.atVersions(860, 1525)
local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local player = drive.enterGame("Rowan")
local world, console = drive.world(), modules.game_console
local kHam, kPotion = 3582, 266
world:keepPeace()

local function beside(dx, dy)
  local at = player:getPosition()
  return {x = at.x + dx, y = at.y + dy, z = at.z}
end
local function goTo(x, y)
  world:moveTo("Rowan", {x = x, y = y, z = 7})
  drive.pause(500)
end
local function choose(what, entry)
  drive.click(what, "right")
  drive.choose(entry)
end
local function last(request)
  local all = drive.requests(request)
  return all[#all]
end
local function within(window, id) return window:descendantById(id) or error("there is no " .. id, 2) end

-- Another player: the chat and the friends
goTo(1110, 1090)
local mira, hers = drive.join("Mira"), beside(1, 0)
world:moveTo("Mira", hers)
drive.pause(1000)
choose(hers, "Message to Mira")
assert(console.getCurrentTab():getText() == "Mira")

local function isHeard(words)
  mira.send("talkPrivately", {mode = MessageModes.PrivateTo, receiver = "Rowan", text = words})
  local line = console.getTab("Mira").tabPanel.consoleBuffer:lastChild()
  return line and line:getText():find(words)
end
choose(hers, "Ignore Mira")
assert(not isHeard("first"))
choose(hers, "Unignore Mira")
assert(isHeard("second"))

g_session.openOwnChannel()
choose(hers, "Invite to private chat")
choose(hers, "Exclude from private chat")
assert(last("inviteToOwnChannel").name == "Mira" and last("excludeFromOwnChannel").name == "Mira")

choose(hers, "Add to VIP list")
assert(drive.findText("Mira", windows.open("friends")))
windows.close("friends")

-- A potion on a row of the battle list
world:place(beside(-1, 0), kPotion)
local row = drive.findText("Mira", windows.open("battle"))
choose(beside(-1, 0), "Use with ...")
drive.click(row)
assert(last("useWith").target.creatureId == g_world.getTile(hers):getTopCreature():getId())
windows.close("battle")
mira.leave()

-- A citizen
goTo(1120, 1088)
local trader
for _, creature in ipairs(g_world.getSpectators(player:getPosition(), false)) do
  if creature:getName() == "Hild" then trader = creature end
end
modules.game_interface.createThingMenu({x = 300, y = 200}, trader, trader, trader)  -- a click could miss her as she walks
drive.choose("Talk")
assert(drive.waitFor(function() return console.getTab("NPCs") and last("talk").text == "hi" end))
if drive.version == 860 then return end

g_session.talkInChannel(MessageModes.NpcTo, 0, "trade")
drive.pause(300)
choose(drive.findText("axe", "npcWindow"), "Inspect")
assert(drive.waitFor("inspectWindow"))
drive.press("Escape")
g_session.talkInChannel(MessageModes.NpcTo, 0, "bye")
goTo(1110, 1090)

-- Loot
local corpse = beside(1, 0)
world:setHealth(world:addMonster("Rat", corpse), 0)
drive.pause(100)
world:place(corpse, {id = g_world.getTile(corpse):getTopUseThing():getId(), contents = {{id = kHam}}})
world:place(beside(-1, 0), kHam)
drive.pause()
local hams = player:getInventoryCount(kHam)
choose(beside(-1, 0), "Skip when Quick Looting")
choose(corpse, "Loot corpse")
assert(player:getInventoryCount(kHam) == hams)
choose(beside(-1, 0), "Loot when Quick Looting")
choose(corpse, "Loot corpse")
assert(player:getInventoryCount(kHam) == hams + 1)

-- To the cyclopedia
local function isCyclopediaAt(tab)
  assert(drive.waitFor("cyclopediaWindow"))
  local isChosen = within(drive.find("buttonSelection"), tab):isOn()
  drive.press("Escape")
  return isChosen and not modules.game_cyclopedia.isVisible()
end
drive.click("cyclopediaMap")
assert(isCyclopediaAt("map"))
drive.click(within(windows.open("skills"), "newWindowButton"))
assert(isCyclopediaAt("character"))
windows.close("skills")
drive.click(within(windows.open("bestiary-tracker"), "newWindowButton"))
assert(isCyclopediaAt("bestiary"))
windows.close("bestiary-tracker")
local cooldowns = windows.open("analyser-boss")
world:slay(world:addMonster("Old Whiskers", beside(1, 0)), "Rowan")
drive.pause(1000)
drive.click(within(cooldowns, "bosses"):getChildren()[1])
assert(isCyclopediaAt("bosstiary"))
windows.close("analyser-boss")

-- To the store, each at its offers
local function storeOffers(offer)  -- and he need only click on "Buy"
  assert(drive.waitFor("storeWindow"))
  drive.pause(1500)  -- by now it would have gone on to its home page
  local chosen = drive.find("productDetails").lblName:getText()
  drive.press("Escape")
  return chosen == offer
end
choose(player:getPosition(), "Prey")
drive.clickText("Unlock permanently", "preyWindow")
assert(storeOffers("Permanent Prey Slot"))
windows.close("prey")
drive.press("Escape")
drive.clickText("Store", windows.open("blessings"))
assert(storeOffers("All Blessings"))
drive.press("Escape")
drive.click(within(windows.open("skills"), "xpBoostButton"))
assert(storeOffers("XP Boost"))
windows.close("skills")
drive.click(within(windows.open("reward-wall"), "getAccessButton"))
assert(storeOffers("Instant Reward Access"))
drive.press("Escape")
windows.open("market")
drive.click("category")
drive.press("Home")
for _ = 1, drive.find("category"):getCount() do
  if not drive.find("getPotionsButton"):isVisible() then drive.press("Down") end
end
drive.click("getPotionsButton")
assert(storeOffers("Health Potion"))

-- From what he trades to the chat: a friend waits for an answer.
g_window.resize({width = 1366, height = 768})
for _, trade in ipairs {"market", "stash"} do
  windows.open(trade)
  drive.click("consoleTextEdit")
  drive.write("soon, at the " .. trade)
  drive.press("Enter")
  assert(last("talkPrivately").text == "soon, at the " .. trade)
  windows.close(trade)
end

-- To another player's wheel
goTo(1110, 1090)
drive.join("Aldric")
world:moveTo("Aldric", hers)
drive.pause(1000)
choose(hers, "Inspect")
drive.click("wheelLink")
assert(drive.waitFor("wheelWindow"))
