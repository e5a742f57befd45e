#include "practice/topics/containers.h"

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

constexpr std::size_t kMostOpen = 16;  // windows

std::uint8_t slotOf(const Item& container, const Item& item) {
  const auto& contents = container.contents();
  return static_cast<std::uint8_t>(std::ranges::find(contents, &item, &Ref<Item>::get) - contents.begin());
}

}  // namespace

void Containers::start() {
  hear(&Containers::onOpen);
  hear(&Containers::onClose);
  hear(&Containers::onOpenParent);
  game().moved.add([this](Creature& creature, const Position&) {
    if (Player* player = creature.player()) closeWhatIsFar(*player);
  });
  // He may have taken away what another has open.
  game().carriedChanged.add([this](Player&) {
    for (const Ref<Player>& player : game().players()) closeWhatIsFar(*player);
  });
}

void Containers::onOpen(Player& player, const request::OpenContainer& open) {
  const Place place = topic<Belongings>().find(player, open.item);
  if (!place.item->isContainer()) throw Refusal("That cannot be opened.");
  this->open(player, place.item, open.container);
}

void Containers::open(Player& player, const Ref<Item>& container, std::optional<std::uint8_t> number) {
  if (!number)
    for (const auto& [used, item] : player.open)
      if (item == container) number = used;
  if (!number) {
    number = 0;
    while (player.open.contains(*number)) ++*number;
  }
  if (*number >= kMostOpen) throw Refusal("You have opened too many things.");
  player.open[*number] = container;
  event::ContainerOpen open{.container = *number,
                            .item = game().describe(*container),
                            .name = container->type().name(),
                            .capacity = static_cast<std::uint8_t>(container->capacity()),
                            .size = static_cast<std::uint16_t>(container->contents().size()),
                            .hasParent = container->holder() != nullptr,
                            .unlocked = true};
  for (const Ref<Item>& item : container->contents()) open.items.push_back(game().describe(*item));
  player.send(open);
}

void Containers::onClose(Player& player, const request::CloseContainer& close) {
  if (player.open.erase(close.container) > 0) player.send(event::ContainerClose{close.container});
}

void Containers::onOpenParent(Player& player, const request::OpenParentContainer& open) {
  const auto found = player.open.find(open.container);
  if (found == player.open.end() || !found->second->holder()) return;
  this->open(player, found->second->holder(), open.container);
}

// What lies in them

template <class Message>
void Containers::tellOpen(const Item& container, Message&& message) const {
  for (const Ref<Player>& player : game().players())
    for (const auto& [number, item] : player->open)
      if (item == &container) player->send(message(number));
}

void Containers::add(Item& container, const Ref<Item>& item) {
  container.add(item);
  const std::uint8_t slot = slotOf(container, *item);
  tellOpen(container, [&](std::uint8_t number) { return event::AddItem{number, slot, game().describe(*item)}; });
}

void Containers::remove(Item& container, const Item& item) {
  const std::uint8_t slot = slotOf(container, item);
  container.remove(item);
  tellOpen(container, [&](std::uint8_t number) { return event::RemoveItem{number, slot}; });
}

void Containers::changed(const Item& container, const Item& item) {
  const std::uint8_t slot = slotOf(container, item);
  tellOpen(container, [&](std::uint8_t number) {
    return event::ContainerUpdateItem{number, slot, game().describe(item)};
  });
}

// Reach

bool Containers::isInReach(const Player& player, const Item& item) const {
  if (player.carries(item)) return true;
  const Item* outermost = &item;
  while (outermost->holder()) outermost = outermost->holder();
  const Position& at = player.position();
  for (int y = at.y - 1; y <= at.y + 1; ++y)
    for (int x = at.x - 1; x <= at.x + 1; ++x) {
      const Land::Square* square =
          game().land().square({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), at.z});
      if (square && std::ranges::find(*square, outermost, &Ref<Item>::get) != square->end()) return true;
    }
  return false;
}

void Containers::closeWhatIsFar(Player& player) const {
  for (auto open = player.open.begin(); open != player.open.end();) {
    const std::uint8_t number = open->first;
    const bool isFar = !isInReach(player, *open->second);
    open = isFar ? player.open.erase(open) : std::next(open);
    if (isFar) player.send(event::ContainerClose{number});
  }
}

TOPIC(containers, Containers)

}  // namespace qn::practice
