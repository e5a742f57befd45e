#pragma once

#include "engine/protocol/message.h"
#include "practice/game.h"

namespace qn::practice {

class Topic;

/// All topics of a game, and which of them hear which request. See Topic for what they are.
class Topics {
 public:
  /// Those of practice/topics/, and further ones of a test.
  explicit Topics(Game& game, const std::vector<Ref<Topic>>& more = {});
  Topics(const Topics&) = delete;
  ~Topics();
  /// Ends their timers.
  void end();

  Game& game() const { return game_; }
  template <class T>
  T& get() const {
    return static_cast<T&>(get(typeid(T)));
  }

  /// Reads and answers the requests of one message. Throws BrokenMessage for what is none.
  void answer(Player& player, InputMessage& message);
  void login(Player& player);
  void logout(Player& player);
  void tick();

  template <class Request, class Handler>
  void hear(Handler handler) {
    listeners_[&kindOf<Request>()].hearing.push_back(withBody<Request>(std::move(handler)));
  }
  template <class Request, class Handler>
  void claim(Handler handler) {
    listeners_[&kindOf<Request>()].claim.add(withBody<Request>(std::move(handler)));
  }

  // For tests

  void offer(const std::string& name, Value operation);
  /// None when no topic offers it.
  const Value& offered(std::string_view name) const { return offered_.get(name); }
  /// Hears every request with its fields, before it counts.
  std::function<void(const MessageKind&, const Value& fields)> onRequest;

 private:
  struct Listeners {
    Claim<Player&, const void*> claim;
    std::vector<std::function<void(Player&, const void*)>> hearing;
  };
  template <class Request, class Handler>
  static auto withBody(Handler handler) {
    return [handler](Player& player, const void* body) { return handler(player, *static_cast<const Request*>(body)); };
  }
  Topic& get(std::type_index type) const;
  void answer(Player& player, const Listeners& listeners, const void* body);

  Game& game_;
  std::vector<Ref<Topic>> all_;
  std::unordered_map<std::type_index, Topic*> byType_;
  std::unordered_map<const MessageKind*, Listeners> listeners_;
  Record offered_;
};

}  // namespace qn::practice
