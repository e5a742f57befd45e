#pragma once

#include "engine/protocol/numbers.h"
#include "practice/topic.h"

namespace qn::practice {

/// What a character pays with: the coins that he carries, his gold in the bank, and every other balance that clients
/// know as a resource. All are kept, and sent at login and whenever they change.
///
///     void start() override { topic<Money>().keep(ResourceType::ForgeDust, 100); }
///     ...
///     topic<Money>().spend(player, ResourceType::ForgeDust, 60, "You do not have enough dust.");
///     topic<Money>().pay(player, 25'000);
class Money : public Topic {
 public:
  static constexpr std::uint16_t kGoldCoin = 3031;

  // Gold

  /// The worth of the coins that he wears and has in his bags.
  std::uint64_t carried(const Player& player) const;
  /// Carried and in the bank.
  std::uint64_t total(const Player& player) const { return carried(player) + player.money(); }
  /// With his coins, which gives change, and the rest from the bank. Throws a Refusal when both are not enough.
  void pay(Player& player, std::uint64_t price);
  /// In as few coins as can be. What he cannot carry goes into the bank, which he is told.
  void giveCoins(Player& player, std::uint64_t gold);
  /// So much of what he carries, which must be enough; he gets change.
  void takeCoins(Player& player, std::uint64_t gold);
  /// Into the bank, also for a character who does not play now.
  void credit(std::uint32_t characterId, std::uint64_t gold);

  // Balances of any kind. BankBalance is Game's money; GoldEquipped can only be read.

  /// In start(): from now on this kind is sent at login, and a character who never had it begins with so much. Coins
  /// and TransferableCoins belong to his account (see Roster), and are also sent as the store's ParseStoreGetCoin.
  void keep(ResourceType kind, std::uint64_t atFirst = 0) { atFirst_[kind] = atFirst; }
  std::uint64_t balance(const Player& player, ResourceType kind) const;
  void setBalance(Player& player, ResourceType kind, std::uint64_t amount);
  void add(Player& player, ResourceType kind, std::uint64_t amount);
  /// Throws a Refusal with that text when he has less.
  void spend(Player& player, ResourceType kind, std::uint64_t amount,
             const std::string& refusal = "You do not have enough of it.");
  /// Tells his client again.
  void send(Player& player, ResourceType kind) const;

 private:
  void start() override;
  void login(Player& player) override;

  std::map<ResourceType, std::uint64_t> atFirst_{{ResourceType::Coins, 0}, {ResourceType::TransferableCoins, 0}};
};

}  // namespace qn::practice
