-- English, in Windows-1252.
-- Every text is written in English. Here stand only words with two meanings, which other languages tell apart.
return {
  ["Back (slot)"] = "Back",
  ["Mount (animal)"] = "Mount",
  ["Support (help)"] = "Support",
}
