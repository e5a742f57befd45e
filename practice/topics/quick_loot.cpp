// Corpses are emptied into the bags that the player has chosen, as far as his list wants what lies in them.

#include "rules/quick_loot.h"

#include "engine/protocol/messages/loot.h"
#include "practice/topics/belongings.h"
#include "practice/topics/containers.h"
#include "practice/topics/walking.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

/// A state of bags: the categories for which somebody has chosen it.
struct LootBag {
  static constexpr const char* kKeptAs = "lootBag";
  // The player who chose the bag. While somebody else carries it, its categories do not count.
  std::uint32_t owner = 0;
  std::vector<std::uint8_t> loot, obtained;
};
DESCRIBE(LootBag, owner, loot, obtained)
using Purpose = std::vector<std::uint8_t> LootBag::*;

struct Fallback {
  static constexpr const char* kKeptAs = "lootFallback";
  bool isOn = true;
};
DESCRIBE(Fallback, isOn)

struct Looter {
  request::SendQuickLootList list;
  // The last report for his client, kept so that an equal one is not sent again; emptying it
  // forces the next.
  Value told;
};

/// The bags that he has chosen and still carries.
std::vector<Ref<Item>> chosenBags(const Player& player) {
  std::vector<Ref<Item>> bags;
  // Takes itself as an argument because a lambda cannot name itself, and goes down through bags
  // within bags, an outer one before its contents.
  const auto search = [&](const auto& self, const Ref<Item>& item) -> void {
    if (!item || !item->isContainer()) return;
    if (const LootBag* bag = item->findState<LootBag>(); bag && bag->owner == player.id()) bags.push_back(item);
    for (const Ref<Item>& inside : item->contents()) self(self, inside);
  };
  for (const Ref<Item>& worn : player.worn) search(search, worn);
  return bags;
}

// The first chosen bag marked for the category, or null. What chosenBags returns has a LootBag
// already, so reading the state here adds none.
Ref<Item> bagFor(const Player& player, Purpose purpose, std::uint8_t category) {
  for (const Ref<Item>& bag : chosenBags(player))
    if (std::ranges::count(bag->state<LootBag>().*purpose, category) > 0) return bag;
  return nullptr;
}

// Choices are stored as LootBag marks on the bags themselves, and looting reads them back through
// bagFor. The client hears of them through reportIfNew, at login, when what he carries changes and
// after a request.
class QuickLooting : public Topic {
  void start() override {
    hear(&QuickLooting::onList);
    hear(&QuickLooting::onContainer);
    hear(&QuickLooting::onLoot);
    game().carriedChanged.add([](Player& player) { reportIfNew(player); });
  }

  void login(Player& player) override {
    player.state<Looter>() = {};
    reportIfNew(player);
  }

  /// Never answered: a client answers each report with its list.
  void onList(Player& player, const request::SendQuickLootList& list) { player.state<Looter>().list = list; }

  // Containers

  static void reportIfNew(Player& player) {
    if (!player.dialect().has(Feature::GameThingQuickLoot)) return;
    // Gathers both purposes into one entry per category: a bag for looting category 3 and another
    // for obtaining it make one entry with two ids.
    std::map<std::uint8_t, event::LootContainer> chosen;
    for (const Ref<Item>& bag : chosenBags(player)) {
      for (std::uint8_t category : bag->state<LootBag>().loot) chosen[category].lootId = bag->id();
      for (std::uint8_t category : bag->state<LootBag>().obtained) chosen[category].obtainerId = bag->id();
    }
    event::QuickLootContainers report{player.state<Fallback>().isOn, {}};
    for (const auto& [category, bags] : chosen) report.containers.push_back({category, bags.obtainerId, bags.lootId});
    const Value now = toValue(report);
    // The new report is stored in any case, and sent if it differs from the one before.
    if (std::exchange(player.state<Looter>().told, now) != now) player.send(report);
  }

  void onContainer(Player& player, const request::SendLootContainer& request) {
    // His client shows a choice at once, so a refused one is taken back by a report.
    if (!player.attempt([&] { changeContainer(player, request); })) player.state<Looter>().told = {};
    reportIfNew(player);
  }

