-- Writes on the quiver in the inventory how much it holds, while it is open.

local Bags = Ulvane.Bags

local QUIVERS_FROM = 1000 -- the client's version

local slot = modules.game_inventory.getSlot5()
local label = slot and (slot:childById("count") or UI.createWidget("QuiverCount", slot))

function getQuiverAmount()
  if not label or g_session.getClientVersion() < QUIVERS_FROM then return end
  local quiver = Bags.quiver()
  if not quiver then return label:setText("") end
  local amount = 0
  for _, item in ipairs(quiver:getItems()) do amount = amount + item:getCount() end
  label:setText(tostring(amount))
end

getQuiverAmount()
Bags.onAnyChange(getQuiverAmount)
onPlayerInventoryChange(getQuiverAmount)

onSetEnd(function()
  if label and not label:isDestroyed() then label:destroy() end
end)
