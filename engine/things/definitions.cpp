/*
 * Turns Definitions into the bytes of a file and back, in a form that depends on three features.
 * In memory a creature's walking phases stand apart and sprite numbers are wide. writeDefinitions
 * changes its copy into what the features can carry, and readDefinitions reverses that once
 * everything is parsed.
 */
#include "engine/things/definitions.h"

#include <limits>

namespace qn {
namespace {

/// The features that change the bytes, as bits.
std::uint8_t formOf(const Dialect& dialect) {
  // With GameSpritesU32 and GameIdleAnimations but no GameEnhancedAnimations this is 1 | 0 | 4 =
  // 5.
  return dialect.has(Feature::GameSpritesU32) | dialect.has(Feature::GameEnhancedAnimations) << 1 |
         dialect.has(Feature::GameIdleAnimations) << 2;
}

// Needs frames that passed complete. With 12 sprites in 3 phases each has 4, so first 1 and count
// 2 copy sprites 4 to 11.
ThingFrames phasesOf(const ThingFrames& all, std::size_t first, std::size_t count) {
  ThingFrames part = all;
  const std::size_t each = all.spriteCount() / all.phases;
  const auto begin = all.sprites.value.begin() + first * each;
  part.phases = static_cast<std::uint8_t>(count);
  part.sprites.value.assign(begin, begin + count * each);
  // The list of times can be shorter than the phases, as complete does not check it; then it stays
  // as it is.
  if (auto& times = part.timing.value.phases; times.size() >= first + count)
    times = {times.begin() + first, times.begin() + first + count};
  return part;
}

/// Standing and walking phases as one list, for file formats that do not separate them.
ThingFrames joined(const ThingFrames& standing, const ThingFrames& walking) {
  // Sizes and patterns are those of standing, so walking must have the same ones for the sprites
  // to fall into place.
  ThingFrames all = standing;
  all.phases = standing.phases + walking.phases;
  auto& sprites = all.sprites.value;
  sprites.insert(sprites.end(), walking.sprites.value.begin(), walking.sprites.value.end());
  auto& times = all.timing.value.phases;
  times.insert(times.end(), walking.timing.value.phases.begin(), walking.timing.value.phases.end());
  return all;
}

void shorten(ThingFrames& frames) {
  for (std::uint32_t number : frames.sprites.value) {
    // 65535 still fits, 65536 does not.
    if (number > std::numeric_limits<std::uint16_t>::max()) throw BrokenMessage("too many sprites for short numbers");
    frames.shortNumbers.value.push_back(static_cast<std::uint16_t>(number));
  }
}

void complete(ThingFrames& frames, const Dialect& dialect) {
  if (!dialect.has(Feature::GameSpritesU32)) {
    frames.sprites.value.assign(frames.shortNumbers.value.begin(), frames.shortNumbers.value.end());
    frames.shortNumbers.value = {};
  }
  // Refusing a count of zero also keeps phasesOf from dividing by zero phases.
  if (frames.spriteCount() == 0 || frames.spriteCount() != frames.sprites.value.size())
    throw BrokenMessage("a thing has another number of sprites than it says");
}

}  // namespace

std::string writeDefinitions(Definitions definitions, const Dialect& dialect) {
  for (auto& things : definitions.things)
    for (ThingRecord& thing : things) {
      // Joining comes before shortening, because joined puts together the wide numbers alone.
      if (thing.walking.value && !dialect.has(Feature::GameIdleAnimations)) {
        thing.frames = joined(thing.frames, *thing.walking.value);
        thing.walking.value.reset();
      }
      if (!dialect.has(Feature::GameSpritesU32)) {
        shorten(thing.frames);
        if (thing.walking.value) shorten(*thing.walking.value);
      }
    }
  OutputMessage out(dialect);
  out.add(formOf(dialect));
  writeTo(out, definitions);
  return std::move(out.bytes());
}

Definitions readDefinitions(std::string_view bytes, const Dialect& dialect) {
  InputMessage in(bytes, dialect);
  if (in.get<std::uint8_t>() != formOf(dialect)) throw BrokenMessage("the file is written for other features");
  Definitions definitions;
  readFrom(in, definitions);
  if (in.unread() > 0) throw BrokenMessage("the file is longer than its content");

  for (auto& things : definitions.things)
    for (ThingRecord& thing : things) {
      complete(thing.frames, dialect);
      if (thing.walking.value) complete(*thing.walking.value, dialect);
    }
  if (!dialect.has(Feature::GameIdleAnimations)) {
    for (ThingRecord& creature : definitions.things[std::size_t(ThingCategory::Creature)]) {
      // A copy, since frames is overwritten while its later phases are still needed.
      const ThingFrames all = creature.frames;
      if (all.phases < 2) continue;
      creature.frames = phasesOf(all, 0, 1);
      creature.walking.value = phasesOf(all, 1, all.phases - 1);
    }
  }
  return definitions;
}

}  // namespace qn
