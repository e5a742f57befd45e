#pragma once

#include "engine/protocol/messages/rewards.h"
#include "practice/topic.h"

namespace qn::practice {

/// The five blessings, by their numbers from 1, and what a death costs. The priest gives all of them for the asking.
class Blessings : public Topic {
 public:
  static constexpr int kCount = 5;

  static const char* nameOf(int blessing);

  bool has(Player& player, int blessing) const;
  int count(Player& player) const;
  /// Throws for a number that is none of them.
  void give(Player& player, int blessing);
  /// Takes his blessings, and a share of his experience that they lessen.
  void payForDeath(Player& player);
  /// Of what a death would cost him, in percent.
  int lossReduction(Player& player) const;

 private:
  void start() override;
  void login(Player& player) override { send(player); }
  void onDialog(Player& player, const request::RequestBlessings&);
  void send(Player& player) const;
};

}  // namespace qn::practice
