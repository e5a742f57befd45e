#pragma once

#include <memory>

#include "engine/base/event_loop.h"
#include "engine/toolkit/drag_source.h"
#include "engine/toolkit/widget.h"
#include "modules/game_actionbar/readiness.h"

namespace qn::game_actionbar {

/// A slot of a bar, or a sub-slot of the multi-action panel: it holds its content and key, and shows the one action
/// that a click would run. What the mouse means is up to those who hear its signals.
///
/// Most of the 450 are never seen. One that is made bare gets its style and parts when it is first shown, and a hidden
/// one draws nothing.
class SlotButton : public Widget, public DragSource {
  OBJECT(SlotButton)
 public:
  SlotButton();
  ~SlotButton() override;
  void standFor(Place place, std::shared_ptr<const Readiness> readiness);
  Place place() const { return place_; }

  const SlotContent& content() const { return content_; }
  void setContent(SlotContent content);
  const Action& action() const { return content_.at(chosen_); }
  /// Of that action: one of several, or the slot itself.
  Place shownPlace() const { return {place_.slot, place_.sub > 0 ? place_.sub : chosen_}; }
  /// Empty without one.
  const std::string& hotkey() const { return hotkey_; }
  void setHotkey(const std::string& combo);

  /// All of it anew.
  void redraw();
  /// Only what follows the character: the count, and whether it is dimmed or worn.
  void updateState();
  void updateCooldown();
  void updateTooltip();
  /// Its text, by the room that it has.
  void updateCaption();
  /// A multi-action shows the sub-action whose turn it is, and goes on by itself as their cooldowns end.
  void chooseSubAction();

  /// A rate limit: whether it may run now, after which it is blocked for a moment. A held key repeats slowly.
  bool takeTurn(bool isRepeat);

 protected:
  Rect clickArea(Point) const override { return rect(); }
  void onVisibilityChange(bool visible) override;
  void onHoverChange(bool hovered) override;

 private:
  struct Parts;
  /// None while it is out of sight.
  Parts* parts();
  bool choose();
  void drawHotkey(Parts& parts);
  Record cache() const;

  Place place_;
  std::shared_ptr<const Readiness> readiness_;
  SlotContent content_;
  int chosen_ = 0;  // the position of the sub-action that it shows; 0: its own action
  std::string hotkey_;
  std::int64_t lastClick_ = 0, nextDownKey_ = 0;  // until when it ignores all triggers, and key repeats
  std::int64_t cooldownEnd_ = 0;                  // that it shows
  Ref<Event> nextChoice_;
  std::unique_ptr<Parts> parts_;
};

/// The slot or sub-slot that the player sees at this point, or none.
SlotButton* slotAt(Point point);

/// Calls the handler, with the slot first, when any slot raises this signal.
template <class F, FixedText N, class... A>
void hearSlots(Object* owner, Signal<N, Widget&, A...> Widget::*signal, F handler) {
  const auto forSlot = [handler](Widget& widget, A... rest) {
    return handler(static_cast<SlotButton&>(widget), rest...);
  };
  connectEvery(owner, signal, forSlot)->belongTo(owner, &SlotButton::type());
}

}  // namespace qn::game_actionbar
