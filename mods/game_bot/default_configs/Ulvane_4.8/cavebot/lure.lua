-- Waypoint "lure": "start" switches the target engine off, so that the route drags monsters along.
-- "stop" lets it fight again.

-- Switches the target engine for the route. When the game ends while it is off, the route begins anew, and he must be
-- able to defend himself on the way: a note in the storage tells of it.
function CaveBot.setFighting(on)
  storage.caveBotLuring = not on or nil
  TargetBot.setOn(on)
end

local function fightAgain()
  if storage.caveBotLuring and CaveBot.isOn() then TargetBot.setOn() end
  storage.caveBotLuring = nil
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
  setup = function()
    CaveBot.registerAction("lure", "#FF0090", lure)
    CaveBot.Editor.registerAction("lure", "lure", {
      value = "toggle", title = "Lure", description = "TargetBot: start, stop, toggle",
      validation = "(start|stop|toggle)$",
    })
    schedule(0, fightAgain)  -- when the target engine is there too
  end,
}
