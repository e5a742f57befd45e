// At a shrine a player imbues what he carries, or a blank scroll, and clears imbuements. An imbued scroll gives its
// imbuement to an item anywhere.

#include "engine/protocol/messages/imbuing.h"
#include "practice/topics/belongings.h"
#include "practice/topics/imbuements.h"
#include "practice/topics/money.h"
#include "practice/topics/workshop.h"
#include "rules/imbuement_icons.h"
#include "rules/imbuement_sources.h"

#include <fmt/format.h>

namespace qn::practice {
namespace {

// Runs imbuing from the choice of an item or a blank scroll to the paid result. Using a shrine
// stores a Visit in the player's state, the select requests fill it in, and onApply and onClear
// work on what it holds; without a shrine in it, answer() refuses them. Offers are rebuilt from
// kKinds and kGrades for each request, so prices and sources come from these tables and not from
// the client. The result is kept as Imbued state on the item, or as the imbuement's name in a
// scroll's text, which useScroll matches later without a shrine.
constexpr std::uint16_t kShrines[] = {25060, 25061, 25182, 25183}, kBlankScroll = 51442, kImbuedScroll = 51443;
// Twenty hours in seconds, 72000, given to a new imbuement whatever its grade. The clearing cost
// is shown in the offer and charged by onClear, so both must use this constant.
constexpr std::uint32_t kDuration = 20 * 3600, kClearCost = 1500;

enum Answer : std::uint8_t { kSuccess, kError, kRollFailed };
// Single bits, so that a kind can suit several sorts of gear. kAnyGear is their sum, 1 + 2 + 4 +
// 8, and has to grow with a new bit.
enum Gear { kWeapon = 1, kHelmet = 2, kArmour = 4, kBoots = 8, kAnyGear = 15 };

// The effect is a format pattern that takes one number, the step times the grade counted from one:
// a step of 5 gives 5, 10 and 15. The gear is a mask of Gear bits.
struct Kind {
  const char *name, *effect;
  int gear, step;  // each grade adds a step
};
/// In the order of their pictures.
constexpr Kind kKinds[] = {
    {"Bloodthirst", "Gives back {}% of the damage dealt as health.", kWeapon | kArmour, 5},
    {"Siphon", "Gives back {}% of the damage dealt as mana.", kWeapon | kHelmet, 2},
    {"Keen Edge", "Critical hits deal {}% more damage.", kWeapon, 15},
    {"Embers", "Turns {}% of the damage into fire.", kWeapon, 15},
    {"Blight", "Turns {}% of the damage into earth.", kWeapon, 15},
    {"Sparks", "Turns {}% of the damage into energy.", kWeapon, 15},
    {"Fire Ward", "Takes {}% off fire damage.", kArmour, 4},
    {"Earth Ward", "Takes {}% off earth damage.", kArmour, 4},
    {"Ice Ward", "Takes {}% off ice damage.", kArmour, 4},
    {"Energy Ward", "Takes {}% off energy damage.", kArmour, 4},
    {"Death Ward", "Takes {}% off death damage.", kArmour, 4},
    {"Holy Ward", "Takes {}% off holy damage.", kArmour, 4},
    {"Light Step", "Raises speed by {}.", kBoots, 10},
    {"Axe Lore", "Raises axe fighting by {}.", kWeapon | kHelmet, 1},
    {"Sword Lore", "Raises sword fighting by {}.", kWeapon | kHelmet, 1},
    {"Club Lore", "Raises club fighting by {}.", kWeapon | kHelmet, 1},
    {"Bulwark", "Raises shielding by {}.", kHelmet | kArmour, 1},
    {"Insight", "Raises the magic level by {}.", kWeapon | kHelmet, 1},
    {"Free Stride", "Shakes off paralysis with a chance of {}%.", kBoots, 15},
    {"Radiance", "Turns {}% of the damage into holy damage.", kWeapon, 15},
    {"Fist Lore", "Raises fist fighting by {}.", kHelmet, 1},
    {"Vigour", "Raises health by {}%.", kArmour, 2},
    {"Deep Pockets", "Raises capacity by {}%.", kBoots | kArmour, 5},
    {"Fortune", "Finds {}% more gold.", kHelmet | kBoots, 3},
};

/// Each needs the sources of those before it, and one more.
struct Grade {
  const char* name;
  std::uint32_t cost, protectionCost;
  std::uint8_t successRate;
  // Pieces of the one source that this grade adds. A Powerful imbuement thus takes 4 of its first
  // source, 3 of its second and 2 of its third.
  std::uint16_t pieces;
};
// The position is the grade's index, and the number of rows enters the ids and kindOfIcon. Another
// row would shift the id of every kind after the first.
constexpr Grade kGrades[] = {
    {"Basic", 500, 1000, 90, 4}, {"Intricate", 3000, 3000, 70, 3}, {"Powerful", 10'000, 5000, 50, 2}};

// Anything not worn on body, head or feet or held in the right slot counts as a weapon, so a new
// sort of gear needs its own case before that last choice.
int gearOf(const Item& item) {
  const auto slot = static_cast<InventorySlot>(item.type().equipment().clothSlot);
  if (slot == InventorySlot::Body || slot == InventorySlot::Right) return kArmour;
  return slot == InventorySlot::Head ? kHelmet : slot == InventorySlot::Feet ? kBoots : kWeapon;
}

// Three neighbouring icons belong to a kind: 4, 5 and 6 all give 1. The icon must not be 0, which
// marks a free slot and would wrap around in the unsigned subtraction.
std::size_t kindOfIcon(std::uint16_t icon) { return (icon - 1u) / std::size(kGrades); }

/// A player at a shrine. He works on an item, on scrolls, or has not chosen yet.
struct Visit {
  // Empty while the player is at no shrine; answer() and the moved handler both go by this.
  std::optional<Position> shrine;
  // Item and scroll exclude each other, because a choice assigns the whole Visit anew instead of
  // changing one field.
  Ref<Item> item;
  bool hasScroll = false;
};

class Shrine : public Topic {
  void start() override {
    hear(&Shrine::onSelectItem);
    hear(&Shrine::onSelectScroll);
    hear(&Shrine::onApply);
    hear(&Shrine::onClear);
    hear(&Shrine::onClose);
    game().usingItem.add([](Player& player, const Place& place) {
      if (!isShrine(place)) return false;
      // Older clients have to name the item by using it with the shrine, which the next handler
      // serves.
      if (player.dialect().version < kSureImbuingSince) throw Refusal("Use the imbuing altar with an item.");
      player.state<Visit>() = {place.square};
      player.send(event::OpenImbuingWindow{});
      return true;
    });
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      if (!isShrine(place) || !target.place.item) return false;
      // Checked before the Visit is replaced, so a refused item leaves the former choice in place.
      checkImbuable(player, *target.place.item);
      player.state<Visit>() = {place.square, target.place.item};
      sendOffer(player);
      return true;
    });
    // An imbued scroll needs no shrine, so this handler looks at the scroll alone and leaves the
    // Visit untouched.
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      if (place.item->id() != kImbuedScroll || !target.place.item) return false;
      useScroll(player, place, *target.place.item);
      return true;
    });
    game().moved.add([](Creature& creature, const Position&) {
      // Looks the state up without creating it, since this runs for every creature that moves.
      // Only players are given a Visit, so player() can be followed once one is found.
      const Visit* visit = creature.findState<Visit>();
      if (visit && visit->shrine && !isNear(creature.position(), *visit->shrine)) end(*creature.player());
    });

