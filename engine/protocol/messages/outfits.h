#pragma once

#include "engine/protocol/records.h"

// Choosing an outfit.

namespace qn::request {

struct RequestOutfit {};
DESCRIBE(RequestOutfit)

struct ChangeOutfit {
  Outfit outfit;
};
DESCRIBE(ChangeOutfit, outfit)

struct SetMounted {
  bool on = false;
};
DESCRIBE(SetMounted, on)

}  // namespace qn::request

namespace qn::event {

/// State 0 is owned, 1 for sale in the store, 2 special.
struct OutfitChoice {
  std::uint16_t lookType = 0;
  std::string name;
  std::uint8_t addons = 0;
  std::optional<std::uint8_t> state;
};
DESCRIBE(OutfitChoice, lookType, name, addons, state)

struct MountChoice {
  std::uint16_t lookType = 0;
  std::string name;
  std::optional<std::uint8_t> state;
};
DESCRIBE(MountChoice, lookType, name, state)

struct FamiliarChoice {
  std::uint16_t lookType = 0;
  std::string name;
};
DESCRIBE(FamiliarChoice, lookType, name)

struct EffectChoice {
  std::uint16_t effectId = 0;
  std::optional<std::string> name;
};
DESCRIBE(EffectChoice, effectId, name)

struct ShaderChoice {
  std::uint16_t unused = 0;
  std::string name;
};
DESCRIBE(ShaderChoice, unused, name)

struct OutfitWindow {
  std::vector<OutfitChoice> outfits;
  std::uint16_t currentMount = 0;
  std::vector<MountChoice> mounts;
  std::vector<FamiliarChoice> familiars;
  std::vector<EffectChoice> wings, auras, effects;
  std::vector<ShaderChoice> shaders;
};
DESCRIBE(OutfitWindow, outfits, currentMount, mounts, familiars, wings, auras, effects, shaders)

/// All the gear that is to be seen on a creature: when it comes into sight, and after each change.
struct CreaturePaperdolls {
  std::uint32_t creature = 0;
  std::vector<std::uint16_t> ids;
};
DESCRIBE(CreaturePaperdolls, creature, ids)

}  // namespace qn::event
