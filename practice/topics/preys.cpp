// Three prey slots, of which the third is sold in the store. A prey's time runs by the minutes in which he kills.

#include "practice/topics/preys.h"

#include <random>

#include "engine/base/clock.h"
#include "engine/protocol/messages/prey.h"
#include "practice/topics/bestiary.h"
#include "practice/topics/money.h"
#include "practice/topics/progress.h"
#include "practice/topics/store_offers.h"

namespace qn::practice {
namespace {

constexpr ResourceType kWildcards = ResourceType::PreyWildcards;
constexpr int kLasts = 2 * 3600, kBetweenFreeRerolls = 20 * 3600;  // seconds
constexpr std::size_t kOffered = 9, kFirstSlots = 2;
constexpr std::uint32_t kGoldForEachLevel = 150;
constexpr int kToRerollBonus = 1, kToPickOrLock = 5;  // wildcards
constexpr const char* kNoWildcards = "You do not have enough prey wildcards.";
constexpr const char* kAlmostOver = "Mira";  // her first prey has a minute left

// The numbers are those of the request's action, so the order must not change.
enum Action { RerollList, RerollBonus, ChooseOffered, AskForAll, ChooseFromAll, SetOption };
// Lock must stay the highest, since SetOption refuses numbers above it.
enum Option : std::uint8_t { None, AutomaticReroll, Lock };
// The last entry is the number of types, by which rollBonus limits its draw.
enum BonusType : std::uint8_t { DamageBoost, DamageReduction, Experience, Loot, kBonusTypes };

// A slot shows the full list if offersAll is set, else its active prey if race is not 0, else the
// creatures offered. The bonus outlives a change of prey and is lost when the time runs out
// unpaid.
struct Slot {
  std::vector<std::uint16_t> offered;
  bool offersAll = false;
  std::uint16_t race = 0;  // 0: none is active
  event::PreyBonus bonus;
  int secondsLeft = 0;
  std::uint8_t option = None;
  std::int64_t freeRerollAt = 0;
};
DESCRIBE(Slot, offered, offersAll, race, bonus, secondsLeft, option, freeRerollAt)

struct Slots {
  static constexpr const char* kKeptAs = "preys";
  std::vector<Slot> open;
  std::uint32_t draws = 0;
  // Until this unix time further kills cost no prey time.
  std::int64_t paidUntil = 0;
};
DESCRIBE(Slots, open, draws, paidUntil)

class Preys : public Topic {
  void start() override {
    topic<Money>().keep(kWildcards, 12);
    hear(&Preys::onState);
    hear(&Preys::onAction);
    // Runs on the hit before the damage is done, and may change its amount.
    game().hurting.add([this](Hit& hit) { changeDamage(hit); });
    game().killed.add([this](Creature& dead, Creature* by) {
      if (dead.monster && by && by->player()) onKill(*by->player(), dead);
    });
    topic<StoreOffers>().add(
        {.category = "Useful Things",
         .name = "Permanent Prey Slot",
         .picture = StoreProduct::icon("wildcard"),
         .packs = {{900}},
         .description = "Opens the third prey slot.\n{character}\n{once}",
         .deliver = [this](const StoreProduct::Order& order) { addSlot(order.player), sendAll(order.player); },
         .objection = [](Player& player) { return boughtPreySlots(player) > 0 ? "It is open already." : ""; }});
  }

  void login(Player& player) override {
    if (!player.dialect().has(Feature::GamePrey)) return;
    // Slots are filled once for a character; later logins find them and only send their state.
    if (auto& slots = player.state<Slots>().open; slots.empty()) {
      while (slots.size() < kFirstSlots) addSlot(player);
      if (player.name() == kAlmostOver && !slots[0].offered.empty()) {
        activate(player, slots[0], slots[0].offered.front());
        slots[0].secondsLeft = 60;
      }
    }
    sendAll(player);
  }

  // A separate generator for the character, so that a login does not advance the world's random numbers.
  static std::mt19937 diceOf(Player& player) {
    // The count of draws goes into the seed, so each call gives another sequence: player 2 starts
    // with 15839, then 15840.
    return std::mt19937(player.id() * 7919 + ++player.state<Slots>().draws);
  }

  std::vector<std::uint16_t> allRaces() const {
    std::vector<std::uint16_t> races;
    for (const Bestiary::Kind& kind : topic<Bestiary>().kinds())
      if (kind.monster->experience > 0 && !kind.lore().boss) races.push_back(kind.id);
    return races;
  }

