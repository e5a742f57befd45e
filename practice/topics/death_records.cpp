// Each death of a character is written to the database, with who struck last and who hurt him most.

#include "engine/base/clock.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

/// By the names of those who dealt it, since his last death or login.
struct DamageTaken {
  std::map<std::string, std::uint64_t> from;
};

class DeathRecords : public Topic {
  void start() override {
    game().hurt.add([](const Hit& hit) {
      if (hit.target.player() && hit.source) hit.target.state<DamageTaken>().from[hit.source->name()] += hit.amount;
    });
    game().killed.add([this](Creature& dead, Creature* by) {
      if (Player* player = dead.player()) record(*player, by);
    });
  }

  void record(Player& player, Creature* by) {
    const auto damage = std::exchange(player.state<DamageTaken>().from, {});
    const auto most = std::ranges::max_element(damage, {}, [](const auto& each) { return each.second; });
    const List row{player.id(), unixTime(), player.level(), by ? Value(by->name()) : Value(),
                   most == damage.end() ? Value() : Value(most->first)};
    game().database().execute("INSERT INTO player_deaths VALUES (?, ?, ?, ?, ?)", row);
    game().database().execute("INSERT INTO player_deaths_backup VALUES (?, ?, ?, ?, ?)", row);
  }
};

}  // namespace

TOPIC(death_records, DeathRecords)

}  // namespace qn::practice
