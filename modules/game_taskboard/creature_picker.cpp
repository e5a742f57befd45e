/*
 * Opens a modal window on demand and feeds its list with rows that the owner has already filtered.
 * The window is held weakly and may vanish, so the methods look it up afresh, while the rows stay.
 */
#include "modules/game_taskboard/creature_picker.h"

#include "engine/html/binding_watch.h"

namespace qn::game_taskboard {

ListView* CreaturePicker::list() const {
  return window_ ? dynamic_cast<ListView*>(window_->descendantById(listId_)) : nullptr;
}

void CreaturePicker::open() {
  if (!window_) window_ = board_.openHtmlModal(path_);
  if (window_) window_->raise();
  if (window_) window_->focus();
}

void CreaturePicker::close() {
  // The pointer is emptied first, so whatever runs during the destruction already finds the picker
  // closed.
  if (Widget* window = std::exchange(window_, {}).get()) window->destroy();
}

List CreaturePicker::rowsInSight() const {
  const ListView* view = list();
  if (!view) return {};
  const List& all = rows_.list();
  const auto [first, end] = view->itemsInRows();
  // The view's range may exceed a list that has shrunk: with 10 rows and a range of 40 to 55, both
  // ends become 10 and the result is empty.
  return List(all.begin() + std::min(first, all.size()), all.begin() + std::min(end, all.size()));
}

void CreaturePicker::showRows(List rows, int markedKey) {
  replaceRows(std::move(rows));
  if (!window_) return;
  // The bindings bring the new rows to the list before a row is marked by its key.
  BindingWatch::the().update();
  mark(markedKey);
}

void CreaturePicker::mark(int key) {
  if (ListView* view = list()) key == 0 ? view->select({}) : view->selectKey(key);
}

void CreaturePicker::scrollToTop() {
  if (ListView* view = list()) view->scrollTo(0);
}

}  // namespace qn::game_taskboard
