-- What a player hears, with the sound device playing into nothing.
local kMusic, kEffect, kItem, kOwnBattles = 0, 2, 4, 6

-- The device keeps the real pace, so a busy machine may miss a short sound: then it is caused again.
local function hears(channel, file, cause)
  for _ = 1, 10 do
    cause()
    local deadline = os.clock() + 2
    repeat
      for _, sound in ipairs(g_sound.channel(channel):playing()) do
        if sound.file == "/sounds/" .. file .. ".wav" then return true end
      end
      drive.pause()
    until os.clock() > deadline
  end
  return false
end

drive.openLogin()
assert(hears(kMusic, "startup", drive.pause))
local player = drive.enterGame("Rowan", 1525)
local mira = drive.join("Mira")
assert(hears(kEffect, 17, function()
  mira.send("talkPrivately", {mode = MessageModes.PrivateTo, receiver = "Rowan", text = "Hello"})
end))
assert(hears(kOwnBattles, 3, function()
  drive.world():setMana("Rowan", 50)
  g_session.talk("exura fero")
end))
drive.world():give("Rowan", {id = 3585, count = 20}, InventorySlotAmmo)
drive.pause()
assert(hears(kItem, 7, function() g_session.use(player:getInventoryItem(InventorySlotAmmo)) end))
