-- Dragging, aiming and the menu, with the practice world's answers.
drive.atVersions(860, 1525)
local player = drive.enterGame("Rowan")
local world, screen = drive.world(), modules.game_interface
local kCoin, kSword, kPotion, kRope, kChair, kKit = 3031, 3264, 266, 3003, 2334, 23398

local function beside(dx, dy)
  local at = player:getPosition()
  return {x = at.x + dx, y = at.y + dy, z = at.z}
end
local function top(square) return g_world.getTile(square):getTopThing() end
local function last(request)
  local all = drive.requests(request)
  return all[#all]
end
local function place(square, item)
  world:place(square, item)
  drive.pause()
end
local function goTo(square)
  world:moveTo("Rowan", square)
  drive.pause(500)
end
local function choose(what, entry)
  drive.click(what, "right")
  drive.choose(entry)
end
local home, east, west = beside(0, 0), beside(1, 0), beside(-1, 0)

-- A stack: all at first, then as many as are typed, stepped to, or chosen on the bar
local function moved(from, to, choosing)
  drive.drag(from, to)
  assert(drive.waitFor("countWindow"))
  choosing()
  drive.press("Enter")
  assert(not drive.find("countWindow"))
  return last("move").count
end
place(east, {id = kCoin, count = 50})
assert(moved(east, west, function() drive.shot("count-window.png") end) == 50)
assert(moved(west, east, function() drive.press("Down") drive.press("PageDown") drive.press("Right") end) == 40)
assert(moved(east, west, function() drive.write("12") end) == 12)
assert(moved(east, west, function() drive.press("Backspace") drive.write("8") end) == 8)
assert(moved(east, west, function() drive.click(drive.find("countScrollBar").decrementButton) end) == 19)
assert(top(west):getCount() == 49)
local moves, spells = #drive.requests("move"), #drive.requests("talk")
drive.drag(west, east)
drive.press("F1")
assert(#drive.requests("talk") == spells + 1, "he heals himself while he is asked for a count")
drive.press("Escape")
assert(not drive.find("countWindow") and #drive.requests("move") == moves)
drive.press("Up")
assert(drive.waitFor(function() return player:getPosition().y == home.y - 1 end), "the keys are the character's again")
goTo(home)

-- What lies under his own feet is taken, and not he himself
place(home, kRope)
drive.drag(home, east)
assert(top(east):getId() == kRope and player:getPosition().x == home.x)
drive.drag(east, home)
local carried = player:getInventoryCount(kRope)
drive.drag(home, drive.find("onPanel"):childById("backpack").item)
assert(player:getInventoryCount(kRope) == carried + 1)
drive.click(home, "right")
assert(drive.findText("Set Outfit") or drive.findText("Customise Character"))
drive.press("Escape")

-- Both buttons look once, and the smart left click picks up
place(east, kSword)
modules.client_options.setOption("classicControl", true)
for looks, order in ipairs({{"left", "right"}, {"right", "left"}}) do
  for _, isDown in ipairs({true, false}) do
    for _, button in ipairs(order) do drive.holdMouse(east, isDown, button) end
  end
  assert(#drive.requests("look") == looks and #drive.requests("use") == 0)
end
modules.client_options.setOption("mouseControlMode", 2)
drive.click(east)
assert(top(east):getId() == kCoin and player:getInventoryCount(kSword) == 2)
modules.client_options.setOption("mouseControlMode", 0)

-- A potion: a right click gives up, a left one drinks
place(east, {id = kPotion, count = 2})
world:setHealth("Rowan", 100)
choose(east, "Use with ...")
drive.click(home, "right")
assert(not screen.selectedThing and not drive.menu() and not last("useWith"))
drive.click(east, "Ctrl")
drive.click(home)
assert(player:getHealth() >= 250 and top(east):getCount() == 1)

-- Another player is offered an item, pushed, and asked into a party
local mira = drive.join("Mira")
world:moveTo("Mira", beside(0, -1))
drive.pause(1000)
local other = top(beside(0, -1))
choose(east, "Trade with ...")
drive.click(other:getPosition())
assert(last("offerTrade").creature == other:getId())
drive.pause(600)  -- else it is a double click
drive.drag(other:getPosition(), beside(1, -1))
drive.pause(1000)
assert(other:getPosition().x == home.x + 1)

local function shields(own, hers, mineAsSheSeesIt)
  local seen
  for _, change in ipairs(mira.heard("onShieldChange")) do
    if change.creature == player:getId() then seen = change.shield end
  end
  return player:getShield() == own and other:getShield() == hers and seen == mineAsSheSeesIt
end
choose(other:getPosition(), "Invite to Party")
assert(shields(ShieldYellow, ShieldWhiteBlue, ShieldWhiteYellow))
choose(other:getPosition(), "Revoke Mira's Invitation")
assert(shields(ShieldNone, ShieldNone, ShieldNone))
mira.send("inviteToParty", {creature = player:getId()})
choose(other:getPosition(), "Join Mira's Party")
assert(shields(ShieldBlue, ShieldYellow, ShieldBlue))
mira.send("passPartyLeadership", {creature = player:getId()})
choose(home, "Enable Shared Experience")
assert(shields(ShieldYellowSharedExp, ShieldBlueSharedExp, ShieldYellowSharedExp))
drive.click(other:getPosition(), "right")
drive.shot("player-menu.png")
drive.choose("Pass Leadership to Mira")
choose(home, "Leave Party")
assert(shields(ShieldNone, ShieldNone, ShieldNone))

if drive.version == 1525 then
  choose(home, "Mount")
  assert(player:isMounted())
  choose(home, "Dismount")
  assert(not player:isMounted())

  choose(east, "Browse Field")
  local field = select(2, next(g_session.getOpenContainers()))
  assert(#field:getItems() == 2 and field:getItems()[1]:getId() == kPotion)
  g_session.move(field:getItems()[2], west, 1)
  drive.pause()
  assert(top(west):getCount() == 50)

  local south = beside(0, 1)
  place(south, kChair)
  choose(south, "Wrap")
  assert(top(south):getId() == kKit)
  choose(south, "Unwrap")
  assert(top(south):getId() == kChair)

  goTo({x = 1076, y = 1088, z = 7})  -- before the depot's lockers
  assert(not next(g_session.getOpenContainers()))
  place(beside(1, 0), {id = kCoin, count = 20})
  choose(beside(1, 0), "Stow")
  drive.write("7")
  drive.click("buttonOk")
  assert(last("stowInStash").count == 7)
end

-- Down the hole, and up again with the rope that lies there
goTo({x = 1064, y = 1123, z = 7})
drive.press("Down")
assert(drive.waitFor(function() return player:getPosition().z == 8 end))
local spot = {x = 1064, y = 1124, z = 8}
goTo({x = 1063, y = 1124, z = 8})
assert(top(beside(0, 1)):getId() == kRope)
drive.click(beside(0, 1), "Ctrl")
drive.click(spot)
assert(player:getPosition().z == 7)

-- Letters that walk may hit Ctrl+Q.
drive.press("Ctrl+Q")
assert(g_session.isOnline() and drive.findText("Are you sure you want to log out?"))
drive.press("Escape")

-- The game's end closes a count window
drive.pause(500)
place(beside(1, 0), {id = kCoin, count = 5})
drive.drag(beside(1, 0), beside(0, 0))
assert(drive.find("countWindow"))
drive.logOut()
assert(not drive.find("countWindow"))
