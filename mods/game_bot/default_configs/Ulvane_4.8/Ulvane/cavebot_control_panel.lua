-- Buttons that send the walker home: the route's next supply check ends the round, and its depositor obeys the order. Each
-- sets a flag of `storage.caveBot`.

local GOING_BACK = "[CaveBot] Going back to city on next supply check and "

-- In the order in which they count, with what the supply check says.
local ORDERS = {
  {text = "Force Refill", flag = "forceRefill", line = "[CaveBot] Going back on refill on next supply check.",
   taken = "going back on refill"},
  {text = "Back & Stop", flag = "backStop", line = GOING_BACK .. "turning off CaveBot there.",
   taken = "going back to city and turning off CaveBot"},
  {text = "To Trainers", flag = "backTrainers", label = "toTrainers",
   line = GOING_BACK .. "going to label 'toTrainers'.", taken = "going back to city, then on trainers"},
  {text = "Offline", flag = "backOffline", label = "toOfflineTraining",
   line = GOING_BACK .. "going to label 'toOfflineTraining'.", taken = "going back to city, then on offline training"},
}

-- The orders

local function firstOrder(from)
  for place = from, #ORDERS do
    if storage.caveBot[ORDERS[place].flag] then return ORDERS[place] end
  end
end

-- For the supply check: gives what it says when an order sends the walker back.
function CaveBot.TakeOrder()
  local order = firstOrder(1)
  storage.caveBot.forceRefill = false
  return order and order.taken
end

-- For the depositor, when it is done. Without the order's label he stays in town.
function CaveBot.ObeyControlPanel()
  local order = firstOrder(2)  -- a refill is none for the city
  if not order then return end
  storage.caveBot[order.flag] = false
  if not (order.label and CaveBot.gotoLabel(order.label)) then CaveBot.setOff() end
end

-- The buttons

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
keepByCharacter("storage.caveBot")
storage.caveBot = CaveBot.isOn() and storage.caveBot or {}
CaveBot.Extensions.ControlPanel = {
  onConfigChange = function(_, isOn)
    if not isOn then storage.caveBot = {} end
  end,
}

-- What will happen to an order, or why nothing can.
local function announce(order)
  if not CaveBot.HasWaypoint({supplycheck = true}) then
    return warn('[CaveBot] The route has no "supply check", which would send him back to city.')
  end
  if order.label and not CaveBot.findLabel(order.label) then
    return warn('[CaveBot] The route has no label "' .. order.label .. '": it ends in city after next supply check.')
  end
  if order.flag ~= "forceRefill" and not CaveBot.HasWaypoint({depositor = true}) then
    return warn('[CaveBot] The route has no "depositor", which would obey: it goes on after the refill.')
  end
  info(order.line)
end

for _, order in ipairs(ORDERS) do
  UI.Button(order.text, function()
    if CaveBot.isOff() then return info("[CaveBot] No route is running.") end
    storage.caveBot[order.flag] = true
    announce(order)
  end, buttons)
end
