#pragma once

#include "engine/toolkit/library/list_view.h"
#include "modules/game_taskboard/helpers.h"
#include "modules/game_taskboard/task_board.h"

namespace qn::game_taskboard {

/// A further window of the board with a long list of creatures, of which only those in sight have rows.
class CreaturePicker {
 public:
  CreaturePicker(TaskBoardController& board, const char* path, const char* listId)
      : board_(board), path_(path), listId_(listId) {}

  /// None while it is closed.
  Widget* window() const { return window_.get(); }
  ListView* list() const;
  /// One that is open comes to the front. A template that fails is told in the log.
  void open();
  void close();

  /// All that pass the search, for the template.
  const Value& rows() const { return rows_; }
  /// Those of them that have a widget now.
  List rowsInSight() const;
  void replaceRows(List rows) { rows_ = std::move(rows); }
  /// Shows them at once, with the mark on the row of this key. The list stays scrolled as it is.
  void showRows(List rows, int markedKey);
  void mark(int key);
  void scrollToTop();

 private:
  TaskBoardController& board_;
  const char *path_, *listId_;
  Weak<Widget> window_;
  Value rows_ = List();
};

/// A script's number for a field of a message: 0 for what is none or does not fit.
template <class T>
T fitting(const Value& value) {
  const std::int64_t number = wholeOf(value).value_or(0);
  return std::in_range<T>(number) ? static_cast<T>(number) : T();
}

}  // namespace qn::game_taskboard
