/*
 * Keeps the rows of a repeated element in step with the list its expression yields. look() sets up
 * the scope and step() does the work: it turns the list into filtered items with keys, destroys
 * rows whose key is gone, builds rows for new keys and refreshes the values of those that stay.
 * rows_ and shown_ run in parallel, and shown_ is what the next pass compares with. Repeats in one
 * container are chained through before_, from which each finds where its own rows begin.
 */
#include <algorithm>
#include <unordered_map>

#include "engine/html/page_binding.h"
#include "engine/script/script_lists.h"

namespace qn {

namespace {

// Mixes a key with its twin number. Objects and tables hash by identity, texts by content, and
// whatever is left by number().
struct KeyHash {
  std::size_t operator()(const std::pair<Value, int>& key) const {
    const Value& value = key.first;
    std::size_t hash = value.isObject()  ? std::hash<const void*>()(value.object())
                       : value.isTable() ? std::hash<const void*>()(value.table()->identity())
                       : value.isText()  ? std::hash<std::string>()(value.text())
                                         : std::hash<double>()(value.number());
    return hash * 31 + static_cast<std::size_t>(key.second);
  }
};

}  // namespace

Repeat::Repeat(Widget& container, const PagePart& part, HtmlPage& page, Ref<Repeat> before, std::size_t between)
    : Watched(container),
      part_(&part),
      rule_(*part.repeat),
      page_(&page),
      before_(std::move(before)),
      between_(between) {}

std::size_t Repeat::firstPosition() const {
  // If the repeat before starts at 2 and has 3 rows, and between_ is 1, this one starts at 1 + 2 +
  // 3 = 6.
  return between_ + (before_ ? before_->firstPosition() + before_->rows_.size() : 0);
}

void Repeat::look() {
  const Ref<HtmlPage> page = page_.get();
  if (!page || !page->controller()) return;
  Widget& container = *widget();
  const PageElement* element = PageElement::of(container);
  try {
    step(*page, {page->controller(), &container, element ? element->row.get() : nullptr});
    hasFailed_ = false;
  } catch (const std::exception& failure) {
    // Only the first failure in a row is logged; a pass that succeeds clears the flag.
    if (!std::exchange(hasFailed_, true))
      reportRuntimeFault(failure, "Attribute Error[*for]: " + rule_.list->text(), part_->place);
  }
}

/// Those that pass the filter.
std::vector<Repeat::Item> Repeat::items(const List& list, const ExpressionScope& scope) const {
  std::vector<Item> items;
  items.reserve(list.size());
  RowValues names;
  names.values = outer_;
  for (std::size_t i = 0; i < list.size(); ++i) {
    // Position and count are those of the unfiltered list: when b is dropped from a, b, c, then c
    // still has position 2 of 3.
    Item item{list[i], {}, i, list.size()};
    if (rule_.filter || rule_.key) {
      rule_.name(names.values, outer_.size(), item.item, i, list.size());
      const ExpressionScope own{scope.self, scope.target, &names};
      try {
        if (rule_.filter && !rule_.filter->evaluate(own).isTrue()) continue;
      } catch (const std::exception&) {
        // A filter that throws counts as one that was not passed.
        continue;
      }
      // A key that throws stays empty, so the fallback below applies. There items.size() is the
      // place among the items that passed so far.
      try {
        if (rule_.key) item.key = rule_.key->evaluate(own);
      } catch (const std::exception&) {
      }
    }
    // A record has no identity of its own: the row at its place shows it.
    if (!item.key.isTrue()) item.key = item.item.isRecord() || item.item.isList() ? Value(items.size()) : item.item;
    items.push_back(std::move(item));
  }
  return items;
}

void Repeat::fill(RowValues& row, const Item& item) const {
  row.values = rule_.rowValues(outer_, item.item, item.position, item.count);
}

bool Repeat::sameKeys(const std::vector<Item>& items) const {
  return std::ranges::equal(items, shown_, [](const Item& a, const Item& b) { return a.key == b.key; });
}

void Repeat::step(HtmlPage& page, const ExpressionScope& scope) {
  // Has to be found out before outer_ is overwritten.
  const bool isAroundChanged = scope.row && scope.row->values != outer_;
  if (scope.row) outer_ = scope.row->values;
  std::optional<List> list = itemsOf(rule_.list->evaluate(scope));
  if (!list) return;  // until one comes, the rows stay as they are
  // A filter or key may depend on more than the list, so with either of them an equal list is
  // still worked through.
  if (isBuilt_ && !isAroundChanged && !rule_.filter && !rule_.key && *list == list_) return;
  list_ = std::move(*list);
  std::vector<Item> items = this->items(list_, scope);

  bool isChanged = !std::exchange(isBuilt_, true);
  std::vector<bool> isNew(items.size(), false);
  if (!sameKeys(items)) {
    isChanged = true;
    std::unordered_map<std::pair<Value, int>, bool, KeyHash> wanted, kept;
    auto count = [](std::vector<Item>& of) {
      std::unordered_map<std::pair<Value, int>, int, KeyHash> seen;
      // Equal keys are told apart by number: a, b, a get the twins 0, 0, 1.
      for (Item& item : of) item.twin = seen[{item.key, 0}]++;
    };
    count(items);
    count(shown_);
    for (const Item& item : items) wanted[{item.key, item.twin}] = true;
    // Backwards, so that erasing does not shift the indices still to be visited.
    for (std::size_t i = shown_.size(); i-- > 0;) {
      if (wanted.contains({shown_[i].key, shown_[i].twin})) {
        kept[{shown_[i].key, shown_[i].twin}] = true;
        continue;
      }
      if (Widget* row = rows_[i].widget.get()) row->destroy();
      rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(i));
      shown_.erase(shown_.begin() + static_cast<std::ptrdiff_t>(i));
    }
    const std::size_t first = firstPosition();
    for (std::size_t i = 0; i < items.size(); ++i) {
      if (kept.contains({items[i].key, items[i].twin})) continue;
      isNew[i] = true;
      Row row{{}, qn::make<RowValues>()};
      row.values->names = rule_.names;
      fill(*row.values, items[i]);
      row.widget = Weak<Widget>(page.build(*rule_.row, scope.target, first + i, row.values, true));
      rows_.insert(rows_.begin() + static_cast<std::ptrdiff_t>(i), std::move(row));
      // Keeps shown_ parallel to rows_. With a, b shown and b, c, a wanted, only c is built, at 1;
      // the rows then hold a, c, b, and the loop below gives the outer two their new items.
      shown_.insert(shown_.begin() + static_cast<std::ptrdiff_t>(i), items[i]);
    }
  }

  page.runScripts();

  // Rows are never moved: each shows the item at its place, and its bindings find out what differs.
  for (std::size_t i = 0; i < items.size(); ++i) {
    const bool isSame =
        items[i].position == shown_[i].position && items[i].count == shown_[i].count && items[i].item == shown_[i].item;
    if (isNew[i] || (isSame && !isAroundChanged)) continue;
    fill(*rows_[i].values, items[i]);
    isChanged = true;
  }
  // Only now, since the loop above compares with the old items.
  shown_ = std::move(items);
  if (!isChanged || !rule_.finished) return;
  try {
    callTemplateCode(*rule_.finished, {Value(scope.self)}, nullptr);
  } catch (const std::exception& failure) {
    reportRuntimeFault(failure, {}, part_->place);
  }
}

}  // namespace qn
