-- Every locker of the practice world opens the character's own depot, which is kept.
drive.atVersions(860, 1525)
local CHEST, INBOX, SECOND_BOX, ROPE = 3502, 12902, 3511, 3003

local function slotWith(number, id)
  for _, slot in ipairs(drive.find("container" .. number).contentsPanel:getChildren()) do
    if slot:getItemId() == id then return slot end
  end
end
local function open(id, name)
  drive.click(slotWith(0, id), "right")
  drive.choose("Open")
  assert(g_session.getContainer(0):getName() == name)
end
local function openChest(character, stand, locker)
  drive.enterGame(character)
  drive.world():moveTo(character, stand)
  drive.pause(300)
  drive.click(locker, "Ctrl")
  open(INBOX, "your inbox")
  drive.click(drive.find("container0").upButton)
  open(CHEST, "Depot chest")
  assert(#g_session.getContainer(0):getItems() == 17)
end
local function at(x, y) return {x = x, y = y, z = 7} end

openChest("Rowan", at(1076, 1088), at(1076, 1087))
drive.click(drive.find("onPanel").backpack.item, "Ctrl")
drive.drag(slotWith(1, ROPE), slotWith(0, SECOND_BOX))
assert(not slotWith(1, ROPE))
drive.world():moveTo("Rowan", at(1078, 1089))
assert(drive.waitFor(function() return not g_session.getContainer(0) end), "it closes behind him")
drive.logOut()

for _, character in ipairs({"Mira", "Rowan"}) do
  openChest(character, at(1076, 1091), at(1076, 1092))
  open(SECOND_BOX, "Depot box II")
  assert((slotWith(0, ROPE) ~= nil) == (character == "Rowan"))
  drive.logOut()
end

-- What he has bought leaves the inbox at once, also equal things side by side.
drive.enterGame("Rowan")
for _ = 1, 4 do drive.world():deliver("Rowan", {id = ROPE}) end
drive.world():moveTo("Rowan", at(1076, 1088))
drive.pause(300)
drive.click(at(1076, 1087), "Ctrl")
open(INBOX, "your inbox")
drive.click(drive.find("container0").contextMenuButton)
drive.choose("Move contents into my bags")
assert(drive.waitFor(function() return #g_session.getContainer(0):getItems() == 0 end), "some of it stays behind")
