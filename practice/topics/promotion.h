#pragma once

#include "engine/protocol/messages/wheel.h"
#include "practice/topic.h"

namespace qn::practice {

/// The progression wheel of promoted characters, and its gems. Unrevealed gems and fragments are items: a client is
/// told how many he carries.
class Promotion : public Topic {
 public:
  /// Bonus promotion points, which are kept.
  void grantPoints(Player& player, int points);

 private:
  void start() override;
  void onRequest(Player& player, const request::RequestWheel& request);
  void onApply(Player& player, const request::ApplyWheel& apply);
  void onGemAction(Player& player, const request::SendGemAction& action);
  bool readScroll(Player& player, const Place& place);

  /// None for one who cannot use the wheel.
  Vocation wheelVocationOf(const Player& player) const;
  void checkUsable(const Player& player) const;
  void apply(Player& player, const request::ApplyWheel& apply);
  void reveal(Player& player, int quality);
  void switchDomain(Player& player, int gemId);
  void destroyGem(Player& player, int gemId);
  void enhance(Player& player, int modId, bool supreme);
  /// Gold and so many items, both or neither.
  void charge(Player& player, std::uint64_t price, std::uint16_t itemId, unsigned count);

  void answer(Player& viewer, Player& owner);
  void countSupplies(Player& player, bool tellAll);
};

}  // namespace qn::practice
