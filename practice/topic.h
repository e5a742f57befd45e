#pragma once

#include "practice/topics.h"

namespace qn::practice {

/// One feature of the game, such as walking or trade: a file in practice/topics/ that ends with TOPIC(file, Class).
/// README.md shows one.
class Topic : public Object {
 public:
  /// Once, when all topics exist: the place for hear, claim, offer, and the game's hooks.
  virtual void start() {}
  /// A client takes over a character: it has the map, and its game starts next. Again when it comes back after a loss.
  virtual void login(Player&) {}
  /// A character leaves the world, and is saved right afterwards. He may have no client any more.
  virtual void logout(Player&) {}
  /// Ten times a second, while somebody plays.
  virtual void tick() {}

 protected:
  Game& game() const { return topics_->game(); }
  /// Another one, which has a header for that.
  template <class T>
  T& topic() const {
    return topics_->get<T>();
  }

  /// Every topic that hears a request gets it. A Refusal is told to the player, and ends only this handler.
  template <class Self, class Request>
  void hear(void (Self::*handler)(Player&, const Request&)) {
    topics_->hear<Request>(std::bind_front(handler, static_cast<Self*>(this)));
  }
  /// Runs before the handlers of `hear`: after a Refusal, or the result true, none of those runs.
  template <class Self, class Request>
  void claim(bool (Self::*handler)(Player&, const Request&)) {
    topics_->claim<Request>(std::bind_front(handler, static_cast<Self*>(this)));
  }
  /// An operation for played tests: `drive.world():name(...)`.
  template <class Function>
  void offer(const std::string& name, Function operation) {
    topics_->offer(name, toCallable(std::move(operation)));
  }

 private:
  friend class Topics;
  Topics* topics_ = nullptr;
};

/// The build looks for it in each file of practice/topics/, under the file's name.
#define TOPIC(file, T) \
  Ref<Topic> makeTopic_##file() { return make<T>(); }

/// One of each, in the order of their files' names (see cmake/topics_list.cmake).
std::vector<Ref<Topic>> makeAllTopics();

}  // namespace qn::practice
