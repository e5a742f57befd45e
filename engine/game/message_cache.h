#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/game/heard.h"

namespace qn {

/// What the server has said in one session: the latest message of each kind, and every message of the login.
class MessageCache {
 public:
  template <class Event>
  void keep(const Event& event) {
    const MessageKind* kind = &kindOf<Event>();
    Body& latest = latest_.try_emplace(kind, nullptr, kind->destroy).first->second;
    if (!latest) latest.reset(kind->create());
    *static_cast<Event*>(latest.get()) = event;
    if (isLoginOver_ || login_.size() >= kLongestLogin) return;
    login_.push_back({kind, Body(kind->create(), kind->destroy)});
    *static_cast<Event*>(login_.back().body.get()) = event;
  }
  const void* latest(const MessageKind& kind) const;

  /// See Session::catchUp.
  void catchUp(const std::function<void()>& connecting);
  bool isCatchingUp() const { return ListenerRecorder::isNoting() && !isLoginOver_; }
  void endLogin();

 private:
  static constexpr std::size_t kLongestLogin = 10000;  // messages; a server may never start the game
  using Body = std::unique_ptr<void, void (*)(void*)>;
  struct Kept {
    const MessageKind* kind;
    std::shared_ptr<void> body;  // a handler may end the session while it reads
  };

  std::unordered_map<const MessageKind*, Body> latest_;
  std::vector<Kept> login_;
  bool isLoginOver_ = false;
};

}  // namespace qn
