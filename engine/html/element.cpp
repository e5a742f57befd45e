/*
 * Compares the class itself with four known ones, so classes derived from them do not count as
 * plain.
 */
#include "engine/html/element.h"

#include "engine/html/list_item.h"
#include "engine/html/scroll_container.h"
#include "engine/toolkit/library/label.h"

namespace qn {

bool isPlainElement(const Class& type) {
  return &type == &Widget::type() || &type == &Label::type() || &type == &ScrollContainer::type() ||
         &type == &ListItem::type();
}

}  // namespace qn
