/*
 * Macros, hotkeys and delayed calls of one script set are kept here and run on its clock. A tick
 * first walks the macros in the order of their making, then takes due calls from the front of a
 * list sorted by time, while key events reach hotkeys and macros directly. Hotkeys are looked up
 * in the sandbox table `_hotkeys`, which scripts can reach too, whereas macros are matched in the
 * C++ list. Errors thrown in the tick become messages of the set, so one bad script does not stop
 * the others. After end() the lists are empty.
 */
#include "mods/game_bot/scheduler.h"

#include "engine/base/clock.h"
#include "engine/graphics/keys.h"
#include "engine/script/script_host.h"
#include "engine/system/data.h"
#include "mods/game_bot/script_set.h"
#include "modules/corelib/keybind/keybind.h"

namespace qn::game_bot {

namespace {

// Lower wishes are raised to this: a macro asked for every 10 ms gets 50.
constexpr std::int64_t kShortestTimeout = 50;
constexpr std::int64_t kLongestOffset = 100;  // spreads the first runs of macros that are made together

/// Scripts may name any time; a sum of two such cannot overflow.
std::int64_t bounded(std::int64_t ms) { return std::clamp<std::int64_t>(ms, -(1LL << 50), 1LL << 50); }

std::int64_t dueTimeOf(const Value& call) { return fromValue<std::int64_t>(LiveTable(call).get("execution")); }

}  // namespace

std::string switchText(const std::string& name, const std::string& keys) {
  return keys.empty() ? name : name + " [" + keys + "]";
}

Scheduler::Scheduler(ScriptSet& set) : set_(set) {
  set.names().child("_macros");
  set.names().child("_hotkeys");
  set.names().set("_scheduler", scheduled_.asValue());
  // Asked anew for each combination, so keys that scripts take later count as well.
  const auto has = [this](const std::string& keys, ChatMode) { return hasKey(keys); };
  keybind().holders.add(&set, "scripts", 3, {has, ""});
}

void Scheduler::end() {
  // The member is emptied before the first destroy(), so code that this reaches finds no
  // half-destroyed list.
  for (const Ref<Macro>& macro : std::exchange(macros_, {})) macro->destroy();
  for (const Ref<Hotkey>& hotkey : std::exchange(hotkeys_, {})) hotkey->destroy();
  // From the back, so no entry moves to another index. The table is emptied in place because
  // scripts may hold it.
  for (std::size_t i = scheduled_.length(); i > 0; --i) scheduled_.remove(i);
}

void Scheduler::setCurrent(Task* task) {
  static const Value kName("_currentExecution");
  current_ = task;
  // Execution's destructor comes here too, perhaps after the running task has ended its own set.
  // names() would throw then, and a throw from a destructor ends the program.
  if (!set_.isDestroyed()) set_.names().set(kName, Value(task));
}

// The tick

void Scheduler::tick() {
  runMacros();
  runScheduled();
}

void Scheduler::runMacros() {
  // Read once, since a function that a body calls may move the set's clock on. All macros of a
  // tick are measured against the same time.
  const std::int64_t now = set_.now();
  for (std::size_t i = 0; i < macros_.size(); ++i) {  // a body may add macros
    // Refers to the macro, not to its slot in the list, which may move when a body adds another.
    Macro& macro = *macros_[i];
    // With a last run at 1000 and a timeout of 200, it waits at 1199 and runs at 1200.
    if (!macro.enabled || bounded(macro.lastExecution) + bounded(macro.timeout) > now) continue;
    try {
      // One that did not run keeps its old time, so the next tick tries it again.
      if (!macro.execute()) continue;
    } catch (const std::exception& failure) {
      set_.error("Macro: " + macro.name() + " execution error: " + scriptMessage(failure));
    }
    // Reached after a failure too: a broken macro waits out its timeout instead of reporting an
    // error at every tick.
    macro.lastExecution = now;
  }
}

/// Only as many as are there at first: calls that schedule each other at once cannot keep the tick from ending.
void Scheduler::runScheduled() {
  // The second condition is for a call that empties the list while others were still to come.
  for (std::size_t left = scheduled_.length(); left > 0 && scheduled_.length() > 0; --left) {
    const Value first = scheduled_.get(1);
    // The list is sorted, so nothing behind the first call that is not yet due can be due.
    if (dueTimeOf(first) > set_.now()) return;
    // Taken out before it runs: the callback may insert at the front, and one that throws is not
    // repeated.
    scheduled_.remove(1);
    try {
      const Value callback = LiveTable(first).get("callback");
      if (!callback.isCallable())
        throw std::runtime_error(LiveTable(first).get("place").text() + ": " +
                                 WrongKind("a function", callback).what());
      callback.callable()->call({});
    } catch (const std::exception& failure) {
      set_.error("Schedule execution error: " + scriptMessage(failure));
    }
  }
}

// Adding

Macro& Scheduler::addMacro(std::int64_t timeout, const std::string& name, const std::string& keys, Ref<Callable> body,
                           Widget* parent) {
  const auto macro = make<Macro>(set_, name, std::move(body));
  macro->timeout = std::max(timeout, kShortestTimeout);
  macro->lastExecution += randomNumber(0, kLongestOffset);
  macro->hotkey = canonicalKeyCombo(keys);
  // Only reported: the macro is still made, without keys.
  if (macro->hotkey.empty() && !keys.empty()) set_.misuse("Invalid hotkey keys " + keys);
  macro->enabled = name.empty();
  set_.names().child("_macros").append(Value(macro.get()));
  // Counted before this one joins the list. A second "Heal" is stored as "Heal 2" and a third as
  // "Heal 3", so each keeps its own state.
  const auto namesakes = std::ranges::count(macros_, name, &Macro::name);
  macro->storedAs = namesakes == 0 || name.empty() ? name : fmt::format("{} {}", name, namesakes + 1);
  macros_.push_back(macro);
  if (name.empty()) return *macro;

  const std::string id = fmt::format("macro_{}", macros_.size() + 1);
  Widget& toggle = set_.addWidget("BotSwitch", id, switchText(name, macro->hotkey), parent);
  macro->switchWidget = &toggle;
  // The function holds the macro; made through the set, it lets go of it when the set ends.
  toggle.set("onClick", set_.function([macro] { macro->toggle(); }));
  // Only a stored true switches it on. Anything else, such as no entry at all, leaves it off.
  if (set_.storage().child("_macros").get(macro->storedAs) == Value(true)) macro->setOn();
  return *macro;
}

Hotkey* Scheduler::addHotkey(const std::string& given, const std::string& name, Ref<Callable> body, Widget* parent,
                             bool single) {
  const std::string keys = canonicalKeyCombo(given);
  // Compared in canonical form, so two spellings of one combination collide. A macro with the same
  // keys is no obstacle.
  if (keys.empty() || hotkeyOf(keys)) {
    set_.misuse(keys.empty() ? "Invalid hotkey keys " + name : "Duplicated hotkey: " + keys);
    return nullptr;
  }
  const auto hotkey = make<Hotkey>(set_, name, std::move(body));
  hotkey->isSingle = single;
  // Before the hotkey is registered: if this throws, its keys stay free.
  if (!name.empty()) hotkey->switchWidget = fromValue<Widget*>(set_.call("_addHotkeySwitch", name, keys, parent));
  set_.names().child("_hotkeys").set(keys, Value(hotkey.get()));
  hotkeys_.push_back(hotkey);
  return hotkey.get();
}

void Scheduler::schedule(std::int64_t ms, const Value& callback) {
  // From the real clock, as the set's own stands still between readings.
  const std::int64_t due = clockMillis() + bounded(ms);
  // Searches from the back for the last call due no later. With 100, 200, 200 and 300 waiting, a
  // new 200 goes to position 4, behind its equals.
  std::size_t before = scheduled_.length();
  while (before > 0 && dueTimeOf(scheduled_.get(before)) > due) --before;
  Record call{{"execution", due}, {"callback", callback}};
  // The caller is known only now; runScheduled() names this place when it finds nothing to call.
  if (!callback.isCallable()) call.set("place", ScriptHost::the().callerPlace());
  scheduled_.insert(before + 1, call);
}

void Scheduler::delay(std::int64_t ms) {
  if (!current_) return set_.misuse("Invalid usage of delay function, it should be used inside callbacks");
  // A point in time, not a span: 300 at 5000 gives 5300.
  current_->delay = set_.now() + bounded(ms);
}

// Keys

Hotkey* Scheduler::hotkeyOf(const std::string& keys) const {
  // Keys may still be asked about after the end, when names() would throw.
  if (set_.isDestroyed()) return nullptr;
  return dynamic_cast<Hotkey*>(set_.names().child("_hotkeys").get(keys).object());
}

bool Scheduler::hasKey(const std::string& keys) const {
  return hotkeyOf(keys) || std::ranges::any_of(macros_, [&](const Ref<Macro>& macro) { return macro->hotkey == keys; });
}

void Scheduler::keyDown(const std::string& keys) {
  const Ref<Hotkey> hotkey = hotkeyOf(keys);
  // A copy, since toggling may run code that adds macros.
  std::vector<Ref<Macro>> macros = macros_;
  std::erase_if(macros, [&](const Ref<Macro>& macro) { return !macro->switchWidget || macro->hotkey != keys; });
  if (hotkey || !macros.empty()) set_.call("UI.finishWriting");
  for (const Ref<Macro>& macro : macros) macro->toggle();
  if (!hotkey) return;
  // The others run in keyPress(), so no hotkey runs from both.
  if (hotkey->isSingle) hotkey->execute();
  if (hotkey->switchWidget) hotkey->switchWidget->setOn(true);
}

/// Ctrl may be released before the F1 of "Ctrl+F1": only the last key's release switches the indicator off.
void Scheduler::keyUp(const std::string& keys) {
  const std::string_view released = split(keys, '+').back();
  for (const auto& [combination, entry] : set_.names().child("_hotkeys").pairs()) {
    const auto* hotkey = dynamic_cast<Hotkey*>(entry.object());
    // Releasing F1 switches off both "Ctrl+F1" and "Shift+F1".
    if (hotkey && hotkey->switchWidget && split(combination.text(), '+').back() == released)
      hotkey->switchWidget->setOn(false);
  }
}

void Scheduler::keyPress(const std::string& keys) {
  if (Hotkey* hotkey = hotkeyOf(keys); hotkey && !hotkey->isSingle) hotkey->execute();
}

}  // namespace qn::game_bot
