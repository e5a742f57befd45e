#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/convert.h"

namespace qn {

/// A language: how it writes numbers, and its texts. The files in data/locales hold them under these names.
struct Locale {
  std::string name;          // "de": in the settings, for the server, and as the flag's file name
  std::string languageName;  // "Deutsch"
  bool formatNumbers = false;
  std::string decimalSeperator = ".", thousandsSeperator = ",";
  /// From English; a text whose translation is known to be missing has none.
  std::map<std::string, std::optional<std::string>, std::less<>> translation;
};

DESCRIBE(Locale, name, languageName, formatNumbers, decimalSeperator, thousandsSeperator, translation)

/// The language of all texts from now on; none: English as the code writes it.
void useLocale(std::shared_ptr<const Locale> locale);
const std::shared_ptr<const Locale>& currentLocale();

/// Until the end of the scope, texts and numbers are in English: for scripts, and for reports that other players and
/// programs read.
class InEnglish {
 public:
  InEnglish() { useLocale(nullptr); }
  InEnglish(const InEnglish&) = delete;
  InEnglish& operator=(const InEnglish&) = delete;
  ~InEnglish() { useLocale(before_); }

 private:
  std::shared_ptr<const Locale> before_ = currentLocale();
};

std::string translate(std::string_view text, Arguments values);

/// The text in the player's language, with the values in its placeholders (see placeholders.h). The English text is
/// the key, so it is written in the code; what comes from outside is a value. A percent sign is written "%%".
///
///     tr("%s has logged in.", name)
///
/// A text that is a number ("1500.25") is written as the language writes numbers.
template <class... A>
std::string tr(std::string_view text, const A&... values) {
  const Value list[] = {toValue(values)..., Value()};
  return translate(text, {list, sizeof...(A)});
}
template <class N>
requires std::is_arithmetic_v<N> std::string tr(N number) { return translate(toValue(number).asText(), {}); }

}  // namespace qn
