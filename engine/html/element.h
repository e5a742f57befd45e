#pragma once

#include <memory>

#include "engine/html/box_rules.h"
#include "engine/html/style_sheet.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// The values that template code sees inside a repeated block: those of the blocks around it, then its own. All widgets
/// of one row share them; when the row shows another item, they are changed in place.
struct RowValues : RefCounted {
  std::vector<Value> values;
  std::shared_ptr<const std::vector<std::string>> names;  // of these
};

/// What a template knows of a widget that it made.
class PageElement : public RefCounted {
 public:
  /// None for other widgets.
  static PageElement* of(const Widget& widget) { return static_cast<PageElement*>(widget.element()); }

  Weak<Object> page;
  Ref<Object> ownPage;         // the page, if this is its root; both end together
  Ref<const RefCounted> part;  // the template's part; keeps the next two alive, unless code has changed the rules
  const ElementFacts* facts = nullptr;
  const BoxRules* rules = nullptr;
  Ref<RowValues> row;       // none outside of repeated blocks
  Weak<Widget> bar;         // the scroll bar that comes with it
  bool isScrolled = false;  // which takes room now
  bool isSpaced = false;    // blanks stand before it
  bool isBar = false;
  bool isWanted = true, isShown = true;  // by its condition, and by its own visibility

  /// From now on other rules hold for this one widget, in all of its states.
  void setRules(BoxRules rules) {
    ownRules_ = std::make_unique<const BoxRules>(std::move(rules));
    this->rules = ownRules_.get();
  }
  bool hasOwnRules() const { return ownRules_ != nullptr; }

  /// Measurements cached since its content last changed: its height for a width, the size for which its children were
  /// laid out, how high these are together, the baseline of a flexible box, and the least and the natural width of a
  /// table's columns.
  struct Known {
    unsigned pass = 0;
    int wishWidth = -1, wishHeight = -1;
    int width = -1, height = -1;
    int content = 0, baseline = -1;
    int rounds = 0;  // how often its content was laid out in this pass
    int leastColumns = -1, naturalColumns = -1;
  } known;

 private:
  std::unique_ptr<const BoxRules> ownRules_;
};

/// A plain box or text, which a page styles and lays out without regard to its behaviour.
bool isPlainElement(const Class& type);

}  // namespace qn
