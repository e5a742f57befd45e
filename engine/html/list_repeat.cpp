/*
 * Keeps a list view in step with the list expression of a repeated element. Each look evaluates
 * the expression, and step compares the result with what is shown; only if the items or the values
 * of the surrounding row differ does the list get a new TemplateModel. That model builds rows
 * through the page when the list asks for them, and later reuses a row by replacing its values.
 * ListRepeat keeps its own copy of the shown items and outer values, which is what the next look
 * compares against.
 */
#include "engine/html/list_repeat.h"

#include "engine/script/script_lists.h"

namespace qn {

namespace {

/// A controller that rebuilds a list this long at so many polls gets a warning.
constexpr std::size_t kLongList = 500;
constexpr int kMostCopies = 5;

// The page and the list are held weakly, so the model keeps neither alive. Once the page is gone,
// key falls back to the item itself and makeRow throws.
class TemplateModel final : public ListModel {
 public:
  TemplateModel(Value items, std::vector<Value> outer, const PagePart& part, HtmlPage& page, Widget& list)
      : items_(std::move(items)), outer_(std::move(outer)), part_(&part), page_(&page), list_(&list) {}

  std::size_t size() const override { return items_.list().size(); }
  Value item(std::size_t index) const override { return items_.list()[index]; }

  // With "trackBy: offer.id" the key is the id, so an item can be recognised in a new list. An
  // item is its own key if there is no such rule, or if the rule's result is not true.
  Value key(std::size_t index) const override {
    if (!rule().key || !page_) return item(index);
    RowValues names;
    names.values = outer_;
    rule().name(names.values, outer_.size(), item(index), index, size());
    try {
      if (Value key = rule().key->evaluate({page_->controller(), list_.get(), &names}); key.isTrue()) return key;
    } catch (const std::exception&) {
      // It is its own key, as in any repeated block.
    }
    return item(index);
  }

  Ref<Widget> makeRow(Widget& parent, const std::string&, std::size_t index) override {
    if (!page_) throw std::runtime_error("the list has outlived its page");
    const Ref<RowValues> row = make<RowValues>();
    row->names = rule().names;
    row->values = rule().rowValues(outer_, item(index), index, size());
    return page_->build(*rule().row, &parent, parent.children().size(), row, true);
  }

  // Only the values are exchanged here; the row's widgets stay. The bindings are refilled for the
  // whole parent in finishFilling, once the rows have their new values.
  void fill(Widget& row, std::size_t index) override {
    PageElement::of(row)->row->values = rule().rowValues(outer_, item(index), index, size());
  }
  void finishFilling(Widget& parent) override { BindingWatch::the().refill(parent); }

 private:
  const RepeatRule& rule() const { return *part_->repeat; }

  const Value items_;
  const std::vector<Value> outer_;
  Ref<const PagePart> part_;
  Weak<HtmlPage> page_;
  Weak<Widget> list_;
};

}  // namespace

void ListRepeat::look() {
  const Ref<HtmlPage> page = page_.get();
  if (!page || !page->controller()) return;
  try {
    step(static_cast<ListView&>(*widget()), *page);
    hasFailed_ = false;
  } catch (const std::exception& failure) {
    // A failure is reported at the first look that meets it, then not again until a look has
    // succeeded.
    if (!std::exchange(hasFailed_, true))
      reportRuntimeFault(failure, "Attribute Error[*for]: " + part_->repeat->list->text(), part_->place);
  }
}

void ListRepeat::step(ListView& list, HtmlPage& page) {
  const RepeatRule& rule = *part_->repeat;
  const RowValues* around = PageElement::of(list)->row.get();
  const Value items = rule.list->evaluate({page.controller(), &list, around});
  if (!items.isList() && !items.isTable()) return;  // until one comes, the rows stay as they are
  // Equal items are not enough inside another repeated row: the rows may also read the outer
  // values, so a change there needs a new model too.
  if (isShown(items, list) && (!around || around->values == outer_)) return;
  if (around) outer_ = around->values;
  // A table is copied into a list of its own. Were the table itself kept, a change in place would
  // alter both sides of the comparison in isShown.
  shown_ = items.isList() ? items : Value(*itemsOf(items));
  const CodeOwnerScope code(page.controller());
  list.setModel(new TemplateModel(shown_, outer_, *part_, page, list));
  page.runScripts();
  if (rule.finished) callTemplateCode(*rule.finished, {Value(page.controller())}, nullptr);
}

bool ListRepeat::isShown(const Value& items, const ListView& list) {
  if (!shown_.isList()) return false;
  const List& shown = shown_.list();
  if (items.isTable()) {
    // A script may change its table in place, so the visible rows are compared too.
    const auto [first, end] = list.itemsInRows();
    // A changed item outside the visible rows goes unnoticed until a look finds it in view; a
    // changed length is noticed at once.
    if (lengthOfTable(items) != shown.size()) return false;
    for (std::size_t i = first; i < std::min(end, shown.size()); ++i)
      if (!(itemOfTable(items, i) == shown[i])) return false;
    return true;
  }
  // The same list object needs no comparison of items. An equal list in a new object is compared
  // in full, then adopted, so that returning that object again is cheap and sets the count back to
  // 0.
  const bool isSame = &items.list() == &shown, isCopy = !isSame && items.list() == shown;
  copies_ = isCopy ? copies_ + 1 : 0;
  if (isCopy) shown_ = items;
  // Testing for equality gives one warning per run of copies: the fifth copy in a row warns, the
  // sixth does not.
  if (copies_ == kMostCopies && items.list().size() > kLongList)
    warning("{}: {} is made anew twenty times a second: keep it as a Value.", part_->place.source,
            part_->repeat->list->text());
  return isSame || isCopy;
}

}  // namespace qn
