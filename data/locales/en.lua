-- English, in Windows-1252.
-- Every text is written in English. Here stand only words with two meanings, which other languages tell apart.
modules.client_locales.installLocale {
  name = "en",
  charset = "cp1252",
  languageName = "English",
  formatNumbers = true,
  decimalSeperator = ".",
  thousandsSeperator = ",",
  translation = {
    ["Back (slot)"] = "Back",
    ["Mount (animal)"] = "Mount",
  },
}
