-- The wheel is opened, filled by mouse and keys, applied, and still there at the next login.
drive.atVersions(1332, 1525)
local version = drive.version

local function text(id, within) return (within or rootWidget):descendantById(id):getText() end
local function wheel() return modules.game_wheel.WheelOfDestiny end
local function points(slice) return wheel().pointInvested[slice] end
local function open()
  drive.click("wheelButton")
  assert(drive.waitFor("wheelWindow"))
end
local function footer(id) return drive.find("wheelWindow").footer[id] end

-- An old game has no wheel; the next one has it again. Rowan is too low.
drive.enterGame("Aldric", 860)
drive.pause(200)
assert(not drive.find("wheelButton") and not modules.game_wheel)
drive.logOut()
drive.enterGame("Rowan", version)
drive.click("wheelButton")
assert(drive.findText("Info") and not drive.find("wheelButton"):isOn())
drive.clickText("Ok")
assert(not drive.findText("Info"))
drive.pause(600)  -- the next click is no double click
drive.logOut()

local player = drive.enterGame("Aldric")
local health, mana, capacity = player:getMaxHealth(), player:getMaxMana(), player:getTotalCapacity()
open()
assert(text("points", drive.find("selection")) == "1,350 / 1,350" and text("close", drive.find("wheelWindow")) == "Close")

-- Every slice is hit where its icon is, and only the roots are open.
for slice = 1, 36 do
  drive.click("icon" .. slice)
  assert(wheel().clickIndex == slice and wheel().mouseIndex == slice, slice)
  local isRoot = slice == 15 or slice == 16 or slice == 21 or slice == 22
  assert(drive.find("addOne"):isEnabled() == isRoot and drive.find("fullColorWheel_" .. slice):isVisible() == isRoot)
end

-- The four buttons, and holding one
drive.click("icon15")
drive.click("addOne")
assert(points(15) == 1 and text("dedication") == "+5 Capacity" and text("close", drive.find("wheelWindow")) == "Cancel")
drive.holdMouse("addOne", true)
drive.pause(400)
assert(points(15) == 2)
for _ = 1, 60 do drive.pause(30) end
drive.holdMouse("addOne", false)
assert(points(15) == 50 and not drive.find("addMax"):isEnabled() and drive.find("fullColorWheel_9"):isVisible())
drive.click("rmvOne")
assert(points(15) == 49 and not drive.find("fullColorWheel_9"):isVisible())
drive.click("rmvMax")
drive.click("addMax")

-- Right clicks, over the border of the domain. What others hang on stays.
drive.click("icon9", "Alt+right")
drive.click("icon9", "Shift+right")
assert(points(9) == 51 and drive.find("colorWheel_9"):getStep() == 6)
drive.click("icon9", "Ctrl+right")
drive.click("icon10", "right")
drive.click("icon9", "right")
assert(points(9) == 75 and points(10) == 75)
drive.click("icon10", "right")
assert(points(10) == 0)

-- The domain's stages
drive.click("icon14", "right")
drive.click("icon8", "Shift+right")
assert(drive.find("spell2").value:getText() == "Stage 1" and drive.find("revelationPerkTL"):getPercent() == 0)
for _, slice in ipairs{8, 13, 3, 7, 2, 1} do drive.click("icon" .. slice, "right") end
drive.click("perkIconTopLeft")
assert(text("dedicationPb") == "1,000 / 1,000" and text("conviction") == "Stage 3" and not drive.find("addOne"):isVisible())
assert(drive.findText("Battle Instinct") and drive.find("hitPoints").value:getText() == "+1,500")
drive.clickText("Summary")
assert(drive.findText("+20", "summary") and not drive.find("convictionPerks"):isVisible())
drive.clickText("Back")

-- Cancel forgets, OK keeps.
drive.click(footer("apply"))
assert(player:getMaxHealth() == health + 1500 and player:getMaxMana() == mana + 350)
assert(player:getTotalCapacity() == capacity + 250 and not footer("ok"):isEnabled())
drive.click("icon16", "right")
drive.click(footer("close"))
drive.clickText("No")
open()
assert(points(16) == 0 and not drive.find("dedicationTitle"):isVisible())
drive.click("icon16", "right")
if version == 1525 then drive.press("Enter") else drive.click(footer("ok")) end
drive.pause(200)
assert(not drive.find("wheelWindow"):isVisible() and not drive.find("wheelButton"):isOn())
drive.logOut()

player = drive.enterGame("Aldric")
assert(player:getMaxHealth() == health + 1500)
local temple = player:getPosition()

-- Outside the temple each point goes out at once, and none comes back.
drive.world():keepPeace()
drive.world():moveTo("Aldric", {x = temple.x, y = temple.y + 14, z = temple.z})
open()
assert(wheel().changeState == 2 and wheel().usedPoints == 1050)
assert(not footer("reset"):isEnabled() and not drive.find("managePresetsButton"):isEnabled())
local applies = #drive.requests("applyWheel")
drive.click("icon21", "Alt+right")
drive.click("icon16", "right")
assert(#drive.requests("applyWheel") == applies + 1 and points(21) == 1 and points(16) == 50)
drive.click("icon16")
drive.equal(drive.find("addOne"):getTooltip(), "This slice is full.")
drive.equal(drive.find("rmvOne"):getTooltip(), "This can only be done on your own wheel, in a protection zone.")
drive.press("Escape")

drive.world():moveTo("Aldric", temple)
open()
drive.click(footer("reset"))
assert(drive.findText("Do you want to take all points and gems out of your wheel?\n"
                      .. "This also empties the preset 'Default-Preset'."))
drive.clickText("Yes")
assert(wheel().usedPoints == 0 and player:getMaxHealth() == health)
