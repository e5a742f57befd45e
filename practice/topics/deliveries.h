#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// How what was bought for coins reaches a character, and what the goods do that only the shops sell. Outfits and
/// mounts come through Wardrobe, blessings through Blessings.
class Deliveries : public Topic {
 public:
  /// In a container and in all that lie in it.
  static int freeSlots(const Item& container);
  /// Into his backpack, all of them or none: false when they do not fit or are too heavy.
  bool addItems(Player& player, std::uint16_t itemId, int count);
  /// The same for one item that can be used so many times.
  bool addChargedItem(Player& player, std::uint16_t itemId, std::uint32_t charges);
  /// So many of each item into his store inbox, where they weigh nothing. Throws a Refusal when not all have room.
  void sendToInbox(Player& player, const std::map<std::uint16_t, int>& counts);
  /// Of half as much experience again, after the one that may be running.
  void addBoost(Player& player, int seconds);
  void takeToTemple(Player& player);
  /// To his account, for all of its characters.
  void addPremiumDays(Player& player, int days);

 private:
  void start() override;
  /// In full stacks.
  std::vector<Ref<Item>> newItems(std::uint16_t itemId, int count) const;
  bool addAll(Player& player, const std::vector<Ref<Item>>& items);
  /// Changes a full stack of coins into one of the next kind. False for anything else.
  bool convert(Player& player, const Place& converter, const Place& coins);
  void convertAll(Player& player, const Place& converter);
};

}  // namespace qn::practice
