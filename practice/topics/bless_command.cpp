// "!bless" gives all blessings, wherever it is said.

#include "practice/topics/blessings.h"

namespace qn::practice {
namespace {

class BlessCommand : public Topic {
  void start() override {
    game().saying.add([this](Player& player, const Words& words) {
      if (words.text != "!bless") return false;
      bool hadAll = true;
      for (int blessing = 1; blessing <= Blessings::kCount; ++blessing) {
        // Has to ask before give, or the player would seem to have had them all. The &= goes on
        // after a missing one, so the loop still gives the rest; give passes over those already
        // held.
        hadAll &= topic<Blessings>().has(player, blessing);
        topic<Blessings>().give(player, blessing);
      }
      player.tell(MessageMode::Status, hadAll ? "You already have all blessings." : "You are blessed.");
      return true;
    });
  }
};

}  // namespace

TOPIC(bless_command, BlessCommand)

}  // namespace qn::practice
