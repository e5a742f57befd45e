#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/class.h"

struct lua_State;

namespace qn {

/// The interpreter for what players write or change (Lua 5.1): the bot's script sets, the terminal, the user
/// script, and the small expressions in layouts and templates.
///
/// Scripts see described objects as they are: fields, operations with ":", signals as "on..." slots.
class ScriptHost {
 public:
  static ScriptHost& the();

  struct Compiled {
    Ref<Callable> function;
    std::string error;  // names source and line when there is no function
  };
  /// Compiles statements. Their only global names are those of the environment (a script's table; none: the
  /// global names). Only source text is accepted, never compiled code.
  Compiled compile(std::string_view text, const std::string& source, const std::vector<std::string>& parameters = {},
                   const Value& environment = {});
  /// The same for an expression, whose value the function gives.
  Compiled compileExpression(std::string_view text, const std::string& source,
                             const std::vector<std::string>& parameters = {}, const Value& environment = {});

  /// Runs a file with the global names. Throws when it cannot be read or compiled, and when it fails.
  Value runFile(const std::string& path, const std::vector<std::string>& parameters = {}, Arguments arguments = {});

  Value global(const char* name);
  void setGlobal(const char* name, const Value& value);
  /// Publishes a class record: scripts connect handlers to it that hear every instance.
  void publish(Class& c);
  /// Publishes a C++ function: `publish("tr", [](std::string text) { ... })`.
  template <class F>
  void publish(const char* name, F function) {
    setGlobal(name, toCallable(std::function(std::move(function))));
  }

  /// A new, empty table of the interpreter, whose missing names are looked up in another one when given.
  Value newTable(const Value& fallBack = {});
  Value field(const Value& table, const char* name);
  void setField(const Value& table, const char* name, const Value& value);

  /// Where the running scripts stand, innermost first.
  std::string stackTrace();
  /// The file and line of the script that called into C++, or into a folder that is passed over; "lua" when unknown.
  std::string callerPlace();
  /// Mistakes in calls of this folder's functions are told with the place of the call.
  static void passOver(const std::string& folder);
  int memoryInKilobytes();

  /// For code that adds whole libraries to the interpreter.
  lua_State* state() { return state_; }

 private:
  ScriptHost();
  lua_State* state_;
};

}  // namespace qn
