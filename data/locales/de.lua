-- German, in Windows-1252.
modules.client_locales.installLocale {
  name = "de",
  charset = "cp1252",
  languageName = "Deutsch",
  formatNumbers = true,
  decimalSeperator = ",",
  thousandsSeperator = " ",
  translationFile = "/locales/translations/de.lua",
}
