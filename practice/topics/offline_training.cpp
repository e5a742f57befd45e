// The knights' statues: whoever chooses a skill there trains it during his next time away.

#include "engine/base/clock.h"
#include "engine/protocol/messages/player.h"
#include "practice/topics/progress.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kStatue = 2454;
constexpr int kMagic = 5;           // in a request; the weapon skills have their own numbers below it
constexpr int kFullTime = 12 * 60;  // minutes
constexpr int kTriesPerMinute = 1, kManaPerMinute = 10;

// Lives on between logout and login: the skill is chosen in one session and trained by the next
// login.
struct Training {
  static constexpr const char* kKeptAs = "offlineTraining";
  int minutes = kFullTime;  // that he may train; they come back while he is away without training
  std::optional<int> skill;
  std::int64_t leftAt = 0;  // 0 while he plays
};
DESCRIBE(Training, minutes, skill, leftAt)

struct Invitation {
  bool isOpen = false;
};

class OfflineTraining : public Topic {
  void start() override {
    hear(&OfflineTraining::onStart);
    game().usingItem.add([](Player& player, const Place& place) {
      if (place.item->id() != kStatue || !player.dialect().has(Feature::GameOfflineTrainingTime)) return false;
      player.state<Invitation>().isOpen = true;
      player.send(event::MultiOfflineTrainingDialog{});
      return true;
    });
  }

  void onStart(Player& player, const request::StartOfflineTraining& start) {
    // Spent even if the skill is refused below; he must then use the statue again.
    if (!std::exchange(player.state<Invitation>().isOpen, false)) throw Refusal("Use a training statue first.");
    if (start.skill > kMagic) throw Refusal("You cannot train this.");
    player.state<Training>().skill = start.skill;
    player.tell(MessageMode::Game, "Your training begins when you log out.");
  }

  void logout(Player& player) override { player.state<Training>().leftAt = unixTime(); }

  void login(Player& player) override {
    Training& training = player.state<Training>();
    // Taken out and set to 0, so an absence counts once, and a first login not at all. Whole
    // minutes only: 119 seconds give 1. A clock that went back gives 0, and more than 12 hours
    // count as 720 minutes.
    if (const std::int64_t leftAt = std::exchange(training.leftAt, 0))
      comeBack(player, static_cast<int>(std::clamp<std::int64_t>((unixTime() - leftAt) / 60, 0, kFullTime)));
    // After comeBack(), so that the client learns the minutes that are left now.
    if (player.dialect().has(Feature::GameOfflineTrainingTime))
      player.send(event::OfflineTrainingChange{static_cast<std::uint16_t>(training.minutes)});
  }

  void comeBack(Player& player, int minutesAway) {
    Training& training = player.state<Training>();
    // A choice holds for one absence, even one too short to train in.
    const std::optional<int> skill = std::exchange(training.skill, std::nullopt);
    const int trained = skill ? std::min(minutesAway, training.minutes) : 0;
    // Time beyond the training gives minutes back. With 300 left and 420 away he trains 300 and
    // returns to 120; without a skill, 300 and 500 away would be 800 and stop at 720.
    training.minutes = std::min(training.minutes - trained + (minutesAway - trained), kFullTime);
    // Past this line a skill is surely set, since without one trained is 0.
    if (trained == 0) return;
    player.tell(MessageMode::Game, fmt::format("You have trained for {} minutes while you were away.", trained));
    // 45 minutes are worth 450 mana for magic, or 45 tries for another skill.
    if (*skill == kMagic)
      topic<Progress>().trainMagic(player, trained * kManaPerMinute);
    else
      topic<Progress>().train(player, static_cast<Skill>(*skill), trained * kTriesPerMinute);
  }
};

}  // namespace

TOPIC(offline_training, OfflineTraining)

}  // namespace qn::practice
