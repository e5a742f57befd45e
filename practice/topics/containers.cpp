/*
 * Keeps a numbered set of open containers for a player and tells clients what lies in them.
 * Requests to open, to seek or to go to the parent end in showPage(), which sends a whole window.
 * Two tables share the window number as their key: player.open holds the container, and Pages the
 * index of the first item shown, which showPage() writes and placeAt(), changed() and resized()
 * read. Contents change through add() and remove(), which alter the container first and then tell
 * those who have it open. Movement and changes in what is carried close the windows that are out
 * of reach.
 */
#include "practice/topics/containers.h"

#include "practice/topics/belongings.h"
#include "practice/topics/walking.h"

namespace qn::practice {
namespace {

constexpr std::size_t kMostOpen = 16;  // windows

struct Pages {
  std::map<std::uint8_t, std::size_t> first;  // the index of the first item in each of a player's windows
};

// Compares by identity, not by kind of item. An item that is not inside gives contents().size(),
// so add() must ask after the insertion and remove() before the removal.
std::size_t indexOf(const Item& container, const Item& item) {
  const auto& contents = container.contents();
  return static_cast<std::size_t>(std::ranges::find(contents, &item, &Ref<Item>::get) - contents.begin());
}

bool showsPages(const Player& player, const Item& container) {
  return container.hasPages() && player.dialect().has(Feature::GameContainerPagination);
}

// Climbs from holder to holder, so a coin in a bag in a backpack gives the backpack. An item
// without a holder gives itself.
const Item& outermost(const Item& item) { return item.holder() ? outermost(*item.holder()) : item; }

}  // namespace

void Containers::start() {
  hear(&Containers::onOpen);
  hear(&Containers::onClose);
  hear(&Containers::onOpenParent);
  hear(&Containers::onSeek);
  game().describingItem.add([](const Item& item, ItemData& data) {
    if (item.isContainer()) data.contents = static_cast<std::uint16_t>(item.contents().size());
  });
  game().moved.add([this](Creature& creature, const Position&) {
    if (Player* player = creature.player()) closeWhatIsFar(*player);
  });
  // He may have taken away what another has open.
  game().carriedChanged.add([this](Player&) {
    for (const Ref<Player>& player : game().players()) closeWhatIsFar(*player);
  });
}

void Containers::onOpen(Player& player, const request::OpenContainer& open) {
  // The request is captured by value, so it stays valid even if the callback runs after this
  // handler has returned. The item is looked up inside the callback, not before it.
  topic<Walking>().reachAnd(player, [this, &player, open] {
    const Place place = topic<Belongings>().find(player, open.item);
    if (!place.item->isContainer()) throw Refusal("That cannot be opened.");
    this->open(player, place.item, open.container);
  });
}

void Containers::open(Player& player, Ref<Item> container, std::optional<std::uint8_t> number) {
  // Asked before the opening handlers run, so the claim is judged on the container that was
  // requested and not on one that a handler puts in its place.
  if (withholding(player, *container)) throw Refusal("You are not the owner.");
  opening(player, container);
  // There is no early exit: if several windows show this container, the last one in the order of
  // the table is reused.
  if (!number)
    for (const auto& [used, item] : player.open)
      if (item == container) number = used;
  if (!number) {
    // Takes the lowest free number: with windows 0, 1 and 3 open, it is 2.
    number = 0;
    while (player.open.contains(*number)) ++*number;
  }
  // The number may also come straight from the client's request, so this one test bounds both
  // cases to 0 to 15.
  if (*number >= kMostOpen) throw Refusal("You have opened too many things.");
  // Replaces whatever the window showed before, which is how onOpenParent() goes up within the
  // same window.
  player.open[*number] = container;
  showPage(player, *number, 0);
}

void Containers::showPage(Player& player, std::uint8_t number, std::size_t index) const {
  const Item& container = *player.open.at(number);
  const std::size_t size = container.contents().size(), pageSize = container.pageSize();
  const bool hasPages = showsPages(player, container);
  // Rounds down to the start of a page, after limiting the index to the last item. With 50 items
  // and pages of 20, index 45 gives 40, and index 90 becomes 49 and gives 40 too. The test for
  // size > 0 keeps size - 1 from wrapping around when the container is empty.
  const std::size_t first = hasPages && size > 0 ? std::min(index, size - 1) / pageSize * pageSize : 0;
  player.state<Pages>().first[number] = first;
  event::ContainerOpen open{.container = number,
                            .item = game().describe(container),
                            .name = container.type().name(),
                            .capacity = static_cast<std::uint8_t>(pageSize),
                            .size = static_cast<std::uint16_t>(size),
                            .firstIndex = static_cast<std::uint16_t>(first),
                            .hasParent = container.holder() != nullptr,
                            .hasPages = hasPages,
                            .unlocked = true};
  // Without pages, first is 0 and the items beyond pageSize are left out, though size still counts
  // them.
  for (std::size_t each = first; each < std::min(size, first + pageSize); ++each)
    open.items.push_back(game().describe(*container.contents()[each]));
  describing(container, open);
  player.send(open);
}

void Containers::onSeek(Player& player, const request::SeekInContainer& seek) {
  // A window that is not open is ignored. The index needs no test here, since showPage() limits
  // it.
  if (player.open.contains(seek.container)) showPage(player, seek.container, seek.firstIndex);
}

Place Containers::placeAt(Player& player, const Position& at) const {
  const auto open = player.open.find(at.container());
  if (open == player.open.end()) throw Refusal("That is not possible.");
  const auto& contents = open->second->contents();
  // For a place in a window, z is the slot on the page shown: on a page that starts at 20, slot 3
  // means item 23. A slot past the contents gives a place without an item, not a Refusal.
  const std::size_t index = player.state<Pages>().first[open->first] + at.z;
  return {.container = open->second, .square = at, .item = index < contents.size() ? contents[index] : nullptr};
}

void Containers::onClose(Player& player, const request::CloseContainer& close) {
  if (player.open.erase(close.container) > 0) player.send(event::ContainerClose{close.container});
}

void Containers::onOpenParent(Player& player, const request::OpenParentContainer& open) {
  const auto found = player.open.find(open.container);
  if (found == player.open.end() || !found->second->holder()) return;
  // Going through open() puts the parent to the same withholding test as a container opened
  // directly.
  this->open(player, found->second->holder(), open.container);
}

// What lies in them

template <class Tell>
void Containers::forWindowsOf(const Item& container, Tell&& tell) const {
  for (const Ref<Player>& player : game().players())
    for (const auto& [number, item] : player->open)
      if (item == &container) tell(*player, number);
}

template <class Message>
void Containers::resized(const Item& container, Message&& message) {
  // showPage() limits the old start anew, so a page that has vanished gives way to the one before:
  // with pages of 20 and a start of 20, falling from 21 items to 20 shows the page from 0. It
  // leaves player.open alone, which matters because forWindowsOf() is iterating over it.
  forWindowsOf(container, [&](Player& player, std::uint8_t number) {
    if (container.hasPages())
      showPage(player, number, player.state<Pages>().first[number]);
    else
      player.send(message(number));
  });
  if (container.holder()) changed(*container.holder(), container);  // it tells how much it holds
}

void Containers::add(Item& container, const Ref<Item>& item, bool inFront) {
  container.add(item, inFront);
  const auto slot = static_cast<std::uint8_t>(indexOf(container, *item));
  resized(container, [&](std::uint8_t number) { return event::AddItem{number, slot, game().describe(*item)}; });
}

void Containers::remove(Item& container, const Item& item) {
  // Must be found before the removal, because afterwards the item no longer has an index.
  const auto slot = static_cast<std::uint8_t>(indexOf(container, item));
  container.remove(item);
  resized(container, [&](std::uint8_t number) { return event::RemoveItem{number, slot}; });
}

void Containers::changed(const Item& container, const Item& item) {
  const std::size_t index = indexOf(container, item);
  forWindowsOf(container, [&](Player& player, std::uint8_t number) {
    const std::size_t first = player.state<Pages>().first[number];
    // The slot sent counts from the start of the page: item 23 on a page from 20 is slot 3.
    // Players whose page does not include the item are told nothing.
    if (index >= first && index < first + container.pageSize())
      player.send(event::ContainerUpdateItem{number, static_cast<std::uint8_t>(index - first), game().describe(item)});
  });
}

std::size_t Containers::capacityFor(const Player& player, const Item& container) {
  return showsPages(player, container) ? container.capacity() : container.pageSize();
}

// Reach

bool Containers::isHisOwn(const Player& player, const Item& item) const {
  return player.carries(item) || reaching(player, outermost(item));
}

bool Containers::isInReach(const Player& player, const Item& item) const {
  if (isHisOwn(player, item)) return true;
  const Position& at = player.position();
  for (int y = at.y - 1; y <= at.y + 1; ++y)
    for (int x = at.x - 1; x <= at.x + 1; ++x) {
      const Land::Square* square =
          game().land().square({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), at.z});
      // Looks for the outermost holder on the nine squares around him, on his own floor. A bag
      // inside a corpse is thus in reach when the corpse is.
      if (square && std::ranges::find(*square, &outermost(item), &Ref<Item>::get) != square->end()) return true;
    }
  return false;
}

void Containers::closeWhatIsFar(Player& player) const {
  for (auto open = player.open.begin(); open != player.open.end();) {
    // Copied because erasing the entry makes `open` invalid, while the message still needs the
    // number.
    const std::uint8_t number = open->first;
    const bool isFar = !isInReach(player, *open->second);
    open = isFar ? player.open.erase(open) : std::next(open);
    if (isFar) player.send(event::ContainerClose{number});
  }
}

TOPIC(containers, Containers)

}  // namespace qn::practice
