-- Every window with a button that costs something. Each button gets a double click on a slow line, or on a fast one, and
-- the player has paid once: what the window said.
drive.atVersions(860, 1525)
local windows = assert(loadstring(g_files.read("/tests/drive/windows.lua")))()
local world = drive.world()
local KINDS = {coins = 10, wildcards = 11, ["task points"] = 12, ["bounty points"] = 13, ["greater fragments"] = 17,
               ["lesser gems"] = 18, ["charm points"] = 21, dust = 70, slivers = 71, ["own coins"] = 91}

local function balances()
  local name = g_session.getCharacterName()
  local has = {gold = g_session.getLocalPlayer():getTotalMoney()}
  for kind, number in pairs(KINDS) do has[kind] = world:balanceOf(name, number) end
  return has
end
local function spent(before)
  local words = {}
  for kind, amount in pairs(balances()) do
    if amount < before[kind] then words[#words + 1] = before[kind] - amount .. " " .. kind end
  end
  table.sort(words)
  return table.concat(words, ", ")
end

-- Buttons, given the window
local function id(name) return function(window) return window:descendantById(name) end end
local function text(name) return function() return drive.findText(name) end end
local function first(list)
  return function(window)
    local widget = window:descendantById(list)
    return (widget.viewport or widget):getChildren()[1]
  end
end
local function reroll(prey) return prey.slot2.inactive.reroll.button.rerollButton end
local function pickPrey(prey) return prey.slot2.inactive.select.pickSpecificPrey end
local function upgrade(board) return first("talismans")(board):getChildren()[4] end

-- What is done before
local function axe(trader) drive.clickText(drive.version == 860 and "axe\n41.00 oz\n20 gold" or "axe", trader) end
local function refill()
  world:setBalance("Warden", KINDS.dust, 200)
  world:setRolls({64, 99})  -- a success without a bonus
end
local function potion()
  drive.click("searchText")
  drive.press("Ctrl+A")
  drive.write("strong health potion")
  drive.click("itemList")
  drive.press("End")
end

for _, row in ipairs {
  {"shop", pays = "250 own coins", id("buyButton"), text("Yes")},
  {"shop-gift", pays = "25 own coins", before = function() drive.find("coinsSlider"):setValue(25) end, text("Send"), text("Yes")},
  {"trader", pays = "20 gold", before = axe, id(drive.version == 860 and "tradeButton" or "toggleButton")},
  {"trader", pays = "20 gold", before = axe, id(drive.version == 860 and "tradeButton" or "toggleButton"), delay = 0},
  {"store-offers", pays = "6 coins", id("btnBuy"), text("Buy")},
  {"store-transfer", pays = "25 own coins", before = function() drive.find("amountBar"):setValue(25) end, id("buttonOk"), text("Yes")},
  {"market", pays = "117 gold", before = potion, id("sellAcceptButton")},
  {"prey", pays = "", reroll},
  {"prey", pays = "3000 gold", reroll, text("Yes")},
  {"prey", pays = "5 wildcards", pickPrey, text("Yes")},
  {"task-board-daily", pays = "25 bounty points", upgrade},
  {"task-board-shop", pays = "1200 task points", text("Buy"), text("Yes")},
  {"cyclopedia-charms", pays = "560 charm points", as = "Wren", id("UnlockButton"), text("Yes")},
  {"wheel-gems", pays = "1 lesser gems, 125000 gold", id("revealButton0")},
  {"wheel-gems", pays = "125000 gold", id("switch")},
  {"wheel-fragments", pays = "1000000 gold, 4 greater fragments", id("enhanceButton")},
  {"forge-conversion", pays = "60 dust", before = refill, id("convertDust"), delay = 0},
  {"forge-conversion", pays = "50 slivers", id("convertSlivers")},
  {"forge-conversion", pays = "125 dust", before = refill, id("raiseLimit")},
  {"forge-fusion", pays = "100 dust, 16000 gold", before = refill, first("fusionItems"), id("fusionButton")},
} do
  if #windows.list(function(window) return window.name == row[1] end) > 0 then
    world:setConditions({delay = row.delay or 150})
    if row.as then drive.enterGame(row.as) end
    local window = windows.open(row[1])
    if row.before then row.before(window) end
    drive.pause(1000)
    local before = balances()
    for _, button in ipairs(row) do
      if type(button) == "function" then
        local function isLit() return button(window) and button(window):isEnabled() end
        assert(drive.waitFor(isLit), row[1] .. " has no such button")
        drive.doubleClick(button(window))
      end
    end
    drive.pause(1500)
    assert(spent(before) == row.pays, row[1] .. ": paid " .. spent(before))
    drive.logOut()
    windows.forget()
  end
end