    std::vector<KeptItem> gift{{3264}, {3375}, {kBlankScroll}, {kBlankScroll}};
    // Eight pieces cover the largest need for a first source, 4, twice over.
    for (std::uint16_t source : kImbuementSources) gift.push_back({source, 8});
    workshop().giveAtFirst("sources", gift);
  }

  // A visit does not outlast a login; until a shrine is used again, requests are refused.
  void login(Player& player) override { player.state<Visit>() = {}; }

  Workshop& workshop() const { return topic<Workshop>(); }
  static bool isShrine(const Place& place) { return std::ranges::count(kShrines, place.item->id()) > 0; }

  // Repeated on each request, because the item may have left the player's hands since he chose it.
  // An item without any slots has no pictures and is refused first.
  static void checkImbuable(const Player& player, const Item& item) {
    if (imbuementPictures(item).empty()) throw Refusal("This item cannot be imbued.");
    if (!player.carries(item)) throw Refusal("You have to carry the item.");
  }

  static void end(Player& player) {
    player.state<Visit>() = {};
    player.send(event::CloseImbuingWindow{});
  }

  // What is offered

  std::vector<event::Imbuement> imbuementsFor(int gear) const {
    // Kind by kind and grade by grade, which gives rising ids. A kind is taken when its mask
    // shares at least one bit with the given gear.
    std::vector<event::Imbuement> all;
    for (std::size_t kind = 0; kind < std::size(kKinds); ++kind)
      for (std::uint8_t grade = 0; grade < std::size(kGrades); ++grade)
        if (kKinds[kind].gear & gear) all.push_back(imbuementOf(kind, grade));
    return all;
  }

