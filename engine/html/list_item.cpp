/*
 * Draws the mark of a list item, a dot or a running number, to the left of the item's own box,
 * working the number out from its siblings at each paint instead of storing it.
 */
#include "engine/html/list_item.h"

#include "engine/graphics/painter.h"
#include "engine/html/page_layout.h"

namespace qn {

namespace {
constexpr int kGap = 5;
}

Class& ListItem::type() {
  static Class c = Class::of<ListItem>("ListItem", Widget::type())
                       .property(
                           "marker", [](ListItem& item) { return static_cast<int>(item.marker_); },
                           [](ListItem& item, int marker) { item.marker_ = static_cast<ListMarker>(marker); });
  return c;
}

// Hidden items and siblings of another class take no number: if the second of three items is
// hidden, the third shows "2.". It needs a parent, which paintContent checks first.
int ListItem::number() const {
  int count = 1;
  for (const Ref<Widget>& sibling : parent()->children()) {
    if (sibling == this) break;
    count += sibling->isShown() && &sibling->classOf() == &type();
  }
  return count;
}

void ListItem::paintContent(Painter& painter) {
  if (marker_ == ListMarker::None || !parent()) return;
  const Ref<Font> font = looks().usedFont();
  const TextLayout text(marker_ == ListMarker::Disc ? "\x95" : std::to_string(number()) + ".", font);
  const Rect place = rect();
  // The text ends kGap pixels before the box. Without a baseline in the item the two ascents
  // cancel out, and the text starts at the box's top.
  painter.text(text,
               {place.x - kGap - text.size().width,
                place.y + PageLayout::baseline(*this, place.height).value_or(font->ascent()) - font->ascent()},
               looks().color);
}

}  // namespace qn
