#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// What the shrine and the forge have in common: luck, and what a player brings along.
class Workshop : public Topic {
 public:
  /// Who begins with all that they need.
  static constexpr const char* kPatron = "Warden";

  /// From 0 to 99. A test says what comes next: `drive.world():setRolls({0, 99})`.
  int roll();

  /// All that he wears and has in his bags.
  static std::vector<Ref<Item>> carriedBy(const Player& player);
  static int countOf(const Player& player, std::uint16_t itemId);
  /// Throws a Refusal when he does not carry it.
  Place placeOf(Player& player, const Item& item) const;
  /// He must have so many.
  void useUp(Player& player, std::uint16_t itemId, int count) const;
  /// In start(): the patron finds a backpack with these in his own, once.
  void giveAtFirst(std::string gift, std::vector<KeptItem> items);

 private:
  void start() override;

  std::deque<int> setRolls_;
};

}  // namespace qn::practice
