#pragma once

#include "engine/protocol/records.h"

// Walking, looking, using and moving.

namespace qn::request {

struct Walk {
  Direction direction{};
};
DESCRIBE(Walk, direction)

/// A whole path at once. A start of 0, 0, 0 turns off the prediction of the first step.
struct AutoWalk {
  std::vector<Direction> directions;
  Position startPos;
};
DESCRIBE(AutoWalk, directions, startPos)

struct StopWalk {};
DESCRIBE(StopWalk)

struct Turn {
  Direction direction{};
};
DESCRIBE(Turn, direction)

/// For game masters.
struct TeleportTo {
  Position pos;
};
DESCRIBE(TeleportTo, pos)

struct Look {
  ThingRef thing;
  bool fromBattleList = false;
};
DESCRIBE(Look, thing, fromBattleList)

struct Use {
  ThingRef thing;
};
DESCRIBE(Use, thing)

struct UseWith {
  ThingRef thing, target;
  std::int16_t subType = -1;  // any
};
DESCRIBE(UseWith, thing, target, subType)

/// A carried item, wherever it lies.
struct UseInventoryItem {
  std::uint16_t itemId = 0;
  std::int16_t subType = -1;  // any
};
DESCRIBE(UseInventoryItem, itemId, subType)

struct UseInventoryItemWith {
  std::uint16_t itemId = 0;
  ThingRef target;
  std::int16_t subType = -1;  // any
};
DESCRIBE(UseInventoryItemWith, itemId, target, subType)

struct EquipItem {
  std::uint16_t itemId = 0;
  std::uint8_t tier = 0;
};
DESCRIBE(EquipItem, itemId, tier)

struct Move {
  ThingRef thing;
  Position toPos;
  std::uint16_t count = 1;
};
DESCRIBE(Move, thing, toPos, count)

struct MoveToParentContainer {
  ThingRef item;
  std::uint16_t count = 0;
};
DESCRIBE(MoveToParentContainer, item, count)

struct Rotate {
  ThingRef item;
};
DESCRIBE(Rotate, item)

/// Unwraps too.
struct Wrap {
  ThingRef item;
};
DESCRIBE(Wrap, item)

struct BrowseField {
  Position pos;
};
DESCRIBE(BrowseField, pos)

}  // namespace qn::request

namespace qn::event {

struct Teleport {
  std::optional<Position> newPos;
  Position oldPos;
};
DESCRIBE(Teleport, newPos, oldPos)

struct WalkCancel {
  Direction direction{};
};
DESCRIBE(WalkCancel, direction)

}  // namespace qn::event
