-- Conversions, fusions, transfers and their history, in a client that has played a game without a forge before.
local version = drive.atVersions(1332, 1525)
local DUST, SLIVERS, CORES = 70, 71, 72
local FIRE, FROST, BRIGHT, BLADE, BOW = 3276, 3277, 3278, 3284, 3356
local world = drive.world()
drive.enterGame("Warden", 860)
drive.pause(200)
assert(not drive.find("ForgeButton"))
drive.logOut()
local player = drive.enterGame("Warden", version)
drive.pause(200)

local forge = modules.game_forge
local function within(id) return drive.find("forgeWindow"):descendantById(id) end
local function click(what)
  drive.click(type(what) == "string" and within(what) or what)
  drive.pause(60)
end
local function pick(list, id, tier)
  for _, cell in ipairs(within(list).viewport:getChildren()) do
    local item, badge = unpack(cell:getChildren())
    if item:getItemId() == id and (badge:isVisible() and badge:getImageClip().x / 9 + 1 or 0) == tier then
      return click(cell)
    end
  end
  error(("%s lists no %d of tier %d"):format(list, id, tier))
end
local function watch(button, outcome)
  click(button)
  drive.pause(4600)
  assert(within("forgeOutcome"):getText() == outcome, within("forgeOutcome"):getText())
end
local function refill() world:setBalance("Warden", DUST, 200) end

-- Conversion
world:setBalance("Warden", DUST, 115)
world:setBalance("Warden", SLIVERS, 47)
drive.click("ForgeButton")
drive.pause(60)
assert(not within("convertSlivers"):isEnabled() and forge.getColor("sliverToCore") == "#d33c3c")
drive.move(within("convertSlivers"))
assert(forge.description == "You do not have enough slivers to generate an exalted core.")
local cores = forge.currentExaltedCores
click("convertDust")
drive.shot("forge-conversion.png")
assert(forge.description == "You do not have enough dust to generate a sliver.")
drive.pause(600)  -- sooner it would be a double click, which pays once
click("convertSlivers")
assert(forge.currentSlivers == 0 and forge.currentExaltedCores == cores + 1)
world:setBalance("Warden", DUST, 251)
for _ = 1, 2 do
  drive.pause(600)
  click("raiseLimit")
end
assert(drive.findText("0/202") and drive.findText("Raise limit from\n202 to 203"))
forge.closeResult()  -- brings back the lists from before
assert(forge.conversion.dustMaxIncreaseCost == 127, "old lists must not bring back the old limit and its price")
drive.press("Escape")
assert(not drive.find("forgeWindow") and not drive.find("ForgeButton"):isOn())

-- A fusion that succeeds with both cores, sent once however often it is asked for
refill()
world:moveTo("Warden", {x = 1118, y = 1088, z = 7})
drive.pause(500)
drive.click({x = 1118, y = 1087, z = 7}, "Ctrl")
drive.pause(60)
assert(forge.currentTab == "fusion")
pick("fusionItems", FIRE, 0)
click("improveChance")
click("reduceLoss")
assert(drive.findText("65%") and drive.findText("8,000"))
world:setBalance("Warden", CORES, 1)
drive.pause(60)
assert(not forge.fusion.canFusion, "each improvement takes a core")
world:setBalance("Warden", CORES, cores + 1)
drive.pause(60)
drive.shot("forge-fusion.png")
local gold = player:getTotalMoney()
world:setRolls({64, 99})
local sent = #drive.requests("sendForgeAction")
forge.forgeAction(false)
forge.forgeAction(false)
drive.pause(2400)
drive.shot("forge-working.png")
drive.pause(2300)
assert(within("forgeOutcome"):getText() == "Your fusion attempt was successful.")
assert(#drive.requests("sendForgeAction") == sent + 1 and player:getTotalMoney() == gold - 8000)
assert(forge.currentExaltedCores == cores - 1 and player:getInventoryCount(FIRE, 1) == 1)
drive.shot("forge-success.png")
click("resultButton")

-- One that fails, and one that costs no gold
pick("fusionItems", FIRE, 0)
world:setRolls({50})
watch("fusionButton", "Your fusion attempt was failed.")
drive.pause(1000)
assert(forge.result.rightItemId == -1 and player:getInventoryCount(FIRE, 0) == 1)
click("resultButton")
refill()
pick("fusionItems", FROST, 1)
gold = player:getTotalMoney()
world:setRolls({0, 12})
watch("fusionButton", "Your fusion attempt was successful.")
click("resultButton")
assert(drive.findText("Awesome! The gold was not consumed: 16,000.") and player:getTotalMoney() == gold)
drive.pause(200)
drive.shot("forge-bonus.png")
click("resultButton")

-- Each tab has the price of its own pick.
pick("fusionItems", BLADE, 1)
click("transferTab")
assert(forge.formattedPrice == "???")
pick("donors", FROST, 2)
pick("receivers", BRIGHT, 0)
assert(forge.formattedPrice == "16,000" and forge.transfer.exaltedCoresLabel == "1")
forge.handleDescription("transfer-cost-donor-preview")
assert(forge.description == "frost blade with tier 2 will be consumed during the transfer.")
drive.shot("forge-transfer.png")
watch("transferButton", "Your transfer attempt was successful.")
assert(drive.find("forgeWindow"):getText() == "Transfer Result")
click("resultButton")

assert(forge.currentTab == "transfer" and not forge.transfer.canTransfer, "the next clicks must not start a fusion")

-- Convergence
refill()
click("fusionTab")
click("fusionConvergence")
pick("fusionItems", BOW, 1)
pick("fusionPartners", BLADE, 1)
drive.shot("forge-convergence.png")
world:setRolls({0, 99})
forge.forgeAction(false)
forge.hide()
assert(not drive.find("forgeWindow"))
drive.pause(4600)  -- the result opens it again
assert(drive.find("forgeWindow"):getText() == "Convergence Fusion Result")
click("resultButton")
assert(forge.fusion.isConvergence)
refill()
click("transferTab")
click("transferConvergence")
pick("donors", BOW, 2)
pick("receivers", BLADE, 0)
watch("transferButton", "Your transfer attempt was successful.")
click("resultButton")

-- Ten entries, on two pages
click("historyTab")
assert(drive.findText("Page 1/2") and drive.findText("Successful") and not within("previousPage"):isVisible())
drive.shot("forge-history.png")
click("nextPage")
assert(drive.findText("Page 2/2") and drive.findText("Conversion", "historyList") and not within("nextPage"):isVisible())

drive.logOut()
player = drive.enterGame("Warden", version)
assert(not drive.find("forgeWindow") and #forge.history.list == 0 and #forge.fusion.currentList == 0)
assert(player:getInventoryCount(BRIGHT, 1) == 1 and player:getInventoryCount(BLADE, 2) == 1)
