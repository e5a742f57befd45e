-- Portuguese, in Windows-1252.
modules.client_locales.installLocale {
  name = "pt",
  charset = "cp1252",
  languageName = "Português",
  formatNumbers = true,
  decimalSeperator = ",",
  thousandsSeperator = ".",
  translationFile = "/locales/translations/pt.lua",
}
