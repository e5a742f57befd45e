// Sergeant Holt pays for dead rats: "task", "rats", "yes" to begin, and "report", "task" to be paid.

#include <fmt/format.h>

#include "practice/topics/citizens.h"
#include "practice/topics/money.h"

namespace qn::practice {
namespace {

// Runs the sergeant's paid errand as a conversation of key words. Question remembers which reply
// he waits for, RatTask whether the errand is taken and how many rats have died since. The answer
// is picked by listen, and pay settles the count through Money. Kills are counted apart from the
// talk, by the killed event.
constexpr const char* kSergeant = "Sergeant Holt";
constexpr int kGoldPerRat = 10;

struct RatTask {
  static constexpr const char* kKeptAs = "ratTask";
  bool isTaken = false;
  int kills = 0;
};
DESCRIBE(RatTask, isTaken, kills)

/// What the sergeant waits for.
struct Question {
  enum Kind { None, WhichTask, Agreement, WhatReport } open = None;
};

class RatCatching : public Topic {
  void start() override {
    topic<Citizens>().greeted.add([](Creature&, Player& player) { player.state<Question>() = {}; });
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      // An empty answer means that the line was not meant for this talk, and the handler returns
      // false.
      const std::string answer = citizen.name() == kSergeant ? listen(player, text) : "";
      if (!answer.empty()) topic<Citizens>().answer(citizen, player, answer);
      return !answer.empty();
    });
    game().killed.add([](Creature& dead, Creature* by) {
      if (!by || !by->player() || !dead.monster || !hasWord(dead.name(), "rat")) return;
      if (RatTask& task = by->player()->state<RatTask>(); task.isTaken) ++task.kills;
    });
  }

  std::string listen(Player& player, const std::string& text) {
    Question::Kind& open = player.state<Question>().open;
    // Each line uses up the open question, so an unfitting reply ends the exchange unless ask
    // opens a new one.
    const Question::Kind asked = std::exchange(open, Question::None);
    const auto ask = [&open](Question::Kind question, const char* words) { return open = question, words; };
    // Tested first, so "report" leads to the payment from any point of the talk.
    if (hasWord(text, "report")) return ask(Question::WhatReport, "About your {task}?");
    if (asked == Question::WhatReport && hasWord(text, "yes")) return pay(player);
    if (hasWord(text, "task")) {
      if (asked == Question::WhatReport) return pay(player);
      if (player.state<RatTask>().isTaken) return "You have your task already. Come back to {report}.";
      return ask(Question::WhichTask, "I need somebody for the {rats}.");
    }
    if (asked == Question::WhichTask && hasWord(text, "rats"))
      return ask(Question::Agreement, "I pay for each one. Will you do it? Say {yes}.");
    if (asked != Question::Agreement || !hasWord(text, "yes")) return {};
    // The count starts at zero here, and rats killed earlier are not paid.
    player.state<RatTask>() = {.isTaken = true};
    return "Down the grate with you, then. Come back to {report}.";
  }

  std::string pay(Player& player) {
    // The task is taken away before the payment, so it is paid once: 7 rats bring 70 gold, and a
    // second report finds no task.
    const RatTask task = std::exchange(player.state<RatTask>(), {});
    if (!task.isTaken) return "You have no task.";
    topic<Money>().credit(player.id(), task.kills * kGoldPerRat);
    return fmt::format("Rats killed: {}. I have sent {} gold to your account.", task.kills, task.kills * kGoldPerRat);
  }
};

}  // namespace

TOPIC(rat_catching, RatCatching)

}  // namespace qn::practice
