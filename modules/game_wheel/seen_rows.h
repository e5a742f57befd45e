#pragma once

#include "engine/base/last_seen.h"
#include "engine/toolkit/widget.h"

namespace qn::game_wheel {

/// What the rows of a page show. An answer of the server may move it while the player's hand is on its way: his click
/// is meant for what he has seen in the row.
template <class T>
class SeenRows {
 public:
  explicit SeenRows(T none) : aimed_(none) {}

  void watch(Widget& row, std::size_t position) {
    connect(&row, row.mousePressed, [this, position] {
      const std::vector<T>* seen = lastSeen_.aimedAt();
      aimed_ = (seen && position < seen->size() ? *seen : shown_).at(position);
      return false;
    });
  }
  void show(std::vector<T> things) {
    if (things != shown_) lastSeen_.changesFrom(std::exchange(shown_, std::move(things)));
  }
  /// The player has turned to others himself.
  void forget() { lastSeen_.forget(); }

  const std::vector<T>& shown() const { return shown_; }
  /// What the last press of a button was meant for.
  const T& aimed() const { return aimed_; }

 private:
  std::vector<T> shown_;
  LastSeen<std::vector<T>> lastSeen_;
  T aimed_;
};

}  // namespace qn::game_wheel
