/*
 * Turns English texts into the current language. A text that is a plain number gets the locale's
 * separators, if the locale wants that; others are looked up by their English form, and then their
 * placeholders are filled. The locale is one pointer shared by the whole program; while it is
 * null, only the placeholders are filled.
 */
#include "engine/base/translate.h"

#include "engine/base/log.h"
#include "engine/base/placeholders.h"

namespace qn {

namespace {

std::shared_ptr<const Locale> current;

/// A number as the locale writes it; none for a text that is no plain number.
std::optional<std::string> localNumber(const Locale& locale, std::string_view text) {
  const bool negative = text.starts_with('-');
  // The flag counts as 1 or 0, so just a minus sign is taken off.
  text.remove_prefix(negative);
  const std::size_t point = text.find('.');
  const std::string_view whole = text.substr(0, point);
  const std::string_view fraction = point == std::string_view::npos ? "" : text.substr(point + 1);
  constexpr std::string_view digits = "0123456789";
  // Refuses "-", "12:30" and "1.2.3", whose fraction would be "2.3".
  if (whole.empty() || whole.find_first_not_of(digits) != std::string_view::npos ||
      fraction.find_first_not_of(digits) != std::string_view::npos)
    return {};
  std::string out = (negative ? "-" : "") + withThousands(whole, locale.thousandsSeperator);
  if (!fraction.empty()) out.append(locale.decimalSeperator).append(fraction);
  return out;
}

}  // namespace

void useLocale(std::shared_ptr<const Locale> locale) { current = std::move(locale); }

const std::shared_ptr<const Locale>& currentLocale() { return current; }

std::string translate(std::string_view text, Arguments values) {
  if (!current) return fillPlaceholders(text, values);
  if (current->formatNumbers)
    if (auto number = localNumber(*current, text)) return *number;
  // A key without a translation gives the English text silently; a key that is absent is logged as
  // well, except for "en".
  auto found = current->translation.find(text);
  if (found != current->translation.end())
    return fillPlaceholders(found->second ? std::string_view(*found->second) : text, values);
  if (current->name != "en") debug("Unable to translate: \"{}\"", text);
  return fillPlaceholders(text, values);
}

}  // namespace qn
