/*
 * Shows the items of a model with only about as many row widgets as fit into the viewport, and
 * reuses these while scrolling. A change of model, selection or scroll place is noted in members,
 * and update() then works it off: measure() finds the cell size and the scroll range, fillRows()
 * assigns items to rows, and placeRows() positions them as the viewport's layout. Models, scripts
 * and signal handlers run in between and may change the list again. A nested update() therefore
 * only requests another round, and loops stop when model_ is no longer the one they began with.
 */
#include "engine/toolkit/library/list_view.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/script/script_lists.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/library/scroll_bar.h"

// The items and their rows. What the player does stands in list_view_input.cpp.

namespace qn {

namespace {

constexpr int kUsualRowLength = 20;  // of a style without a size
constexpr int kWheelPixels = 60;     // about: a notch moves whole lines
constexpr int kMostRounds = 8;       // the limit of refills when rows change their own list

/// Scripts count from 1.
std::optional<std::size_t> forScripts(ListView::Index index) { return index ? std::optional(*index + 1) : index; }
// Script place 1 becomes index 0, while 0 and negative places become none.
ListView::Index fromScripts(std::optional<std::int64_t> place) {
  return place && *place >= 1 ? ListView::Index(*place - 1) : std::nullopt;
}

/// Without a function for keys an item is its own key, and without one that fills it is its row's text.
void setScriptItems(ListView& list, const Value& items, VectorModel<Value>::Fill fill, VectorModel<Value>::Key key) {
  if (!key) key = [](const Value& item) { return item; };
  if (!fill) fill = [](Widget& row, const Value& item) { row.setText(item.asText()); };
  list.setModel(new VectorModel<Value>(itemsOf(items).value_or(List()), std::move(key), std::move(fill)));
}

}  // namespace

Class& ListView::type() {
  static Class c =
      Class::of<ListView>("UIListView", Widget::type())
          .property(
              "rowStyle", [](ListView& list) { return list.rowStyle_; },
              [](ListView& list, std::string style) {
                // The exchange returns the old style, so setting the same one again keeps the
                // rows. Otherwise they are destroyed, and update() drops their entries and makes
                // new ones.
                if (std::exchange(list.rowStyle_, style) == style || !list.viewport_) return;
                list.viewport_->destroyChildren();
                list.update();
              })
          .property(
              "grid", [](ListView& list) { return list.isGrid_; },
              [](ListView& list, bool on) {
                list.isGrid_ = on;
                list.update();
              })
          .property(
              "spacing", [](ListView& list) { return list.spacing_; },
              [](ListView& list, int pixels) {
                list.spacing_ = std::clamp(pixels, 0, 1000);
                list.update();
              })
          .operation("setItems", &setScriptItems)
          .operation("clear", &ListView::clear)
          .property("count", &ListView::count)
          .operation("refresh", &ListView::refresh)
          .property("selected",
                    [](ListView& list) { return list.selected_ ? list.model_->item(*list.selected_) : Value(); })
          .operation("itemOf",
                     [](ListView& list, Widget& inRow) {
                       // A widget outside the rows gives no index, and the script gets none.
                       const Index index = list.indexOf(inRow);
                       return index ? list.model_->item(*index) : Value();
                     })
          .property(
              "selectedIndex", [](ListView& list) { return forScripts(list.selected_); },
              [](ListView& list, std::optional<std::int64_t> place) { list.select(fromScripts(place)); })
          .property("value", &ListView::selectedKey, &ListView::selectKey)
          .operation("scrollTo",
                     [](ListView& list, std::int64_t place) { list.scrollTo(fromScripts(place).value_or(0)); })
          .signal(&ListView::selectionChanged)
          .signal(&ListView::activated)
          .signal(&ListView::menuRequested)
          .signal(&ListView::rowCreated);
  return c;
}

void ListView::onSetup() {
  viewport_ = &find("viewport");
  bar_ = &find<ScrollBar>("scrollBar");
  viewport_->setAutoFocus(AutoFocus::None);
  // Connected only after both parts are found, since update() needs the viewport and the bar.
  connect(this, viewport_->geometryChanged, [this] {
    update();
    LayoutPass::settle();  // whoever has asked for the geometry finds the rows in place too
  });
  connect(this, bar_->valueChanged, [this] { update(); });
  update();
}

// Items and selection

void ListView::setModel(Ref<ListModel> model, List choices) {
  CallStack stack;
  // The selected key and the keys in sight come from the old model, so they are read before it is
  // replaced.
  const Index before = selected_;
  const Value key = before ? selectedKey() : awaitedKey_;
  const Sight seen = sight();
  model_ = std::move(model);
  // Other choices mean a different list to the player, which starts at the top. With the same
  // choices, the items in sight keep their place.
  if (std::exchange(choices_, choices) != choices) {
    awaitedScroll_ = 0;
  } else {
    // When he clicks one row away after the other, the next one comes under his pointer.
    const std::int64_t lines = InputRouter::the().isInputHeard() && isHovered() ? 0 : linesMoved(seen);
    if (lines != 0) awaitedScroll_ = seen.top + lines * lineHeight();
  }
  author_ = CodeOwnerScope::code();
  selected_ = {};
  // An empty model leaves the awaited key waiting. The first one with items uses it up, whether it
  // has that key or not.
  if (count() > 0) awaitedKey_ = {};
  selected_ = indexOfKey(key, before);
  // Only gaining or losing a selection counts as a change. The same key at another index is still
  // the same selection, so it neither scrolls nor signals.
  const bool isChanged = before.has_value() != selected_.has_value();
  refresh();
  if (!isChanged) return;
  if (selected_) scrollTo(*selected_);
  selectionChanged(*this, selectedKey());
}

// The scroll place and the keys of the items that have rows, kept so that linesMoved() can look
// for them in the next model.
ListView::Sight ListView::sight() const {
  Sight sight{bar_ ? static_cast<std::int64_t>(bar_->value()) : 0, first_};
  for (std::size_t i = first_; i < std::min(first_ + rows_.size(), count()); ++i) sight.keys.push_back(model_->key(i));
  return sight;
}

/// By how many lines most of these have moved, so that what is being read can stay in its place.
std::int64_t ListView::linesMoved(const Sight& before) const {
  if (before.top <= 0) return 0;  // at the top, new ones are seen
  std::vector<std::int64_t> shifts;
  for (std::size_t i = 0; i < before.keys.size(); ++i) {
    const std::size_t index = before.first + i;
    // Neighbours mostly move together, so the last shift is the first guess. After two insertions
    // at the top, the first key is found by a search and the following ones directly at index + 2.
    const std::int64_t shift = shifts.empty() ? 0 : shifts.back();
    if (const Index now = indexOfKey(before.keys[i], index + shift))
      shifts.push_back(static_cast<std::int64_t>(*now) - static_cast<std::int64_t>(index));
  }
  // With fewer than half of the keys found again, there is no common movement to follow: 4 of 10
  // give 0.
  if (shifts.size() * 2 < before.keys.size() || shifts.empty()) return 0;
  std::ranges::sort(shifts);
  // The middle one of the sorted shifts, so that a few items moved on their own don't count. In a
  // grid of 3 columns, a shift of 6 items is 2 lines.
  return shifts[shifts.size() / 2] / static_cast<std::int64_t>(columns_);
}

void ListView::refresh() {
  // row.key stays, so fillRows() can still tell whether a row gets another item or the same one
  // anew.
  for (Row& row : rows_) row.shows = {};
  update();
}

// Tries the likely index first and then searches from the start, so among equal keys the likely
// one wins, and otherwise the first. Fetching keys may run script code that sets another model,
// and an index into the old one would then be wrong, so the result is none.
ListView::Index ListView::indexOfKey(const Value& key, Index likely) const {
  const Ref<ListModel> model = model_;
  if (!model || key.isNone()) return {};
  Index found;
  if (likely && *likely < model->size() && model->key(*likely) == key) found = likely;
  for (std::size_t i = 0; !found && i < model->size(); ++i)
    if (model->key(i) == key) found = i;
  return model == model_ ? found : std::nullopt;
}

ListView::Index ListView::indexOf(const Widget& inRow) const {
  // During an update the rows are being reassigned, and what they show is not settled yet.
  if (isUpdating_) return {};
  for (const Row& row : rows_)
    if (row.widget && (row.widget.get() == &inRow || inRow.isInside(row.widget.get()))) return row.shows;
  return {};
}

// An index past the end clears the selection. The list scrolls to the item even if it was selected
// already, but the signal comes only with a change, and last, when the list is consistent again.
void ListView::select(Index index) {
  CallStack stack;
  if (index && *index >= count()) index = {};
  awaitedKey_ = {};
  const bool isChanged = std::exchange(selected_, index) != index;
  if (index) scrollTo(*index);
  if (!isChanged) return;
  markSelection();
  selectionChanged(*this, selectedKey());
}

void ListView::selectKey(const Value& key) {
  const Value wanted = key;  // handlers may change where it lies
  const Index index = indexOfKey(wanted, selected_);
  if (index != selected_) select(index);
  // Set after select(), which clears it. setModel() looks for this key when the items arrive
  // later.
  if (!selected_) awaitedKey_ = wanted;
}

void ListView::scrollTo(std::size_t index) {
  // Only noted here; measure() applies it once the viewport has a height.
  awaitedInSight_ = index;
  update();
}

// Rows

void ListView::update() {
  // Set before the early return, so that a call from within an update makes the loop run once
  // more.
  isUpdateDue_ = true;
  if (isUpdating_ || !viewport_ || !bar_) return;
  // One layout is shared by all lists, since placeRows() finds its list through the viewport.
  static const auto* layout =
      new std::shared_ptr<const BoxLayout>(std::make_shared<BoxLayout>(BoxLayout{.place = &ListView::placeRows}));
  CallStack stack;
  const CodeOwnerScope code(author_.get());  // relative names are those of its module
  isUpdating_ = true;
  try {
    for (int round = 0; round < kMostRounds && viewport_ && std::exchange(isUpdateDue_, false); ++round) {
      // Rows are assigned by their position in rows_, which shifts when one vanishes, so the rest
      // are filled again.
      if (std::erase_if(rows_, [](const Row& row) { return !row.widget; }))
        for (Row& row : rows_) row.shows = {};
      if (rows_.empty() && count() > 0) addRow(0);  // it tells how large all are
      measure();
      fillRows();
    }
  } catch (const std::exception& failure) {
    // Failures end here, so that isUpdating_ is reset below; if it stayed set, the list would
    // never update again.
    error("{}: {}", source(), failure.what());
  }
  isUpdating_ = false;
  if (viewport_) viewport_->setLayout(*layout);
}

void ListView::addRow(std::size_t index) {
  // Held here because makeRow() may run code that replaces model_.
  const Ref<ListModel> model = model_;
  if (!viewport_) throw std::runtime_error("the list has ended while its rows were made");
  const Ref<Widget> row = model->makeRow(*viewport_.get(), rowStyle_, index);
  row->setFocusable(false);
  if (LayoutPass::wish(*row).height <= 0) row->setHeight(kUsualRowLength);
  // The row shows nothing yet, which makes fillRows() fill it.
  rows_.push_back({row, {}});
  rowCreated(*this, *row);
}

/// Computes the rows and columns that fit, and updates the scroll bar.
void ListView::measure() {
  const Ref<ScrollBar> bar = bar_.get();
  if (!viewport_ || !bar) return;
  const Size room = viewport_->size();
  const Size wish = rows_.empty() || !rows_[0].widget ? Size() : LayoutPass::wish(*rows_[0].widget.get());
  cell_ = {wish.width > 0 ? wish.width : kUsualRowLength, wish.height > 0 ? wish.height : kUsualRowLength};

  // Also sets columns_, so the last call decides. A width of 100 with cells of 30 and spacing 5
  // gives 105 / 35 = 3 columns, and 10 items then take 4 lines.
  const auto overflowAt = [&](int width) {
    columns_ = isGrid_ ? static_cast<std::size_t>(std::max((width + spacing_) / (cell_.width + spacing_), 1)) : 1;
    const auto lines = static_cast<std::int64_t>((count() + columns_ - 1) / columns_);
    return std::max<std::int64_t>(lines * lineHeight() - spacing_ - room.height, 0);
  };
  // The bar takes width only if the items overflow without it. The second call is needed because a
  // narrower grid may have fewer columns and so more lines.
  const int width = std::max(room.width - (overflowAt(room.width) > 0 ? LayoutPass::wish(*bar).width : 0), 0);
  const std::int64_t overflow = overflowAt(width);
  if (!isGrid_) cell_.width = width;
  // An even number of lines, so that recycled rows keep their alternating colour.
  rowsInSight_ = static_cast<std::size_t>((room.height / lineHeight() + 3) / 2 * 2) * columns_;

  bar->setVisible(overflow > 0);
  // The range is set before any awaited place, which may lie beyond the old one. A changed value
  // reaches update() by the signal and asks for another round.
  bar->setRange(0, static_cast<double>(overflow));
  // Whole lines of about 60 pixels: lines of 25 give a step of 50, and lines higher than 60 move
  // one at a time.
  bar->setStep(std::max(kWheelPixels / lineHeight(), 1) * lineHeight());
  bar->set("incrementValue", lineHeight());
  if (awaitedScroll_) bar->setValue(static_cast<double>(*std::exchange(awaitedScroll_, std::nullopt)));
  if (!awaitedInSight_ || room.height <= 0) return;
  const auto top = static_cast<std::int64_t>(std::min(*awaitedInSight_, count()) / columns_) * lineHeight();
  awaitedInSight_ = {};
  // Scrolls as little as possible. In a room of 100 with a cell of 20 and top 200, a value of 0
  // becomes 120, 300 becomes 200, and 150 stays.
  bar->setValue(static_cast<double>(std::min(std::max(bar->value(), top + cell_.height - room.height), top)));
}

void ListView::fillRows() {
  const Ref<ListModel> model = model_;
  const std::size_t wanted = std::min(rowsInSight_, count());
  const auto line = static_cast<std::size_t>(bar_ ? bar_->value() / lineHeight() : 0);
  // Near the end, the first row is held back so that all wanted rows have an item: with 100 items
  // and 8 rows it is at most 92.
  first_ = std::min(line * columns_, count() - wanted);
  // Whatever is called from here may set other items: the next round shows those.
  while (rows_.size() > wanted) {
    // Taken out of rows_ before it is destroyed, so that code called by destroy() no longer finds
    // it there.
    const Ref<Widget> row = rows_.back().widget.get();
    rows_.pop_back();
    if (row) row->destroy();
  }
  while (rows_.size() < wanted && model == model_) addRow(first_ + rows_.size());

  bool isAnyFilled = false;
  for (std::size_t index = first_; index < first_ + wanted && model == model_; ++index) {
    // The remainder ties an item to the same row while it stays in sight. With 8 rows, going from
    // first item 10 to 11 refills only the row of item 10, which now shows 18.
    Row& row = rows_[index % wanted];
    const Ref<Widget> widget = row.widget.get();
    if (!widget || std::exchange(row.shows, index) == index) continue;
    Value key = model->key(index);
    if (key.isTable()) key = index;  // scripts make new ones for the same items
    // Input state is reset only when the row passes to another item, not when the same one is
    // refilled.
    if (!(std::exchange(row.key, key) == key)) InputRouter::the().reuse(*widget);
    model->fill(*widget, index);
    isAnyFilled = true;
  }
  if (isAnyFilled && viewport_) model->finishFilling(*viewport_.get());
  // Needed even if nothing was filled, since the selection may have changed alone.
  markSelection();
}

void ListView::markSelection() {
  for (std::size_t i = 0; i < rows_.size(); ++i)
    if (Widget* row = rows_[i].widget.get()) row->setChecked(selected_ && rows_[i].shows == selected_);
}

/// Places count from the viewport's top, since a long list is higher than any widget may be.
int ListView::placeRows(Widget& viewport) {
  const auto* list = dynamic_cast<const ListView*>(viewport.parent());
  if (!list || !list->bar_) return 0;
  for (const Row& row : list->rows_) {
    // A row without an item has no place yet and is left where it is.
    if (!row.widget || !row.shows) continue;
    const auto column = static_cast<int>(*row.shows % list->columns_);
    const auto line = static_cast<std::int64_t>(*row.shows / list->columns_);
    LayoutPass::put(*row.widget.get(), {column * (list->cell_.width + list->spacing_),
                                        static_cast<int>(line * list->lineHeight() - list->bar_->value()),
                                        list->cell_.width, list->cell_.height});
  }
  return 0;
}

}  // namespace qn
