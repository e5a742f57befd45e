#pragma once

#include "engine/html/binding_watch.h"
#include "engine/html/html_page.h"
#include "engine/toolkit/library/list_view.h"

namespace qn {

/// The repeated element in a "list": it gives the list its items, and creates the few rows that the list asks for.
/// While the controller returns the same list, a poll costs the same however long that is.
class ListRepeat : public Watched {
 public:
  ListRepeat(ListView& list, const PagePart& part, HtmlPage& page) : Watched(list), part_(&part), page_(&page) {}
  void look() override;

 private:
  void step(ListView& list, HtmlPage& page);
  /// Whether the list has these already.
  bool isShown(const Value& items, const ListView& list);

  Ref<const PagePart> part_;
  Weak<HtmlPage> page_;
  Value shown_;               // a list, also of a script's table
  std::vector<Value> outer_;  // the values of the rows around it
  int copies_ = 0;            // polls in a row that found the same items in a new list
  bool hasFailed_ = false;
};

}  // namespace qn
