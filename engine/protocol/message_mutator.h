#pragma once

#include <map>
#include <random>

#include "engine/protocol/message.h"

namespace qn {

/// Makes well-formed messages with wrong contents, for tests and fuzzers. Wholly random ones would be turned away at
/// the first unknown id, so it learns from true messages and spoils only some of their values.
class MessageMutator {
 public:
  explicit MessageMutator(unsigned seed) : random_(seed) {}
  void seed(unsigned seed) { random_.seed(seed); }

  void learn(const MessageKind& kind, const Value& fields);
  /// Opcode first. Empty when the dialect lacks the kind.
  std::string make(const MessageKind& kind, const Dialect& dialect);

 private:
  /// A bounded choice of all that was added.
  using Examples = std::vector<Value>;
  void keep(Examples& examples, const Value& value);
  void learnFields(const std::string& name, const Value& value);
  /// A value that a field of this name has had, or none.
  Value example(const std::string& name);
  void makePlausible(const std::string& name, Value& value);
  /// For a kind that was never heard, and for what the true server always leaves empty.
  Value invent(const MessageKind& kind, const Dialect& dialect);

  /// Each part is spoiled with a chance of one in `rarity`. In JSON a value may also change its type.
  void spoil(const std::string& name, Value& value, std::size_t rarity, bool isJson);
  void spoilList(List& list);
  Value spoiledNumber(const Value& number);
  std::string spoiledText(std::string text);
  std::string spoiledJson(const std::string& text);

  std::size_t below(std::size_t end) { return random_() % end; }
  template <class Choices>
  const auto& pick(const Choices& choices) {
    return choices[below(std::size(choices))];
  }

  std::mt19937 random_;
  std::map<std::string, Examples> messages_, fields_;  // by name
};

}  // namespace qn
