/*
 * Answers requests for the outfit window, changes of clothes and mounting, each judged by what the
 * character owns. The fixed tables are everybody's starting point and Clothes keeps what he was
 * given beyond them; outfitsOf and mountsOf merge the two into fresh lists, which offerFor joins
 * into one window. That window also decides what a client may put on, since onChange passes it to
 * check before anything is stored. The chosen mount is kept apart from the worn outfit, so that
 * onMount can switch riding off and on without forgetting it.
 */
#include "practice/topics/wardrobe.h"

#include "practice/shop_looks.h"

namespace qn::practice {
namespace {

// States of the entries in the offer. A look in the store is listed too, but check refuses to put
// it on.
constexpr std::uint8_t kOwned = 0, kInStore = 1;
constexpr std::uint8_t kLastColor = 132;

// Look type, name, addons as a bit mask (3 is both) and state. The addons are those that come
// without any gift; outfitsOf adds the given ones.
const std::vector<event::OutfitChoice> kOutfits = {
    {128, "Citizen", 3, kOwned},  {129, "Hunter", 3, kOwned},     {130, "Magician", 1, kOwned},
    {131, "Knight", 3, kOwned},   {132, "Nobleman", 0, kInStore}, {133, "Monk", 2, kOwned},
    {134, "Warrior", 1, kOwned},  {135, "Wanderer", 0, kOwned},   {136, "Citizeness", 3, kOwned},
    {137, "Huntress", 3, kOwned}, {138, "Sorceress", 3, kOwned},  {139, "Lady Knight", 2, kOwned},
    {140, "Lady", 0, kInStore},   {141, "Priestess", 1, kOwned},  {142, "Shieldmaiden", 0, kInStore},
    {143, "Worker", 0, kOwned},   {144, "Mage", 3, kOwned},       {145, "Barbarian", 0, kInStore},
    {146, "Nun", 0, kOwned},      {147, "Sage", 3, kOwned},       {148, "Merchant", 2, kOwned},
    {618, "Corsair", 3, kOwned},  {35, "Centipede", 0, kOwned},
};
const std::vector<event::MountChoice> kMounts = {
    {300, "Horse", kOwned},           {301, "War Hound", kOwned}, {302, "Black Panther", kOwned},
    {303, "White Wolf", kOwned},      {304, "Unicorn", kInStore}, {305, "Great Rat", kOwned},
    {306, "Scarlet Hound", kInStore}, {307, "Wyvern", kInStore},
};
const std::vector<event::FamiliarChoice> kFamiliars = {{620, "Ember"}, {621, "Pup"}, {622, "Sprite"}};
// Clients know the names of these from their own catalogue.
const std::vector<event::EffectChoice> kWings = {{2, {}}}, kAuras = {{4, {}}, {7, {}}, {8, {}}},
                                       kEffects = {{1, {}}, {3, {}}, {5, {}}, {6, {}}, {9, {}}, {10, {}}, {11, {}}};
const std::vector<event::ShaderChoice> kShaders = {{1, "Outfit - Rainbow"},
                                                   {2, "Outfit - Ghost"},
                                                   {3, "Outfit - Jelly"},
                                                   {4, "Outfit - Fragmented"},
                                                   {5, "Outfit - Outline"}};
constexpr const char* kPlainShader = "Outfit - Default";

/// What he has beyond what everybody starts with.
struct Clothes {
  static constexpr const char* kKeptAs = "wardrobe";
  // A key with no addons still counts: its presence alone makes the outfit his.
  std::map<std::uint16_t, std::uint8_t> outfits;  // with their addons
  std::vector<std::uint16_t> mounts;
  std::uint16_t chosenMount = 300;  // his outfit names it only while he rides
};
DESCRIBE(Clothes, outfits, mounts, chosenMount)

template <class Choice, class Key, class Wanted>
const Choice* among(const std::vector<Choice>& choices, Key Choice::*key, const Wanted& wanted) {
  // The result points into the vector passed in, so that vector must outlive it; ownsOutfit and
  // ownsMount keep theirs in a local for this reason.
  const auto found = std::ranges::find(choices, wanted, key);
  return found == choices.end() ? nullptr : &*found;
}

/// Throws a Refusal for the first part that is not his.
void check(const Outfit& wish, const event::OutfitWindow& offer) {
  const auto* outfit = among(offer.outfits, &event::OutfitChoice::lookType, wish.type);
  if (!outfit || outfit->state != kOwned) throw Refusal("You do not own this outfit.");
  // Any wished bit outside the owned ones refuses: with 1 owned and 3 wished, 3 & ~1 leaves 2.
  if (wish.addons & ~outfit->addons) throw Refusal("You do not own this addon.");
  // The largest of the four colours decides for all of them; 0 to 132 pass.
  if (std::max({wish.head, wish.body, wish.legs, wish.feet}) > kLastColor) throw Refusal("There is no such colour.");
  const auto* mount = among(offer.mounts, &event::MountChoice::lookType, *wish.mount);
  // Zero is no mount and passes. Store mounts are found in the list as well, hence the look at the
  // state.
  if (*wish.mount != 0 && (!mount || mount->state != kOwned)) throw Refusal("You do not own this mount.");
  // Familiars carry no state: to be listed is to be owned.
  if (*wish.familiar != 0 && !among(offer.familiars, &event::FamiliarChoice::lookType, *wish.familiar))
    throw Refusal("You do not own this familiar.");
  const auto lacks = [](const auto& choices, std::uint16_t id) {
    // Wings, auras and effects share one entry type, so one test serves all three; 0 means none.
    return id != 0 && !among(choices, &event::EffectChoice::effectId, id);
  };
  if (lacks(offer.wings, *wish.wings) || lacks(offer.auras, *wish.auras) || lacks(offer.effects, *wish.effects))
    throw Refusal("You do not own this effect.");
  // Shaders are matched by name, not by id. An empty name means none, and onChange has already
  // turned the plain shader into that.
  if (!wish.shader->empty() && !among(offer.shaders, &event::ShaderChoice::name, *wish.shader))
    throw Refusal("You do not own this shader.");
}

}  // namespace

void Wardrobe::start() {
  hear(&Wardrobe::onRequest);
  hear(&Wardrobe::onChange);
  hear(&Wardrobe::onMount);
  offer("giveOutfit", [this](const std::string& name, std::uint16_t lookType, std::uint8_t addons) {
    giveOutfit(game().player(name), lookType, addons);
  });
  offer("giveMount",
        [this](const std::string& name, std::uint16_t lookType) { giveMount(game().player(name), lookType); });
}

std::vector<event::OutfitChoice> Wardrobe::outfitsOf(Player& player) const {
  const auto& given = player.state<Clothes>().outfits;
  // A copy, as the table is shared by all players and the loop below writes his own addons and
  // states into it.
  std::vector<event::OutfitChoice> outfits = kOutfits;
  for (event::OutfitChoice& outfit : outfits)
    if (const auto found = given.find(outfit.lookType); found != given.end()) {
      // Adds to the table's bits: the Magician has 1, and a gift of 2 makes it 3.
      outfit.addons |= found->second;
      outfit.state = kOwned;
    }
  // Given looks that the shop sells are appended here. One that is in neither the table nor the
  // shop's set stays in Clothes but appears in no list, so ownsOutfit says no to it.
  for (const auto& [lookType, addons] : given)
    if (const auto name = nameOf(lookType); name && kShopOutfits.holds(lookType))
      outfits.push_back({lookType, *name, addons, kOwned});
  return outfits;
}

std::vector<event::MountChoice> Wardrobe::mountsOf(Player& player) const {
  std::vector<event::MountChoice> mounts = kMounts;
  for (event::MountChoice& mount : mounts)
    if (std::ranges::count(player.state<Clothes>().mounts, mount.lookType) > 0) mount.state = kOwned;
  for (const std::uint16_t lookType : player.state<Clothes>().mounts)
    if (const auto name = nameOf(lookType); name && kShopMounts.holds(lookType))
      mounts.push_back({lookType, *name, kOwned});
  return mounts;
}

std::optional<std::string> Wardrobe::nameOf(std::uint16_t lookType) const {
  const ThingType* look = game().land().types().thingType(lookType, ThingCategory::Creature);
  return look ? std::optional(look->name()) : std::nullopt;
}

bool Wardrobe::ownsOutfit(Player& player, std::uint16_t lookType, std::uint8_t addons) const {
  const auto outfits = outfitsOf(player);
  const auto* outfit = among(outfits, &event::OutfitChoice::lookType, lookType);
  // All the asked bits must be there; with 0 asked, owning the outfit is enough.
  return outfit && outfit->state == kOwned && (outfit->addons & addons) == addons;
}

bool Wardrobe::ownsMount(Player& player, std::uint16_t lookType) const {
  const auto mounts = mountsOf(player);
  const auto* mount = among(mounts, &event::MountChoice::lookType, lookType);
  return mount && mount->state == kOwned;
}

void Wardrobe::giveOutfit(Player& player, std::uint16_t lookType, std::uint8_t addons) {
  // A first gift creates the entry with 0 and then sets the bits. Only the two lowest bits are
  // kept, so other values cannot get into the mask.
  player.state<Clothes>().outfits[lookType] |= addons & 3;
}

bool Wardrobe::giveMount(Player& player, std::uint16_t lookType) {
  // The name is required because mountsOf leaves out shop mounts that have none.
  if (!(kTownMounts.holds(lookType) || kShopMounts.holds(lookType)) || !nameOf(lookType)) return false;
  auto& mounts = player.state<Clothes>().mounts;
  // Kept without duplicates, since mountsOf would list a shop mount once for each entry. A mount
  // that he already has still returns true.
  if (std::ranges::count(mounts, lookType) == 0) mounts.push_back(lookType);
  return true;
}

event::OutfitWindow Wardrobe::offerFor(Player& player) const {
  return {
      outfitsOf(player), player.state<Clothes>().chosenMount, mountsOf(player), kFamiliars, kWings, kAuras, kEffects,
      kShaders};
}

void Wardrobe::onRequest(Player& player, const request::RequestOutfit&) {
  event::OutfitWindow offer = offerFor(player);
  const Dialect& dialect = player.dialect();
  // Parts that the client's dialect lacks are emptied in this copy only; onChange judges by the
  // full offer.
  if (!dialect.has(Feature::GamePlayerMounts)) offer.mounts = {};
  if (!dialect.has(Feature::GamePlayerFamiliars)) offer.familiars = {};
  if (!dialect.has(Feature::GameWingsAurasEffectsShader)) {
    offer.wings = offer.auras = offer.effects = {};
    offer.shaders = {};
  }
  player.send(offer);
}

void Wardrobe::onChange(Player& player, const request::ChangeOutfit& change) {
  // A reference to what he wears now, so it must be read before setOutfit at the end; the wish is
  // a separate copy.
  const Outfit& worn = player.data.outfit;
  const Dialect& dialect = player.dialect();
  Outfit wish = change.outfit;
  // Dropped whatever the client sent, because check does not look at it.
  wish.auxType = 0;
  if (*wish.shader == kPlainShader) wish.shader.value.clear();
  // What his client cannot name stays as it is.
  if (!dialect.has(Feature::GamePlayerMounts)) wish.mount = worn.mount;
  if (!dialect.has(Feature::GamePlayerFamiliars)) wish.familiar = worn.familiar;
  if (!dialect.has(Feature::GameWingsAurasEffectsShader))
    wish.wings = worn.wings, wish.auras = worn.auras, wish.effects = worn.effects, wish.shader = worn.shader;
  // Throws before anything is stored, so a refused wish leaves both the outfit and the chosen
  // mount as they were.
  check(wish, offerFor(player));

  // Remembered even when he is on foot. On foot, picking 303 stores it here while the line below
  // sets the outfit's mount to 0, so he does not start to ride; onMount later puts 303 on. A wish
  // without a mount keeps the earlier choice.
  if (*wish.mount != 0) player.state<Clothes>().chosenMount = *wish.mount;
  if (*worn.mount == 0) wish.mount.value = 0;
  game().setOutfit(player, wish);
}

void Wardrobe::onMount(Player& player, const request::SetMounted& mounted) {
  Outfit outfit = player.data.outfit;
  // Nothing to do when he already rides, or walks, as asked.
  if (mounted.on == (*outfit.mount != 0)) return;
  // The choice is either the default 300, which the table lists as owned, or one that has passed
  // check in onChange.
  outfit.mount.value = mounted.on ? player.state<Clothes>().chosenMount : 0;
  game().setOutfit(player, outfit);
}

TOPIC(wardrobe, Wardrobe)

}  // namespace qn::practice
