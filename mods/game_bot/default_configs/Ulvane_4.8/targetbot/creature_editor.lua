-- The rows of the creature editor: bars on the left, the others on the right. Their defaults are in creature.lua.

local function bar(key, title, min, max) return {kind = "bar", key = key, title = title, min = min, max = max} end
local function row(kind, key, title) return {kind = kind, key = key, title = title} end

TargetBot.Creature.editorFields = {
  bar("priority", "Priority", 0, 10),
  bar("danger", "Danger", 0, 10),
  bar("maxDistance", "Max distance", 1, 10),
  bar("keepDistanceRange", "Keep distance", 1, 5),
  bar("anchorRange", "Anchoring Range", 1, 10),
  bar("lureCount", "Classic Lure", 0, 5),
  bar("lureMin", "Dynamic lure min", 0, 29),
  bar("lureMax", "Dynamic lure max", 1, 30),
  bar("lureDelay", "Dynamic lure delay", 100, 1000),
  bar("delayFrom", "Start delay when monsters", 1, 29),
  bar("rePositionAmount", "Min tiles to rePosition", 0, 7),
  bar("closeLureAmount", "Close Pull Until", 0, 8),

  row("check", "chase", "Chase"),
  row("check", "keepDistance", "Keep Distance"),
  row("check", "anchor", "Anchoring"),
  row("check", "dontLoot", "Don't loot"),
  row("check", "lure", "Lure"),
  row("check", "lureCavebot", "Lure using cavebot"),
  row("check", "faceMonster", "Face monsters"),
  row("check", "avoidAttacks", "Avoid wave attacks"),
  row("check", "dynamicLure", "Dynamic lure"),
  row("check", "dynamicLureDelay", "Dynamic lure delay"),
  row("check", "diamondArrows", "D-Arrows priority"),
  row("check", "rePosition", "rePosition to better tile"),
  row("check", "closeLure", "Close Pulling Monsters"),
  row("check", "rpSafe", "RP PVP SAFE - (DA)"),
}

dofile("/targetbot/editor_window.lua")
