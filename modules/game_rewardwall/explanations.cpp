/*
 * Turns rewards, bonuses, claim states and widget ids into the translated texts that the wall
 * shows. The functions keep no state: whatever a text depends on, such as the streak or the kind
 * of account, comes in as an argument. explainBonus returns pieces of text with their colours, the
 * others one string, some with colour markup inside. An unknown bonus, id or status gives a
 * fallback text, an unknown collection state an empty string.
 */
#include "modules/game_rewardwall/explanations.h"

#include <fmt/format.h>

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"

namespace qn::game_rewardwall {
namespace {

constexpr const char *kGreen = "#44AD25", *kRed = "#ff0000";

// The two regeneration bonuses are open to free accounts. Names are compared exactly, so any other
// spelling counts as a premium bonus.
bool needsPremium(const event::StreakBonus& bonus) {
  return bonus.name != "Hit Point Regeneration" && bonus.name != "Mana Regeneration";
}

}  // namespace

// The result alternates text and colour, two entries for each piece. bonus.id doubles as the
// streak that the bonus asks for: with an id of 4 it is locked for everybody at a streak of 3, and
// at 4 only for a free account, if it needs premium.
List explainBonus(const std::vector<event::StreakBonus>& bonuses, std::size_t position, int streak, bool isPremium) {
  if (position >= bonuses.size()) return {tr("Unknown bonus."), kPlainColor};
  const event::StreakBonus& bonus = bonuses[position];
  const bool isLocked = streak < bonus.id || (needsPremium(bonus) && !isPremium);
  List pieces;
  const auto add = [&](std::string text, const char* color = kPlainColor) {
    pieces.insert(pieces.end(), {std::move(text), color});
  };
  add(bonus.name + " ");
  if (isLocked) add(tr("(Locked)"), kRed);
  add("\n");
  if (needsPremium(bonus)) {
    add(tr("This bonus is active if you are "));
    add(tr("Premium"), isPremium ? kGreen : kRed);
    add(tr(" and reached a reward streak of at least "));
  } else {
    add(tr("This bonus is active if you reached a reward streak of at least "));
  }
  add(std::to_string(bonus.id), kGreen);
  add(".");
  // A free account stops here even when the bonus is unlocked, so the loop below need not ask
  // needsPremium for each name.
  if (isLocked || !isPremium) return pieces;
  std::vector<std::string> active;
  // The explained bonus is unlocked at this point, so its own id is at most the streak and the
  // list has at least one name.
  for (const event::StreakBonus& each : bonuses)
    if (each.id <= streak) active.push_back(each.name);
  add("\n\n" + tr("Active bonuses: %s.", join(active, ", ")));
  return pieces;
}

std::string explainPlayerStatus(std::string_view id) {
  if (id == "rewardStreakIcon")
    return tr(
        "Your reward streak rises for as long as you claim your daily reward once between two regular server saves. "
        "From a streak of [color=#44AD25]2[/color] your character has bonuses in resting areas. Free accounts reach "
        "their best bonus at a streak of [color=#44AD25]3[/color], premium players the best of all at "
        "[color=#44AD25]7[/color] or more.");
  if (id == "timeLeft")
    return tr(
        "Claim your daily reward before the next server save, even in its last minute, to raise your streak by 1. "
        "Otherwise up to 3 Daily Reward Jokers will be used to keep it from being reset. A longer streak brings "
        "better bonuses in resting areas.");
  if (id == "restingAreaGold")
    return tr(
        "A Daily Reward Joker continues your streak over a day without a claim; more jokers cover more days.\n"
        "Every character receives one on the first day of each month, and can hold up to 3.\n"
        "Still, it is best to collect your reward every day.");
  return tr("Unknown bonus.");
}

// forPremium chooses the kind of account that is described, whatever the player has.
std::string explainReward(const DayReward& reward, bool forPremium) {
  const int amount = forPremium ? reward.premium : reward.free;
  const std::string head = tr(forPremium ? "Reward for Premium Accounts:" : "Reward for Free Accounts:") + "\n";
  if (reward.kind == BundleType::Prey) return head + fmt::format("{}x {}", amount, reward.name);
  // The text goes through formatting, so its percent sign is doubled: an amount of 30 reads "30
  // minutes 50% XP Boost".
  if (reward.kind == BundleType::XpBoost) return head + tr("%d minutes 50%% XP Boost", amount);
  return head + tr("Pick %d %s from the list. Among\nother items it contains: a training\nsword, a training bow, a "
                   "training\nwraps",
                   amount, tr(amount == 1 ? "item" : "items"));
}

std::string explainRewardStatus(Status status) {
  // Without a default, a compiler that warns about unhandled enumerators can point out a new
  // Status. None, like a value outside the enum, leaves the switch for the fallback.
  switch (status) {
    case Status::Collected:
      return tr(
          "You have already collected this daily reward.\nEach claim gives the next reward of a cycle that repeats "
          "after 7 claimed rewards. You can claim this one again at the same position of the next cycle.");
    case Status::Active:
      return tr(
          "This daily reward can be claimed now. Claiming it here costs one Instant Reward Access; at a reward "
          "shrine it is free.\nYour streak ends if you did not claim a reward in time\nand do not have enough Daily "
          "Reward Jokers.");
    case Status::Locked:
      return tr("This daily reward is still locked.\nFirst collect the previous daily rewards of this cycle.");
    case Status::None:
      break;
  }
  return tr("Unknown reward status.");
}

std::string premiumMessage(bool isPremium) {
  return isPremium ? tr("Great! You benefit from the best possible rewards and bonuses due to your premium status.")
                   : tr("With a Premium account, you would benefit from even better rewards and bonuses.");
}

std::string collectionText(int state, bool hasJoker) {
  // A joker matters in state 1 alone, so this case comes before the table, whose entry 1 announces
  // the loss of the streak.
  if (state == 1 && hasJoker)
    return tr(
        "You have not claimed today's reward yet.\n If you don't claim it in time, a Daily Reward Joker will be used.");
  // The index is the state. N_ only marks the texts, as the table is a constant; tr translates the
  // chosen one below.
  constexpr const char* kTexts[] = {N_("You already claimed your daily reward."),
                                    N_("You have not claimed today's reward yet.\n If you don't claim it in time, your "
                                       "[color=#D33C3C]streak will be reset[/color]."),
                                    N_("Your daily reward is currently not available.")};
  // ssize is signed, so the comparison with an int is too: -1 and 3 both give an empty string.
  return state >= 0 && state < std::ssize(kTexts) ? tr(kTexts[state]) : "";
}

}  // namespace qn::game_rewardwall