  Race raceWith(std::uint16_t id) const { return game().land().types().race(id).value_or(Race()); }

  // Adding to the vector may move the slots, so references to earlier ones must not be used
  // afterwards.
  void addSlot(Player& player) { offerAnew(player, player.state<Slots>().open.emplace_back()); }

  void offerAnew(Player& player, Slot& slot) const {
    slot.offered = allRaces();
    std::ranges::shuffle(slot.offered, diceOf(player));
    // Cut after shuffling the whole list, so the creatures offered are distinct. With fewer than
    // nine kinds, all are offered.
    slot.offered.resize(std::min(slot.offered.size(), kOffered));
    slot.offersAll = false;
    slot.race = 0;
  }

  /// Of any type, and of a higher grade while there is one.
  static void rollBonus(Player& player, Slot& slot) {
    auto dice = diceOf(player);
    // From grade 3 a draw of 2 gives 3 + 1 + 2 = 6, and so a bonus of 10 + 18 = 28 percent. Grade
    // 10 is the ceiling, with 40 percent, where a new roll changes the type at most.
    const auto grade = static_cast<std::uint8_t>(std::min<unsigned>(slot.bonus.grade + 1 + dice() % 4, 10));
    slot.bonus = {static_cast<std::uint8_t>(dice() % kBonusTypes), static_cast<std::uint16_t>(10 + 3 * grade), grade};
    slot.secondsLeft = kLasts;
  }

  static void activate(Player& player, Slot& slot, std::uint16_t race) {
    // A bonus kept from an earlier prey is used again; only a slot without one gets a roll.
    if (slot.bonus.grade == 0) rollBonus(player, slot);
    slot.race = race;
    slot.offersAll = false;
    slot.secondsLeft = kLasts;
  }

  // What he is told

  void sendAll(Player& player) const {
    player.send(event::PreyRerollPrice{kGoldForEachLevel * player.level()});
    // Three cards are sent whatever he owns; those beyond his slots appear locked.
    for (std::uint8_t number = 0; number < 3; ++number) send(player, number);
  }

  void send(Player& player, std::uint8_t number) const {
    const auto& slots = player.state<Slots>().open;
    // The message has 16 bits for the count, so larger balances are shown as 65535.
    const auto cards =
        static_cast<std::uint16_t>(std::min<std::uint64_t>(topic<Money>().balance(player, kWildcards), 0xFFFF));
    if (number >= slots.size()) return player.send(event::PreyLocked{number, 0, 0, cards});
    const Slot& slot = slots[number];
    // Minutes, rounded up: 61 seconds left give 120 / 60 = 2, and a time already past gives 0.
    const auto free = static_cast<std::uint32_t>(std::max<std::int64_t>(slot.freeRerollAt - unixTime() + 59, 0) / 60);
    // Tested before the active prey, because AskForAll can open the full list while a prey is
    // still running.
    if (slot.offersAll) return player.send(event::PreyListSelection{number, allRaces(), free, cards, slot.option});
    if (const Race prey = raceWith(slot.race); slot.race != 0)
      return player.send(event::PreyActive{number, toLower(prey.name), prey.outfit.value_or(Outfit()), slot.bonus,
                                           static_cast<std::uint16_t>(slot.secondsLeft), free, cards, slot.option});
    event::PreySelection selection{.slot = number, .free = free, .cards = cards, .option = slot.option};
    for (const std::uint16_t race : slot.offered) {
      selection.names.push_back(toLower(raceWith(race).name));
      selection.outfits.push_back(raceWith(race).outfit.value_or(Outfit()));
    }
    player.send(selection);
  }

  // Requests

  void onState(Player& player, const request::RequestPreyState&) { sendAll(player); }

  void onAction(Player& player, const request::SendPreyAction& request) {
    auto& slots = player.state<Slots>().open;
    if (request.slot >= slots.size()) throw Refusal("This prey slot is locked.");
    player.attempt([&] { act(player, slots[request.slot], request.action, request.number); });
    send(player, request.slot);
  }

