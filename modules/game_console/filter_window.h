#pragma once

#include "modules/game_console/single_window.h"
#include "modules/game_console/talk_filter.h"

namespace qn::game_console {

/// In which the player edits both lists of names and the switches. Nothing changes before he saves.
class FilterWindow {
 public:
  FilterWindow(Object* owner, TalkFilter& filter) : owner_(owner), filter_(filter), window_(owner) {}

  void open();
  void close() { window_.close(); }

 private:
  struct Column;
  static const Column kColumns[2];

  void showNames(const Column& column);
  void addName(const Column& column);
  void removeName(const Column& column);
  void save();

  Object* owner_;
  TalkFilter& filter_;
  TalkFilter draft_, opened_;  // as the window shows it, and as it was when the window opened
  SingleWindow window_;
};

}  // namespace qn::game_console
