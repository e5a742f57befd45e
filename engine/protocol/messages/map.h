/*
 * Reports changes to the map and to the creatures on it; there are only events here, no requests.
 * MapTiles replaces whole squares, while AddThing, RemoveThing and CreatureMove alter what is
 * already known. Those small changes build on the state left by earlier ones, so they have to be
 * applied in the order they arrive. The other creature events find their target by number and
 * replace a single property, such as outfit, speed or skull.
 */
#pragma once

#include "engine/protocol/records.h"

// The map, the creatures on it, and their effects. Creatures travel as their number, 0 for none.

namespace qn::event {

struct TileContent {
  Position pos;
  // The order is the stack order, so it must not be sorted or changed. No things at all makes the
  // square unknown, which differs from leaving the square out of MapTiles.
  std::vector<ThingData> things;
};
DESCRIBE(TileContent, pos, things)

/// Each square whole, in stack order; an empty one becomes unknown.
struct MapTiles {
  std::vector<TileContent> tiles;
};
DESCRIBE(MapTiles, tiles)

struct AddThing {
  Position tile;
  std::uint8_t stackPos = 0;
  ThingData thing;
};
DESCRIBE(AddThing, tile, stackPos, thing)

struct RemoveThing {
  Position tile;
  // The thing is named by its place alone. If an earlier AddThing or RemoveThing on the tile was
  // skipped, the same stackPos may point at a different thing.
  std::uint8_t stackPos = 0;
};
DESCRIBE(RemoveThing, tile, stackPos)

struct CreatureMove {
  std::uint32_t creature = 0;
  // Only the destination is given; where the creature came from must be known from earlier events.
  Position newPos;
};
DESCRIBE(CreatureMove, creature, newPos)

struct Turn {
  std::uint32_t creature = 0;
  Direction direction{};
};
DESCRIBE(Turn, creature, direction)

struct CreatureHealthPercentChange {
  std::uint32_t creature = 0;
  std::uint8_t percent = 0;
};
DESCRIBE(CreatureHealthPercentChange, creature, percent)

struct CreatureOutfitChange {
  std::uint32_t creature = 0;
  Outfit outfit;
};
DESCRIBE(CreatureOutfitChange, creature, outfit)

struct CreatureSpeedChange {
  std::uint32_t creature = 0;
  std::uint16_t speed = 0;
};
DESCRIBE(CreatureSpeedChange, creature, speed)

struct SkullChange {
  std::uint32_t creature = 0;
  Skull skull{};
};
DESCRIBE(SkullChange, creature, skull)

struct ShieldChange {
  std::uint32_t creature = 0;
  Shield shield{};
};
DESCRIBE(ShieldChange, creature, shield)

struct EmblemChange {
  std::uint32_t creature = 0;
  Emblem emblem{};
};
DESCRIBE(EmblemChange, creature, emblem)

struct TypeChange {
  std::uint32_t creature = 0;
  CreatureType type{};
};
DESCRIBE(TypeChange, creature, type)

struct IconChange {
  std::uint32_t creature = 0;
  NpcIcon npcIcon{};
};
DESCRIBE(IconChange, creature, npcIcon)

struct IconsChange {
  std::uint32_t creature = 0;
  // Unlike IconChange, which carries an NpcIcon, this gives a plain icon number with its category
  // and a count.
  std::uint8_t icon = 0, category = 0;
  std::uint16_t count = 0;
};
DESCRIBE(IconsChange, creature, icon, category, count)

struct Missle {
  Position from, to;
  std::uint16_t type = 0;
  // Part of the message only when Feature::GameEffectSource is on, so readers must allow for its
  // absence.
  When<Feature::GameEffectSource, EffectSource> source;
};
DESCRIBE(Missle, from, to, type, source)

struct AnimatedText {
  Position pos;
  std::string text;
};
DESCRIBE(AnimatedText, pos, text)

struct MapAwareRange {};
DESCRIBE(MapAwareRange)

struct AttachEffect {
  std::uint32_t creature = 0;
  std::uint16_t effectId = 0;
};
DESCRIBE(AttachEffect, creature, effectId)

struct DetachEffect {
  std::uint32_t creature = 0;
  // The creature and effectId are the same pair that AttachEffect used.
  std::uint16_t effectId = 0;
};
DESCRIBE(DetachEffect, creature, effectId)

struct CreatureShader {
  std::uint32_t creature = 0;
  std::string name;
};
DESCRIBE(CreatureShader, creature, name)

struct MapShader {
  std::string name;
};
DESCRIBE(MapShader, name)

struct ChangeWorldTime {
  std::uint8_t hour = 0, minute = 0;
};
DESCRIBE(ChangeWorldTime, hour, minute)

struct MarkAdded {
  Position pos;
  std::uint8_t icon = 0;
  std::string description;
};
DESCRIBE(MarkAdded, pos, icon, description)

struct MarkRemoved {
  Position pos;
  std::uint8_t icon = 0;
  // Repeats all the fields of MarkAdded, which allows two marks on the same position to be told
  // apart.
  std::string description;
};
DESCRIBE(MarkRemoved, pos, icon, description)

}  // namespace qn::event
