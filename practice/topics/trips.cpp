// The temple's priest asks where a player wants to go, and sends him there.

#include "engine/protocol/messages/dialogs.h"
#include "practice/topics/citizens.h"

namespace qn::practice {
namespace {

// Carries a player across the town after he says the word to the guide. start() collects the goals
// once, ask() offers them in a dialog, numbered by their place in the list, and onAnswer() uses
// that number to find the goal again and moves him there.
constexpr const char *kGuide = "Brother Anselm", *kWord = "trip";
enum Button : std::uint8_t { Go = 1, Stay };

struct OpenQuestion {
  std::uint32_t id = 0;  // 0: none
};

class Trips : public Topic {
  void start() override {
    // Only places on the temple's own floor become goals.
    for (const MapPlace& place : game().land().town().places)
      if ((place.kind == "depot" || place.kind == "bank" || place.kind == "shop") &&
          place.from.z == game().land().town().temple.z)
        goals_.push_back(&place);
    hear(&Trips::onAnswer);
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      if (citizen.name() != kGuide || !hasWord(text, kWord)) return false;
      ask(player);
      return true;
    });
  }

  void ask(Player& player) {
    event::ModalDialog dialog{
        player.state<OpenQuestion>().id = ++lastId_,
        "A Trip",
        "The light can carry you across the town, <b>free of charge</b>. Where do you want to go?",
        {{Go, "Go"}, {Stay, "Stay"}},
        Go,
        Stay};
    for (const MapPlace* goal : goals_)
      dialog.choices.push_back({static_cast<std::uint8_t>(dialog.choices.size()), goal->name});
    player.send(dialog);
  }

  void onAnswer(Player& player, const request::AnswerModalDialog& answer) {
    std::uint32_t& open = player.state<OpenQuestion>().id;
    // Each question gets a new id, so an answer to an older dialog, or a second answer to the same
    // one, is dropped.
    if (open == 0 || answer.id != open) return;
    // Closed whatever he answered: even after a refusal he has to ask again.
    open = 0;
    if (answer.button != Go || answer.choice >= goals_.size()) return;
    // From the south, where the doors are: never behind a counter.
    const MapPlace& goal = *goals_[answer.choice];
    // With corners (10, 20) and (16, 26), it tries rows 25 up to 21, and in each the columns 13 to
    // 15.
    for (Position at{0, static_cast<std::uint16_t>(goal.to.y - 1), goal.from.z}; at.y > goal.from.y; --at.y)
      for (at.x = (goal.from.x + goal.to.x) / 2; at.x < goal.to.x; ++at.x)
        if (game().isFree(at) && !game().land().passage(at, false)) return game().move(player, at);
    throw Refusal("There is no room for you.");
  }

  std::vector<const MapPlace*> goals_;
  std::uint32_t lastId_ = 0;
};

}  // namespace

TOPIC(trips, Trips)

}  // namespace qn::practice
