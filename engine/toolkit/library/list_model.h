#pragma once

#include <functional>

#include "engine/toolkit/widget.h"

namespace qn {

/// The items of a ListView, and how a row shows one. It never changes: other items are another model.
class ListModel : public RefCounted {
 public:
  virtual std::size_t size() const = 0;
  /// What an item is known by, also in the next model.
  virtual Value key(std::size_t index) const = 0;
  /// The item as scripts see it.
  virtual Value item(std::size_t index) const { return key(index); }

  /// A row for this item as the parent's last child. Fill follows.
  virtual Ref<Widget> makeRow(Widget& parent, const std::string& style, std::size_t /*index*/) {
    return Widget::createNeeded(style, &parent);
  }
  /// The row may have shown any other item before.
  virtual void fill(Widget& row, std::size_t index) = 0;
  /// Some children of this widget were filled, and no more follow for now.
  virtual void finishFilling(Widget& /*parent*/) {}
};

/// The model of a vector, which it owns.
template <class T>
class VectorModel final : public ListModel {
 public:
  using Key = std::function<Value(const T&)>;
  using Fill = std::function<void(Widget& row, const T&)>;

  VectorModel(std::vector<T> items, Key key, Fill fill)
      : items(std::move(items)), key_(std::move(key)), fill_(std::move(fill)) {}

  std::size_t size() const override { return items.size(); }
  Value key(std::size_t index) const override { return key_(items[index]); }
  Value item(std::size_t index) const override {
    if constexpr (std::is_same_v<T, Value>) return items[index];
    return key(index);
  }
  void fill(Widget& row, std::size_t index) override { fill_(row, items[index]); }

  const std::vector<T> items;

 private:
  Key key_;
  Fill fill_;
};

}  // namespace qn
