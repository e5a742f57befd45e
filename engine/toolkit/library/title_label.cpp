#include "engine/toolkit/library/title_label.h"

namespace qn {

Class& TitleLabel::type() {
  static Class c = Class::of<TitleLabel>("UITitleLabel", Label::type());
  return c;
}

std::string TitleLabel::shownText() const {
  const auto fits = [&](const std::string& text) { return TextLayout(text, looks().font).size().width <= width(); };
  std::string shown = text();
  if (shown.empty() || fits(shown)) return shown;
  do shown.pop_back();
  while (!shown.empty() && !fits(shown + "..."));
  return std::string(trim(shown)) + "...";
}

void TitleLabel::onGeometryChange(const Rect& now, const Rect& before) {
  if (now.width != before.width) forgetTextLayout();
}

}  // namespace qn
