-- Views, floors and marks of the map, and a way down with it open.
local world = drive.world(1525)
drive.enterGame("Rowan", 1525)
world:keepPeace()
local function at(x, y, z) return {x = x, y = y, z = z or 7} end
local small = drive.find("minimap")
small:addFlag(at(1104, 1088), 3, "A star")
small:addFlag(at(1094, 1090), 5, "A temple")

drive.click("cyclopediaMap")
local page = drive.find("mapPage")
local map = page.MapBase.minimap
local function control(id) return page:descendantById(id) end
assert(map.satelliteMode and not control("SeparatorScroll"):isEnabled())
drive.shot("map-surface.png")
drive.click(control("upLayer"))
assert(map.cameraPosition.z == 6 and control("SeparatorScroll"):isEnabled())
control("SeparatorScroll"):setValue(60)
assert(map.lowerFloorsOpacity == 0.6)
local y, zoom = map.cameraPosition.y, map.zoom
drive.click(control("n"))
drive.click(control("zoomOut"))
assert(map.cameraPosition.y == y - 5 and map.zoom == zoom - 1)
drive.click(control("south"))
assert(map.cameraPosition.y == y - 4)
drive.shot("map-roofs.png")
drive.click(control("reset"))

-- Marks are the same on both maps.
drive.click(control("MarkList"):childById("3"))
assert(not map:getFlag(at(1104, 1088)):isVisible() and map:getFlag(at(1094, 1090)):isVisible())
drive.click(map:getFlag(at(1094, 1090)), "right")
drive.choose("Delete mark")
map:addFlag(at(1100, 1095), 1, "New")
assert(not small:getFlag(at(1094, 1090)) and small:getFlag(at(1100, 1095)))

local GRATE = at(1094, 1104)
world:moveTo("Rowan", at(1094, 1103))
drive.pause(100)
g_session.use(g_world.getTile(GRATE):getTopUseThing())
drive.pause(1000)
assert(map.cameraPosition.z == 8 and not map.satelliteMode and not control("SurfaceCheck"):isEnabled())
world:moveTo("Rowan", at(1100, 1090))
drive.pause(100)
assert(control("MapCheck"):isChecked() and control("SurfaceCheck"):isEnabled())
modules.game_cyclopedia.hide()
assert(#small.flags == 2, "closing the tab takes no mark away")