  // Builds one offer from its two indices. Powerful Siphon has kind 1 and grade 2: its id is 1 * 3
  // + 2 + 1 = 6, its effect 2 * 3 = 6%.
  event::Imbuement imbuementOf(std::size_t kindIndex, std::uint8_t gradeIndex) const {
    const Kind& kind = kKinds[kindIndex];
    const Grade& grade = kGrades[gradeIndex];
    const auto id = static_cast<std::uint32_t>(kindIndex * std::size(kGrades) + gradeIndex + 1);
    event::Imbuement imbuement{id,
                               fmt::format("{} {}", grade.name, kind.name),
                               fmt::format(fmt::runtime(kind.effect), kind.step * (gradeIndex + 1)),
                               kind.name,
                               gradeIndex,
                               static_cast<std::uint16_t>(getCorrectIconId(id)),
                               kDuration,
                               grade.cost,
                               grade.protectionCost,
                               grade.successRate};
    // Runs up to the grade itself, so the sources of the lower grades are included. Each step lies
    // four further in the list and wraps at its end: kind 1 starts from the indices 1, 5 and 9.
    for (std::size_t each = 0; each <= gradeIndex; ++each) {
      const std::uint16_t source = kImbuementSources[(kindIndex + each * 4) % std::size(kImbuementSources)];
      const ThingType* type = game().land().types().thingType(source);
      imbuement.sources.push_back({{source, kGrades[each].pieces},
                                   fmt::format("{} x {}", kGrades[each].pieces, type ? type->name() : "source")});
    }
    return imbuement;
  }

  std::vector<event::Imbuement> offered(const Visit& visit) const {
    // Without an item the gear is not known yet, so the kinds for all gear are listed.
    std::vector<event::Imbuement> all = imbuementsFor(visit.item ? gearOf(*visit.item) : kAnyGear);
    // Scrolls do not take the Basic grade, whose index is 0.
    if (!visit.item) std::erase_if(all, [](const event::Imbuement& each) { return each.type == 0; });
    return all;
  }

