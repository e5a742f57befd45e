#pragma once

#include "engine/protocol/messages/actions.h"
#include "practice/topic.h"

namespace qn::practice {

/// Finds and moves items. Every change is sent to all clients that it concerns.
class Belongings : public Topic {
 public:
  // These throw a Refusal.

  /// The item that a request names, within his reach.
  Place find(Player& player, const ThingRef& wanted) const;
  /// The same on the map as far as he sees.
  Place findInSight(Player& player, const ThingRef& wanted) const;
  Place findCarried(Player& player, std::uint16_t itemId) const;
  Place findCarried(Player& player, const std::function<bool(const Item&)>& isWanted) const;
  /// Where something comes that he drops there.
  Place destination(Player& player, const Position& at) const;
  /// So many pieces, as by his own hand: they must fit, and he must be able to carry them.
  void move(Player& player, const Place& from, const Place& to, int count);

  // These make no checks.

  /// In a bag, or in one within it: a stack that takes all of the item, or else a free slot.
  static std::optional<Place> roomFor(const Item& item, const Ref<Item>& bag);
  /// How many pieces of such an item his bags have room for, whatever it weighs.
  static int piecesWithRoom(const Player& player, const Item& item);

  /// Removes so many pieces and returns them; to use them up, discard the result.
  Ref<Item> take(Player& player, const Place& from, int count = 1);
  void put(Player& player, const Place& to, const Ref<Item>& item);
  /// Into his bags. What has no room there falls before his feet, which he is told.
  void give(Player& player, const Ref<Item>& item);
  /// False for an id that the game's data lack.
  bool become(Player& player, const Place& place, std::uint16_t id);
  /// Something else about the item there is different.
  void changed(Player& player, const Place& place);
  void sendCapacity(Player& player) const;

 private:
  void start() override;
  void login(Player& player) override;
  void onEquip(Player& player, const request::EquipItem& equip);
  void onMove(Player& player, const request::Move& move);
  void move(Player& player, const request::Move& move, const std::optional<Place>& carriedTo);
  /// A place that he chose before he walked here, with what lies there now.
  Place presentPlace(const Player& player, Place chosen) const;
  void onMoveUp(Player& player, const request::MoveToParentContainer& move);
  /// Into his bags, as far as they have room.
  void pickUp(Player& player, const Place& from);
  /// What he wore there goes where the new item lay, or into his bags when that is not his own.
  void putOn(Player& player, const Place& from, InventorySlot slot, int count);
  bool hasSlot(const Player& player, const Item& item, int count, const Place& from, const Place& to) const;
  void checkRoom(Player& player, const Item& item, int count, const Place& from, const Place& to) const;
  void sendCarried(Player& player) const;
  // Unlike take, put and changed, these leave it to the caller to raise carriedChanged when all is in its place.
  Ref<Item> remove(Player& player, const Place& from, int count);
  void insert(Player& player, const Place& to, const Ref<Item>& item, bool inFront = false);
  void tellOf(Player& player, const Place& place);
};

}  // namespace qn::practice
