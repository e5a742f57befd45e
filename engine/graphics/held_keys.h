#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "engine/base/event_loop.h"
#include "engine/graphics/window.h"

namespace qn {

/// The keys that are held down, with their repeats. The system's own repeats are not used: their pace is the user's for
/// typing, not for walking.
///
/// Each key repeats by itself, but only while the same modifiers are held as at its press. If one of them goes up
/// first, the key goes on without it after a moment.
class HeldKeys {
 public:
  explicit HeldKeys(Window& window) : window_(window) {}

  /// `source` tells apart two keys of one meaning, such as both Shift keys.
  void press(int source, int key, int extraModifiers = 0);
  /// The release reports the same key as the press did, even if number lock has changed since.
  void release(int source, int extraModifiers = 0);
  void releaseAll();

  bool isHeld(int key) const;
  int modifiers() const;
  void setRepeatDelay(int key, int ms);

 private:
  struct Held {
    int source, key;
    int modifiers;  // it repeats only while exactly these are held
    std::int64_t since;
    Ref<Event> repeat;
  };
  int modifiersWithout(int source) const;
  std::vector<Held>::iterator find(int source) { return std::ranges::find(held_, source, &Held::source); }
  void repeatIn(Held& held, int ms);
  void repeat(int source);
  int delayOf(int key) const;

  Window& window_;
  std::vector<Held> held_;  // in the order in which they were pressed
  std::unordered_map<int, int> delays_;
  int extraModifiers_ = 0;
};

}  // namespace qn
