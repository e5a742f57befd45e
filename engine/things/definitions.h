#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/things/thing_record.h"

namespace qn {

/// The content of a file of thing definitions.
struct Definitions {
  std::uint32_t signature = 0;
  std::uint16_t revision = 0;
  std::array<std::vector<ThingRecord>, kThingCategories> things;  // by ThingCategory
  Until<1281, StaticData> staticData;                             // later versions have a file for it
};
DESCRIBE(Definitions, signature, revision, things, staticData)

/// Throws BrokenMessage for what does not fit into the file's numbers.
std::string writeDefinitions(Definitions definitions, const Dialect& dialect);

/// Throws BrokenMessage for a file that is broken, or written for other values of GameSpritesU32,
/// GameEnhancedAnimations or GameIdleAnimations: its first byte says for which, so a wrong guess is told at once.
Definitions readDefinitions(std::string_view bytes, const Dialect& dialect);

}  // namespace qn
