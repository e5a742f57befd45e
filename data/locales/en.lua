-- English, in Windows-1252.
-- Every text is written in English, so none needs a translation.
modules.client_locales.installLocale {
  name = "en",
  charset = "cp1252",
  languageName = "English",
  formatNumbers = true,
  decimalSeperator = ".",
  thousandsSeperator = ",",
  translation = {},
}
