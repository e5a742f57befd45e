-- The player buys blessings, reads what they spare him, and dies.
local player = drive.enterGame("Rowan", 1525)

local function button() return modules.game_inventory.getButtonBlessings() end
local function held()
  local counts = {}
  for place, entry in ipairs(drive.find("blessingsRecordPanel"):getChildren()) do counts[place] = entry.text:getText():sub(1, 1) end
  return table.concat(counts)
end

assert(button():getTooltip() == "You are currently not protected by any blessing.")
modules.game_store.show()
drive.clickText("Consumables", "listCategory")
drive.clickText("Blessings", "listCategory")
drive.click("btnBuy")
drive.press("Enter")
drive.click("buttonAnimation")
drive.pause(2000)
drive.press("Escape")

-- Also on the button of the other view
modules.game_inventory.changeInventorySize()
assert(button():getTooltip():find("blessings:\n- Wisdom of Solitude\n- Spark of the Phoenix", 1, true))
assert(button():getIconSource():find("green"))
drive.click(button())
assert(held() == "01111100")
assert(drive.findText("- You will lose 40% less XP and skill points upon your next PvE death."))
drive.shot("blessings.png")
drive.press("Escape")
assert(not drive.find("blessingsWindow"))

local experience = player:getExperience()
drive.world():setHealth("Rowan", 0)
drive.pause()
drive.logOut()
player = drive.enterGame("Rowan")
assert(player:getExperience() == experience - math.floor(experience * 0.03) and button():getIconSource():find("grey"))
drive.click(button())
assert(held() == "00000000")
drive.click("blessingHistoryButton")
drive.pause(100)
assert(drive.findText("Died with 5 blessings, and lost 2964 experience.") and drive.findText("Back"))
drive.shot("blessings-history.png")
