// A set's `HTTP`: the client's, with headers, agent and time-outs that hold for the set's requests alone.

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

Value clientField(const char* name) { return Http::the().Object::get(name); }

void showSettings(const LiveTable& table) {
  for (const char* field : kFields) table.set(field, clientField(field));
}

}  // namespace

void addOwnHttp(ScriptSet& set) {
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
      const Value result = Http::the().call(name, arguments);
      showSettings(table);
      return result;
    });
  }
  const HttpSettingsScope borrowed(*own);
  showSettings(table);
}

}  // namespace qn::game_bot
