/*
 * Stores window records in one settings node, first by character and then by window id. A change
 * takes a copy of the character's whole record, alters it and merges it back through keep, which
 * does nothing outside a game; forget goes through all characters instead.
 */
#include "engine/toolkit/library/saved_windows.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/system/settings.h"

namespace qn {

namespace {
constexpr const char* kNode = "CharMiniWindows";
}

SavedWindows& SavedWindows::the() {
  static SavedWindows windows;
  return windows;
}

Record SavedWindows::windows() const {
  return isInGame() ? settings().node(kNode).get(character()).record() : Record();
}

Record SavedWindows::entry(const std::string& window) const { return windows().get(window).record(); }

void SavedWindows::merge(const std::string& window, const Record& values) {
  Record entry = this->entry(window);
  for (const auto& [key, value] : values) entry.set(key, value);
  keep(window, std::move(entry));
}

void SavedWindows::erase(const std::string& window, const std::vector<std::string>& keys) {
  Record entry = this->entry(window);
  bool isChanged = false;
  for (const std::string& key : keys) isChanged |= entry.remove(key);
  if (isChanged) keep(window, std::move(entry));
}

void SavedWindows::forget(const std::string& window) {
  // Walks a Record of its own, since merge writes to the same node during the loop.
  for (const auto& [name, kept] : Record(settings().node(kNode))) {
    Record all = kept.record();
    if (all.remove(window)) settings().merge(kNode, {{name, std::move(all)}});
  }
}

int SavedWindows::number(const Value& value) {
  // Limited before the cast, so that a huge number cannot overflow an int: -5 gives 0.
  return static_cast<int>(std::clamp<std::int64_t>(roundToWhole(value.number()), 0, 1'000'000));
}

void SavedWindows::keep(const std::string& window, Record entry) {
  if (!isInGame()) return;
  Record all = windows();
  all.set(window, std::move(entry));
  settings().merge(kNode, {{character(), std::move(all)}});
}

}  // namespace qn
