#pragma once

#include <optional>

#include "engine/toolkit/library/list_model.h"

namespace qn {

class ScrollBar;

/// A virtual list for long data: it has rows only for the visible items, and recycles them as the player scrolls.
///
///     list.setItems(spells, &Spell::id, [](Widget& row, const Spell& spell) { row.setText(spell.name); });
///     connect(this, list.selectionChanged, [this, &list] { showDetails(list.selected<Spell>()); });
///
/// Its layout names the "row-style", whose height all rows have; with "grid: true" they are cells of that style's size,
/// as many side by side as fit. The selected row is checked. The player selects by mouse, and by the arrow keys, Page
/// Up, Page Down, Home and End; in a side window those keys stay the character's. When other items come just before he
/// presses, he means the one that he has seen there: it is selected if it is still listed, and nothing else happens.
class ListView : public Widget {
  OBJECT(ListView)
 public:
  using Index = std::optional<std::size_t>;

  /// Shows these from now on. The selection stays with the item of the same key, such as an id or a name. `fill` sets
  /// all that differs between two items, and connects nothing: see rowCreated. `choices` is what the player has chosen
  /// to see: a search, filters, an order. When one of them changes, the list begins at its top; else it keeps its
  /// place.
  template <class T, class Key, class... Choices>
  void setItems(std::vector<T> items, Key key, typename VectorModel<T>::Fill fill, const Choices&... choices) {
    const auto keyOf = [key](const T& item) { return toValue(std::invoke(key, item)); };
    setModel(new VectorModel<T>(std::move(items), keyOf, std::move(fill)), {toValue(choices)...});
  }
  void setModel(Ref<ListModel> model, List choices = {});
  void clear() { setModel(nullptr); }
  std::size_t count() const { return model_ ? model_->size() : 0; }
  /// Fills the rows again: something has changed that they show besides their items.
  void refresh();

  // Items stay where they are until the next ones are set. Asking for another type than theirs throws.

  template <class T>
  const T* selected() const {
    return itemAt<T>(selected_);
  }
  /// The item of the row that contains this widget. Null while rows are being filled, so that the handler of a check
  /// box in a row does not mistake that for the player's input.
  template <class T>
  const T* itemOf(const Widget& inRow) const {
    return itemAt<T>(indexOf(inRow));
  }

  Index selectedIndex() const { return selected_; }
  /// Selects an item, or none, and brings it into sight.
  void select(Index index);
  Value selectedKey() const { return selected_ ? model_->key(*selected_) : Value(); }
  /// The same by key. One that no item has is looked for among the next items.
  void selectKey(const Value& key);
  /// Just far enough to show all of the item.
  void scrollTo(std::size_t index);
  /// The items that have a row: the first one, and the one behind the last.
  std::pair<std::size_t, std::size_t> itemsInRows() const { return {first_, first_ + rows_.size()}; }

  // The value is the key of the selected item.

  /// Another item is selected, or none, as when the selected one is not among the new items.
  Signal<"onValueChange", ListView&, const Value&> selectionChanged;
  Signal<"onActivate", ListView&, const Value&> activated;  // a double click on it, or Enter
  Signal<"onMenu", ListView&, Point> menuRequested;         // a right click, which has selected it
  /// The time to connect to what is inside a row. Rows are made from the first items on.
  Signal<"onRowCreate", ListView&, Widget&> rowCreated;

 protected:
  void onSetup() override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseRelease(Point point, MouseButton button) override;
  bool onDoubleClick(Point point) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  bool onKeyDown(int key, int modifiers) override;
  bool onKeyPress(int key, int modifiers, int ticks) override;

 private:
  /// An item's row is the one at its index modulo their number, so that scrolling by one fills one.
  struct Row {
    Weak<Widget> widget;
    Index shows;
    Value key = {};
  };

  template <class T>
  const T* itemAt(Index index) const {
    return index ? &dynamic_cast<const VectorModel<T>&>(*model_).items[*index] : nullptr;
  }
  Index indexOf(const Widget& inRow) const;
  Index indexAt(Point point) const;
  Index indexOfKey(const Value& key, Index likely) const;
  /// What has rows, for the time when other items have taken their place.
  struct Sight {
    std::int64_t top = 0;  // of the scroll bar
    std::size_t first = 0;
    std::vector<Value> keys = {};
  };
  Sight sight() const;
  std::int64_t linesMoved(const Sight& before) const;
  /// By how many items the key moves the selection; 0: it is not the list's.
  std::int64_t stepOf(int key, int modifiers) const;
  int lineHeight() const { return cell_.height + spacing_; }

  void update();
  void measure();
  void addRow(std::size_t index);
  void fillRows();
  void markSelection();
  static int placeRows(Widget& viewport);

  Ref<ListModel> model_;
  List choices_;
  Weak<Object> author_;  // the owner of the code that set the model
  Index selected_;
  Value awaitedKey_;

  std::string rowStyle_ = "ListRow";
  bool isGrid_ = false;
  int spacing_ = 0;

  Weak<Widget> viewport_;
  Weak<ScrollBar> bar_;
  std::vector<Row> rows_;
  Size cell_{1, 1};
  std::size_t columns_ = 1, first_ = 0;
  std::size_t rowsInSight_ = 0;                // at most, however far it is scrolled
  Index awaitedInSight_;                       // the item to scroll to once the list has a size
  std::optional<std::int64_t> awaitedScroll_;  // of the scroll bar, once it has the range of new items
  bool isUpdating_ = false, isUpdateDue_ = false;
};

}  // namespace qn
