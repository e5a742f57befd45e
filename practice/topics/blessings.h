#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// The five blessings, by their numbers from 1. The priest gives all of them for the asking; a death uses them up.
class Blessings : public Topic {
 public:
  static constexpr int kCount = 5;

  bool has(Player& player, int blessing) const;
  /// Throws for a number that is none of them.
  void give(Player& player, int blessing);
  /// Gives how many he had.
  int useUp(Player& player);

 private:
  void start() override;
};

}  // namespace qn::practice
