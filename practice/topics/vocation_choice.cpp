// A character without a vocation asks a citizen for one, and chooses once.

#include "engine/protocol/messages/hunting.h"
#include "practice/topics/citizens.h"

namespace qn::practice {
namespace {

// Gives a character without a vocation the one he picks: the word "vocation", said to a citizen,
// brings him the hint, and onChoice() checks and stores his answer.
constexpr int kCardsSince = 1521;
constexpr std::uint8_t kChooseVocation = 2;

class VocationChoice : public Topic {
  void start() override {
    hear(&VocationChoice::onChoice);
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      if (player.vocation() != Vocation::None || player.dialect().version < kCardsSince || !hasWord(text, "vocation"))
        return false;
      topic<Citizens>().answer(citizen, player, "Choose well, |PLAYERNAME|: it is for life.");
      player.send(event::TutorialHint{kChooseVocation});
      return true;
    });
  }

  void onChoice(Player& player, const request::ChangeTutorialVocation& choice) {
    // Checked again, since the request does not depend on the talk, and a second choice must fail.
    if (player.vocation() != Vocation::None) throw Refusal("You already have a vocation.");
    // Relies on the order of the enum: all that can be chosen lies between these two.
    if (choice.vocation < Vocation::Knight || choice.vocation > Vocation::Monk)
      throw Refusal("There is no such vocation.");
    // Set before the two calls below, which work with the new vocation.
    player.data.vocation = choice.vocation;
    game().sendValues(player);
    game().levelChanged(player, player.level());  // his capacity and his spells follow from both
  }
};

}  // namespace

TOPIC(vocation_choice, VocationChoice)

}  // namespace qn::practice
