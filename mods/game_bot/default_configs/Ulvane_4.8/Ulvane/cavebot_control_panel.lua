-- Buttons that send the walker home, for any route: its next supply check ends the round, and in the city the order is
-- obeyed. Each sets a flag of `storage.caveBot`.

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

local ERRANDS = {
  depositor = true, bank = true, buysupplies = true, sellall = true, withdraw = true, dpwithdraw = true,
  inwithdraw = true, imbuing = true,
}

-- The orders

local function firstOrder(from)
  for place = from, #ORDERS do
    if storage.caveBot[ORDERS[place].flag] then return ORDERS[place] end
  end
end

function CaveBot.ObeyControlPanel()
  local flags, order = storage.caveBot, firstOrder(2)  -- a refill is none for the city
  if not order then return end
  flags[order.flag], flags.isGoingBack = false, false
  if not order.label then return CaveBot.setOff() end
  if CaveBot.findLabel(order.label) then return CaveBot.gotoLabel(order.label) end
  endHunt('the route has no label "' .. order.label .. '", so the character stays in town.')
end

-- A route without errands obeys the order where it begins anew, or at the next supply check.
function CaveBot.onRouteEnd()
  if storage.caveBot.isGoingBack then CaveBot.ObeyControlPanel() end
end

-- For the supply check: gives what it says when an order sends the walker back.
function CaveBot.TakeOrder()
  local flags, order = storage.caveBot, firstOrder(1)
  if not order then return end
  if order.flag == "forceRefill" then
    flags.forceRefill = false
  elseif flags.isGoingBack then
    CaveBot.ObeyControlPanel()
  else
    flags.isGoingBack = not CaveBot.HasWaypoint(ERRANDS)
  end
  return order.taken
end

-- Orders are obeyed after the depositor, or else after the last errand before the next supply check.
local function isLastErrand(row)
  if row.action == "depositor" then return true end
  repeat row = row:nextSibling() until not row or ERRANDS[row.action] or row.action == "supplycheck"
  return not row or row.action == "supplycheck"
end

for name, action in pairs(CaveBot.Actions) do
  local run = action.callback
  if ERRANDS[name] then
    function action.callback(...)
      local row, answer = CaveBot.currentRow(), run(...)
      if answer ~= "retry" and firstOrder(2) and isLastErrand(row) then CaveBot.ObeyControlPanel() end
      return answer
    end
  end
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
  if order.flag ~= "forceRefill" and not CaveBot.HasWaypoint(ERRANDS) then
    return warn('[CaveBot] The route has no errand in city, such as "bank": it ends behind its last waypoint.')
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
