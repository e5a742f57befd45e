/*
 * Holds the items on the town's squares in two layers: shared_ has one square for each stack of
 * the map, and own_ has copies for the positions asked for through ownSquare(). Readers go through
 * square(), which prefers the copy; whoever changes a square must take it from ownSquare(), which
 * makes the copy first. laidItems() compares the copies with the map to find what must be kept,
 * and lay() puts such a list back.
 */
#include "practice/land.h"

#include <algorithm>

#include "engine/protocol/step.h"

namespace qn::practice {
namespace {

using enum ThingAttribute;

/// In which order things of a square are drawn; creatures stand between the last two.
int layerOf(const Item& item) {
  if (item.has(Ground)) return 0;
  if (item.has(GroundBorder)) return 1;
  if (item.has(OnBottom)) return 2;
  return item.has(OnTop) ? 4 : 3;
}

/// Whether players can change it for good: corpses go, and what is fixed stays as the map has it.
bool isLaid(const Item& item) {
  return (!item.has(NotMoveable) || item.has(Wrapable) || item.isContainer()) && !item.has(Ground) &&
         !item.has(LyingCorpse);
}

std::vector<KeptItem> laidOn(const Land::Square& square) {
  std::vector<KeptItem> items;
  for (const Ref<Item>& item : square)
    if (isLaid(*item)) items.push_back(item->kept());
  return items;
}

KeptItem keptOf(const MapItem& item) {
  KeptItem kept{item.id, item.count, item.text, {}};
  for (const auto& [id, count] : item.contents) kept.contents.push_back({id, count, {}, {}});
  return kept;
}

}  // namespace

Land::Land(TownMap town, Ref<ThingTypes> types) : town_(std::move(town)), types_(std::move(types)) {
  // Each stack gets a square in the same order, even if none of its items can be restored, because
  // mapSquare() finds a square by the index of its stack.
  shared_.reserve(town_.stacks.size());
  for (const MapStack& stack : town_.stacks) {
    Square& square = shared_.emplace_back();
    for (const MapItem& item : stack)
      if (const Ref<Item> made = Item::restore(*types_, keptOf(item))) square.push_back(made);
  }
  // These pointers lead into town_.passages, which must not change afterwards. Of two passages
  // from one position the later one counts.
  for (const MapPassage& passage : town_.passages) passages_[passage.from] = &passage;
}

const Land::Square* Land::square(const Position& at) const {
  const auto own = own_.find(at);
  return own != own_.end() ? &own->second : mapSquare(at);
}

const Land::Square* Land::mapSquare(const Position& at) const {
  const MapStack* stack = town_.stackAt(at);
  // The distance from the first stack is the index in both vectors: the third stack gives
  // shared_[2].
  return stack ? &shared_[static_cast<std::size_t>(stack - town_.stacks.data())] : nullptr;
}

Land::Square* Land::ownSquare(const Position& at) {
  if (const auto own = own_.find(at); own != own_.end()) return &own->second;
  const Square* shared = square(at);
  if (!shared) return nullptr;
  Square& own = own_[at];
  // Each item is made anew from its kept form, so that a change to it does not show on the other
  // squares with the same stack.
  for (const Ref<Item>& item : *shared) own.push_back(Item::restore(*types_, item->kept()));
  return &own;
}

// There must be a square at this position. The item goes before the first one of a higher layer:
// among layers 0, 2, 3, 4 a new item of layer 3 gets index 3, above its equal.
std::size_t Land::add(const Position& at, const Ref<Item>& item) {
  Square& square = *ownSquare(at);
  const auto place =
      std::ranges::find_if(square, [&](const Ref<Item>& other) { return layerOf(*other) > layerOf(*item); });
  // Taken before the insertion, which makes the iterator invalid.
  const auto index = static_cast<std::size_t>(place - square.begin());
  square.insert(place, item);
  return index;
}

std::optional<Position> Land::positionOf(const Item& item) const {
  for (const auto& [at, square] : own_)
    if (std::ranges::find(square, &item, &Ref<Item>::get) != square.end()) return at;
  return {};
}

// A copy that still equals the map is left out. One that has lost all its laid items is given with
// an empty list, so that lay() clears it again.
std::vector<LaidItems> Land::laidItems() const {
  std::vector<LaidItems> all;
  for (const auto& [at, square] : own_)
    if (std::vector<KeptItem> items = laidOn(square); toValue(items) != toValue(laidOn(*mapSquare(at))))
      all.push_back({at, std::move(items)});
  // The hash map has no order to rely on; sorting by floor, row and column gives equal lands equal
  // lists.
  std::ranges::sort(all, {}, [](const LaidItems& each) { return std::tuple(each.at.z, each.at.y, each.at.x); });
  return all;
}

void Land::lay(const std::vector<LaidItems>& laid) {
  for (const auto& [at, items] : laid) {
    Square* square = ownSquare(at);
    if (!square) continue;
    // The list is all that is laid here, not an addition, so what the map has laid goes first.
    // Fixed items stay.
    std::erase_if(*square, [](const Ref<Item>& item) { return isLaid(*item); });
    for (const KeptItem& kept : items)
      if (const Ref<Item> item = Item::restore(*types_, kept)) add(at, item);
  }
}

std::size_t Land::belowCreatures(const Square& square) {
  // This count also serves as an index as long as the items with OnTop stand last.
  return static_cast<std::size_t>(
      std::ranges::count_if(square, [](const Ref<Item>& item) { return !item->has(OnTop); }));
}

bool Land::isWalkable(const Position& at) const {
  const Square* square = this->square(at);
  return square && !square->empty() && square->front()->has(Ground) &&
         std::ranges::none_of(*square, [](const Ref<Item>& item) { return item->has(NotWalkable); });
}

bool Land::canHoldItems(const Position& at) const {
  const Square* square = this->square(at);
  // Unlike in isWalkable(), NotWalkable counts for the ground alone; of what stands on it, only
  // BlockProjectile refuses.
  return square && !square->empty() && square->front()->has(Ground) && !square->front()->has(NotWalkable) &&
         std::ranges::none_of(*square, [](const Ref<Item>& item) { return item->has(BlockProjectile); });
}

bool Land::isProtected(const Position& at) const {
  return std::ranges::any_of(town_.places, [&](const MapPlace& place) { return place.isProtected && place.holds(at); });
}

int Land::groundSpeed(const Position& at) const {
  const Square* square = this->square(at);
  return square && !square->empty() ? square->front()->type().record().groundSpeed : 0;
}

bool Land::isSightClear(const Position& from, const Position& to) const {
  return qn::isSightClear(from, to, [&](const Position& between) {
    const Square* square = this->square(between);
    return square && std::ranges::any_of(*square, [](const Ref<Item>& item) { return item->has(BlockProjectile); });
  });
}

std::optional<Position> Land::passage(const Position& from, bool isUsed) const {
  const auto found = passages_.find(from);
  return found != passages_.end() && found->second->isUsed == isUsed ? std::optional(found->second->to) : std::nullopt;
}

}  // namespace qn::practice
