/*
 * Keeps a list of watched bindings and polls them from a repeating event, which runs only while
 * some binding may show. Adding one starts the event. A pass that finds none that may show cancels
 * it and listens for a widget becoming visible, which starts it again; so the event and that
 * listener are not held together. Both kinds of pass set the updating flag, which keeps update()
 * from starting inside one.
 */
#include "engine/html/binding_watch.h"

namespace qn {

namespace {
constexpr int kPeriodMs = 50;
}

BindingWatch& BindingWatch::the() {
  static auto* watch = new BindingWatch;
  return *watch;
}

void BindingWatch::add(Ref<Watched> watched) {
  watched_.push_back(std::move(watched));
  wake();
}

void BindingWatch::wake() {
  if (waking_) std::exchange(waking_, nullptr)->disconnect();
  if (cycle_) return;
  const CodeOwnerScope nobody(nullptr);  // shared by all modules, so not owned by the first caller
  cycle_ = cycleEvent(
      nullptr, [this] { update(); }, kPeriodMs);
}

void BindingWatch::refill(const Widget& rows) {
  CallStack stack;
  const bool wasUpdating = std::exchange(isUpdating_, true), wasRefilling = std::exchange(isRefilling_, true);
  for (std::size_t i = 0; i < watched_.size(); ++i) {
    // A copy of the reference, since a look may add entries and so move the vector's storage.
    const Ref<Watched> watched = watched_[i];
    if (watched->widget() && watched->widget()->isInside(&rows) && watched->isDue()) watched->look();
  }
  isUpdating_ = wasUpdating;
  isRefilling_ = wasRefilling;
}

void BindingWatch::onInput(const Widget& widget, Name property, const Value& value) {
  for (const Ref<Watched>& watched : watched_)
    if (watched->widget() == &widget) watched->onInput(property, value);
}

void BindingWatch::update() {
  if (isUpdating_) return;
  CallStack stack;
  isUpdating_ = true;
  std::size_t kept = 0;
  for (std::size_t i = 0; i < watched_.size(); ++i) {
    const Ref<Watched> watched = watched_[i];
    if (!watched->widget()) continue;
    if (watched->isDue()) watched->look();
    // Closes gaps as it goes: if the second of three widgets is gone, the third moves to index 1
    // and two remain.
    if (kept != i) watched_[kept] = watched;
    ++kept;
  }
  watched_.resize(kept);
  isUpdating_ = false;
  if (std::ranges::none_of(watched_, [](const Ref<Watched>& watched) { return watched->mayShow(); })) sleep();
}

void BindingWatch::sleep() {
  if (!cycle_) return;
  std::exchange(cycle_, nullptr)->cancel();
  if (watched_.empty()) return;
  const CodeOwnerScope nobody(nullptr);
  waking_ = connectEvery(nullptr, &Widget::visibilityChanged, [this](Widget&, bool isShown) {
    if (isShown) wake();
  });
}

}  // namespace qn
