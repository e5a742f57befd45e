#pragma once

#include "engine/base/event_loop.h"
#include "engine/protocol/messages/chat.h"
#include "practice/character.h"
#include "practice/client.h"
#include "practice/creature.h"
#include "practice/hook.h"
#include "practice/hook.h"

namespace qn::practice {

/// A character in the game. It stays there for a while when its client is lost. Game has the setters of its values.
class Player : public Creature {
 public:
  Player(const Character& character, const ThingTypes& types);
  Player* player() override { return this; }
  /// As it is kept until the next login.
  Character character() const;

  Vocation vocation() const { return character_.vocation; }
  bool isGameMaster() const { return character_.isGameMaster; }
  std::uint16_t level() const { return character_.level; }
  std::uint32_t mana() const { return mana_; }
  std::uint32_t maxMana() const { return character_.maxMana(); }
  /// Gold in the bank.
  std::uint64_t money() const { return character_.money; }
  /// Bits of PlayerState. They end when he leaves the world.
  std::uint64_t conditions() const { return conditions_; }
  bool has(PlayerState condition) const { return conditions_ & static_cast<std::uint64_t>(condition); }
  /// Without gear and spells.
  std::uint16_t baseSpeed() const { return character_.speed(); }

  // His client

  /// What it speaks; the plainest while he has none.
  const Dialect& dialect() const { return client ? client->dialect() : Dialect::plain(); }
  /// A message or a field that its version lacks is left out.
  template <class T>
  void send(const T& message) {
    if (!client) return;
    client->send(message);
    told(kindOf<T>(), &message);
  }
  /// Each message, after it was sent.
  Hook<const MessageKind&, const void*> told;
  void tell(MessageMode mode, std::string text) { send(event::TextMessage{mode, std::move(text)}); }
  /// Runs an action for him outside of a request. False after a Refusal, whose text he is sent.
  bool attempt(const std::function<void()>& deed);

  Ref<Client> client;
  Ref<Event> leaving;  // when no client comes back

  // Belongings: the topics Belongings and Containers change them.

  static constexpr std::size_t kSlots = 12;  // InventorySlot::Other, which stays empty, to Purse
  std::array<Ref<Item>, kSlots> worn;
  std::map<std::uint8_t, Ref<Item>> open;  // containers by the numbers of their windows

  /// What he wears and carries weighs on him; what lies in the purse does not.
  const Ref<Item>& purse() const { return worn[static_cast<std::size_t>(InventorySlot::Purse)]; }
  bool carries(const Item& item) const;
  /// Ounces.
  std::uint32_t capacity() const { return character_.capacity(); }
  /// Hundredths of an ounce.
  std::int64_t freeCapacity() const;

 private:
  friend class Game;
  Character character_;
  std::uint32_t mana_;
  std::uint64_t conditions_ = 0;
};

/// Whose an effect, a missile or a sound is, for this player.
inline EffectSource effectSource(const Player& viewer, Creature* source) {
  if (!source) return EffectSource::Default;
  return source == &viewer ? EffectSource::Own : source->player() ? EffectSource::OtherPlayer : EffectSource::Creature;
}

}  // namespace qn::practice
