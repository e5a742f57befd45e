/*
 * Gives each character one locker of his own and swaps it in when he opens a locker on the map.
 * The live items hang from OwnLocker, while Stored holds the form that is kept. locker() builds
 * the first from the second when it is first needed, and keep() writes it back when his goods
 * change at a locker, after a delivery and at logout. What is delivered to somebody absent waits
 * in Stored until his locker is next built. Code that changes the live items by another way has to
 * see that keep() follows.
 */
#include "practice/topics/depots.h"

#include "practice/topics/containers.h"
#include "practice/topics/imbuements.h"
#include "practice/topics/item_wear.h"

namespace qn::practice {
namespace {

// Both ends count, so four item ids are lockers.
constexpr std::uint16_t kFirstLocker = 3497, kLastLocker = 3500;
constexpr int kStashSince = 1180;

// A character without a record starts with this stash and, as locker is empty, with what
// firstLocker() makes.
struct Stored {
  static constexpr const char* kKeptAs = "depot";
  std::optional<KeptItem> locker;  // none: he has never looked into one
  std::vector<KeptItem> arrived;   // for the inbox, while he was away
  Depots::Stash stash{{5897, 40}, {5891, 12}, {5877, 3},  {5890, 75},  {5909, 8},
                      {266, 250}, {268, 400}, {3029, 14}, {3447, 900}, {3582, 20}};
};
DESCRIBE(Stored, locker, arrived, stash)

struct OwnLocker {
  // Null until locker() has built it. Only Stored has a kKeptAs; these items are kept through it.
  Ref<Item> item;
};

bool isLocker(const Item& item) { return item.id() >= kFirstLocker && item.id() <= kLastLocker; }

/// With a few things to sell in the first box.
KeptItem firstLocker() {
  KeptItem chest{Depots::kChest};
  for (std::uint16_t box = 0; box < Item::kDepotBoxes; ++box)
    chest.contents.push_back({static_cast<std::uint16_t>(Item::kFirstDepotBox + box)});
  KeptItem upgraded{3276};
  // Differs from the plain 3276 beside it only by its tier.
  upgraded.topics = Record{{Wear::kKeptAs, toValue(Wear{.tier = 2})}};
  chest.contents.front().contents = {{236, 100}, {236, 20}, {3030, 30}, {3264}, {3264}, {3276}, upgraded, {3357}};
  // Chest and inbox must both be in it, or locker() refuses to open it.
  return {kFirstLocker, 0, "", {chest, {Item::kInbox}}};
}

// Looks at the direct contents only, not into boxes within. Null when there is none.
Ref<Item> itemIn(const Item& container, std::uint16_t id) {
  const auto found = std::ranges::find(container.contents(), id, &Item::id);
  return found == container.contents().end() ? nullptr : *found;
}

}  // namespace

bool isTraded(const ThingType& type) {
  constexpr int kGoldCategory = 30;
  return type.record().market && type.record().market->category != kGoldCategory;
}

// An item without Wear passes. Running seconds or charges bar it, but a tier does not, so the
// upgraded 3276 of firstLocker() is not barred by its wear.
bool isTraded(const Item& item) {
  const Wear* wear = item.findState<Wear>();
  return isTraded(item.type()) && item.contents().empty() && item.text.empty() && !isImbued(item) &&
         !(wear && (wear->seconds || wear->charges));
}

void Depots::start() {
  Containers& containers = topic<Containers>();
  // The container is passed by reference, so the window opens on his own locker instead of the one
  // on the map.
  containers.opening.add([this](Player& player, Ref<Item>& container) {
    if (isLocker(*container)) container = locker(player);
  });
  // His locker lies on no square, so standing beside one on the map decides. Comparing the item
  // itself keeps him out of the lockers of others.
  containers.reaching.add([this](const Player& player, const Item& container) {
    const OwnLocker* own = player.findState<OwnLocker>();
    return own && own->item == &container && isAtLocker(player);
  });
  containers.describing.add([](const Item& container, event::ContainerOpen& window) {
    if (isLocker(container) || container.id() == kChest || container.isDepotBox())
      window.name.front() = static_cast<char>(std::toupper(window.name.front()));
  });
  offer("deliver",
        [this](const std::string& name, const KeptItem& item) { deliver(game().player(name).id(), {item}); });
  game().carriedChanged.add([this](Player& player) {
    if (isAtLocker(player)) keep(player);
  });
  game().describingPlayer.add(
      [this](Player& player, event::PlayerInfo& info) { info.stashAvailable = isAtLocker(player); });
  // Sent only when the stash comes into reach or goes out of it: a step between two squares that
  // both touch a locker sends nothing.
  game().moved.add([this](Creature& creature, const Position& from) {
    Player* player = creature.player();
    if (player && isBesideLocker(from) != isAtLocker(*player)) game().sendInfo(*player);
  });
}

// A locker that was built before may be furnished for another client. If there is none yet,
// locker() furnishes it later.
void Depots::login(Player& player) {
  if (const Ref<Item>& own = player.state<OwnLocker>().item) furnish(player, *own);
}

void Depots::requireLocker(const Player& player) const {
  if (!isAtLocker(player)) throw Refusal("You have to stand at a locker for that.");
}

// Searches nine squares of the same floor, his own among them. A square that does not exist is
// passed over.
bool Depots::isBesideLocker(const Position& at) const {
  for (int y = at.y - 1; y <= at.y + 1; ++y)
    for (int x = at.x - 1; x <= at.x + 1; ++x) {
      const Land::Square* square =
          game().land().square({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), at.z});
      if (square && std::ranges::any_of(*square, [](const Ref<Item>& item) { return isLocker(*item); })) return true;
    }
  return false;
}

