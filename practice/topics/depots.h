#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// Whether the market and the stash take items of this type: gold they do not.
bool isTraded(const ThingType& type);
/// Whether they take this one. It is as good as new then, but for its tier.
bool isTraded(const Item& item);

/// What a character keeps behind every locker: his depot chest with its boxes, his inbox and his supply stash.
class Depots : public Topic {
 public:
  static constexpr std::uint16_t kChest = 3502, kMarket = 12903, kStash = 12904;
  using Stash = std::map<std::uint16_t, std::uint32_t>;  // pieces by item id

  bool isAtLocker(const Player& player) const { return isBesideLocker(player.position()); }

  /// The chest holds only its boxes. Belongings changes what lies in these two.
  Ref<Item> chest(Player& player) const;
  Ref<Item> inbox(Player& player) const;
  Stash& stash(Player& player) const;

  /// Throws a Refusal unless he stands at a locker.
  void requireLocker(const Player& player) const;

  /// Into the inbox, also of a character who does not play now.
  void deliver(std::uint32_t characterId, const std::vector<KeptItem>& items);

 private:
  void start() override;
  void login(Player& player) override;
  void logout(Player& player) override { keep(player); }

  bool isBesideLocker(const Position& at) const;
  /// His own, which opens in place of each one on the map. Made when it is first needed.
  const Ref<Item>& locker(Player& player) const;
  /// Market and stash stand in it for the clients that know them.
  void furnish(Player& player, Item& locker) const;
  void keep(Player& player) const;
};

}  // namespace qn::practice
