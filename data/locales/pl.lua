-- Polish, in Windows-1252.
modules.client_locales.installLocale {
  name = "pl",
  languageName = "Polski",
  formatNumbers = true,
  decimalSeperator = ",",
  thousandsSeperator = " ",
  translationFile = "/locales/translations/pl.lua",
}
