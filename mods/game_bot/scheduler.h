#pragma once

#include "engine/script/live_table.h"
#include "mods/game_bot/macro.h"

namespace qn::game_bot {

/// Decides when a set's macros, hotkeys and scheduled calls run.
class Scheduler {
 public:
  explicit Scheduler(ScriptSet& set);
  /// Releases all references to the set.
  void end();

  /// Due macros in their order, then due calls.
  void tick();

  Macro& addMacro(std::int64_t timeout, const std::string& name, const std::string& keys, Ref<Callable> body,
                  Widget* parent);
  std::size_t macroCount() const { return macros_.size(); }
  /// None, with an error message, for keys that are unknown or taken.
  Hotkey* addHotkey(const std::string& keys, const std::string& name, Ref<Callable> body, Widget* parent, bool single);
  void schedule(std::int64_t ms, const Value& callback);
  void delay(std::int64_t ms);
  /// The macro that runs, if it is one.
  const Macro* currentMacro() const { return dynamic_cast<const Macro*>(current_); }

  void keyDown(const std::string& keys);
  void keyUp(const std::string& keys);
  void keyPress(const std::string& keys);

  /// Marks its task as the running one for its scope: the one that `delay` applies to.
  class Execution {
   public:
    Execution(Scheduler& scheduler, Task& task) : scheduler_(scheduler), outer_(scheduler.current_) {
      scheduler.setCurrent(&task);
    }
    ~Execution() { scheduler_.setCurrent(outer_); }
    Execution(const Execution&) = delete;
    Execution& operator=(const Execution&) = delete;

   private:
    Scheduler& scheduler_;
    Task* outer_;
  };

 private:
  void setCurrent(Task* task);
  void runMacros();
  void runScheduled();
  Hotkey* hotkeyOf(const std::string& keys) const;
  bool hasKey(const std::string& keys) const;

  ScriptSet& set_;
  std::vector<Ref<Macro>> macros_;
  std::vector<Ref<Hotkey>> hotkeys_;
  LiveTable scheduled_;  // {execution, callback} by rising time; scripts know it as _scheduler
  Task* current_ = nullptr;
};

/// "Heal", or "Heal [F1]".
std::string switchText(const std::string& name, const std::string& keys);

}  // namespace qn::game_bot
