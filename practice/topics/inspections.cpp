// Items, offers and creatures in detail.

#include <fmt/format.h>

#include "engine/protocol/messages/inspection.h"
#include "practice/topics/browsing.h"
#include "practice/topics/containers.h"
#include "practice/topics/imbuements.h"
#include "practice/weapon.h"

namespace qn::practice {
namespace {

using Descriptions = std::vector<event::Description>;

constexpr const char* kVocationNames[] = {"None", "Knight", "Paladin", "Sorcerer", "Druid", "Monk"};
// A promoted knight has 11, and 11 % 10 finds his name at 1.
constexpr int kPromotion = 10;  // is added to a vocation's number

// Bit 0 stands for vocation 1, as "None" has no bit. Bits 5, binary 101, give "Knight, Sorcerer";
// 0 gives an empty text.
std::string vocationsOf(std::uint16_t bits) {
  std::string names;
  for (std::size_t vocation = 1; vocation < std::size(kVocationNames); ++vocation)
    if (bits >> (vocation - 1) & 1) names += (names.empty() ? "" : ", ") + std::string(kVocationNames[vocation]);
  return names;
}

Descriptions descriptionsOf(const Item& item) {
  Descriptions rows;
  // Leaves out rows that would say nothing, so callers can add each value without testing it
  // first.
  const auto add = [&](const char* key, const std::string& value) {
    if (!value.empty() && value != "0") rows.push_back({key, value});
  };
  const ThingType& type = item.type();
  const Equipment& equipment = type.equipment();
  add("Description", type.description());
  add("Attack", std::to_string(equipment.attack));
  add("Defence", std::to_string(equipment.defense));
  add("Armor", std::to_string(equipment.armor));
  if (isWeapon(equipment)) add("Hands", item.has(ThingAttribute::TwoHanded) ? "two" : "one");
  add("Required Level", std::to_string(type.marketData().requiredLevel));
  add("Professions", vocationsOf(type.marketData().restrictVocation));
  add("Capacity", std::to_string(type.record().capacity));
  // Counts all slots, also the free ones, whose picture is 0.
  add("Imbuement Slots", std::to_string(imbuementPictures(item).size()));
  // The weight is kept in hundredths: 1234 becomes "12.34 oz". A weight of zero still gets its
  // row, since "0.00 oz" is not "0".
  add("Weight", fmt::format("{:.2f} oz", item.weight() / 100.0));
  add("Tradeable", item.has(ThingAttribute::Market) ? "yes" : "no");
  return rows;
}

class Inspections : public Topic {
  void start() override {
    hear(&Inspections::onType);
    hear(&Inspections::onObject);
    hear(&Inspections::onCreature);
  }

  void onType(Player& player, const request::InspectObject& inspect) {
    // The id comes from the client, so it is looked up before an item is made from it; an unknown
    // one gets no answer. The new item exists only for this description.
    if (game().land().types().thingType(inspect.itemId)) answer(player, inspect.kind, *game().newItem(inspect.itemId));
  }

  void onObject(Player& player, const request::InspectNormalObject& inspect) {
    const Ref<Item> item = itemAt(player, inspect.pos);
    if (!item) throw Refusal("That is not possible.");
    answer(player, InspectionType::NormalObject, *item);
  }

  /// The topmost one of a square.
  Ref<Item> itemAt(Player& player, const Position& at) const {
    if (at.isOnMap()) {
      // A square out of the player's sight is treated like an empty one, so nothing can be
      // inspected from afar.
      const Land::Square* square = sees(player.position(), at) ? game().land().square(at) : nullptr;
      // The number of things that lie below the creatures, so the topmost of them is at top - 1.
      // With 0 there is nothing to take.
      const std::size_t top = square ? Land::belowCreatures(*square) : 0;
      return top > 0 ? (*square)[top - 1] : nullptr;
    }
    // Browsed places are asked first, before the position is read as a container or a worn slot.
    if (const auto browsed = topic<Browsing>().placeOf(player, at)) return browsed->item;
    if (at.isInContainer()) return topic<Containers>().placeAt(player, at).item;
    // Here y is the number of the worn slot. It comes from the client and must be checked against
    // the array; an empty slot gives none, which the caller refuses.
    return at.y < Player::kSlots ? player.worn[at.y] : nullptr;
  }

  void answer(Player& player, InspectionType kind, const Item& item) const {
    player.send(event::ItemDetail{kind, game().describe(item), item.type().name(), descriptionsOf(item),
                                  imbuementPictures(item)});
  }

  void onCreature(Player& player, const request::InspectCharacter& inspect) {
    // One who has left the game and one out of sight are refused alike.
    Creature* creature = game().creature(inspect.creature);
    if (!creature || !sees(player.position(), creature->position())) throw Refusal("You cannot see that from here.");
    // Clients show no answer of the request's own kind.
    event::CharacterInspection answer{InspectionType::Cyclopedia, creature->name()};
    answer.outfit = creature->data.outfit;
    // Players also show level, vocation and worn gear. Citizens and monsters have only what
    // follows below.
    if (const Player* other = creature->player()) {
      answer.creatureId = other->id();
      answer.descriptions = {{"Level", std::to_string(other->level())},
                             {"Vocation", kVocationNames[static_cast<int>(other->vocation()) % kPromotion]}};
      // Runs through Ammo itself; empty slots are skipped, so each entry names its slot.
      for (auto slot = static_cast<std::size_t>(InventorySlot::Head);
           slot <= static_cast<std::size_t>(InventorySlot::Ammo); ++slot)
        if (const Ref<Item>& item = other->worn[slot])
          answer.inventory.push_back({game().describe(*item), item->type().name(), static_cast<InventorySlot>(slot),
                                      descriptionsOf(*item), imbuementPictures(*item)});
    }
    // Added after the block above, which assigns the whole list and would wipe earlier rows.
    answer.descriptions.push_back({"Hit Points", fmt::format("{} of {}", creature->health(), creature->maxHealth())});
    answer.descriptions.push_back({"Speed", std::to_string(creature->data.speed)});
    player.send(answer);
  }
};

}  // namespace

TOPIC(inspections, Inspections)

}  // namespace qn::practice
