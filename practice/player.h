#pragma once

#include <deque>

#include "engine/base/event_loop.h"
#include "engine/protocol/messages/chat.h"
#include "practice/character.h"
#include "practice/client.h"
#include "practice/creature.h"

namespace qn::practice {

/// What a player wants and cannot have: he is told why.
class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A character in the game. It stays there for a while when its client is lost.
class Player : public Creature {
 public:
  Player(const Character& character, const ThingTypes& types);
  Player* player() override { return this; }
  /// As it is kept until the next login.
  Character character() const;
  std::uint16_t level() const { return character_.level; }

  template <class T>
  void send(const T& message) {
    if (client) client->send(message);
  }
  void tell(MessageMode mode, std::string text) { send(event::TextMessage{mode, std::move(text)}); }
  /// All that a client must know of its own character when the game starts.
  void sendStatus();
  /// Minutes of the day.
  void sendTime(int minute);

  // Belongings

  static constexpr std::size_t kSlots = 11;  // InventorySlot::Other, which stays empty, to Ammo
  std::array<Ref<Item>, kSlots> worn;
  std::map<std::uint8_t, Ref<Item>> open;  // containers by the numbers of their windows

  bool carries(const Item& item) const;
  /// Hundredths of an ounce.
  std::int64_t freeCapacity() const;
  void sendCarried();

  // Steps that are still to be taken: those that were asked for one by one, then those of a whole way.
  std::deque<Direction> steps, way;
  std::int64_t readyAt = 0;  // for the next one, in milliseconds of the clock
  Ref<Event> nextStep;

  Ref<Client> client;
  Ref<Event> leaving;  // when no client comes back

 private:
  Character character_;
};

}  // namespace qn::practice
