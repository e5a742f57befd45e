-- After a change of language the bags are where and as the player has left them, among the other windows.
g_window.resize({width = 1280, height = 1000})
drive.enterGame("Rowan", 1525)
local BAG = 2853

local function places()
  local lines = {}
  for _, id in ipairs {"container0", "container1", "container2", "battleWindow", "skillWindow", "botWindow"} do
    local window = drive.find(id)
    lines[#lines + 1] = string.format("%s in %s at %d, %d, %d high, %s", id, window:getParent():getId(), window:getX(),
                                      window:getY(), window:getHeight(), window.lockButton:isOn() and "locked" or "free")
  end
  return table.concat(lines, "\n")
end
local function open(id, button)
  if not drive.find(id) or not drive.find(id):isVisible() then drive.click(button) end
  drive.find(id):setHeight(90)
end

drive.click(drive.find("onPanel").backpack.item, "Ctrl")
open("skillWindow", "skillsButton")
drive.click("purseButton")
open("botWindow", "botButton")
open("battleWindow", "battleButton")
for _, slot in ipairs(g_session.getContainer(0).itemsPanel:getChildren()) do
  if slot:getItemId() == BAG then modules.game_interface.createThingMenu({x = 300, y = 200}, slot:getItem(), slot:getItem()) end
end
drive.choose("Open in new window")
drive.pause(100)
local backpack, purse, bag = drive.find("container0"), drive.find("container1"), drive.find("container2")
drive.drag({x = bag:getX() + 50, y = bag:getY() + 8}, {x = 400, y = 200})
backpack:setHeight(105)
drive.click(backpack.lockButton)
purse:setHeight(129)
drive.click(purse.minimizeButton)

local before = places()
for _, language in ipairs {"de", "en"} do
  modules.client_locales.selectFirstLocale(language)
  drive.pause(600)
  assert(places() == before, "\n" .. places() .. "\nand not\n" .. before)
end
drive.click(drive.find("container1").minimizeButton)
drive.equal(drive.find("container1"):getHeight(), 129)
