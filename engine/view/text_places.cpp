#include "engine/view/text_places.h"

#include <algorithm>

namespace qn {
namespace {

enum class Way { Up, Down };

Rect movedPast(std::span<const Rect> taken, Rect text, Way way) {
  const auto isInTheWay = [&](const Rect& other) { return other.intersects(text); };
  for (auto other = taken.begin(); (other = std::ranges::find_if(taken, isInTheWay)) != taken.end();)
    text.y = way == Way::Up ? other->y - text.height : other->bottom();
  return text;
}

}  // namespace

std::optional<Rect> freePlace(const Rect& wanted, std::span<const Rect> taken, const Rect& map) {
  for (const Way way : {Way::Up, Way::Down})
    if (const Rect place = movedPast(taken, wanted, way); place.intersection(map) == place) return place;
  return {};
}

void stackTexts(std::vector<Rect>& texts, std::vector<Rect> taken, const Rect& map) {
  const std::size_t others = taken.size();
  const int highest = map.y - map.height / 4;  // from further up they would come down far from their speakers
  std::vector<Rect*> standing;
  for (Rect& text : texts) {
    text = movedPast(taken, text, Way::Up);
    if (text.y < highest) {
      text = {};
      continue;
    }
    taken.push_back(text);
    standing.push_back(&text);
  }
  taken.resize(others);
  std::ranges::sort(standing, {}, [](const Rect* text) { return text->y; });
  for (Rect* text : standing) {
    text->y = std::max(text->y, map.y);
    *text = movedPast(taken, *text, Way::Down);
    taken.push_back(*text);
  }
}

}  // namespace qn
