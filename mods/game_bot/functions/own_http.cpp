// A set's `HTTP` is the client's, with headers, agent and time-outs that hold for the set's requests alone. From it,
// scripts get UTF-8 texts in the game's letters: they compare them with names. What they read from files they may write
// again, so there they ask for that with `inGameLetters`.

#include "engine/base/text.h"
#include "engine/system/http.h"
#include "mods/game_bot/functions/functions.h"

namespace qn::game_bot {

namespace {

/// The settings that scripts write as fields.
constexpr const char* kFields[] = {"timeout", "websocketTimeout", "agent", "enableTimeOut"};

/// Swaps the set's HTTP settings in for its lifetime; changes made meanwhile are saved back to the set.
class HttpSettingsScope {
 public:
  explicit HttpSettingsScope(Http::Settings& own) : own_(own), clients_(Http::the().settings()) {
    Http::the().setSettings(own);
  }
  ~HttpSettingsScope() {
    own_ = Http::the().settings();
    Http::the().setSettings(clients_);
  }
  HttpSettingsScope(const HttpSettingsScope&) = delete;
  HttpSettingsScope& operator=(const HttpSettingsScope&) = delete;

 private:
  Http::Settings &own_, clients_;
};

/// Bytes that are no UTF-8, such as a picture's, stay as they are.
Value inGameLetters(const Value& given) {
  const std::string_view text = given.text();
  return given.isText() && mixedToUtf8(text) == text ? fromUtf8(withoutUtf8Mark(text)) : given;
}

Value hearsGameLetters(const Ref<Callable>& answer) {
  return toCallable([answer](Arguments given) {
    List arguments(given.begin(), given.end());
    if (!arguments.empty()) arguments[0] = inGameLetters(arguments[0]);
    return answer->call(arguments);
  });
}

Value clientField(const char* name) { return Http::the().Object::get(name); }

void showSettings(const LiveTable& table) {
  for (const char* field : kFields) table.set(field, clientField(field));
}

void addHttp(ScriptSet& set) {
  const auto own = std::make_shared<Http::Settings>();
  const LiveTable table = set.names().child("HTTP");
  for (const Name name : Http::type().names()) {
    if (!Http::type().find(name)->isOperation()) continue;
    set.define("HTTP", name.text().c_str(), [own, table, name](Arguments arguments) {
      if (argumentAt(arguments, 0) == table.asValue()) arguments = arguments.subspan(1);  // called with ":"
      const HttpSettingsScope borrowed(*own);
      for (const char* field : kFields)
        if (const Value given = table.get(field); !given.isNone() && given != clientField(field))
          Http::the().set(field, given);
      List given(arguments.begin(), arguments.end());
      if (name == Name("get") || name == Name("post"))
        for (Value& argument : given)
          if (argument.isCallable()) argument = hearsGameLetters(argument.callable());
      const Value result = Http::the().call(name, given);
      showSettings(table);
      return result;
    });
  }
  const HttpSettingsScope borrowed(*own);
  showSettings(table);
}

}  // namespace

void addOwnHttp(ScriptSet& set) {
  addHttp(set);
  set.define("inGameLetters", inGameLetters);
}

}  // namespace qn::game_bot
