-- Waypoint "lure": "start" switches the target engine off, so that the route drags monsters along.
-- "stop" lets it fight again.

local ORDERS = {
  start = function() TargetBot.setOff() end,
  stop = function() TargetBot.setOn() end,
  toggle = function() TargetBot.setOn(not TargetBot.isOn()) end,
}

local function lure(value)
  local order = ORDERS[value:lower()]
  if order then order() else warn("incorrect lure value!") end
  return true
end

CaveBot.Extensions.Lure = {
  setup = function()
    CaveBot.registerAction("lure", "#FF0090", lure)
    CaveBot.Editor.registerAction("lure", "lure", {
      value = "toggle", title = "Lure", description = "TargetBot: start, stop, toggle",
      validation = "(start|stop|toggle)$",
    })
  end,
}