  void changeContainer(Player& player, const request::SendLootContainer& request) {
    using enum LootAction;
    const auto action = static_cast<LootAction>(request.action);
    const Purpose purpose = isForObtainer(action) ? &LootBag::obtained : &LootBag::loot;
    // Takes the category from his carried bags for this purpose alone; a mark for the other
    // purpose stays.
    const auto clear = [&] {
      for (const Ref<Item>& bag : chosenBags(player)) std::erase(bag->state<LootBag>().*purpose, request.category);
    };
    if (action == SetFallback) {
      player.state<Fallback>().isOn = request.fallback;
    } else if (action == ClearObtainer || action == ClearLoot) {
      clear();
    } else if (action == OpenObtainer || action == OpenLoot) {
      if (const Ref<Item> bag = bagFor(player, purpose, request.category)) topic<Containers>().open(player, bag);
    } else if (action == ChooseObtainer || action == ChooseLoot) {
      const Ref<Item> bag = topic<Belongings>().find(player, {request.pos, request.stackPos, request.itemId}).item;
      if (!bag->isContainer() || !player.carries(*bag))
        throw Refusal("You can only choose a container that you carry.");
      // Cleared first, so that one carried bag has the category and choosing the same bag twice
      // lists it once.
      clear();
      // Marks left by another owner are dropped, or they would become his together with the bag.
      if (bag->state<LootBag>().owner != player.id()) bag->state<LootBag>() = {player.id(), {}, {}};
      (bag->state<LootBag>().*purpose).push_back(request.category);
    }
  }

  // Looting

  void onLoot(Player& player, const request::QuickLoot& request) {
    // Unless a single corpse is named, those on his own square and the eight around it are looted
    // at once, without a walk.
    if (request.kind != kLootThisOne || !request.thing) return loot(player, corpsesAround(player.position()));
    // The corpse's place is copied into the callback, which does not depend on the request any
    // more and looks the corpse up when it runs.
    topic<Walking>().reachAnd(player, [this, &player, corpse = *request.thing] {
      loot(player, {topic<Belongings>().find(player, corpse).item});
    });
  }

  void loot(Player& player, const std::vector<Ref<Item>>& corpses) {
    std::vector<std::string> looted;
    const char* reason = "No loot.";
    for (const Ref<Item>& corpse : corpses) {
      if (player.carries(*corpse)) continue;
      if (topic<Containers>().withholding(player, *corpse)) {
        reason = "You are not the owner.";
        continue;
      }
      // A copy, because take moves items out of the corpse during the loop.
      for (const Ref<Item>& item : std::vector(corpse->contents())) {
        const std::string name = counted(item->count(), item->type().name());
        // A refused item is left off the list, and the loop goes on with the next.
        if (isWanted(player, *item) && player.attempt([&] { take(player, corpse, item); })) looted.push_back(name);
      }
    }
    player.tell(MessageMode::Status, looted.empty() ? reason : "You looted " + join(looted, ", ") + ".");
  }

  std::vector<Ref<Item>> corpsesAround(const Position& middle) {
    std::vector<Ref<Item>> corpses;
    for (int y = middle.y - 1; y <= middle.y + 1; ++y)
      for (int x = middle.x - 1; x <= middle.x + 1; ++x)
        if (const Land::Square* square = game().reach({std::uint16_t(x), std::uint16_t(y), middle.z}))
          std::ranges::copy_if(*square, std::back_inserter(corpses),
                               [](const Ref<Item>& item) { return item->has(ThingAttribute::LyingCorpse); });
    return corpses;
  }

  // With item 100 listed, an accept list takes just 100, and the other kind all but 100. An empty
  // accept list wants nothing, an empty list of the other kind everything.
  static bool isWanted(Player& player, const Item& item) {
    const request::SendQuickLootList& list = player.state<Looter>().list;
    return (std::ranges::count(list.itemIds, item.id()) > 0) == (list.kind == kAcceptList);
  }

  // Tries the bag for the item's category, then the one for unassigned loot, then, with the
  // fallback on, what he wears on his back. The whole stack goes to the first with room.
  void take(Player& player, const Ref<Item>& corpse, const Ref<Item>& item) {
    const Ref<Item> main = player.worn[static_cast<std::size_t>(InventorySlot::Back)];
    for (const Ref<Item>& bag :
         {bagFor(player, &LootBag::loot, lootCategoryOf(item->type())), bagFor(player, &LootBag::loot, kUnassignedLoot),
          player.state<Fallback>().isOn ? main : nullptr})
      if (const auto room = Belongings::roomFor(*item, bag))
        return topic<Belongings>().move(player, {.container = corpse, .item = item}, *room, item->count());
    // Caught by attempt in loot, so it ends this item and not the looting.
    throw Refusal("You have no loot container with room for this.");
  }
};

}  // namespace

TOPIC(quick_loot, QuickLooting)

}  // namespace qn::practice
