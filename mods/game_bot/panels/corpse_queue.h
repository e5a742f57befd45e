#pragma once

#include "engine/game/container.h"
#include "mods/game_bot/panels/panel_parts.h"

namespace qn::game_bot {

/// The corpses that the attacking panel walks to and opens, for the looting panel to empty them.
class CorpseQueue {
 public:
  explicit CorpseQueue(ScriptSet& set) : set_(set), looting_(set, "looting") {}

  /// Nothing unless a container lies on top there.
  void add(const Position& position);
  /// Does the next thing for the nearest one. False when the character is free to do something else.
  bool step();
  /// Whether a corpse has just been opened, and the looter is given time to empty it.
  bool isWaiting() const { return waitsUntil_ > set_.now(); }

  /// Any container has opened. While attacking, it is marked `autoLooting` if it was one of the corpses.
  void onContainerOpen(Container& container, const Container* previous, bool isAttacking);

 private:
  /// The nearest one, with its colour on the map.
  void drop();
  void open(const Item& corpse);
  void walkTo(const Position& position);
  bool hasOpenedWithin(int ms) const { return openedAt_ && *openedAt_ + ms > set_.now(); }

  ScriptSet& set_;
  Stored looting_;
  std::vector<Position> corpses_;
  int tries_ = 0;
  std::optional<std::int64_t> openedAt_;
  std::int64_t waitsUntil_ = 0;
};

}  // namespace qn::game_bot
