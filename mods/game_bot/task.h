#pragma once

#include <optional>
#include <string>

#include "engine/base/class.h"

namespace qn::game_bot {

class ScriptSet;

/// What macros, hotkeys and event handlers have in common: a body that is timed, and that `delay` holds back.
class Task : public Object {
  OBJECT(Task)
 public:
  /// The kind is what the report of a slow body calls it: "macro", "onTalk".
  Task(ScriptSet& set, const char* kind, std::string name, Ref<Callable> body);
  void destroy() override;

  /// False when it is held back. Throws what the body throws.
  bool run(Arguments arguments);
  const std::string& name() const { return name_; }

  /// It is skipped until the set's clock has passed this time.
  std::optional<std::int64_t> delay;
  std::int64_t lastExecution = 0;

 protected:
  /// Throws when the set has ended.
  ScriptSet& set() const;

 private:
  Weak<Object> set_;
  const char* kind_;
  std::string name_, place_;
  Ref<Callable> body_;
};

}  // namespace qn::game_bot
