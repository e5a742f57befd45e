// Containers that players have open.

#include <algorithm>

#include "practice/belongings.h"

namespace qn::practice {

// Windows are numbered from 0, so 15 is the highest number.
constexpr std::size_t kMostOpen = 16;  // windows

void Belongings::on(Player& player, const request::OpenContainer& open) {
  const Place place = find(player, open.item);
  if (!place.item->isContainer()) throw Refusal("That cannot be opened.");
  this->open(player, place.item, open.container);
}

// A given number is used for the new container, whatever it showed before. Without one, a window
// that already shows this container is taken, and otherwise the lowest free number: with 0, 1 and
// 3 open it is 2.
void Belongings::open(Player& player, const Ref<Item>& container, std::optional<std::uint8_t> number) {
  if (!number)
    for (const auto& [used, item] : player.open)
      if (item == container) number = used;
  if (!number) {
    number = 0;
    while (player.open.contains(*number)) ++*number;
  }
  // Holds for a number from the client as well as for one found above; with 0 to 15 in use the
  // search ends at 16 and is refused.
  if (*number >= kMostOpen) throw Refusal("You have opened too many things.");
  player.open[*number] = container;
  event::ContainerOpen open{.container = *number,
                            .item = container->data(),
                            .name = container->type().name(),
                            .capacity = static_cast<std::uint8_t>(container->capacity()),
                            .size = static_cast<std::uint16_t>(container->contents().size()),
                            .hasParent = container->holder() != nullptr,
                            .unlocked = true};
  for (const Ref<Item>& item : container->contents()) open.items.push_back(item->data());
  player.send(open);
}

void Belongings::on(Player& player, const request::CloseContainer& close) {
  if (player.open.erase(close.container) > 0) player.send(event::ContainerClose{close.container});
}

// The parent takes over the same window. A window that is not open, or a container that nothing
// holds, gets no answer.
void Belongings::on(Player& player, const request::OpenParentContainer& open) {
  const auto found = player.open.find(open.container);
  if (found == player.open.end() || !found->second->holder()) return;
  this->open(player, found->second->holder(), open.container);
}

bool Belongings::isInReach(const Player& player, const Item& item) const {
  if (player.carries(item)) return true;
  // Only the outermost item lies on a square itself, so for a bag within a bag the search below
  // needs the outer one.
  const Item* outermost = &item;
  while (outermost->holder()) outermost = outermost->holder();
  const Position& at = player.position();
  for (int y = at.y - 1; y <= at.y + 1; ++y)
    for (int x = at.x - 1; x <= at.x + 1; ++x) {
      const Land::Square* square =
          game_.land().square({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), at.z});
      if (square && std::ranges::find(*square, outermost, &Ref<Item>::get) != square->end()) return true;
    }
  return false;
}

void Belongings::closeWhatIsFar(Player& player) const {
  for (auto open = player.open.begin(); open != player.open.end();) {
    // Taken before the erase, after which the old iterator must not be used.
    const std::uint8_t number = open->first;
    const bool isFar = !isInReach(player, *open->second);
    open = isFar ? player.open.erase(open) : std::next(open);
    if (isFar) player.send(event::ContainerClose{number});
  }
}

}  // namespace qn::practice
