/*
 * Shows the movable items of a nearby square in a container window with a number of its own. A
 * request stores the square in the player's state, and refresh then lists its items and sends them
 * if they differ from what he was last told. Refreshes follow his own moves, changes in what
 * anybody carries, and each tick. The window ends when he closes it, walks too far away, or has a
 * real container under the same number. placeOf leads from a slot back to the item, by the same
 * list that was shown.
 */
#include "practice/topics/browsing.h"

namespace qn::practice {
namespace {

constexpr std::uint8_t kWindow = 15;  // the last that a container would get
constexpr std::uint8_t kSlots = 30;
constexpr std::uint16_t kOpenCrate = 2371;  // the window's picture

struct BrowsedField {
  std::optional<Position> square;
  // Without a value nothing has been sent yet, which differs from an empty list: a bare square
  // still has to open its window once.
  std::optional<std::vector<ItemData>> told;
};

}  // namespace

void Browsing::start() {
  hear(&Browsing::onBrowse);
  hear(&Browsing::onClose);
  game().carriedChanged.add([this](Player&) { refreshAll(); });
  game().moved.add([this](Creature& creature, const Position&) {
    if (Player* player = creature.player()) refresh(*player);
  });
}

void Browsing::login(Player& player) { player.state<BrowsedField>() = {}; }

void Browsing::onBrowse(Player& player, const request::BrowseField& browse) {
  if (!isNear(player.position(), browse.pos)) throw Refusal("You are too far away.");
  if (player.open.contains(kWindow)) throw Refusal("You have opened too many things.");
  // Dropping the told list makes the refresh send the window even if he browses the same square
  // again.
  player.state<BrowsedField>() = {browse.pos, {}};
  refresh(player);
}

void Browsing::onClose(Player& player, const request::CloseContainer& close) {
  // Clears the state and looks at what it was in one step, so a close is confirmed only if a
  // square was being browsed.
  if (close.container == kWindow && std::exchange(player.state<BrowsedField>(), {}).square)
    player.send(event::ContainerClose{kWindow});
}

std::optional<Place> Browsing::placeOf(Player& player, const Position& slot) const {
  const std::optional<Position>& square = player.state<BrowsedField>().square;
  if (!square || !slot.isInContainer() || slot.container() != kWindow || player.open.contains(kWindow)) return {};
  const std::vector<Ref<Item>> items = itemsOn(*square);
  // The z of a container position is the slot. A slot behind the last item still gives the square,
  // with no item, so that it can serve as a place to put things.
  return Place{.square = *square, .item = slot.z < items.size() ? items[slot.z] : nullptr};
}

void Browsing::refreshAll() const {
  for (const Ref<Player>& player : game().players()) refresh(*player);
}

void Browsing::refresh(Player& player) const {
  BrowsedField& field = player.state<BrowsedField>();
  // The real container now owns the number, so the state is dropped without a ContainerClose,
  // which would close that bag on the client.
  if (player.open.contains(kWindow)) field = {};  // a bag was opened in its place
  if (!field.square) return;
  if (!isNear(player.position(), *field.square)) {
    field = {};
    return player.send(event::ContainerClose{kWindow});
  }
  std::vector<ItemData> items;
  for (const Ref<Item>& item : itemsOn(*field.square)) items.push_back(game().describe(*item));
  if (field.told == items) return;
  field.told = items;
  event::ContainerOpen open{.container = kWindow,
                            .item = {kOpenCrate},
                            .name = "Browse Field",
                            .capacity = kSlots,
                            .size = static_cast<std::uint16_t>(items.size()),
                            .unlocked = true};
  open.items = std::move(items);
  player.send(open);
}

std::vector<Ref<Item>> Browsing::itemsOn(const Position& square) const {
  std::vector<Ref<Item>> items;
  // Walks from the end of the square to its start and stops at 30 items. Slots count in this
  // order, so a change here moves both the picture and what placeOf finds.
  if (const Land::Square* all = game().reach(square))
    for (auto item = all->rbegin(); item != all->rend() && items.size() < kSlots; ++item)
      if (!(*item)->has(ThingAttribute::NotMoveable)) items.push_back(*item);
  return items;
}

TOPIC(browsing, Browsing)

}  // namespace qn::practice
