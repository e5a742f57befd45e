#include "engine/graphics/held_keys.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/graphics/keys.h"

namespace qn {

namespace {

constexpr int kFirstRepeat = 400;  // ms: long enough for a slow finger
constexpr int kRepeat = 30;
constexpr int kAfterModifier = 200;  // fingers seldom leave the keys of a combination at once
constexpr int kQuickestRepeat = 10;

}  // namespace

int HeldKeys::modifiersWithout(int source) const {
  int bits = extraModifiers_;
  for (const Held& held : held_)
    if (held.source != source) bits |= modifierOf(held.key);
  return bits;
}

int HeldKeys::modifiers() const { return modifiersWithout(-1); }

bool HeldKeys::isHeld(int key) const {
  return key != KeyUnknown && std::ranges::find(held_, key, &Held::key) != held_.end();
}

void HeldKeys::press(int source, int key, int extraModifiers) {
  if (find(source) != held_.end()) return;  // the system's repeat
  held_.push_back({source, key, modifiers(), freshMillis(), nullptr});
  extraModifiers_ = extraModifiers;
  // A modifier's own event tells of the others only, so that it can be bound alone.
  const int modifiers = modifiersWithout(modifierOf(key) ? source : -1);
  if (!modifierOf(key)) repeatIn(held_.back(), kFirstRepeat);
  window_.keyDown(key, modifiers);
  // The handlers may have let go of everything.
  if (find(source) != held_.end()) window_.keyPressed(key, modifiers, 0);
  extraModifiers_ = 0;
}

void HeldKeys::release(int source, int extraModifiers) {
  const auto held = find(source);
  if (held == held_.end()) return;
  extraModifiers_ = extraModifiers;
  const int key = held->key;
  if (held->repeat) held->repeat->cancel();
  held_.erase(held);
  for (Held& other : held_) {
    if (modifierOf(other.key) || !(other.modifiers & ~modifiers())) continue;
    other.modifiers &= modifiers();
    repeatIn(other, kAfterModifier);
  }
  window_.keyUp(key, modifiers());
  extraModifiers_ = 0;
}

void HeldKeys::releaseAll() {
  while (!held_.empty()) release(held_.back().source);
}

int HeldKeys::delayOf(int key) const {
  auto own = delays_.find(key);
  return std::max(own == delays_.end() ? kRepeat : own->second, kQuickestRepeat);
}

void HeldKeys::setRepeatDelay(int key, int ms) {
  delays_[key] = ms;
  for (Held& held : held_)
    if (held.key == key) repeatIn(held, delayOf(key));
}

void HeldKeys::repeatIn(Held& held, int ms) {
  if (held.repeat) held.repeat->cancel();
  held.repeat = scheduleEvent(
      &window_, [this, source = held.source] { repeat(source); }, ms);
}

void HeldKeys::repeat(int source) {
  // After a long frame, the key may be up already.
  const Ref<Event> due = find(source)->repeat;
  window_.processPendingEvents();
  const auto held = find(source);
  if (held == held_.end() || held->repeat != due) return;
  repeatIn(*held, delayOf(held->key));
  const int key = held->key, ms = static_cast<int>(std::max<std::int64_t>(freshMillis() - held->since, 1));
  if (modifiers() == held->modifiers) window_.keyPressed(key, modifiers(), ms);
}

}  // namespace qn
