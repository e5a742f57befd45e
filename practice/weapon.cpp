/*
 * Works out what a player strikes, shoots and defends himself with from the items that he wears.
 * Nothing is remembered: each call reads the worn slots afresh, so a change of equipment counts at
 * once. An empty slot is read as a default Equipment, which spares most callers a null check.
 * weaponOf() asks ammunitionOf() before it lets a bow count, and lacksAmmunition() builds on its
 * answer.
 */
#include "practice/weapon.h"

namespace qn::practice {
namespace {

// The values are compared with the weaponType of item records, so their order matters. 6 has no
// name here and gives no weapon.
enum WeaponType { kFist, kClub, kAxe, kSword, kWand, kShield, kBow = 7, kThrown, kCrossbow };  // see Equipment

constexpr int kAmmunitionsAttack = 25, kWandsAttack = 18;
constexpr std::uint16_t kSpear = 1, kBolt = 2, kArrow = 3, kEnergy = 5;  // missiles

const Item* wornAt(const Player& player, InventorySlot slot) {
  return player.worn[static_cast<std::size_t>(slot)].get();
}

Equipment equipmentOf(const Item* item) {
  return item ? item->type().record().equipment.value_or(Equipment()) : Equipment();
}

// The item is touched only once its slot is Ammo. A default Equipment must therefore not name that
// slot, or an empty one would be dereferenced.
bool isAmmunition(const Item* item) {
  return equipmentOf(item).clothSlot == static_cast<int>(InventorySlot::Ammo) && item->isStackable();
}

}  // namespace

bool isWeapon(const Equipment& equipment) {
  // Any type above 0 passes, a shield's too. Without a type, it takes an attack and no slot to
  // wear it in.
  return equipment.weaponType > 0 || (equipment.clothSlot == 0 && equipment.attack > 0);
}

Place ammunitionOf(const Player& player) {
  if (const Ref<Item>& quiver = player.worn[static_cast<std::size_t>(InventorySlot::Right)])
    for (const Ref<Item>& item : quiver->contents())
      if (isAmmunition(item.get())) return {.container = quiver, .item = item};
  const Ref<Item>& worn = player.worn[static_cast<std::size_t>(InventorySlot::Ammo)];
  return isAmmunition(worn.get()) ? Place{.slot = InventorySlot::Ammo, .item = worn} : Place{};
}

// The left hand is asked first. A break leaves only the switch, so an empty hand, a shield or a
// bow without ammunition passes the question on to the other hand, and then to bare fists.
Weapon weaponOf(const Player& player) {
  for (InventorySlot hand : {InventorySlot::Left, InventorySlot::Right}) {
    const Equipment held = equipmentOf(wornAt(player, hand));
    switch (held.weaponType) {
      case kFist:
        if (!isWeapon(held)) break;
        return {Skill::Fist, held.attack};
      case kClub:
        return {Skill::Club, held.attack};
      case kAxe:
        return {Skill::Axe, held.attack};
      case kSword:
        return {Skill::Sword, held.attack};
      case kWand:
        // Stronger with the level that it demands: a wand for level 20 attacks with 38.
        return {std::nullopt, kWandsAttack + held.minimumLevel, 3, CombatElement::Energy, kEnergy};
      case kThrown:
        return {.skill = Skill::Distance, .attack = held.attack, .reach = 4, .missile = kSpear};
      case kBow:
      case kCrossbow:
        if (!ammunitionOf(player).item) break;
        // The bow adds to a fixed attack for any ammunition: one with 4 gives 29.
        return {.skill = Skill::Distance,
                .attack = kAmmunitionsAttack + held.attack,
                .reach = 6,
                .missile = held.weaponType == kBow ? kArrow : kBolt,
                .usesAmmunition = true};
    }
  }
  return {};
}

bool lacksAmmunition(const Player& player) {
  const auto shoots = [&](InventorySlot hand) {
    const int type = equipmentOf(wornAt(player, hand)).weaponType;
    return type == kBow || type == kCrossbow;
  };
  return (shoots(InventorySlot::Left) || shoots(InventorySlot::Right)) && !weaponOf(player).usesAmmunition;
}

int shieldOf(const Player& player) {
  for (InventorySlot hand : {InventorySlot::Right, InventorySlot::Left})
    if (const Equipment held = equipmentOf(wornAt(player, hand)); held.weaponType == kShield) return held.defense;
  return 0;
}

int armorOf(const Player& player) {
  int armor = 0;
  // Armour counts only in the slot that it is made for: a helmet held in a hand protects nobody.
  for (std::size_t slot = 0; slot < player.worn.size(); ++slot)
    if (const Equipment worn = equipmentOf(player.worn[slot].get()); worn.clothSlot == slot) armor += worn.armor;
  return armor;
}

}  // namespace qn::practice
