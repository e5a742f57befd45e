/*
 * Builds the tables of names that scripts of the world may reach: a chosen part of Lua's own
 * functions, statements for the database, and questions to the game. Each C++ function is wrapped
 * as a callable and put into a record or table. `standardGlobals` makes the base table, and the
 * two other functions give records for the caller to add to it. Their callables hold the database
 * and the game weakly, so a script that keeps one does not keep the world alive.
 */
#include "practice/scripting/script_libraries.h"

#include "engine/base/class.h"
#include "engine/base/log.h"
#include "engine/protocol/raw_message.h"
#include "engine/script/script_host.h"
#include "engine/system/data.h"
#include "practice/shop_looks.h"

namespace qn::practice {
namespace {

// What is not named in these lists does not reach the scripts from the interpreter; a script that
// needs another function needs its name here.
constexpr const char* kFunctions =
    "assert error getmetatable ipairs next pairs pcall rawequal rawget rawset select setmetatable tonumber tostring "
    "type unpack xpcall";
// By name, since a client in the same process adds to the interpreter's own tables.
constexpr std::pair<const char*, const char*> kLibraries[] = {
    {"string", "byte char find format gmatch gsub len lower match rep reverse sub upper"},
    {"table", "concat insert remove sort"},
    {"math", "abs ceil floor fmod huge max min random sqrt"},
    {"os", "date difftime time"},
};

/// A statement of a script is its text, followed by its values.
template <class Run>
Value statement(Run run) {
  // The first argument becomes the SQL text and the others its bound values. Only a DatabaseError
  // turns into a logged line and nil; a call without arguments, or any other exception, goes on to
  // the caller.
  return toCallable([run](Arguments arguments) -> Value {
    if (arguments.empty()) throw std::runtime_error("a statement is missing");
    try {
      return run(fromValue<std::string>(arguments[0]), List(arguments.begin() + 1, arguments.end()));
    } catch (const DatabaseError& failure) {
      error("A statement failed: {}", failure.what());
      return {};
    }
  });
}

/// A line of the log, with a tab between the values.
Value print(Arguments values) {
  std::vector<std::string> texts;
  for (const Value& value : values) texts.push_back(value.asText());
  info("{}", join(texts, "\t"));
  return {};
}

/// Of the creatures and monsters of the game data.
std::vector<std::string> creatureNames(const ThingTypes& types) {
  std::vector<std::string> names;
  // Looks that the shop counts as outfits are left out, so this adds the other creature looks up
  // to the last mount. A name can occur more than once, since nothing removes duplicates.
  for (int look = 1; look <= kShopMounts.last; ++look)
    if (const ThingType* type = types.thingType(look, ThingCategory::Creature); type && !kShopOutfits.holds(look))
      names.push_back(type->name());
  for (const Race& race : types.racesByName("")) names.push_back(race.name);
  return names;
}

}  // namespace

Value standardGlobals() {
  ScriptHost& host = ScriptHost::the();
  // A fresh table on each call, so names that scripts set do not end up in the interpreter's own
  // globals.
  const Value globals = host.newTable();
  for (const std::string_view each : words(kFunctions)) {
    const std::string name(each);
    host.setField(globals, name.c_str(), host.global(name.c_str()));
  }
  for (const auto& [library, names] : kLibraries) {
    Record functions;
    // Each library is copied function by function into a new record. A script that replaces
    // `string.len` changes its own copy. If the interpreter has no such table, the library is
    // there but empty.
    if (const Value own = host.global(library); own.isTable())
      for (const std::string_view name : words(names)) functions.set(name, host.field(own, std::string(name).c_str()));
    host.setField(globals, library, functions);
  }
  for (const auto& [name, value] : Record{
           {"json", Record{{"encode", toCallable([](const Value& value) { return jsonEncode(value.plain()); })},
                           {"decode", toCallable([](const std::string& text) { return jsonDecode(text); })}}},
           {"RawMessage", Record{{"create", toCallable([] { return make<RawMessage>(); })}}},
           {"print", toCallable(print)},
           {"SEX_FEMALE", toValue(Sex::Female)},
           {"SEX_MALE", toValue(Sex::Male)},
           {"MESSAGE_ORANGE", toValue(MessageMode::MonsterSay)},
           {"EFFECT_TELEPORT", 10},
       })
    host.setField(globals, name.c_str(), value);
  return globals;
}

Record databaseLibrary(Database& database) {
  const Weak<Database> db = &database;
  const auto executeLater = [db](const std::string& sql, const List& values) {
    db->executeLater(sql, values);
    // True says that the statement was handed over, not that it succeeded.
    return true;
  };
  const auto transaction = [db](const Ref<Callable>& work) {
    // Whether the script's function returned something true is what the database gets as the
    // result of the work. This one is not wrapped by `statement`, so a DatabaseError from the
    // transaction itself is not turned into nil here.
    return db->transaction([&] { return work->call({}).isTrue(); });
  };
  return {
      {"query",
       statement([db](const std::string& sql, const List& values) { return toValue(db->query(sql, values)); })},
      {"execute", statement([db](const std::string& sql, const List& values) { return db->execute(sql, values); })},
      {"executeLater", statement(executeLater)},
      {"transaction", toCallable(transaction)},
  };
}

Record gameDataLibrary(Game& world, const DiskFolder& dataFolder) {
  const Weak<Game> game = &world;
  const auto getItemType = [game](int id) -> Value {
    const ThingType* type = game->land().types().thingType(id);
    if (!type) return {};
    // An item is made just to ask its weight, which the type alone is not asked for. An unknown id
    // has already given nil.
    return Record{{"clientId", id}, {"name", type->name()}, {"weight", game->newItem(id)->weight()}};
  };
  const auto getDistance = [](const Position& a, const Position& b) {
    // The larger of the two differences, as diagonal steps count once: from (100, 100) to (103,
    // 98) it is 3. The floor is not considered.
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
  };
  return {
      {"getItemType", toCallable(getItemType)},
      {"getDistance", toCallable(getDistance)},
      {"getCreatureNames", toCallable([game] { return creatureNames(game->land().types()); })},
      {"findCharacter", toCallable([game](const std::string& name) { return game->roster().characterNamed(name); })},
      {"showEffect", toCallable([game](const Position& at, std::uint16_t id) { game->showEffect(at, id, nullptr); })},
      {"readFile", toCallable([dataFolder](const std::string& path) { return dataFolder.read(path); })},
  };
}

}  // namespace qn::practice
