#include "practice/topics/blessings.h"

#include "practice/topics/citizens.h"

namespace qn::practice {
namespace {

constexpr const char *kPriest = "Brother Anselm", *kAskForBlessing = "bless";

struct Held {
  static constexpr const char* kKeptAs = "blessings";
  std::vector<int> numbers;
};
DESCRIBE(Held, numbers)

}  // namespace

TOPIC(blessings, Blessings)

void Blessings::start() {
  game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
    if (citizen.name() == kPriest && hasWord(text, kAskForBlessing))
      for (int blessing = 1; blessing <= kCount; ++blessing) give(player, blessing);
    return false;  // he gives his usual answer
  });
  offer("blessingsOf", [this](const std::string& name) { return game().player(name).state<Held>().numbers; });
}

bool Blessings::has(Player& player, int blessing) const {
  return std::ranges::count(player.state<Held>().numbers, blessing) > 0;
}

void Blessings::give(Player& player, int blessing) {
  if (blessing < 1 || blessing > kCount) throw std::out_of_range(fmt::format("there is no blessing {}", blessing));
  if (!has(player, blessing)) player.state<Held>().numbers.push_back(blessing);
}

int Blessings::useUp(Player& player) {
  return static_cast<int>(std::exchange(player.state<Held>().numbers, {}).size());
}

}  // namespace qn::practice
