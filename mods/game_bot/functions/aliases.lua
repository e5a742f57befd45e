-- Further names of the sandbox's functions.

local function alias(place, names)
  for name, others in pairs(names) do
    for other in others:gmatch("%S+") do place[other] = assert(place[name], name) end
  end
end

alias(sandbox, {
  load = "loadstring",
  warn = "warning",
  addTab = "getTab",
  doScreenshot = "screenshot",

  getMapView = "getMapPanel",
  findAllPaths = "findEveryPath",
  translateAllPathsToPath = "translateEveryPathToPath",
  findPath = "getPath",

  maxhp = "hpmax",
  maxmana = "manamax",
  maxcap = "capmax",
  lvl = "level",
  mlev = "magic mlevel",
  voc = "vocation",
  bless = "blesses blessings",
  hasSwords = "isInFight",
  hasPzLock = "hasPzBlock isPzLocked isPzBlocked",
  isInProtectionZone = "hasPz isInPz",

  say = "talk",
  talkChannel = "sayChannel",
  talkPrivate = "sayPrivate",
  talkNpc = "sayNpc sayNPC talkNPC",
  getChannelId = "getChannel",
  useWith = "usewith",
  useRune = "userune",
  setOutfit = "changeOutfit",
  getInventoryItem = "getSlot",
})

alias(sandbox.NPC, {
  talk = "say",
  isTrading = "hasTrade hasTradeWindow isTradeOpen",
  closeTrade = "close finish endTrade finishTrade",
})

alias(sandbox.Panels, {Turning = "AntiIdle", Mana = "ManaItem", Equip = "AutoEquip"})
