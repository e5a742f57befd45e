/*
 * Runs a script's callback under guard: `run` turns away a destroyed or delayed task, marks the
 * run with the set's scheduler for as long as the body lasts, and warns when the body took more
 * than 100 ms. Scripts reach the same path through `callback`.
 */
#include "mods/game_bot/task.h"

#include "engine/base/clock.h"
#include "engine/script/script_host.h"
#include "mods/game_bot/fields.h"
#include "mods/game_bot/scheduler.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {

namespace {
constexpr std::int64_t kSlowMs = 100;
}

Class& Task::type() {
  static Class c = Class::of<Task>("Task", Object::type())
                       .nameSpace()
                       .property("name", &readField<&Task::name_>, &writeField<&Task::name_>)
                       .property("delay", &readField<&Task::delay>, &writeField<&Task::delay>)
                       .property("lastExecution", &readField<&Task::lastExecution>, &writeField<&Task::lastExecution>)
                       .operation("callback", &Task::run);
  return c;
}

Task::Task(ScriptSet& set, const char* kind, std::string name, Ref<Callable> body)
    : lastExecution(set.now()),
      set_(&set),
      kind_(kind),
      name_(std::move(name)),
      place_(ScriptHost::the().callerPlace()),
      body_(std::move(body)) {}

void Task::destroy() {
  body_ = nullptr;
  Object::destroy();
}

ScriptSet& Task::set() const { return static_cast<ScriptSet&>(needed(set_.get())); }

bool Task::run(Arguments arguments) {
  if (isDestroyed()) return false;
  ScriptSet& set = this->set();
  // The bound itself still holds the task back: with a delay of 500 it is skipped at 500 and runs
  // at 501.
  if (delay && *delay >= set.now()) return false;
  const Scheduler::Execution execution(set.scheduler(), *this);
  const std::int64_t start = freshMillis();
  body_->call(arguments);
  if (const std::int64_t took = freshMillis() - start; took > kSlowMs) {
    // Only an object of exactly this class counts as a handler; one of a derived class is also
    // reported by its name.
    const bool isHandler = &classOf() == &Task::type();
    set.warn(fmt::format("Slow {} ({}ms): {}{}", kind_, took, isHandler ? "" : name_ + " - ", place_));
  }
  return true;
}

}  // namespace qn::game_bot
