/*
 * Empties marked containers into the open loot bags, one action per run. It sorts the open
 * containers into sources and bags, makes sure that a bag is open, then moves the first listed
 * item of a random source. Containers inside that source are opened once no listed item is left in
 * it.
 */
#include "mods/game_bot/panels/looter.h"

#include "engine/game/session.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/panels/item_moves.h"

namespace qn::game_bot {
namespace {

constexpr int kBetweenOpenings = 250;  // milliseconds

bool isLootBag(const Item* item, const LootList& list) {
  return item && item->has(ThingAttribute::Container) && std::ranges::count(list.containers, item->id()) > 0;
}

void openWornBag(ScriptSet& set, const LootList& list) {
  std::vector<const Item*> bags;
  // Goes through the worn slots up to Ammo; one matching bag is then opened at random.
  for (int slot = 1; slot <= static_cast<int>(InventorySlot::Ammo); ++slot)
    if (const Item* worn = character().inventoryItem(static_cast<InventorySlot>(slot)); isLootBag(worn, list))
      bags.push_back(worn);
  if (bags.empty()) return;
  openContainer(*randomOf(bags));
  set.delay(200);
}

/// Replaces a full bag by one inside it. The outermost stays open: it would only be opened again.
void replaceFullBag(const Container& full, const LootList& list) {
  std::vector<const Item*> bags;
  for (const Ref<Item>& item : full.items())
    if (isLootBag(item.get(), list)) bags.push_back(item.get());
  if (!bags.empty())
    openContainer(*randomOf(bags), &full);
  else if (full.hasParent())
    session().send(request::CloseContainer{static_cast<std::uint8_t>(full.number())});
}

/// The first one comes last, since it takes the window of the container in which they all lie.
void openNested(ScriptSet& set, Container& source, const std::vector<Ref<Item>>& bags) {
  // With three bags, the second opens after 1 ms, the third after 251 and the first after 501; the
  // macro rests for 651, so that it does not schedule them again meanwhile.
  int after = 1;
  for (std::size_t i = 1; i < bags.size(); ++i, after += kBetweenOpenings)
    set.schedule(after, [bag = bags[i]] { openContainer(*bag); });
  // The references keep bag and window alive until the timer fires, even if the container is
  // closed before.
  set.schedule(after, [bag = bags.front(), window = Ref(&source)] { openContainer(*bag, window.get()); });
  set.delay(after + 150);
}

}  // namespace

void lootOnce(ScriptSet& set, const LootList& list) {
  std::vector<Container*> sources, bags;
  for (Container* container : session().containers()) {
    // Tested before the mark, so that a loot bag is not itself emptied.
    if (isLootBag(container->containerItem(), list))
      bags.push_back(container);
    else if (container->field("autoLooting").isTrue() && !container->items().empty())
      sources.push_back(container);
  }
  if (bags.empty()) return openWornBag(set, list);
  if (sources.empty()) return;

  Container& source = *randomOf(sources);
  std::vector<Ref<Item>> nested;
  for (const Ref<Item>& item : source.items()) {
    // Comes before the item list, so a container is opened rather than moved, even if its id is
    // listed.
    if (item->has(ThingAttribute::Container)) {
      nested.push_back(item);
    } else if (std::ranges::count(list.items, item->id()) > 0) {
      const auto place = placeForLoot(*item, bags);
      // Without a place all bags are full, the first one included, so that is the one to replace.
      return place ? moveItem(*item, *place) : replaceFullBag(*bags.front(), list);
    }
  }
  if (!nested.empty()) openNested(set, source, nested);
}

}  // namespace qn::game_bot