  void act(Player& player, Slot& slot, int action, std::uint16_t number) {
    Money& money = topic<Money>();
    if ((action == RerollBonus || action == SetOption) && slot.race == 0) throw Refusal("No prey is active there.");
    switch (action) {
      case RerollList:
        // Before the time is up a new list costs gold, 3000 at level 20. Only the free one starts
        // the 20 hours again.
        if (unixTime() < slot.freeRerollAt)
          money.pay(player, kGoldForEachLevel * player.level());
        else
          slot.freeRerollAt = unixTime() + kBetweenFreeRerolls;
        return offerAnew(player, slot);
      case RerollBonus:
        return money.spend(player, kWildcards, kToRerollBonus, kNoWildcards), rollBonus(player, slot);
      case ChooseOffered:
        if (slot.race != 0 || slot.offersAll || number >= slot.offered.size())
          throw Refusal("That creature is not offered.");
        return activate(player, slot, slot.offered[number]);
      case AskForAll:
        // Asking again while the list is open costs nothing.
        if (!slot.offersAll) money.spend(player, kWildcards, kToPickOrLock, kNoWildcards);
        slot.offersAll = true;
        return;
      case ChooseFromAll:
        // Checked against the same list that was sent, as the number comes from the request.
        // Unlike ChooseOffered, this may replace an active prey.
        if (!slot.offersAll || std::ranges::count(allRaces(), number) == 0)
          throw Refusal("That creature is not offered.");
        return activate(player, slot, number);
      case SetOption:
        if (number > Lock) throw Refusal("There is no such option.");
        // The option needs enough wildcards now, but they are spent in runOut.
        if (money.balance(player, kWildcards) < priceOf(number)) throw Refusal(kNoWildcards);
        slot.option = static_cast<std::uint8_t>(number);
        return;
      default:
        throw Refusal("There is no such action.");
    }
  }

  static std::uint64_t priceOf(int option) {
    return option == Lock ? kToPickOrLock : option == AutomaticReroll ? kToRerollBonus : 0;
  }

  // The hunt

  /// In percent.
  int bonusAgainst(Creature* hunter, const Creature* prey, BonusType type) const {
    // Without a monster as prey there is no bonus, so fights between players are unaffected.
    const Slots* slots = hunter && prey && prey->monster ? hunter->findState<Slots>() : nullptr;
    if (slots)
      for (const Slot& slot : slots->open)
        if (slot.race != 0 && slot.bonus.type == type && raceWith(slot.race).name == prey->monster->race)
          return slot.bonus.value;
    return 0;
  }

  void changeDamage(Hit& hit) const {
    // With 25 percent, a hit of 200 becomes 250 for the hunter's boost or 150 for his reduction. A
    // bonus is at most 40, so the factor stays positive.
    const int percent = 100 + bonusAgainst(hit.source, &hit.target, DamageBoost) -
                        bonusAgainst(&hit.target, hit.source, DamageReduction);
    hit.amount = static_cast<std::uint32_t>(std::uint64_t{hit.amount} * percent / 100);
  }

  void onKill(Player& player, const Creature& dead) {
    if (const int percent = bonusAgainst(&player, &dead, Experience))
      topic<Progress>().addExperience(player, std::int64_t{dead.monster->experience} * percent / 100);
    Slots& slots = player.state<Slots>();
    // However many he kills within a minute, one minute is charged, and time without kills is
    // free.
    if (unixTime() < slots.paidUntil) return;
    slots.paidUntil = unixTime() + 60;
    for (std::uint8_t number = 0; number < slots.open.size(); ++number) {
      Slot& slot = slots.open[number];
      if (slot.race == 0) continue;
      // All active slots pay, whatever creature died. The 7200 seconds thus last for 120 minutes
      // with kills.
      if ((slot.secondsLeft -= 60) > 0) {
        player.send(event::PreyTimeLeft{number, static_cast<std::uint16_t>(slot.secondsLeft)});
      } else {
        runOut(player, slot);
        send(player, number);
      }
    }
  }

  void runOut(Player& player, Slot& slot) {
    if (slot.option == None || topic<Money>().balance(player, kWildcards) < priceOf(slot.option)) {
      // Cleared here because offerAnew leaves bonus and option alone; the next prey then begins
      // again with grade 1 to 4.
      slot.bonus = {};
      slot.option = None;
      return offerAnew(player, slot);
    }
    topic<Money>().spend(player, kWildcards, priceOf(slot.option));
    // Lock ends here, with the same prey and bonus for another two hours. AutomaticReroll keeps
    // the prey and draws a new bonus.
    slot.secondsLeft = kLasts;
    if (slot.option == AutomaticReroll) rollBonus(player, slot);
  }
};

}  // namespace

TOPIC(preys, Preys)

std::uint8_t boughtPreySlots(const Player& player) {
  const Slots* slots = player.findState<Slots>();
  // Slots beyond the first two count as bought; one without any state has 0.
  return slots && slots->open.size() > kFirstSlots ? static_cast<std::uint8_t>(slots->open.size() - kFirstSlots) : 0;
}

}  // namespace qn::practice
