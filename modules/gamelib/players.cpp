/*
 * Answers questions about vocations, party shields and carried items, and offers many of them to
 * scripts as methods of Creature. Vocations are reduced to their unpromoted form by arithmetic on
 * the number, and the wheel, the codes and the script tests build on that. Item and VIP queries
 * read the session at the moment of the call and cache nothing; mounting and closing containers
 * only send requests.
 */
#include "modules/gamelib/players.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/outfits.h"
#include "engine/script/script_host.h"

namespace qn {
namespace {

struct VocationName {
  Vocation vocation;
  const char* name;
};
// Serves both as the names and as the list of known numbers: a vocation without a row is shown as
// Unknown Vocation, and counts as None when a script passes its number.
constexpr VocationName kVocations[] = {
    {Vocation::None, N_("No Vocation")},
    {Vocation::Knight, N_("Knight")},
    {Vocation::Paladin, N_("Paladin")},
    {Vocation::Sorcerer, N_("Sorcerer")},
    {Vocation::Druid, N_("Druid")},
    {Vocation::Monk, N_("Monk")},
    {Vocation::EliteKnight, N_("Elite Knight")},
    {Vocation::RoyalPaladin, N_("Royal Paladin")},
    {Vocation::MasterSorcerer, N_("Master Sorcerer")},
    {Vocation::ElderDruid, N_("Elder Druid")},
    {Vocation::ExaltedMonk, N_("Exalted Monk")},
};
constexpr int kPromoted = 10;  // added to the number

template <class F>
void operation(Class& c, const char* name, F function) {
  c.setField(name, toCallable(std::move(function)));
}

/// None for what is no vocation's number.
Vocation asVocation(std::optional<double> number) {
  // An empty optional equals no number, and neither does a fraction such as 1.5, so both end as
  // None.
  for (const VocationName& known : kVocations)
    if (number == static_cast<int>(known.vocation)) return known.vocation;
  return Vocation::None;
}

void publishVocations(ScriptHost& host) {
  std::map<int, std::string> names;
  for (const auto& [vocation, name] : kVocations) names[static_cast<int>(vocation)] = name;
  host.setGlobal("vocationNamesByClientId", toValue(names));
  host.publish("translateWheelVocation", [](Value id) { return wheelVocation(asVocation(toNumber(id.asText()))); });
  host.publish("getVocationSt", [](Value id) { return vocationCode(asVocation(id.number())); });
  host.publish("getVocationId", [](std::string name) { return vocationNamedIn(name); });
}

}  // namespace

Vocation baseVocation(Vocation vocation) {
  const int number = static_cast<int>(vocation);
  // 11 becomes 1, while 10 and below stay as they are. The result is not checked against the known
  // vocations, so 27 would give 17.
  return number > kPromoted ? static_cast<Vocation>(number - kPromoted) : vocation;
}

std::string vocationName(Vocation vocation) {
  const auto* found = std::ranges::find(kVocations, vocation, &VocationName::vocation);
  return found == std::end(kVocations) ? N_("Unknown Vocation") : found->name;
}

Vocation vocationNamedIn(std::string_view text) {
  using enum Vocation;
  // The order in this table decides, not the order in the text: "Paladin and Knight" gives
  // EliteKnight. The word mag catches mage as well as magician, and a match is a promoted vocation
  // even for the plain word.
  constexpr VocationName kWords[] = {{EliteKnight, "knight"}, {RoyalPaladin, "paladin"}, {MasterSorcerer, "sorcerer"},
                                     {MasterSorcerer, "mag"}, {ElderDruid, "druid"},     {ExaltedMonk, "monk"}};
  const std::string lower = toLower(text);
  for (const auto& [vocation, word] : kWords)
    if (lower.find(word) != lower.npos) return vocation;
  return None;
}

Vocation wheelVocation(Vocation vocation) {
  const Vocation base = baseVocation(vocation);
  return base <= Vocation::Monk ? base : Vocation::None;
}

std::string vocationCode(Vocation vocation) {
  constexpr const char* kCodes[] = {"N", "K0", "P0", "S0", "D0", "M0"};
  // wheelVocation turns what is still above Monk into None, which keeps the index within the six
  // codes; they must stand in the order of the vocations' numbers. ExaltedMonk is reduced to Monk
  // and gives M0.
  return kCodes[static_cast<int>(wheelVocation(vocation))];
}

bool isInParty(const Creature& player) {
  // The range tests on shields compare by number, so they depend on the order in which Shield
  // lists its values.
  return player.shield() >= Shield::Blue && player.shield() <= Shield::YellowNoSharedExp;
}

bool isPartyLeader(const Creature& player) {
  using enum Shield;
  const Shield shield = player.shield();
  return shield == WhiteYellow || shield == Yellow || shield == YellowSharedExp || shield == YellowNoSharedExpBlink ||
         shield == YellowNoSharedExp;
}

bool isPartyMember(const Creature& player) {
  const Shield shield = player.shield();
  return shield != Shield::None && shield != Shield::WhiteBlue && shield <= Shield::YellowNoSharedExp;
}

bool isPartySharedExperienceActive(const Creature& player) {
  return player.shield() >= Shield::BlueSharedExp && player.shield() <= Shield::YellowNoSharedExp;
}

bool hasVip(std::string_view name) {
  return std::ranges::any_of(session().vips(), [&](const auto& vip) { return vip.second.name == name; });
}

void setMounted(bool on) { session().send(request::SetMounted{on}); }

// The pointers are borrowed from the session and must not be kept past a change to the items. Worn
// items come first, then those in the session's containers; an item that is itself a container is
// not searched unless the session lists it too.
std::vector<Item*> carriedItems(std::uint16_t itemId, int subType) {
  std::vector<Item*> found;
  const auto add = [&](Item* item) {
    if (item && item->isKind(itemId, subType)) found.push_back(item);
  };
  if (const LocalPlayer* player = session().localPlayer())
    for (int slot = 1; slot <= static_cast<int>(InventorySlot::Ammo); ++slot)
      add(player->inventoryItem(static_cast<InventorySlot>(slot)));
  for (const Container* container : session().containers())
    for (const auto& item : container->items()) add(&*item);
  return found;
}

int carriedCount(std::uint16_t itemId) {
  int count = 0;
  for (const Item* item : carriedItems(itemId)) count += item->count();
  return count;
}

bool closeContainersOf(std::uint16_t itemId, std::optional<int> tier) {
  // The numbers are gathered first, so that no request goes out while the session's containers are
  // being walked.
  std::vector<std::uint8_t> numbers;
  for (const Container* container : session().containers()) {
    const Item* item = container->containerItem();
    // Without a tier all containers of this kind match; a tier of 0 matches only those of tier 0.
    if (item && item->id() == itemId && (!tier || item->tier() == *tier))
      numbers.push_back(static_cast<std::uint8_t>(container->number()));
  }
  for (std::uint8_t number : numbers) session().send(request::CloseContainer{number});
  return !numbers.empty();
}

void publishPlayerQueries() {
  publishVocations(ScriptHost::the());
  Class& creature = Creature::type();
  const auto vocation = [&](const char* name, auto wanted) {
    // The wanted vocation is copied into the function, which outlives this call. Comparing the
    // reduced vocation makes isKnight true for an EliteKnight too.
    operation(creature, name, [wanted](Creature& c) { return baseVocation(c.vocation()) == wanted; });
  };
  vocation("isKnight", Vocation::Knight);
  vocation("isPaladin", Vocation::Paladin);
  vocation("isSorcerer", Vocation::Sorcerer);
  vocation("isDruid", Vocation::Druid);
  vocation("isMonk", Vocation::Monk);
  operation(creature, "getVocationNameByClientId", [](Creature& c) { return vocationName(c.vocation()); });
  operation(creature, "isPartyLeader", [](Creature& c) { return isPartyLeader(c); });
  operation(creature, "isPartyMember", [](Creature& c) { return isPartyMember(c); });
  operation(creature, "isPartySharedExperienceActive", [](Creature& c) { return isPartySharedExperienceActive(c); });
  operation(creature, "isMounted", [](Creature& c) { return isMounted(c); });

  // These are about the character, whichever player is asked.
  operation(creature, "hasVip", [](Creature&, std::string name) { return hasVip(name); });
  operation(creature, "mount", [](Creature&) { setMounted(true); });
  operation(creature, "dismount", [](Creature&) { setMounted(false); });
  operation(creature, "toggleMount", [](Creature& p) { setMounted(!isMounted(p)); });
  operation(creature, "getItem", [](Creature&, std::uint16_t id, std::optional<int> subType) {
    return session().findPlayerItem(id, subType.value_or(-1));
  });
  operation(creature, "getItems", [](Creature&, std::uint16_t id, std::optional<int> subType) {
    const std::vector<Item*> items = carriedItems(id, subType.value_or(-1));
    // The container is noted in a field as it is now; an item moved later keeps the old value
    // there until the field is set again.
    for (Item* item : items) item->setField("container", toValue(item->container()));
    return items;
  });
  operation(creature, "getItemsCount", [](Creature&, std::uint16_t id) { return carriedCount(id); });
}

}  // namespace qn
