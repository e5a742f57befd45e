-- English, in Windows-1252.
modules.client_locales.installLocale {
  name = "en",
  charset = "cp1252",
  languageName = "English",
  formatNumbers = true,
  decimalSeperator = ".",
  thousandsSeperator = ",",
  translationFile = "/locales/translations/en.lua",
}
