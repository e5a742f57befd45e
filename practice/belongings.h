#pragma once

#include "engine/protocol/messages/actions.h"
#include "engine/protocol/messages/containers.h"
#include "practice/game.h"

namespace qn::practice {

/// What players do with things: look, use, turn, carry, wear, and open.
class Belongings {
 public:
  explicit Belongings(Game& game);

  void on(Player& player, const request::Look& look);
  void on(Player& player, const request::Use& use);
  void on(Player& player, const request::UseInventoryItem& use);
  void on(Player& player, const request::Rotate& rotate);
  void on(Player& player, const request::Move& move);
  void on(Player& player, const request::OpenContainer& open);
  void on(Player& player, const request::CloseContainer& close);
  void on(Player& player, const request::OpenParentContainer& open);

 private:
  /// Where an item lies, or could: in a container, worn, or else on a square of the map.
  struct Place {
    Ref<Item> container;
    InventorySlot slot = InventorySlot::Other;
    Position square;
    Ref<Item> item;  // what lies there, or none
    bool isOnMap() const { return !container && slot == InventorySlot::Other; }
  };

  // These throw a Refusal.
  Place find(Player& player, const ThingRef& wanted) const;
  Place findCarried(Player& player, std::uint16_t itemId) const;
  Place destination(Player& player, const Position& at) const;
  void checkRoom(const Player& player, const Item& item, int count, const Place& from, const Place& to) const;
  void use(Player& player, const Place& place);
  void open(Player& player, const Ref<Item>& container, std::optional<std::uint8_t> number);

  /// Takes so many pieces away.
  Ref<Item> take(Player& player, const Place& from, int count);
  void put(Player& player, const Place& to, const Ref<Item>& item);
  /// The item there became another, or more, or less.
  void changed(Player& player, const Place& place);
  bool become(Player& player, const Place& place, std::uint16_t id);

  /// Gives `message(number)` to every player who has the container open.
  template <class Message>
  void tellOpen(const Item& container, Message&& message) const {
    for (const Ref<Player>& player : game_.players())
      for (const auto& [number, item] : player->open)
        if (item == &container) player->send(message(number));
  }
  bool isInReach(const Player& player, const Item& item) const;
  void closeWhatIsFar(Player& player) const;

  Game& game_;
};

}  // namespace qn::practice
