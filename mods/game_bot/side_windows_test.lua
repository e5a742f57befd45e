-- A script's side window is there at once, though the right column is full, and later where the player has left it.

drive.atVersions(860)
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
drive.enterGame("Mira")
drive.world():keepPeace()
local run = sets.open("mine", not drive.restarted and {
  ["main.qnui"] = "GoldWindow < MiniWindow\n  id: goldWindow\n\nHiddenWindow < MiniWindow\n  visible: false\n",
  ["main.lua"] = "UI.Button('Count', function() gold = UI.createMiniWindow('GoldWindow') end)",
} or nil)

drive.clickText("Count")
local gold = run("return gold")
drive.look()
assert(gold:isVisible())
if drive.restarted then return drive.equal(gold:getX(), drive.restarted.x) end
drive.equal(gold:getParent(), drive.find("gameLeftPanel"))

-- One that its style hides waits in the right column, and one with a parent stays there.
drive.equal(run("return UI.createMiniWindow('HiddenWindow')"):getParent(), drive.find("gameRightPanel"))
drive.equal(run("return UI.createMiniWindow('MiniWindow', rootWidget)"):getParent(), rootWidget)

drive.drag(gold.miniwindowTopBar, {x = 500, y = 200})
drive.restart({x = gold:getX()})
