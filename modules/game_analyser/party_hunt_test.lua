drive.atVersions(860, 1525)
local MIRA = 1002
local world = drive.world()
world:keepPeace()
local player = drive.enterGame("Rowan")
local mira = drive.join("Mira")
g_session.inviteToParty(MIRA)
drive.pause(200)
mira.send("joinParty", {creature = player:getId()})
drive.pause(1500)

local at = player:getPosition()
at.x, at.y = at.x + 2, at.y + 1
world:slay(world:addMonster("Rat", at), "Mira")
drive.pause(1500)
drive.click("analyzerButton")
drive.find("analyserSelector"):setParent(rootWidget)  -- the column has room for one window
drive.find("analyserSelector"):setRect({x = 180, y = 400, width = 176, height = 237})
drive.click("partyButton")
local window = drive.find("partyHuntAnalyser")
local function mirasDamage() return window:descendantById(tostring(MIRA)):descendantById("damage"):getText() end
local function choose(entry)
  drive.click(window:descendantById("contextMenuButton"))
  drive.choose(entry)
  drive.pause(1500)
end
assert(mirasDamage() == "20")
drive.send("onShieldChange", {creature = player:getId(), shield = 10})  -- somebody is too far away to share experience
choose("Use Leader Prices")
assert(window:descendantById("lootType"):getText() == "Leader")
choose("Reset Data of Current Party Session")
assert(mirasDamage() == "0")

drive.send("onPartyAnalyzer", {seconds = 3900, leaderId = player:getId(), priceType = 0,
  members = {{memberId = player:getId(), loot = 5000, supplies = 1000}, {memberId = MIRA, supplies = 2000}},
  names = {{memberId = MIRA, memberName = "Mira"}, {memberId = player:getId(), memberName = "Rowan"}}})
choose("Copy to LootSplitter")
local function result() return drive.find("resultLogContent"):getText() end
assert(result():find("Rowan should transfer 3000 to Mira"), result())
drive.shot("party.png")
-- What players copy to each other is the same in each language.
modules.game_analyser.PartyHuntAnalyser:clipboardData()
local report = g_window.clipboardText()
modules.client_locales.setLocale("de")
modules.game_analyser.PartyHuntAnalyser:clipboardData()
drive.equal(g_window.clipboardText(), report)
modules.client_locales.setLocale("en")

local function mirasOption(id) return drive.find("playersList"):getChildren()[2]:childById(id) end
drive.clickText("Advanced Options")
drive.click(mirasOption("extraCostText"))
drive.write("500")
drive.clickText("Apply")
assert(result():find("Rowan should transfer 3250 to Mira"), result())
drive.clickText("Advanced Options")
assert(mirasOption("extraCostText"):getText() == "500")
drive.click(mirasOption("removePlayer"))
drive.shot("splitter-options.png")
drive.clickText("Apply")
drive.clickText("Copy")
assert(g_window.clipboardText():find("No transfers needed.\n\n%- Total profit: 4,000 %$"))
drive.clickText("Close")

-- The figures and the time stay until another party begins.
local function loot() return window:descendantById("loot"):getText() end
g_session.leaveParty()
drive.pause(600000)
assert(loot() == "5,000" and window:descendantById("party"):childCount() == 2)
drive.equal(window:descendantById("session"):getText(), "01:05h")
g_session.inviteToParty(MIRA)
drive.pause(200)
mira.send("joinParty", {creature = player:getId()})
drive.pause(1500)
assert(loot() == "0")
