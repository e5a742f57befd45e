#pragma once

#include <string>
#include <string_view>

#include "engine/graphics/keys.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Key combinations bound on widgets. A binding hears its keys while the widget, or something inside it, has the focus;
/// on the root it hears all that nobody else consumes.
///
///     keyboard().bindKeyDown(this, "Ctrl+F", [this] { search(); });
///
/// Combinations are texts as people write them; one that names no key throws. Several bindings of one combination run
/// in their order until one answers true. They end with their owner. Scripts know this as g_keyboard.
class Keyboard : public Object {
  OBJECT(Keyboard)
 public:
  using KeySignal = Signal<"key binding", Widget&, int>;               // the key
  using PressSignal = Signal<"key press binding", Widget&, int, int>;  // the key, and 0 or how long it is held

  /// Alone: only the bare key, while no modifier is held.
  template <class F>
  Ref<Slot> bindKeyDown(Object* owner, std::string_view combo, F handler, Widget& widget = root(), bool alone = false) {
    return connect(owner, down(combo, widget, alone), std::move(handler));
  }
  /// Alone: at every release of the key, whatever modifiers are held by then.
  template <class F>
  Ref<Slot> bindKeyUp(Object* owner, std::string_view combo, F handler, Widget& widget = root(), bool alone = false) {
    return connect(owner, up(combo, widget, alone), std::move(handler));
  }
  /// At the press and at every repeat.
  template <class F>
  Ref<Slot> bindKeyPress(Object* owner, std::string_view combo, F handler, Widget& widget = root()) {
    return connect(owner, press(combo, widget), std::move(handler));
  }
  /// For what is open inside a window, or over the game without having the keys: Escape closes the latest of these, and
  /// reaches nothing else that the widget does with it.
  template <class F>
  Ref<Slot> bindEscape(Object* owner, F close, Widget& widget = root()) {
    const auto closeAtEscape = [close = std::move(close)](int key, int modifiers) {
      if (key != KeyEscape || modifiers != NoModifier) return false;
      close();
      endKey();
      return true;
    };
    return connect(owner, widget.keyDown, closeAtEscape, Order::First);
  }
  /// Whether anything hears this combination now: where the keys go, or around it.
  bool isBound(std::string_view combo) const;
  // All bindings of the combination, or the first one of this handler. A single one also ends by its slot.
  void unbindKeyDown(std::string_view combo, Widget& widget = root(), const Callable* handler = nullptr);
  void unbindKeyUp(std::string_view combo, Widget& widget = root(), const Callable* handler = nullptr);
  void unbindKeyPress(std::string_view combo, Widget& widget = root(), const Callable* handler = nullptr);

  // "Ctrl" is the platform's key for shortcuts: Command on macOS. Phones have no modifiers.

  int modifiers() const;
  bool isCtrlPressed() const { return isHeld(PrimaryModifier); }
  bool isControlPressed() const { return isHeld(CtrlModifier); }
  bool isAltPressed() const { return isHeld(AltModifier); }
  bool isShiftPressed() const { return isHeld(ShiftModifier); }
  bool isMetaPressed() const { return isHeld(MetaModifier); }
  bool isPrimaryModifierOnly(int modifiers) const;
  bool isPrimaryShiftModifierOnly(int modifiers) const;

  /// A key by its name or its number.
  bool isKeyPressed(const Value& key) const;
  /// One of them, or all; true for none at all.
  bool isKeySetPressed(const std::vector<Value>& keys, bool all = false) const;
  void setKeyDelay(std::string_view key, int ms);

 private:
  static KeySignal& down(std::string_view combo, Widget& widget, bool alone);
  static KeySignal& up(std::string_view combo, Widget& widget, bool alone);
  static PressSignal& press(std::string_view combo, Widget& widget);
  static void endKey();
  bool isHeld(int modifier) const;
};

Keyboard& keyboard();

}  // namespace qn
