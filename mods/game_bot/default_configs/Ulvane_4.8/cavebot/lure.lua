-- Waypoint "lure": "start" stops the target engine, so that the route drags monsters along.
-- "stop" lets it fight again, and so does the end of the route.

function CaveBot.setFighting(on)
  if on then TargetBot.setOn() else TargetBot.hold("route", "Luring using CaveBot") end
end

local ORDERS = {
  start = function() CaveBot.setFighting(false) end,
  stop = function() CaveBot.setFighting(true) end,
  toggle = function() CaveBot.setFighting(TargetBot.isOff()) end,
}

local function lure(value)
  local order = ORDERS[value:lower()]
  if order then order() else warn("incorrect lure value!") end
  return true
end

CaveBot.Extensions.Lure = {
  onConfigChange = function()
    if TargetBot then TargetBot.hold("route") end
  end,
  setup = function()
    CaveBot.registerAction("lure", "#FF0090", lure)
    CaveBot.Editor.registerAction("lure", "lure", {
      value = "toggle", title = "Lure", description = "TargetBot: start, stop, toggle",
      validation = "(start|stop|toggle)$",
    })
  end,
}
