#include "engine/things/definitions.h"
#include "engine/things/thing_types.h"

/// Any bytes are a file of things, or fail cleanly. The first byte says for which features it is read.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  using namespace qn;
  const std::string bytes(data, size);
  Dialect dialect;
  const int form = size > 0 ? data[0] : 0;
  dialect.set(Feature::GameSpritesU32, form & 1);
  dialect.set(Feature::GameEnhancedAnimations, form & 2);
  dialect.set(Feature::GameIdleAnimations, form & 4);
  try {
    const auto types = make<ThingTypes>();
    types->setDefinitions(readDefinitions(bytes, dialect));
    for (const ThingType* type : types->itemTypes(ThingCategory::Creature, ThingAttribute::Ground))
      type->frames(true).sprite(1, 1, 1, 1, 1, 1, 1);
  } catch (const BrokenMessage&) {
  }
  try {
    const SpriteFile sprites(bytes, dialect);
    SpritePixels pixels;
    for (std::uint32_t number = 0; number < 20; ++number) sprites.read(number, pixels);
  } catch (const BrokenMessage&) {
  }
  return 0;
}
