/*
 * Keeps each player's blessings and their history in his Held state. They come through give, from
 * the priest or from other topics, and payForDeath takes them all away after they have lowered the
 * loss of experience. Both end with send, so that the client's display follows the state.
 * Blessings are numbered from 1 to kCount.
 */
#include "practice/topics/blessings.h"

#include "engine/base/clock.h"
#include "engine/protocol/messages/player.h"
#include "practice/topics/citizens.h"
#include "practice/topics/progress.h"

namespace qn::practice {
namespace {

constexpr const char *kPriest = "Brother Anselm", *kAskForBlessing = "bless";
constexpr const char* kNames[Blessings::kCount] = {"Wisdom of Solitude", "Spark of the Phoenix", "Fire of the Suns",
                                                   "Spiritual Shielding", "Embrace of Quend"};
// In percent: of his experience, and of that loss.
constexpr int kDeathCosts = 5, kEachBlessingSaves = 8, kPromotionSaves = 30;
constexpr std::size_t kLongestHistory = 50;

enum VisualState : std::uint8_t { Grey = 1, Gold, Green };

// No number occurs twice, as give checks for it. The count of blessings, and with it the reduction
// of the loss, relies on that.
struct Held {
  static constexpr const char* kKeptAs = "blessings";
  std::vector<int> numbers;
  std::vector<event::BlessingLog> history;  // the newest first
};
DESCRIBE(Held, numbers, history)

void note(Player& player, std::string text) {
  auto& history = player.state<Held>().history;
  history.insert(history.begin(), {static_cast<std::uint32_t>(unixTime()), std::move(text)});
  // Drops the oldest entries beyond the limit. Without the min, a short history would be padded
  // with empty ones.
  history.resize(std::min(history.size(), kLongestHistory));
}

/// Who has no vocation yet loses nothing.
bool isAdventurer(const Player& player) { return player.vocation() == Vocation::None && !player.isGameMaster(); }
// Depends on the order of the enumeration: EliteKnight and all values after it count as promoted.
bool isPromoted(const Player& player) { return player.vocation() >= Vocation::EliteKnight; }

}  // namespace

TOPIC(blessings, Blessings)

void Blessings::start() {
  hear(&Blessings::onDialog);
  game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
    if (citizen.name() == kPriest && hasWord(text, kAskForBlessing))
      for (int blessing = 1; blessing <= kCount; ++blessing) give(player, blessing);
    return false;  // he gives his usual answer
  });
}

// Does not check the number, so it must be between 1 and kCount; give makes sure of that before it
// asks for the name.
const char* Blessings::nameOf(int blessing) { return kNames[blessing - 1]; }

bool Blessings::has(Player& player, int blessing) const {
  return std::ranges::count(player.state<Held>().numbers, blessing) > 0;
}

int Blessings::count(Player& player) const { return static_cast<int>(player.state<Held>().numbers.size()); }

void Blessings::give(Player& player, int blessing) {
  if (blessing < 1 || blessing > kCount) throw std::out_of_range(fmt::format("there is no blessing {}", blessing));
  // One that he already has leaves no second note and sends nothing.
  if (has(player, blessing)) return;
  player.state<Held>().numbers.push_back(blessing);
  note(player, fmt::format("Received the {}.", nameOf(blessing)));
  send(player);
}

// In percent of the loss. All five blessings and a promotion make 5 * 8 + 30 = 70, so only an
// adventurer reaches 100.
int Blessings::lossReduction(Player& player) const {
  if (isAdventurer(player)) return 100;
  return count(player) * kEachBlessingSaves + (isPromoted(player) ? kPromotionSaves : 0);
}

void Blessings::payForDeath(Player& player) {
  // Two percentages are multiplied, hence the 10,000. With 100,000 experience, two blessings and
  // no promotion, it is 100,000 * 5 * 84 / 10,000 = 4,200. The conversion to 64 bits comes first
  // to give the product room.
  const auto loss = static_cast<std::int64_t>(topic<Progress>().experience(player)) * kDeathCosts *
                    (100 - lossReduction(player)) / 10'000;
  // The note and the loss both need the number of blessings, so they come before the clearing.
  note(player, fmt::format("Died with {} blessings, and lost {} experience.", count(player), loss));
  player.state<Held>().numbers.clear();
  topic<Progress>().addExperience(player, -loss);
  send(player);
}

void Blessings::send(Player& player) const {
  unsigned bits = isAdventurer(player) ? static_cast<unsigned>(Blessing::Adventurer) : 0;
  // Blessing 1 sets the bit of WisdomOfSolitude, and each following one the next higher bit.
  for (int blessing = 1; blessing <= kCount; ++blessing)
    if (has(player, blessing)) bits |= static_cast<unsigned>(Blessing::WisdomOfSolitude) << (blessing - 1);
  // Green takes all five. Gold needs any bit at all, so an adventurer without blessings has it
  // too.
  player.send(event::BlessingsChange{static_cast<std::uint16_t>(bits), count(player) == kCount ? Green
                                                                       : bits                  ? Gold
                                                                                               : Grey});
}

// The list runs from 0 to kCount + 2, eight entries. Those for 0, 6 and 7 are false, since give
// refuses these numbers.
void Blessings::onDialog(Player& player, const request::RequestBlessings&) {
  const auto reduction = static_cast<std::uint8_t>(lossReduction(player));
  // Nobody drops items here, so those chances stay 0.
  event::BlessingsDialog dialog{.promotion = isPromoted(player),
                                .pvpMinXpLoss = reduction,
                                .pvpMaxXpLoss = reduction,
                                .pveExpLoss = reduction,
                                .logs = player.state<Held>().history};
  // Clients know one blessing before these five, and two after them.
  for (int blessing = 0; blessing <= kCount + 2; ++blessing) dialog.blesses.push_back({has(player, blessing)});
  player.send(dialog);
}

}  // namespace qn::practice
