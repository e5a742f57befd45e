#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// What tells two items of one kind apart. A test gives it as `{id = 3276, topics = {wear = {tier = 3}}}`.
struct Wear {
  static constexpr const char* kKeptAs = "wear";
  std::optional<std::uint8_t> tier;
  std::optional<std::uint32_t> seconds, charges;  // that are left; none: as many as a new one has
};
DESCRIBE(Wear, tier, seconds, charges)

inline std::uint8_t tierOf(const Item& item) {
  const Wear* wear = item.findState<Wear>();
  return wear ? wear->tier.value_or(0) : 0;
}

/// Tiers, time and charges. A ring's time runs while it is on a finger; what has run out is gone.
class ItemWear : public Topic {
 public:
  /// Of what he wears there, if it has any.
  void useCharge(Player& player, InventorySlot slot);

 private:
  void start() override;
  void tick() override;
  void passSecond(Player& player);

  int ticks_ = 0;
};

}  // namespace qn::practice
