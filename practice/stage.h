#pragma once

#include "practice/server.h"

namespace qn::practice {

/// A practice world in the hands of a test, in the test's own process: what the server says, what clients asked for,
/// and who and what is where. Scripts of tests call it by the same names.
class Stage : public Object {
  OBJECT(Stage)
 public:
  explicit Stage(const Server::Options& options);
  void destroy() override;

  Server& server() { return *server_; }
  int port() const { return server_->port(); }
  /// Those that are left out are as usual.
  void setConditions(const Conditions& conditions) { server_->conditions = conditions; }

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

 private:
  Player& player(const std::string& character) const;

  Ref<Server> server_;
  std::vector<std::pair<std::string, Value>> requests_;
};

}  // namespace qn::practice
