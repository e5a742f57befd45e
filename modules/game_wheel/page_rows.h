#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_wheel {

/// What the rows of a page show. An answer of the server may change it during a click, which is meant for what the row
/// showed when the button went down.
template <class T>
class PageRows {
 public:
  explicit PageRows(T none) : pressed_(none) {}

  void watch(Widget& row, std::size_t position) {
    connect(&row, row.mousePressed, [this, position] {
      pressed_ = shown_.at(position);
      return false;
    });
  }
  void show(std::vector<T> things) { shown_ = std::move(things); }

  const std::vector<T>& shown() const { return shown_; }
  /// In the row of the last press.
  const T& pressed() const { return pressed_; }

 private:
  std::vector<T> shown_;
  T pressed_;
};

}  // namespace qn::game_wheel
