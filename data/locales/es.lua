-- Spanish, in Windows-1252.
modules.client_locales.installLocale {
  name = "es",
  charset = "cp1252",
  languageName = "Español",
  formatNumbers = true,
  decimalSeperator = ",",
  thousandsSeperator = ".",
  translationFile = "/locales/translations/es.lua",
}
