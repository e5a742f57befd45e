#pragma once

#include "practice/game.h"

namespace qn::practice {

/// Citizens and animals: they stroll around their home, and citizens answer who speaks to them.
class Inhabitants {
 public:
  explicit Inhabitants(Game& game);

  /// Lets everybody do what is due. Only those whom a player can see do anything.
  void live();
  /// A player said something aloud, or to citizens alone.
  void hear(Player& player, std::string_view text);

 private:
  struct Inhabitant {
    Ref<Creature> creature;
    Position home;
    int radius;
    const MapCitizen* citizen;  // none for an animal
    std::int64_t nextStep = 0, nextSaying = 0;
    Weak<Player> partner;  // with whom he talks
  };

  void settle(CreatureData data, const Position& home, int radius, const MapCitizen* citizen);
  void stroll(Inhabitant& inhabitant);
  void answer(const Inhabitant& citizen, Player& player, std::string text) const;

  Game& game_;
  std::vector<Inhabitant> all_;
};

}  // namespace qn::practice
