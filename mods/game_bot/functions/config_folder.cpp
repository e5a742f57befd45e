/*
 * Keeps named configs as files, either JSON tables or string pairs, and turns texts of both forms
 * into values. The set's `ownConfigs` holds, by path, the text last read or saved here, and is
 * shared by all folder objects of the set. `save` compares it with the new text and the file, and
 * merges when the file has changed meanwhile. When a name has files of both forms, loading prefers
 * JSON, so a save removes the other one.
 */
#include "mods/game_bot/functions/config_folder.h"

#include <cctype>

#include "engine/system/data.h"
#include "engine/system/files.h"
#include "mods/game_bot/merged_configs.h"
#include "mods/game_bot/script_set.h"
#include "mods/game_bot/set_folder.h"
#include "modules/corelib/string_pairs.h"

namespace qn::game_bot {

namespace {

/// Throws when it is no table.
Value jsonTable(const std::string& text) {
  // The shortest table, "{}" or "[]", has two characters. Anything shorter reads as an empty list.
  if (text.size() < 2) return List();
  Value table = jsonDecode(text);
  if (!table.isList() && !table.isRecord()) throw WrongKind("a table", table);
  return table;
}

Value jsonTableOrNone(const std::string& text) {
  try {
    return jsonTable(text);
  } catch (const std::exception&) {
    return {};
  }
}

bool isStringPairList(const Value& value) {
  const auto isPair = [](const Value& pair) {
    return pair.list().size() == 2 && pair.list()[0].isText() && pair.list()[1].isText();
  };
  // An empty list is no pair list, so without a forced extension it is saved as JSON.
  return !value.list().empty() && std::ranges::all_of(value.list(), isPair);
}

std::string cfgText(const Value& content) {
  try {
    return corelib::encodeStringPairs(fromValue<std::vector<corelib::StringPair>>(content));
  } catch (const WrongKind&) {
    throw std::runtime_error("Invalid config value, should be a list of text pairs");
  }
}

bool decodes(const std::string& text, const std::string& extension) {
  // A route is long, and saved at every change. One pair is enough, so its first line usually tells.
  if (extension == "cfg" && std::isalpha(static_cast<unsigned char>(text[0])) &&
      !corelib::decodeStringPairs(std::string_view(text).substr(0, text.find('\n'))).empty())
    return true;
  // Texts of up to two characters, such as "" or "[]", hold nothing worth setting aside and count
  // as decoded.
  return text.size() <= 2 || !parseConfigAs(text, extension).isNone();
}

}  // namespace

Value parseConfig(const std::string& text) {
  const Value table = jsonTableOrNone(text);
  return table.isNone() ? toValue(corelib::decodeStringPairs(text)) : table;
}

Value parseConfigAs(const std::string& text, const std::string& extension) {
  // Empty content is answered first, because `isStringPairList` would refuse it below.
  if (trim(text).empty() || text == "[]") return List();
  if (extension == "json") return text.size() < 2 ? Value() : jsonTableOrNone(text);
  // A cfg text may also be written as JSON if it is a list of pairs, such as [["goto","1,2,7"]]. A
  // JSON record gives none.
  const Value pairs = parseConfig(text);
  return isStringPairList(pairs) ? pairs : Value();
}

std::string ConfigFolder::pathOf(const std::string& name, const std::string& extension) const {
  return set_.pathOf(dir_ + "/" + name + "." + extension);
}

bool ConfigFolder::exists() const { return Files::the().isFolder(set_.pathOf(dir_)); }

bool ConfigFolder::create() const {
  Files::the().makeFolder(set_.pathOf(dir_));
  return exists();
}

void ConfigFolder::require() const {
  if (!exists() && !create()) throw std::runtime_error("Can't create config dir: " + set_.pathOf(dir_));
}

std::vector<std::string> ConfigFolder::list() const {
  require();
  std::vector<std::string> names;
  // Only the last extension is cut off: "a.b.json" is listed as "a.b".
  for (const std::string& file : namesIn(set_.pathOf(dir_)))
    if (file.ends_with(".json") || file.ends_with(".cfg")) names.push_back(file.substr(0, file.rfind('.')));
  return names;
}

bool ConfigFolder::has(const std::string& name, const std::string& extension) const {
  return Files::the().exists(pathOf(name, extension));
}

std::string ConfigFolder::loadRaw(const std::string& name) const {
  const std::string path = pathOf(name, has(name, "json") ? "json" : "cfg");
  auto text = Files::the().read(path);
  if (!text) throw std::runtime_error("Config " + path + " doesn't exist");
  // The raw text is noted even if it does not decode later. It is the base that `save` merges
  // from.
  set_.ownConfigs()[path] = *text;
  return *std::move(text);
}

Value ConfigFolder::load(const std::string& name) const {
  const std::string text = loadRaw(name);
  if (!has(name, "json")) return toValue(corelib::decodeStringPairs(text));
  try {
    return jsonTable(text);
  } catch (const std::exception& failure) {
    set_.error("Invalid json config (" + name + "): " + failure.what());
    return List();
  }
}

void ConfigFolder::save(const std::string& name, const Value& value, const std::string& forced) const {
  require();
  const Value content = value.plain();
  if (!content.isList() && !content.isRecord())
    throw std::runtime_error(fmt::format("Invalid config value type: {}, should be table", scriptTypeName(value)));
  // A forced extension wins. Otherwise [["a","b"]] becomes "cfg", while a record or [["a",1]]
  // becomes "json".
  const std::string extension = forced == "cfg" || (forced != "json" && isStringPairList(content)) ? "cfg" : "json";
  const std::string path = pathOf(name, extension);
  std::string text = extension == "cfg" ? cfgText(content) : jsonEncode(content, 2);

  // A file that did not decode was loaded as empty: what is saved now is not what the player wrote.
  const auto old = Files::the().read(path);
  // What is noted is this client's text before any merge. Were it the merged one, rows of another
  // client that the script never loaded would look deleted at the next save.
  const std::string before = std::exchange(set_.ownConfigs()[path], text);
  // An unchanged file is not written again, unless the other form still has to be removed.
  if (old == text && !has(name, extension == "cfg" ? "json" : "cfg")) return;
  const bool isBroken = old && !decodes(*old, extension);
  // If this client knew rows A and B and now saves A, B and C, while the file holds A, B and D,
  // both C and D are kept. Without an earlier text there is no base to merge from, and the new
  // text replaces the file.
  if (old && !isBroken && !before.empty() && *old != before)  // another client has changed it
    text =
        extension == "cfg"
            ? corelib::encodeStringPairs(mergedRows(corelib::decodeStringPairs(before),
                                                    corelib::decodeStringPairs(text), corelib::decodeStringPairs(*old)))
            : mergedJson(before, text, *old);
  // A broken file is set aside before the write. If that fails, nothing is written over it.
  if ((isBroken && !Files::the().written().setAside(path, "it is no " + extension + " config")) ||
      !Files::the().write(path, text))
    throw std::runtime_error("Can't save config " + path);
  // Of the two forms, the one that is left would be loaded for ever.
  const char* other = extension == "cfg" ? "json" : "cfg";
  // Comes after the write, so a failed save leaves the other form in place.
  if (has(name, other)) Files::the().removeFile(pathOf(name, other));
}

void ConfigFolder::setOwnText(const std::string& name, const std::string& extension, const std::string& text) const {
  set_.ownConfigs()[pathOf(name, extension)] = text;
}

bool ConfigFolder::remove(const std::string& name) const {
  bool existed = false;
  // Both forms go, or the name would still be listed. False means that there was neither.
  for (const char* extension : {"json", "cfg"}) {
    if (!has(name, extension)) continue;
    existed = true;
    if (!Files::the().removeFile(pathOf(name, extension)))
      throw std::runtime_error("Can't remove config " + pathOf(name, extension));
  }
  return existed;
}

}  // namespace qn::game_bot
