-- The texts of two hunts are pasted one after the other, and each gets its own split.
drive.enterGame("Rowan")
drive.click("analyzerButton")
drive.click("lootSplitterButton")

local function memberLine(name, balance)
  return name .. "\n\tLoot: 0\n\tSupplies: 0\n\tBalance: " .. balance .. "\n\tDamage: 1\n\tHealing: 1\n"
end
for balance, share in pairs({["90,000"] = "45000", ["30,000"] = "15000"}) do
  g_window.setClipboardText("Session data: From 2026-01-01, 10:00:00 to 2026-01-01, 11:00:00\nSession: 01:00h\n" ..
    "Loot Type: Market\nLoot: 0\nSupplies: 0\nBalance: " .. balance .. "\n" ..
    memberLine("Rowan (Leader)", balance) .. memberLine("Mira", "0"))
  drive.click("huntLogContent")
  drive.press("Ctrl+V")
  drive.click("generateButton")
  local result = drive.find("resultLogContent"):getText()
  assert(result:find("Rowan should transfer " .. share .. " to Mira", 1, true), result)
end
