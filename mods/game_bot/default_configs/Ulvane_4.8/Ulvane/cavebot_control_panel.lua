-- Buttons that send the walker home. Each sets a flag of `storage.caveBot`, which the route's supply check and
-- depositor read.

local GOING_BACK = "[CaveBot] Going back to city on next supply check and "
local ORDERS = {
  {text = "Force Refill", flag = "forceRefill", line = "[CaveBot] Going back on refill on next supply check."},
  {text = "Back & Stop", flag = "backStop", line = GOING_BACK .. "turning off CaveBot on depositer action."},
  {text = "To Trainers", flag = "backTrainers", line = GOING_BACK .. "going to label 'toTrainers' on depositer action."},
  {text = "Offline", flag = "backOffline", line = GOING_BACK .. "going to label 'toOfflineTraining' on depositer action."},
}

setDefaultTab("Cave")

importStyle([[
CaveBotControlPanel < UIWidget
  layout:
    type: verticalBox
    fit-children: true

  BotSeparator

  BotLabel
    text: CaveBot Control Panel

  BotSeparator

  UIWidget
    id: buttons
    layout:
      type: grid
      cell-size: 82 20
      cell-spacing: 2
      columns: 2
      fit-children: true

  BotSeparator
]])

local buttons = UI.createWidget("CaveBotControlPanel").buttons

-- They hold until the hunt ends, also when the line breaks meanwhile.
keepByCharacter("storage.caveBot", true)
storage.caveBot = CaveBot.isOn() and storage.caveBot or {}
CaveBot.Extensions.ControlPanel = {
  onConfigChange = function(_, isOn)
    if not isOn then storage.caveBot = {} end
  end,
}
for _, order in ipairs(ORDERS) do
  UI.Button(order.text, function()
    if CaveBot.isOff() then return print("[CaveBot] No route is running.") end
    storage.caveBot[order.flag] = true
    print(order.line)
  end, buttons)
end