  // Sends the window that fits the Visit: scroll, nothing chosen yet, or item. The counts of owned
  // sources are taken afresh, so the window is right again after a payment.
  void sendOffer(Player& player) const {
    const Visit& visit = player.state<Visit>();
    std::vector<ItemData> owned;
    for (std::uint16_t source : kImbuementSources)
      owned.push_back({source, static_cast<std::uint16_t>(Workshop::countOf(player, source))});
    if (visit.hasScroll) return player.send(event::ImbuementScroll{offered(visit), owned});
    if (!visit.item) return player.send(event::OpenImbuingWindow{});

    const auto slots = static_cast<std::uint8_t>(imbuementPictures(*visit.item).size());
    event::ImbuementItem offer{visit.item->id(), game().describe(*visit.item).tier, slots, {}, offered(visit), owned};
    // The item keeps only slot, icon and remaining duration. The full description is found again
    // by comparing icons with the whole catalogue, not just with what suits the item.
    if (const Imbued* imbued = visit.item->findState<Imbued>())
      for (const event::Imbuement& imbuement : imbuementsFor(kAnyGear))
        for (const event::ActiveImbuement& active : imbued->active)
          if (active.icon == imbuement.imageId)
            offer.activeSlots[active.slotIndex] = {imbuement, active.duration, kClearCost};
    player.send(offer);
  }

  // Requests

  /// The new data are sent before the message, also after a refusal, since they would close it.
  void answer(Player& player, const std::function<std::optional<event::MessageDialog>(Visit&)>& deed) {
    // Thrown outside the try block, so it goes to the caller instead of becoming a dialog: there
    // is no window to refresh.
    if (!player.state<Visit>().shrine) throw Refusal("You are not at an imbuing shrine.");
    // Stays empty when the deed only changes the choice; then the new offer is the whole answer.
    std::optional<event::MessageDialog> message;
    try {
      message = deed(player.state<Visit>());
    } catch (const Refusal& refusal) {
      message = {kError, refusal.what()};
    }
    sendOffer(player);
    if (message) player.send(*message);
  }

  void onSelectItem(Player& player, const request::SelectImbuementItem& wanted) {
    answer(player, [&](Visit& visit) {
      const Place place = topic<Belongings>().find(player, {wanted.pos, wanted.stackPos, wanted.itemId});
      checkImbuable(player, *place.item);
      // Keeps the shrine, without which the next request would be refused.
      visit = {visit.shrine, place.item};
      return std::nullopt;
    });
  }

  void onSelectScroll(Player& player, const request::SelectImbuementScroll&) {
    answer(player, [&](Visit& visit) {
      checkScroll(player);
      visit = {visit.shrine, nullptr, true};
      return std::nullopt;
    });
  }

  static void checkScroll(const Player& player) {
    if (Workshop::countOf(player, kBlankScroll) == 0) throw Refusal("You have no blank scroll.");
  }

  // The pictures are indexed by slot, and 0 means free. The second rule compares kinds and not
  // grades, so Basic Siphon keeps Powerful Siphon out even if another slot is free.
  static void checkSlot(const Player& player, const Item& item, std::size_t slot, const event::Imbuement& imbuement) {
    checkImbuable(player, item);
    const std::vector<std::uint16_t> icons = imbuementPictures(item);
    if (slot >= icons.size() || icons[slot] != 0) throw Refusal("This slot is not free.");
    for (std::uint16_t icon : icons)
      if (icon != 0 && kindOfIcon(icon) == kindOfIcon(imbuement.imageId))
        throw Refusal("The item has an imbuement of this kind already.");
  }

  void imbue(Player& player, const Item& item, std::size_t slot, const event::Imbuement& imbuement) {
    const Place place = workshop().placeOf(player, item);
    // Goes through the place to change the item, since the caller holds it as const. The change is
    // reported only after the new entry is in.
    place.item->state<Imbued>().active.push_back({static_cast<std::uint8_t>(slot), imbuement.imageId, kDuration});
    topic<Belongings>().changed(player, place);
  }

