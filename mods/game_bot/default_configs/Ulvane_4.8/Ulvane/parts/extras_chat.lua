-- The extras for talk: a tab for each private conversation, and replies to a taunting boss.

local settings = storage.extras

local PRIVATE_MODE, MONSTER_MODE = 4, 34

-- A piece of the boss's line, and the reply. These are the practice world's: put in those of your game.
local BOSS_REPLIES = {
  {"My shadow alone", "Then send it out, and go back to bed."},
  {"outlived a hundred kings", "And bored each of them to death."},
  {"The mountains tremble", "They are only trying not to laugh."},
  {"No blade has ever touched", "Nor has a polishing cloth, I see."},
  {"Bards will sing", "They will need a rhyme for wishful."},
  {"Kneel, and I may", "Not on a floor that you keep like this."},
  {"counted the days", "So that is what the fingers are for."},
  {"a candle in my storm", "That explains all the wind."},
  {"will be your tomb", "I could never afford the rent."},
}

onTalk(function(speaker, speakerLevel, mode, text)
  local console = modules.game_console
  if mode ~= PRIVATE_MODE or not settings.separatePm or console.getTab(speaker) then return end
  console.addTab(speaker, false)
  local line = console.applyMessagePrefixies(speaker, speakerLevel, text)
  console.addPrivateText(line, console.SpeakTypesSettings.private, speaker, false, speaker)
end)

onTalk(function(_, _, mode, text)
  if mode ~= MONSTER_MODE or not settings.oberon then return end
  for _, row in ipairs(BOSS_REPLIES) do
    if text:find(row[1], 1, true) then return say(row[2]) end
  end
end)
