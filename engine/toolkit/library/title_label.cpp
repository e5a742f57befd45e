/*
 * Shortens a label's text to the longest beginning that fits its width together with three dots.
 */
#include "engine/toolkit/library/title_label.h"

namespace qn {

Class& TitleLabel::type() {
  static Class c = Class::of<TitleLabel>("UITitleLabel", Label::type());
  return c;
}

std::string TitleLabel::shownText() const {
  const auto fits = [&](const std::string& text) { return TextLayout(text, looks().font).size().width <= width(); };
  const std::string& whole = text();
  if (whole.empty() || fits(whole)) return whole;
  std::size_t kept = 0, tooMany = whole.size();
  // Halves the range between a length that fits and one that does not: of 10 characters with room
  // for 6, it tries 5, 7, 6.
  while (kept + 1 < tooMany) {
    const std::size_t middle = (kept + tooMany) / 2;
    (fits(whole.substr(0, middle) + "...") ? kept : tooMany) = middle;
  }
  return std::string(trim(whole.substr(0, kept))) + "...";
}

void TitleLabel::onGeometryChange(const Rect& now, const Rect& before) {
  // The cut depends on the width alone.
  if (now.width != before.width) forgetTextLayout();
}

}  // namespace qn
