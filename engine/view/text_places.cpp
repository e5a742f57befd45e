/*
 * Finds room for a text by pushing it past whatever it covers, in one direction only. The two
 * public functions differ just in where a step lands.
 */
#include "engine/view/text_places.h"

#include <algorithm>

namespace qn {
namespace {

template <class Pass>
std::optional<Rect> freePlace(Rect text, std::span<const Rect> taken, const Rect& map, Pass pass) {
  const auto isInTheWay = [&](const Rect& other) { return other.intersects(text); };
  // Searches from the start after each move, since the new place may cover a rectangle that was
  // free before.
  for (auto other = taken.begin(); (other = std::ranges::find_if(taken, isInTheWay)) != taken.end();)
    text.y = pass(*other);
  return text.intersection(map) == text ? std::optional(text) : std::nullopt;
}

}  // namespace

std::optional<Rect> freePlaceAbove(Rect text, std::span<const Rect> taken, const Rect& map) {
  return freePlace(text, taken, map, [&](const Rect& other) { return other.y - text.height; });
}

std::optional<Rect> freePlaceBelow(Rect text, std::span<const Rect> taken, const Rect& map) {
  return freePlace(text, taken, map, [](const Rect& other) { return other.bottom(); });
}

}  // namespace qn