  void useScroll(Player& player, const Place& scroll, const Item& item) {
    checkImbuable(player, item);
    const std::vector<event::Imbuement> fitting = imbuementsFor(gearOf(item));
    // The text must equal a full name such as "Powerful Siphon" among those that suit the item.
    // Renaming a kind or grade would leave scrolls already written without a match.
    const auto written = std::ranges::find(fitting, scroll.item->text, &event::Imbuement::name);
    if (written == fitting.end()) throw Refusal("This imbuement does not suit the item.");
    const std::vector<std::uint16_t> icons = imbuementPictures(item);
    // The first free slot; if there is none, find() stops at the end and the index equals the
    // size.
    const auto slot = static_cast<std::size_t>(std::ranges::find(icons, 0) - icons.begin());
    if (slot == icons.size()) throw Refusal("The item has no free slot.");
    // The slot is known to be free here, but the rule against two of a kind still has to be
    // checked.
    checkSlot(player, item, slot, *written);
    imbue(player, item, slot, *written);
    // The scroll is taken after all checks, so a refusal does not cost it.
    topic<Belongings>().take(player, scroll);
    player.tell(MessageMode::Status, fmt::format("Your item is imbued with {}.", written->name));
  }

  void onApply(Player& player, const request::ApplyImbuement& apply) {
    answer(player, [&](Visit& visit) -> event::MessageDialog {
      const std::vector<event::Imbuement> all = offered(visit);
      const auto chosen = std::ranges::find(all, apply.imbuementId, &event::Imbuement::id);
      // The second condition is needed because offered() also returns a list when nothing has been
      // chosen.
      if (chosen == all.end() || (!visit.item && !visit.hasScroll)) throw Refusal("This imbuement is not offered.");
      visit.item ? checkSlot(player, *visit.item, apply.slot, *chosen) : checkScroll(player);
      // All sources are counted before gold or any source is taken, so a shortage costs nothing.
      for (const event::ImbuementSource& source : chosen->sources)
        if (Workshop::countOf(player, source.item.id) < source.item.count)
          throw Refusal("You do not have all the astral sources.");

      // Newer clients have no failure, so protection is neither needed nor charged there. For
      // older ones it adds its price: a protected Powerful imbuement costs 10000 + 5000 = 15000.
      const bool mayFail = player.dialect().version < kSureImbuingSince, isProtected = mayFail && apply.protection;
      topic<Money>().pay(player, chosen->cost + (isProtected ? chosen->protectionCost : 0));
      for (const event::ImbuementSource& source : chosen->sources)
        workshop().useUp(player, source.item.id, source.item.count);
      // Returned and not thrown, as a lost roll is a finished deed whose payment stands.
      if (mayFail && !isProtected && workshop().roll() >= chosen->successRate)
        return {kRollFailed, "The imbuing has failed. Your astral sources and gold are spent."};

      if (visit.item) {
        imbue(player, *visit.item, apply.slot, *chosen);
      } else {
        const Place place = topic<Belongings>().findCarried(player, kBlankScroll);
        // The name is the only record of what the scroll holds; useScroll looks it up.
        place.item->text = chosen->name;
        topic<Belongings>().become(player, place, kImbuedScroll);
      }
      return {kSuccess, fmt::format("Your {} is imbued with {}.", visit.item ? "item" : "scroll", chosen->name)};
    });
  }

  void onClear(Player& player, const request::ClearImbuement& clear) {
    answer(player, [&](Visit& visit) -> event::MessageDialog {
      if (!visit.item) throw Refusal("Choose an item first.");
      checkImbuable(player, *visit.item);
      // Creates an empty state if the item had none, which the check below then reports as an
      // empty slot.
      std::vector<event::ActiveImbuement>& active = visit.item->state<Imbued>().active;
      const auto isMeant = [&](const event::ActiveImbuement& each) { return each.slotIndex == clear.slot; };
      if (std::ranges::none_of(active, isMeant)) throw Refusal("This slot is empty.");
      // Paid only once the slot is known to be filled, and before anything is erased.
      topic<Money>().pay(player, kClearCost);
      std::erase_if(active, isMeant);
      topic<Belongings>().changed(player, workshop().placeOf(player, *visit.item));
      return {kSuccess, "The imbuement has been cleared."};
    });
  }

  void onClose(Player& player, const request::CloseImbuingWindow&) { end(player); }
};

}  // namespace

TOPIC(shrine, Shrine)

}  // namespace qn::practice
