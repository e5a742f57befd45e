/*
 * Gives scripts the operations on a Config and turns their values into texts and back. What set
 * and setDefault receive goes through shaped(); the typed getters go through valueOr(), which
 * stores a given default before reading, and then parse the text. The node operations pass by
 * shaped() and use nodeOf() instead, so numbers and flags in a node keep their kind.
 */
#include "engine/base/geometry.h"
#include "engine/base/record_keys.h"
#include "engine/system/settings.h"

// The script interface of settings. Values are texts there: `set` writes points, sizes, colours and the like as layouts
// do, and the getters parse that form. Nodes keep their types.

namespace qn {

namespace {

// The order of the tests decides for records that fit several: x with width is a rectangle, x
// without it a point, and r is asked last. So x 5, y 3, r 1 becomes "5 3", and with z 7 in place
// of r "5 3 7". What fits none of them goes on unchanged.
Value shaped(const Value& given) {
  const Value value = given.plain();
  const Record& record = value.record();
  if (record.has("x") && record.has("width")) return fromValue<Rect>(value).text();
  if (record.has("x")) {  // a square of the map has a floor too
    const Value& floor = record.get("z");
    return fromValue<Point>(value).text() + (floor.isNone() ? "" : " " + floor.asText());
  }
  if (record.has("width")) return fromValue<Size>(value).text();
  if (record.has("r")) return fromValue<Color>(value).text();
  return value;
}

// Nodes, lists and none have no text here and read as empty.
std::string textOf(const Value& value) {
  return value.isText() || value.isNumber() || value.isFlag() ? value.asText() : "";
}

// A key that is there wins over the default. The result is a reference, so it is to be used before
// the settings change again.
const Value& valueOr(Config& config, const std::string& key, const Value& otherwise) {
  if (!otherwise.isNone()) config.setDefault(key, shaped(otherwise));
  return config.value(key);
}

std::string getText(Config& config, const std::string& key, const Value& otherwise) {
  return textOf(valueOr(config, key, otherwise));
}

// Serves getInteger too, which therefore does not round: "2.7" gives 2.7. A text that is no number
// gives 0.
double getNumber(Config& config, const std::string& key, const Value& otherwise) {
  return toNumber(getText(config, key, otherwise)).value_or(0);
}

bool getFlag(Config& config, const std::string& key, const Value& otherwise) {
  return Config::asFlag(valueOr(config, key, otherwise));
}

template <class T>
T getShape(Config& config, const std::string& key, const Value& otherwise) {
  // A value kept as a node, by setNode for instance, is first brought into its text form, since
  // that is what is parsed.
  return T::parse(textOf(shaped(valueOr(config, key, otherwise))));
}

/// Without a key, all settings.
Value getNode(const Config& config, const std::optional<std::string>& key) {
  if (!key) {
    Record all;
    for (const std::string& each : config.keys()) all.set(each, config.value(each));
    return all;
  }
  // A single value is not a node: the script gets none for it, as for a missing key.
  const Value& value = config.value(*key);
  return value.isRecord() || value.isList() ? value : Value();
}

/// A table of a script: an empty one stands for a record.
Value nodeOf(const Value& given) {
  const Value value = given.plain();
  if (value.isList() && !value.list().empty()) return value;
  // Throws WrongKind for a single value such as 5.
  return fromValue<Record>(value);
}

/// Key by key, also where one of the two is a list.
void mergeNode(Config& config, const std::string& key, const Value& node) {
  auto pairs = pairsOf(config.value(key));
  for (auto& pair : pairsOf(nodeOf(node))) {
    // A new pair replaces the one with the same key or goes to the end: a false, b 3 merged with b
    // "word" gives a false, b "word".
    const auto known = std::ranges::find(pairs, pair.first, &std::pair<Value, Value>::first);
    if (known == pairs.end())
      pairs.push_back(std::move(pair));
    else
      *known = std::move(pair);
  }
  config.set(key, nodeOf(tableOf(std::move(pairs))));
}

std::vector<std::string> getList(const Config& config, const std::string& key) {
  std::vector<std::string> texts;
  // A nested entry becomes an empty text and keeps its place, so positions still match.
  for (const Value& entry : config.value(key).list()) texts.push_back(textOf(entry));
  return texts;
}

}  // namespace

Class& Config::type() {
  static Class c =
      Class::of<Config>("Config", Object::type())
          .nameSpace()
          .operation("set",
                     [](Config& config, const std::string& key, const Value& value) { config.set(key, shaped(value)); })
          .operation("setDefault", [](Config& config, const std::string& key,
                                      const Value& value) { return config.setDefault(key, shaped(value)); })
          .operation("get", &getText)
          .operation("getString", &getText)
          .operation("getInteger", &getNumber)
          .operation("getNumber", &getNumber)
          .operation("getBoolean", &getFlag)
          .operation("getPoint", &getShape<Point>)
          .operation("getRect", &getShape<Rect>)
          .operation("getSize", &getShape<Size>)
          .operation("getColor", &getShape<Color>)
          .operation("exists", &Config::has)
          .operation("getValue", [](Config& config, const std::string& key) { return textOf(config.value(key)); })
          .operation("setValue",
                     [](Config& config, const std::string& key, const Value& text) { config.set(key, textOf(text)); })
          .operation("remove", &Config::remove)
          .operation("getNode", &getNode)
          .operation("setNode",
                     [](Config& config, const std::string& key, const Value& node) { config.set(key, nodeOf(node)); })
          .operation("mergeNode", &mergeNode)
          .operation("getList", [](Config& config, const std::string& key) { return getList(config, key); })
          .operation("setList", [](Config& config, const std::string& key,
                                   const std::vector<std::string>& texts) { config.set(key, toValue(texts)); })
          .operation("save", [](Config& config) { return config.save(); });
  return c;
}

}  // namespace qn
