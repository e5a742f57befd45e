#include <algorithm>
#include <unordered_map>

#include "engine/html/page_binding.h"
#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"

namespace qn {

namespace {

/// The items as they are: tables of a script stay the script's own.
std::optional<List> listOf(const Value& value) {
  if (value.isList()) return value.list();
  if (!value.isTable()) return {};
  lua_State* L = ScriptHost::the().state();
  List items;
  lua::push(L, value);
  for (std::size_t i = 1; i <= lua_objlen(L, -1); ++i) {
    lua_rawgeti(L, -1, static_cast<int>(i));
    items.push_back(lua::read(L, -1));
    lua_pop(L, 1);
  }
  lua_pop(L, 1);
  return items;
}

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
    Item item{list[i], {}, i, list.size()};
    if (rule_.filter || rule_.key) {
      name(names.values, item);
      const ExpressionScope own{scope.self, scope.target, &names};
      try {
        if (rule_.filter && !rule_.filter->evaluate(own).isTrue()) continue;
      } catch (const std::exception&) {
        continue;
      }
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

void Repeat::name(std::vector<Value>& all, const Item& item) const {
  all.resize(outer_.size() + RepeatRule::Count + rule_.aliases.size());
  Value* own = all.data() + outer_.size();
  own[RepeatRule::Item] = item.item;
  own[RepeatRule::Index] = item.position;
  own[RepeatRule::First] = item.position == 0;
  own[RepeatRule::Last] = item.position + 1 == item.count;
  own[RepeatRule::Even] = item.position % 2 == 1;
  own[RepeatRule::Odd] = item.position % 2 == 0;
  for (std::size_t i = 0; i < rule_.aliases.size(); ++i)
    own[RepeatRule::Count + i] = rule_.aliases[i] < 0 ? Value() : own[rule_.aliases[i]];
}

void Repeat::fill(RowValues& row, const Item& item) const {
  std::vector<Value> all = outer_;
  name(all, item);
  const auto own = all.begin() + static_cast<std::ptrdiff_t>(outer_.size());
  all.erase(own + RepeatRule::First, own + RepeatRule::Count);
  row.values = std::move(all);
}

bool Repeat::sameKeys(const std::vector<Item>& items) const {
  return std::ranges::equal(items, shown_, [](const Item& a, const Item& b) { return a.key == b.key; });
}

void Repeat::step(HtmlPage& page, const ExpressionScope& scope) {
  const bool isAroundChanged = scope.row && scope.row->values != outer_;
  if (scope.row) outer_ = scope.row->values;
  std::optional<List> list = listOf(rule_.list->evaluate(scope));
  if (!list) return;  // until one comes, the rows stay as they are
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
      for (Item& item : of) item.twin = seen[{item.key, 0}]++;
    };
    count(items);
    count(shown_);
    for (const Item& item : items) wanted[{item.key, item.twin}] = true;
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
  shown_ = std::move(items);
  if (!isChanged || !rule_.finished) return;
  try {
    callTemplateCode(*rule_.finished, {Value(scope.self)}, nullptr);
  } catch (const std::exception& failure) {
    reportRuntimeFault(failure, {}, part_->place);
  }
}

}  // namespace qn
