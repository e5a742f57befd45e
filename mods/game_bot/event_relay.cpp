/*
 * Passes the game's signals on to the handlers that a script set has added. A table ties each
 * event's name to a sender and a signal; add() has hear() connect the signal once and puts the
 * handler into the set's own table for that event. When the signal comes, relay() cuts its
 * arguments, lets the scheduler go first where keys are concerned, and calls the handlers one
 * after another. They are looked up at each signal, so adding or removing one later needs no new
 * connection.
 */
#include "mods/game_bot/event_relay.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "mods/game_bot/scheduler.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {

enum class Source { Keys, Session, World, Tiles, Creatures, Player, Containers };

// heard_ knows an event by the address of its entry, so entries must stay where they are.
struct RelayedEvent {
  const char* name;
  Source source;
  // For keys this counts in the list that hear() builds, not in the signal: 1 gives the key names,
  // 2 adds the repeats.
  std::size_t arguments;  // how many of the signal's arguments the handlers get
  // An entry without a signal listens to one of its own name; onGroupSpellCooldown needs another.
  const char* signal = name;
  void (Scheduler::*beforeHandlers)(const std::string& keys) = nullptr;
};

namespace {

constexpr RelayedEvent kEvents[] = {
    {"onKeyDown", Source::Keys, 1, "onKeyDown", &Scheduler::keyDown},
    {"onKeyUp", Source::Keys, 1, "onKeyUp", &Scheduler::keyUp},
    {"onKeyPress", Source::Keys, 2, "onKeyPress", &Scheduler::keyPress},
    {"onTalk", Source::Session, 6},
    {"onTextMessage", Source::Session, 2},
    {"onLoginAdvice", Source::Session, 1},
    {"onAddThing", Source::Tiles, 2},
    {"onRemoveThing", Source::Tiles, 2},
    {"onCreatureAppear", Source::Creatures, 1},
    {"onCreatureDisappear", Source::Creatures, 1},
    {"onCreaturePositionChange", Source::Creatures, 3},
    {"onCreatureHealthPercentChange", Source::Creatures, 2},
    {"onUse", Source::Session, 4},
    {"onUseWith", Source::Session, 4},
    {"onContainerOpen", Source::Containers, 2},
    {"onContainerClose", Source::Containers, 1},
    {"onContainerUpdateItem", Source::Containers, 4},
    {"onMissle", Source::World, 1},
    {"onAnimatedText", Source::World, 2},
    {"onStaticText", Source::World, 2},
    {"onChannelList", Source::Session, 1},
    {"onOpenChannel", Source::Session, 2},
    {"onCloseChannel", Source::Session, 1},
    {"onChannelEvent", Source::Session, 3},
    {"onTurn", Source::Creatures, 2},
    {"onWalk", Source::Creatures, 3},
    {"onImbuementWindow", Source::Session, 5},
    {"onModalDialog", Source::Session, 8},
    {"onAttackingCreatureChange", Source::Session, 2},
    {"onManaChange", Source::Player, 5},
    {"onStatesChange", Source::Player, 3},
    {"onAddItem", Source::Containers, 3},
    {"onGameEditText", Source::Session, 6},
    {"onGroupSpellCooldown", Source::Session, 2, "onSpellGroupCooldown"},
    {"onSpellCooldown", Source::Session, 2},
    {"onRemoveItem", Source::Containers, 3},
    {"onInventoryChange", Source::Player, 4},
};

void connectByName(Object& sender, Name signal, Ref<Callable> handler) {
  const Member& member = needed(sender.classOf().find(signal));
  member.signalOf(sender).add(member.slotFor(std::move(handler)), false);
}

// Reaches every object of the class, so that no tile, creature or container has to be connected by
// itself.
void connectByName(const Class& senders, Name signal, Ref<Callable> handler) {
  needed(senders.find(signal)).connectEvery(senders, std::move(handler), false);
}

void connectTo(const RelayedEvent& event, const Ref<Callable>& handler) {
  switch (event.source) {
    case Source::Keys:
      return connectByName(root(), event.signal, handler);
    case Source::Session:
      return connectByName(session(), event.signal, handler);
    case Source::World:
      return connectByName(world(), event.signal, handler);
    case Source::Tiles:
      return connectByName(Tile::type(), event.signal, handler);
    case Source::Creatures:
      return connectByName(Creature::type(), event.signal, handler);
    case Source::Player:
      return connectByName(LocalPlayer::type(), event.signal, handler);
    case Source::Containers:
      return connectByName(Container::type(), event.signal, handler);
  }
}

}  // namespace

EventRelay::EventRelay(ScriptSet& set) : set_(set) {
  for (const RelayedEvent& event : kEvents) handlersOf(event);
}

void EventRelay::end() {
  // The list is emptied first, so that whatever runs while a handler is destroyed no longer finds
  // it there.
  for (const Ref<Task>& handler : std::exchange(handlers_, {})) handler->destroy();
}

