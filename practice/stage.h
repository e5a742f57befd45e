#pragma once

#include "practice/server.h"

namespace qn::practice {

/// Throws when a message of this kind lacks a field that a test has named.
void requireFields(const MessageKind& kind, const Value& fields);

/// A test's control over a practice world in its own process: what the server sends, what clients have requested, and
/// who and what is where. Lua tests call it by the same names.
class Stage : public Object {
  OBJECT(Stage)
 public:
  explicit Stage(const Server::Options& options);
  void destroy() override;

  Server& server() { return *server_; }
  int port() const { return server_->port(); }
  int webPort() const { return server_->webPort(); }
  /// Those that are left out are as usual.
  void setConditions(const Value& conditions);

  /// Any message of the server by its name, to one character's client or to all. False when nobody can hear it; throws
  /// for a name or a field that does not exist.
  bool send(const std::string& name, const Value& fields, const std::optional<std::string>& character);
  /// The fields of every request of this name so far, oldest first.
  std::vector<Value> requests(const std::string& name) const;

  /// Gives its number.
  std::uint32_t addCreature(CreatureData data, const Position& at);
  // These name a character in the game, and throw when there is none.
  void moveTo(const std::string& character, const Position& at);
  void kick(const std::string& character) { server_->kick(player(character)); }
  void drop(const std::string& character) { server_->drop(player(character)); }

  /// Of a character by his name, or of any creature by its number.
  void setHealth(const Value& who, std::int64_t health);
  void setMana(const std::string& character, std::int64_t mana) { game().setMana(player(character), mana); }
  /// Gold in the bank.
  void setMoney(const std::string& character, std::uint64_t money) { game().setMoney(player(character), money); }
  /// All bits of PlayerState at once.
  void setStates(const std::string& character, std::uint64_t states);
  void setLevel(const std::string& character, std::uint16_t level) { game().setLevel(player(character), level); }
  // An item is its id, or a KeptItem: `{id = 2854, contents = {{id = 3031, count = 50}}}`.
  /// Into a bag of his, or into this slot in place of what he wears there.
  void give(const std::string& character, const Value& item, std::optional<InventorySlot> slot);
  void place(const Position& at, const Value& item);

 protected:
  /// What topics offer.
  Value part(Name name) const override;

 private:
  Game& game() const { return server_->game(); }
  Player& player(const std::string& character) const { return game().player(character); }
  Ref<Item> newItem(const Value& item) const;

  Ref<Server> server_;
  std::vector<std::pair<std::string, Value>> requests_;
};

}  // namespace qn::practice
