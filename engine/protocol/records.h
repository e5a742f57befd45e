#pragma once

#include "engine/protocol/numbers.h"
#include "engine/protocol/wire.h"

// What many messages carry. Everything else stands in messages/, by topic.

namespace qn {

/// A square of the map, or, with x 65535, a place that the player carries.
struct Position {
  std::uint16_t x = 0, y = 0;
  std::uint8_t z = 0;

  static Position ofSlot(InventorySlot slot) { return {kCarried, static_cast<std::uint8_t>(slot), 0}; }
  /// The slot after a container's last item is a place too.
  static Position inContainer(std::uint8_t container, std::uint8_t slot) {
    return {kCarried, static_cast<std::uint16_t>(kContainers + container), slot};
  }
  /// No place: a request then means any carried item of the kind.
  static constexpr Position invalid() { return {kCarried, 0xFFFF, 255}; }

  bool isOnMap() const { return x != kCarried; }
  bool isValid() const { return *this != invalid(); }
  bool isInContainer() const { return !isOnMap() && y >= kContainers && y < 2 * kContainers; }
  std::uint8_t container() const { return static_cast<std::uint8_t>(y - kContainers); }

  /// "x,y,z".
  std::string text() const;
  static Position parse(std::string_view text);
  friend bool operator==(const Position&, const Position&) = default;

 private:
  static constexpr std::uint16_t kCarried = 0xFFFF, kContainers = 256;
};
DESCRIBE(Position, x, y, z)

struct Outfit {
  std::uint16_t type = 0;
  std::uint16_t auxType = 0;  // looks like this item when the type is 0
  std::uint8_t head = 0, body = 0, legs = 0, feet = 0;
  std::uint8_t addons = 0;  // bits 1 and 2
  When<Feature::GamePlayerMounts, std::uint16_t> mount;
  When<Feature::GamePlayerFamiliars, std::uint16_t> familiar;
  When<Feature::GameWingsAurasEffectsShader, std::uint16_t> wings, auras, effects;
  When<Feature::GameWingsAurasEffectsShader, std::string> shader;
  friend bool operator==(const Outfit&, const Outfit&) = default;
};
DESCRIBE(Outfit, type, auxType, head, body, legs, feet, addons, mount, familiar, wings, auras, effects, shader)

struct ItemData {
  std::uint16_t id = 0;
  std::uint16_t count = 0;  // of a stack; the sub-type of what does not stack
  When<Feature::GameThingUpgradeClassification, std::uint8_t> tier;
  When<Feature::GameThingClock, std::uint32_t> duration;  // seconds
  When<Feature::GameThingCounter, std::uint32_t> charges;
  std::optional<std::uint16_t> contents;  // the number of items in a container
  When<Feature::GameItemTooltipV8, std::string> tooltip;
  friend bool operator==(const ItemData&, const ItemData&) = default;
};
DESCRIBE(ItemData, id, count, tier, duration, charges, contents, tooltip)

struct CreatureMark {
  std::uint8_t icon = 0, category = 0;
  std::uint16_t count = 0;
  friend bool operator==(const CreatureMark&, const CreatureMark&) = default;
};
DESCRIBE(CreatureMark, icon, category, count)

struct CreatureData {
  std::uint32_t id = 0;
  OneLine name;
  CreatureType type{};
  std::uint32_t masterId = 0;  // 0 for none
  Vocation vocation{};
  std::uint8_t healthPercent = 0;
  Direction direction{};
  Outfit outfit;
  std::uint16_t speed = 0;
  Skull skull{};
  Shield shield{};
  When<Feature::GameCreatureEmblems, Emblem> emblem;
  NpcIcon npcIcon{};
  When<Feature::GameCreatureIcons, std::vector<CreatureMark>> icons;
  friend bool operator==(const CreatureData&, const CreatureData&) = default;
};
DESCRIBE(CreatureData, id, name, type, masterId, vocation, healthPercent, direction, outfit, speed, skull, shield,
         emblem, npcIcon, icons)

/// One of three: an item, a creature or an effect, as the category says.
struct ThingData {
  std::uint8_t category = 0;
  For<&ThingData::category, ItemData, 0> item;
  For<&ThingData::category, CreatureData, 1> creature;
  For<&ThingData::category, std::uint16_t, 2> effect;
  For<&ThingData::category, When<Feature::GameEffectSource, EffectSource>, 2> source;
  friend bool operator==(const ThingData&, const ThingData&) = default;
};
DESCRIBE(ThingData, category, item, creature, effect, source)

/// How a request names a thing: by its place, or, with Position::invalid(), by its kind.
struct ThingRef {
  Position pos;
  std::uint8_t stackPos = 255;   // 255 for none
  std::uint16_t itemId = 0;      // 0 for a creature
  std::uint32_t creatureId = 0;  // 0 for an item
  friend bool operator==(const ThingRef&, const ThingRef&) = default;
};
DESCRIBE(ThingRef, pos, stackPos, itemId, creatureId)

/// An item of an NPC's offer.
struct Goods {
  std::uint16_t id = 0;
  std::uint8_t subType = 0;
  friend bool operator==(const Goods&, const Goods&) = default;
};
DESCRIBE(Goods, id, subType)

}  // namespace qn

template <>
struct std::hash<qn::Position> {
  std::size_t operator()(const qn::Position& p) const {
    return std::hash<std::uint64_t>()(std::uint64_t{p.x} << 24 | std::uint64_t{p.y} << 8 | p.z);
  }
};