const Ref<Item>& Depots::locker(Player& player) const {
  Ref<Item>& own = player.state<OwnLocker>().item;
  if (own) return own;
  const ThingTypes& types = game().land().types();
  Stored& stored = player.state<Stored>();
  const Ref<Item> restored = Item::restore(types, stored.locker ? *stored.locker : firstLocker());
  const Ref<Item> inbox = restored ? itemIn(*restored, Item::kInbox) : nullptr;
  // Thrown before arrived is emptied and before own is set, so a depot that cannot be restored
  // leaves the kept record as it was.
  if (!inbox || !itemIn(*restored, kChest)) throw Refusal("Your depot cannot be found.");
  for (const KeptItem& kept : std::exchange(stored.arrived, {}))
    if (const Ref<Item> item = Item::restore(types, kept)) inbox->add(item);
  own = restored;
  furnish(player, *own);
  // The arrivals have just left Stored::arrived, so they have to be kept as part of the locker at
  // once. own must be set by then, since keep() does nothing without it.
  keep(player);
  return own;
}

// Adds what is lacking and removes what the client does not know, so calling it again does no
// harm.
void Depots::furnish(Player& player, Item& locker) const {
  const Dialect& dialect = player.dialect();
  for (const auto& [id, isKnown] :
       {std::pair{kStash, dialect.version >= kStashSince}, {kMarket, dialect.has(Feature::GamePlayerMarket)}}) {
    const Ref<Item> standing = itemIn(locker, id);
    if (isKnown && !standing) locker.add(game().newItem(id));
    if (!isKnown && standing) locker.remove(*standing);
  }
}

void Depots::keep(Player& player) const {
  if (const Ref<Item>& own = player.state<OwnLocker>().item) player.state<Stored>().locker = own->kept();
}

Ref<Item> Depots::chest(Player& player) const { return itemIn(*locker(player), kChest); }
Ref<Item> Depots::inbox(Player& player) const { return itemIn(*locker(player), Item::kInbox); }
Depots::Stash& Depots::stash(Player& player) const { return player.state<Stored>().stash; }

void Depots::deliver(std::uint32_t characterId, const std::vector<KeptItem>& items) {
  if (Creature* playing = game().creature(characterId); playing && playing->player()) {
    const Ref<Item> box = inbox(*playing->player());
    for (const KeptItem& kept : items)
      if (const Ref<Item> item = Item::restore(game().land().types(), kept)) topic<Containers>().add(*box, item);
    // A delivery need not change what he carries, so the handler of carriedChanged cannot be
    // relied on here.
    keep(*playing->player());
  } else if (const Character* kept = game().characters().withId(characterId)) {
    // Works on a copy: all his states are restored, the items are appended and the whole is saved
    // again. An id that belongs to no character is passed over.
    Character absent = *kept;
    TopicStates states;
    states.restoreStates(absent.topics);
    std::ranges::copy(items, std::back_inserter(states.state<Stored>().arrived));
    absent.topics = states.keptStates();
    game().characters().save(absent);
  }
}

TOPIC(depots, Depots)

}  // namespace qn::practice
