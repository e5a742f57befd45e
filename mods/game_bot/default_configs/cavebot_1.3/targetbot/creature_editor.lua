-- The rows of the creature editor: bars on the left, the others on the right. Their defaults are in creature.lua.

local function bar(key, title, min, max) return {kind = "bar", key = key, title = title, min = min, max = max} end
local function row(kind, key, title) return {kind = kind, key = key, title = title} end

TargetBot.Creature.editorFields = {
  bar("priority", "Priority", 0, 10),
  bar("danger", "Danger", 0, 10),
  bar("maxDistance", "Max distance", 1, 10),
  bar("keepDistanceRange", "Keep distance", 1, 5),
  bar("lureCount", "Lure", 0, 30),
  bar("minMana", "Min. mana for attack spell", 0, 3000),
  bar("attackSpellDelay", "Attack spell delay", 200, 5000),
  bar("minManaGroup", "Min. mana for group attack", 0, 3000),
  bar("groupAttackTargets", "Min. targets for group attack", 1, 10),
  bar("groupAttackRadius", "Radius of group attack spell", 1, 7),
  bar("groupAttackDelay", "Group attack spell delay", 200, 60000),
  bar("runeAttackDelay", "Rune attack delay", 200, 5000),
  bar("groupRuneAttackTargets", "Min. targets for group rune attack", 1, 10),
  bar("groupRuneAttackRadius", "Radius of group rune attack", 1, 7),
  bar("groupRuneAttackDelay", "Group rune attack delay", 200, 60000),

  row("check", "chase", "Chase"),
  row("check", "keepDistance", "Keep Distance"),
  row("check", "dontLoot", "Don't loot"),
  row("check", "lure", "Lure"),
  row("check", "lureCavebot", "Lure using cavebot"),
  row("check", "avoidAttacks", "Avoid wave attacks"),
  row("check", "useSpellAttack", "Use attack spell"),
  row("text", "attackSpell", "Attack spell"),
  row("check", "useRuneAttack", "Use attack rune"),
  row("item", "attackRune", "Attack rune:"),
  row("check", "useGroupAttack", "Use group attack spell"),
  row("text", "groupAttackSpell", "Group attack spell"),
  row("check", "useGroupAttackRune", "Use group attack rune"),
  row("item", "groupAttackRune", "Group attack rune:"),
  row("check", "groupAttackIgnorePlayers", "Ignore players in group attack"),
  row("check", "groupAttackIgnoreParty", "Ignore party in group attack"),
}

dofile("/targetbot/editor_window.lua")
