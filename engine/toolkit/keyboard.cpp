/*
 * Runs handlers for key combinations bound on single widgets. The first binding on a widget puts a
 * KeyBindings object in one of its fields and connects a dispatcher to the widget's key signal;
 * later bindings of that kind only add to the tables. On a key event the dispatcher builds the
 * combination's name from key and modifiers and runs the signal stored under it. Binding and
 * unbinding bring their text to canonical form first, so that both meet the same entry. Questions
 * about held keys go to the window instead.
 */
#include "engine/toolkit/keyboard.h"

#include <map>

#include "engine/graphics/window.h"
#include "engine/system/system.h"
#include "engine/toolkit/input_router.h"

namespace qn {

namespace {

// The transparent comparison lets isBound() search with a string_view without building a string. A
// map also keeps its entries in place, so signal references handed out earlier stay valid when
// combinations are added.
template <class S>
using Table = std::map<std::string, S, std::less<>>;

/// What is bound on one widget, kept in a field of it.
class KeyBindings : public Object {
  OBJECT(KeyBindings)
 public:
  // The alone tables are looked up by the key without modifiers. aloneDown runs only while no
  // modifier is held, aloneUp whatever is held.
  Table<Keyboard::KeySignal> down, aloneDown, up, aloneUp;
  Table<Keyboard::PressSignal> press;
  // Whether the dispatcher for this kind of event is connected. They are never reset, so binding
  // again after unbinding everything doesn't connect a second one.
  bool hearsDown = false, hearsUp = false, hearsPress = false;
};

/// For each combination, how many handlers it has.
template <class T>
std::map<std::string, int> counts(std::initializer_list<T*> tables) {
  // Sums over the tables: two handlers in `down` and one in `aloneDown` for the same combination
  // give 3. Entries emptied by unbinding are left out.
  std::map<std::string, int> counted;
  for (const T* table : tables)
    for (const auto& [combo, signal] : *table)
      if (const auto size = handlersOf(signal.handlers()).size()) counted[combo] += static_cast<int>(size);
  return counted;
}

Class& KeyBindings::type() {
  static Class c = Class::of<KeyBindings>("KeyBindings", Object::type())
                       .property("down",
                                 [](KeyBindings& all) {
                                   return counts({&all.down, &all.aloneDown});
                                 })
                       .property("up",
                                 [](KeyBindings& all) {
                                   return counts({&all.up, &all.aloneUp});
                                 })
                       .property("press", [](KeyBindings& all) { return counts({&all.press}); });
  return c;
}

const Name kField("keyBindings");

/// None also when a script has used the field for something else.
KeyBindings* bindingsOf(const Widget& widget) { return dynamic_cast<KeyBindings*>(widget.field(kField).object()); }

KeyBindings& needBindings(Widget& widget) {
  // Any other value in the field is replaced. The field owns the new object, and the reference
  // returned is to that one.
  if (!bindingsOf(widget)) widget.setField(kField, Value(Ref<Object>(new KeyBindings)));
  return *bindingsOf(widget);
}

std::string comboOf(std::string_view text) {
  std::string combo = canonicalKeyCombo(text);
  // Fails early, since a binding under an empty name would never be told apart from a mistyped
  // one.
  if (combo.empty()) throw std::runtime_error("\"" + std::string(text) + "\" names no key");
  return combo;
}

template <class S, class... A>
bool run(Table<S>& table, const std::string& combo, A&&... arguments) {
  // The iterator stays valid while handlers run, even if they bind more combinations: inserting
  // into a map moves nothing, and entries are not erased.
  auto found = table.find(combo);
  return found != table.end() && found->second(arguments...);
}

template <class S>
void remove(Table<S>& table, const std::string& combo, const Callable* handler) {
  auto found = table.find(combo);
  if (found == table.end()) return;
  // The table entry is never erased: a handler may unbind the very combination that is running.
  if (handler)
    found->second.remove(handler);
  else
    found->second.clear();
}

// The dispatching handlers have no owner: they must outlive the code that made the first binding.

void hearDown(Widget& widget, KeyBindings& bindings) {
  // Sets the flag and returns its old value, so only the first binding gets past this line.
  if (std::exchange(bindings.hearsDown, true)) return;
  const CodeOwnerScope nobody(nullptr);
  // The captured Ref keeps the tables alive for the dispatcher, even if the field is given another
  // value.
  connect(nullptr, widget.keyDown, [bindings = Ref(&bindings)](Widget& widget, int key, int modifiers) {
    if (key == KeyUnknown) return false;
    // The result of the lone handlers is dropped; only the handlers in `down` decide what the
    // signal gets back. With no modifier held, both tables are searched under the same name.
    if (modifiers == 0) run(bindings->aloneDown, keyComboOf(key, 0), widget, key);
    return run(bindings->down, keyComboOf(key, modifiers), widget, key);
  });
}

void hearUp(Widget& widget, KeyBindings& bindings) {
  if (std::exchange(bindings.hearsUp, true)) return;
  const CodeOwnerScope nobody(nullptr);
  connect(nullptr, widget.keyUp, [bindings = Ref(&bindings)](Widget& widget, int key, int modifiers) {
    if (key == KeyUnknown) return false;
    // Modifiers may change between pressing and releasing. If F goes down alone and Shift follows,
    // the release still reaches the lone handler for F, and then `up` is searched for F with
    // Shift.
    run(bindings->aloneUp, keyComboOf(key, 0), widget, key);
    return run(bindings->up, keyComboOf(key, modifiers), widget, key);
  });
}

void hearPress(Widget& widget, KeyBindings& bindings) {
  if (std::exchange(bindings.hearsPress, true)) return;
  const CodeOwnerScope nobody(nullptr);
  connect(nullptr, widget.keyPressed, [bindings = Ref(&bindings)](Widget& widget, int key, int modifiers, int ticks) {
    if (key == KeyUnknown) return false;
    return run(bindings->press, keyComboOf(key, modifiers), widget, key, ticks);
  });
}

/// For scripts: the handler and the widget may come in either order, or not at all.
struct Given {
  // Starts from root() and no handler, and each value given overrides its default. With neither
  // given, unbinding clears all handlers of the combination on the root widget.
  Given(const Value& a, const Value& b) : widget(&root()), handler(nullptr) {
    for (const Value* value : {&a, &b}) {
      if (value->isCallable()) handler = value->callable();
      if (value->isObject()) widget = fromValue<Widget*>(*value);
    }
  }
  Widget* widget;
  Callable* handler;
};

Widget& orRoot(Widget* widget) { return widget ? *widget : root(); }

template <class S>
void add(S& signal, const Ref<Callable>& handler) {
  // By now the caller has already made the table entry. It stays empty, and counts() and isBound()
  // pass over empty ones.
  if (!handler) throw std::runtime_error("a key needs a function to run");
  signal.add(S::slotFor(handler), false);
}

}  // namespace

Keyboard& keyboard() {
  static Ref<Keyboard> keyboard = make<Keyboard>();
  return *keyboard;
}

// The name is checked first, so a bad combination throws before the widget gets a field or a
// dispatcher. The entry is made on demand, and the reference is good as long as the KeyBindings
// object lives. up() and press() keep the same order.
Keyboard::KeySignal& Keyboard::down(std::string_view combo, Widget& widget, bool alone) {
  const std::string name = comboOf(combo);
  KeyBindings& bindings = needBindings(widget);
  hearDown(widget, bindings);
  return (alone ? bindings.aloneDown : bindings.down)[name];
}

Keyboard::KeySignal& Keyboard::up(std::string_view combo, Widget& widget, bool alone) {
  const std::string name = comboOf(combo);
  KeyBindings& bindings = needBindings(widget);
  hearUp(widget, bindings);
  return (alone ? bindings.aloneUp : bindings.up)[name];
}

Keyboard::PressSignal& Keyboard::press(std::string_view combo, Widget& widget) {
  const std::string name = comboOf(combo);
  KeyBindings& bindings = needBindings(widget);
  hearPress(widget, bindings);
  return bindings.press[name];
}

// Follows the way from the focused widget up through its parents, and is false without focus. The
// combination is looked up as given, so it must already be in canonical form. Lone and key-up
// bindings don't count.
bool Keyboard::isBound(std::string_view combo) const {
  const auto has = [combo](const auto& table) {
    const auto found = table.find(combo);
    return found != table.end() && !found->second.isEmpty();
  };
  for (const Widget* widget = InputRouter::the().focusedWidget(); widget; widget = widget->parent())
    if (const KeyBindings* bindings = bindingsOf(*widget))
      if (has(bindings->down) || has(bindings->press)) return true;
  return false;
}

void Keyboard::unbindKeyDown(std::string_view combo, Widget& widget, const Callable* handler) {
  const std::string name = comboOf(combo);
  // Uses bindingsOf(), so that unbinding never creates tables. Both tables are searched, because
  // the caller doesn't say whether the handler was bound alone.
  const Ref<KeyBindings> bindings = bindingsOf(widget);
  if (!bindings) return;
  remove(bindings->down, name, handler);
  remove(bindings->aloneDown, name, handler);
}

void Keyboard::unbindKeyUp(std::string_view combo, Widget& widget, const Callable* handler) {
  const std::string name = comboOf(combo);
  const Ref<KeyBindings> bindings = bindingsOf(widget);
  if (!bindings) return;
  remove(bindings->up, name, handler);
  remove(bindings->aloneUp, name, handler);
}

void Keyboard::unbindKeyPress(std::string_view combo, Widget& widget, const Callable* handler) {
  const std::string name = comboOf(combo);
  if (const Ref<KeyBindings> bindings = bindingsOf(widget)) remove(bindings->press, name, handler);
}

void Keyboard::endKey() { InputRouter::the().endKey(); }

int Keyboard::modifiers() const { return Window::the().modifiers(); }

// A mask of several modifiers is true as soon as one of them is held. On a phone none ever counts
// as held.
bool Keyboard::isHeld(int modifier) const { return !SystemServices::the().isPhone() && modifiers() & modifier; }

bool Keyboard::isPrimaryModifierOnly(int modifiers) const {
  // The comparison is exact: any further modifier makes it false.
  if (SystemServices::the().isPhone()) return false;
  // Where Control is the primary modifier, both bits are set.
  return modifiers == PrimaryModifier || (!isCommandPrimary() && modifiers == (PrimaryModifier | CtrlModifier));
}

bool Keyboard::isPrimaryShiftModifierOnly(int modifiers) const {
  // Takes Shift away and requires the rest to be exactly the primary modifier. Primary with Shift
  // passes; Shift by itself leaves 0 and fails, and so does Primary with Shift and Alt.
  return modifiers & ShiftModifier && isPrimaryModifierOnly(modifiers & ~ShiftModifier);
}

bool Keyboard::isKeyPressed(const Value& key) const {
  // Text is taken as a key's name, anything else as its number.
  return Window::the().isKeyHeld(key.isText() ? keyNamed(key.text()) : fromValue<int>(key));
}

bool Keyboard::isKeySetPressed(const std::vector<Value>& keys, bool all) const {
  // An empty set counts as pressed in both modes; any_of alone would give false for it.
  if (keys.empty()) return true;
  auto isPressed = [this](const Value& key) { return isKeyPressed(key); };
  return all ? std::ranges::all_of(keys, isPressed) : std::ranges::any_of(keys, isPressed);
}

void Keyboard::setKeyDelay(std::string_view key, int ms) { Window::the().setKeyRepeatDelay(keyNamed(key), ms); }

Class& Keyboard::type() {
  // The binding operations use the static down(), up() and press() and take the root widget when
  // none is given. isCtrlPressed and isPrimaryPressed are two names for one method, while
  // isControlPressed calls another.
  static Class c =
      Class::of<Keyboard>("Keyboard", Object::type())
          .nameSpace()
          .operation("bindKeyDown", [](Keyboard&, const std::string& combo, Ref<Callable> handler, Widget* widget,
                                       bool alone) { add(down(combo, orRoot(widget), alone), handler); })
          .operation("bindKeyUp", [](Keyboard&, const std::string& combo, Ref<Callable> handler, Widget* widget,
                                     bool alone) { add(up(combo, orRoot(widget), alone), handler); })
          .operation("bindKeyPress", [](Keyboard&, const std::string& combo, Ref<Callable> handler,
                                        Widget* widget) { add(press(combo, orRoot(widget)), handler); })
          .operation("unbindKeyDown",
                     [](Keyboard& k, const std::string& combo, Value a, Value b) {
                       const Given given(a, b);
                       k.unbindKeyDown(combo, *given.widget, given.handler);
                     })
          .operation("unbindKeyUp",
                     [](Keyboard& k, const std::string& combo, Value a, Value b) {
                       const Given given(a, b);
                       k.unbindKeyUp(combo, *given.widget, given.handler);
                     })
          .operation("unbindKeyPress",
                     [](Keyboard& k, const std::string& combo, Value a, Value b) {
                       const Given given(a, b);
                       k.unbindKeyPress(combo, *given.widget, given.handler);
                     })
          .operation("getModifiers", &Keyboard::modifiers)
          .operation("isKeyPressed", &Keyboard::isKeyPressed)
          .operation("isKeySetPressed", &Keyboard::isKeySetPressed)
          .operation("setKeyDelay", &Keyboard::setKeyDelay)
          .operation("isCtrlPressed", &Keyboard::isCtrlPressed)
          .operation("isPrimaryPressed", &Keyboard::isCtrlPressed)
          .operation("isControlPressed", &Keyboard::isControlPressed)
          .operation("isAltPressed", &Keyboard::isAltPressed)
          .operation("isShiftPressed", &Keyboard::isShiftPressed)
          .operation("isMetaPressed", &Keyboard::isMetaPressed)
          .operation("isPrimaryModifierOnly", &Keyboard::isPrimaryModifierOnly)
          .operation("isPrimaryShiftModifierOnly", &Keyboard::isPrimaryShiftModifierOnly);
  return c;
}

}  // namespace qn