std::vector<const char*> EventRelay::eventNames() {
  std::vector<const char*> names;
  for (const RelayedEvent& event : kEvents) names.push_back(event.name);
  return names;
}

LiveTable EventRelay::handlersOf(const RelayedEvent& event) const {
  return set_.names().child("_callbacks").child(event.name);
}

// Both checks come before anything is connected or stored, so a wrong name or an empty body leaves
// nothing behind. The script gets a record whose "remove" takes the handler away again.
Value EventRelay::add(std::string_view name, Ref<Callable> body) {
  const auto* event = std::ranges::find_if(kEvents, [&](const RelayedEvent& known) { return known.name == name; });
  if (event == std::end(kEvents)) throw std::runtime_error("Wrong callback type: " + std::string(name));
  if (!body) throw std::runtime_error("Invalid callback for " + std::string(name));
  // Only onAddThing and onRemoveThing need this switch; a set without them leaves it alone.
  if (event->source == Source::Tiles) world().setTileThingSignals(true);
  hear(*event);

  const auto handler = make<Task>(set_, event->name, "", std::move(body));
  // The set's table holds this wrapper, while the task behind it is what can be destroyed.
  // "remove" finds its entry by comparing with the wrapper.
  const Value wrapper = toCallable([handler](Arguments arguments) { handler->run(arguments); });
  handlersOf(*event).append(wrapper);
  handlers_.push_back(handler);
  // Not registered with the set, where such functions would pile up when a script keeps adding and removing handlers.
  const auto remove = [set = Weak<ScriptSet>(&set_), event, handler, wrapper] {
    if (!set || handler->isDestroyed()) return;
    const LiveTable wrappers = set->relay().handlersOf(*event);
    // Backwards and counted from 1, so that an entry moving down after a removal is not skipped.
    for (std::size_t i = wrappers.length(); i > 0; --i)
      if (wrappers.get(i) == wrapper) wrappers.remove(i);
    std::erase(set->relay().handlers_, handler);
    handler->destroy();
  };
  return Record{{"remove", toCallable(remove)}};
}

// Hears keys even when no handler wants them, because the scheduler learns of them through
// relay().
void EventRelay::hearKeys() {
  for (const RelayedEvent& event : kEvents)
    if (event.source == Source::Keys) hear(event);
}

void EventRelay::hear(const RelayedEvent& event) {
  // A second connection would call every handler twice for one signal.
  if (std::ranges::count(heard_, &event)) return;
  heard_.push_back(&event);
  const CodeOwnerScope code(&set_);
  // The count of repeats lives in this function, so each key event has its own and it lasts from
  // one signal to the next.
  auto toHandlers = [this, &event, handlers = handlersOf(event), repeats = 0](Arguments arguments) mutable {
    if (!set_.isListening()) return;
    if (event.source != Source::Keys) return relay(event, handlers, arguments);
    // The signal's arguments: the root widget, the key, the modifiers and, for a press, how long it is held.
    const int key = fromValue<int>(arguments[1]), modifiers = fromValue<int>(arguments[2]);
    // The scheduler gets the combination with the signal's modifiers, the handlers the one with
    // the modifiers that the router reports now.
    const std::string keys = keyComboOf(key, modifiers), allKeys = keyComboOf(key, InputRouter::the().keyModifiers());
    // A press held for 0, 30 and 60 gives 0, 1 and 2; a signal without that argument gives 0.
    repeats = arguments.size() > 3 && arguments[3].whole() > 0 ? repeats + 1 : 0;
    // A key that writes text sets off nothing. Its release is passed on all the same, so that the
    // scheduler also hears of a key that went down before the typing began.
    const bool isTyped = event.beforeHandlers != &Scheduler::keyUp && InputRouter::the().writesText(key, modifiers);
    if (key != KeyUnknown && !keys.empty() && !isTyped) relay(event, handlers, List{allKeys, repeats}, keys);
  };
  connectTo(event, set_.function(toHandlers).callable());
}

void EventRelay::relay(const RelayedEvent& event, const LiveTable& handlers, Arguments arguments,
                       const std::string& hotkey) {
  // A signal may bring fewer arguments than the entry names, and then all of them are passed.
  arguments = arguments.first(std::min(event.arguments, arguments.size()));
  const auto guarded = [this](auto call) {  // a mistake in one handler silences no other
    try {
      call();
    } catch (const std::exception& failure) {
      set_.host().handlerFailed(scriptMessage(failure));
    }
  };
  if (event.beforeHandlers) guarded([&] { (set_.scheduler().*event.beforeHandlers)(hotkey); });
  // Asked again before each call, since a handler may have stopped the set and those after it must
  // then stay silent.
  for (const Value& handler : handlers.items())
    if (handler.isCallable() && set_.isListening()) guarded([&] { handler.callable()->call(arguments); });
}

}  // namespace qn::game_bot
