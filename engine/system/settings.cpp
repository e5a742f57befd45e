/*
 * Holds keyed settings in one record and leaves reading, saving and merging to SharedFile. Access
 * goes through tree() or changeTree(), which read the file first; changeTree() also schedules a
 * save, so set() and remove() ask for it only when something differs. Defaults are remembered
 * apart, for the merge with other clients.
 */
#include "engine/system/settings.h"

#include "engine/system/files.h"
#include "engine/system/stored_values.h"

namespace qn {

Config::Config(std::string path)
    : SharedFile(std::move(path), {.write = [](const Value& value) { return writeSettings(value.record()); },
                                   .read = [](const std::string& text) -> Content {
                                     ReadSettings read = readSettings(text);
                                     return {std::move(read.settings), read.isWhole ? "" : "a line makes no sense"};
                                   }}) {}

void Config::set(std::string_view key, Value value) {
  value = storable(value);
  if (value.isNone()) value = "";
  if (has(key) && this->value(key) == value) return;
  changeTree().set(key, std::move(value));
}

bool Config::setDefault(std::string_view key, Value value) {
  if (has(key)) return false;
  set(key, std::move(value));
  // Read back from the tree, so that the default is remembered in its stored form: none, for one,
  // as the empty text.
  defaults_.set(key, this->value(key));
  return true;
}

void Config::remove(std::string_view key) {
  if (has(key)) changeTree().remove(key);
}

void Config::clear() { changeTree() = Record(); }

std::vector<std::string> Config::keys() const {
  std::vector<std::string> keys;
  for (const auto& [key, value] : tree()) keys.push_back(key);
  return keys;
}

void Config::merge(std::string_view key, const Record& entries) {
  // A copy, since set() must compare the merged node with the stored one; entries that change
  // nothing cause no save.
  Record merged = node(key);
  for (const auto& [name, value] : entries) merged.set(name, value);
  set(key, std::move(merged));
}

bool Config::asFlag(const Value& value) {
  // Any other number, 2 for one, reads as false.
  if (value.isNumber()) return value.number() == 1;
  if (!value.isText()) return value.flag();
  const std::string_view text = trim(value.text());
  return text == "1" || equalsIgnoringCase(text, "true");
}

Config& settings() {
  // Never freed: what was changed last is saved while the program ends.
  static const auto* config = new Ref<Config>(make<Config>());
  if ((*config)->path().empty() && !Files::the().writeFolder().empty()) (*config)->open("/config.qnml");
  return **config;
}

}  // namespace qn
