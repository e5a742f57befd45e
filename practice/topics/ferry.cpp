// Two boats cross the lake. Their masters are told the other harbour's name, and sail after a "yes".

#include "practice/topics/citizens.h"

namespace qn::practice {
namespace {

// The landing is where the passenger arrives, in the harbour that this master sails to.
struct Crossing {
  const char *master, *harbour;
  Position landing;
};
const Crossing kCrossings[] = {
    {"Captain Brand", "Westshore", {1061, 1172, 7}},
    {"Edda", "Alderbrook", {1101, 1171, 7}},
};
constexpr std::uint16_t kArrivalEffect = 11;

struct Fare {
  bool isOffered = false;
};

class Ferry : public Topic {
  void start() override {
    // The offer is kept with the player and not bound to a master, so a new greeting clears what
    // another may have offered.
    topic<Citizens>().greeted.add([](Creature&, Player& player) { player.state<Fare>() = {}; });
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      const auto crossing = std::ranges::find(kCrossings, citizen.name(), &Crossing::master);
      if (crossing == std::end(kCrossings)) return false;
      const bool isNamed = hasWord(text, crossing->harbour);
      // The exchange stands first so that it runs for every message: an offer holds for the next
      // one only. "Westshore", then "yes" sails; with another word between them, the "yes" does
      // nothing.
      const bool sails = std::exchange(player.state<Fare>().isOffered, isNamed) && hasWord(text, "yes");
      if (isNamed) topic<Citizens>().answer(citizen, player, "Shall we sail? Say {yes}.");
      if (sails) sail(player, crossing->landing);
      return isNamed || sails;
    });
  }

  void sail(Player& player, const Position& landing) {
    game().move(player, landing);
    game().showEffect(landing, kArrivalEffect, &player);
  }
};

}  // namespace

TOPIC(ferry, Ferry)

}  // namespace qn::practice
