-- The texts of hunts are pasted one after the other, and each gets its own split.
drive.enterGame("Rowan")
drive.click("analyzerButton")
drive.click("lootSplitterButton")

local function memberLine(name, balance)
  return name .. "\n\tLoot: 0\n\tSupplies: 0\n\tBalance: " .. balance .. "\n\tDamage: 1\n\tHealing: 1\n"
end
local function paste(hours, balance)
  g_window.setClipboardText("Session data: From 2026-01-01, " .. hours .. "\nSession: 01:00h\n" ..
    "Loot Type: Market\nLoot: 0\nSupplies: 0\nBalance: " .. balance .. "\n" ..
    memberLine("Rowan (Leader)", balance) .. memberLine("Mira", "0"))
  drive.click("huntLogContent")
  drive.press("Ctrl+V")
end
local function expectResult(share)
  local result = drive.find("resultLogContent"):getText()
  assert(result:find("Rowan should transfer " .. share .. " to Mira", 1, true), result)
end
local function expectShare(hours, balance, share)
  paste(hours, balance)
  drive.click("generateButton")
  expectResult(share)
end
local function players()
  drive.clickText("Advanced Options")
  return drive.find("playersList"):getChildren()
end
expectShare("10:00:00 to 2026-01-01, 11:00:00", "90,000", "45000")
expectShare("12:00:00 to 2026-01-01, 12:30:00", "30,000", "15000")

-- What Mira has paid besides counts while the hunt goes on, and not for the next.
drive.click(players()[2]:childById("extraCostText"))
drive.write("3000")
drive.clickText("Apply")
expectShare("12:00:00 to 2026-01-01, 13:00:00", "40,000", "21500")
expectShare("14:00:00 to 2026-01-01, 15:00:00", "40,000", "20000")

-- The options are those of the text that has just been pasted.
paste("16:00:00 to 2026-01-01, 17:00:00", "40,000")
drive.click(players()[2]:childById("extraCostText"))
drive.write("3000")
drive.clickText("Apply")
expectResult("21500")
for _, player in ipairs(players()) do drive.click(player:childById("removePlayer")) end
drive.clickText("Apply")
drive.equal(drive.find("resultLogContent"):getText(), "Nobody takes part.")
