-- Swedish, in Windows-1252.
modules.client_locales.installLocale {
  name = "sv",
  charset = "cp1252",
  languageName = "Svenska",
  formatNumbers = true,
  decimalSeperator = ",",
  thousandsSeperator = " ",
  translationFile = "/locales/translations/sv.lua",
}
