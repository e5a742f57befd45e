-- The client as a phone, with the mouse for a finger.
drive.atVersions(860, 1525)
if not drive.restarted then
  assert(not modules.game_joystick.getPanel() and modules.game_shortcuts.getShortcut() == "")
  drive.restart(true, {"--phone"})
end
drive.enterGame("Rowan")
drive.world():moveTo("Rowan", {x = 1110, y = 1091, z = 7})
drive.pause(1000)
local pad, shortcuts, chat = drive.find("keypad"), drive.find("shortcuts"), drive.find("gameBottomPanel")
local function onPad(x, y)
  return {x = pad:getX() + math.floor(x * pad:getWidth()), y = pad:getY() + math.floor(y * pad:getHeight())}
end
assert(modules.game_inventory.getInventoryUi():isVisible(), "other windows have crowded out the equipment")
local function steps() return drive.requests("walk") end

-- Eight ways, in the order of their numbers; the middle is none.
local touches = {{.5, .2}, {.65, .4}, {.5, .9}, {.1, .5}, {.8, .2}, {.9, .9}, {.1, .9}, {.05, .05}}
for number, touch in ipairs(touches) do
  drive.click(onPad(unpack(touch)))
  drive.pause(2000)
  assert(#steps() == number and steps()[number].direction == number - 1, "direction " .. number - 1)
end
drive.click(onPad(.55, .45))
assert(#steps() == 8)

-- A finger that stays walks on, also beyond the pad, and the knob stays on its circle.
drive.holdMouse(pad, true)
drive.move(onPad(2, .5))
drive.pause(1500)
assert(#steps() > 9 and pad.pointer:getMarginLeft() == 75)
drive.shot("phone.png")
drive.holdMouse(onPad(2, .5), false)
local walked = #steps()
drive.pause(1500)
assert(#steps() == walked and pad.pointer:getMarginLeft() == 0)

for _, tap in ipairs({{"attack", "attack"}, {"attack", ""}, {"look", "look"}, {"use", "use"}, {"use", ""}}) do
  drive.click(shortcuts:descendantById(tap[1]))
  assert(modules.game_shortcuts.getShortcut() == tap[2])
end

-- A tap spends the chosen shortcut, on the map and in the battle list.
local player = g_session.getLocalPlayer()
local here = player:getPosition()
local beside = {x = here.x - 2, y = here.y, z = here.z}
drive.join("Mira")
drive.world():moveTo("Mira", beside)
drive.pause(500)
local mira
for _, row in ipairs(drive.find("battlePanel"):getChildren()) do if row:isVisible() then mira = row end end
for _, place in ipairs({beside, mira}) do
  for _, action in ipairs({"look", "use", "attack", "follow"}) do
    local before = #drive.requests(action)
    drive.click(shortcuts:descendantById(action))
    drive.click(place)
    assert(#drive.requests(action) > before and modules.game_shortcuts.getShortcut() == "", action)
    drive.pause(500)
  end
end

local function assertSides(left, right)
  assert(left:getX() == 0 and chat:getX() == left:getWidth() and chat:getX() + chat:getWidth() == right:getX())
  assert(drive.find("gameLeftPanel"):getMarginBottom() == left:getHeight())
  assert(drive.find("gameRightPanel"):getMarginBottom() == right:getHeight())
end
assertSides(pad, shortcuts)
modules.client_options.setOption("rightJoystick", true)
drive.pause()
assertSides(shortcuts, pad)

-- Nothing covers the way back to a hidden chat.
drive.click("extendedViewHide")
assert(not chat:isVisible())
drive.click("showChatButton")
assert(chat:isVisible())

-- It stays at the lower edge when the phone is turned.
local wide = rootWidget:getSize()
local function assertLow() assert(chat:getY() + chat:getHeight() == rootWidget:getHeight(), "the chat covers the map") end
for _, size in ipairs({{width = 1080, height = 2400}, {width = 2400, height = 1080}, wide}) do
  g_window.resize(size)
  drive.pause(300)
  assertLow()
end

-- What is hidden to see the map stays hidden.
local minimap = drive.find("minimapWindow")
drive.click("miniMap")
drive.logOut()
assert(not pad:isVisible() and not shortcuts:isVisible())
drive.enterGame("Rowan")
drive.pause(500)
assert(not minimap:isVisible())
drive.click("miniMap")
assert(minimap:isVisible())
drive.logOut()

-- Each tap on a zoom button has an effect, or the button is off.
local larger, smaller = drive.find("zoomInButton"), drive.find("zoomOutButton")
modules.client_options.setOption("hudScale", 5)
g_window.resize({width = 2400, height = 1080})
drive.pause(300)
local largest = g_window.scale
assert(largest > 1.5 and not larger:isEnabled())
drive.click(smaller)
drive.pause(300)
assert(g_window.scale < largest and larger:isEnabled())
