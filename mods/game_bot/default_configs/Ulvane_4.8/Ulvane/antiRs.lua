-- After an unjustified kill, ends the client before a further one can bring a worse skull.

local FEWEST_KILLS_LEFT = 6

setDefaultTab("Tools")
cancelAttackAndFollow()

local switch = macro(50, "AntiRS & Msg", function() end)
local warnings, isUnarmed = 0, false

function safeExit()
  CaveBot.setOff()
  TargetBot.setOff()
  for _ = 1, 3 do cancelAttackAndFollow() end
  modules.game_interface.forceExit()
end

local function unarmAndExit()
  if getLeft() and not isUnarmed then
    isUnarmed = true
    Ulvane.Equipment.takeOff(getLeft())
  end
  safeExit()
end

onTextMessage(function(mode, text)
  if not (switch.isOn() and Ulvane.isMurderWarning(mode, text)) then return end
  warnings = warnings + 1
  if killsToRs() >= FEWEST_KILLS_LEFT and warnings == 1 then return end
  EquipManager.setOff()
  schedule(100, unarmAndExit)
end)
