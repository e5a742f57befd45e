/*
 * Manages named presets of key bindings and hotkeys. The settings hold the list of names and the
 * current one; each preset has up to two files of its own, which are read when first needed and
 * then shared through files_. Changes to presets write the files and the list first and send their
 * signals last, so that listeners find the new state. Changes to keys end in keysChanged, which
 * makes sure the preset is listed and reports the change if it is the current one. load() comes
 * first, as it chooses the current preset.
 */
#include "modules/corelib/keybind/key_presets.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/graphics/keys.h"
#include "engine/system/file_name.h"
#include "engine/system/files.h"
#include "engine/system/merge.h"

namespace qn {

namespace {

constexpr const char* kNames = "controls-presets";
constexpr const char* kCurrent = "controls-preset-current";
constexpr std::size_t kLongestName = 80;  // so that its file has a name that disks take

// The mode's number is the key in the files: "1" for chat on, "2" for chat off.
std::string nodeOf(ChatMode mode) { return std::to_string(static_cast<int>(mode)); }

/// Players also write these files by hand.
std::string readCombo(const Value& node) {
  // Absent and empty both mean no key and are no mistake; the warning is for text that cannot be
  // read as a combination.
  if (node.isNone()) return {};
  const std::string written = node.asText(), combo = canonicalKeyCombo(written);
  if (combo.empty() && !written.empty()) warning("\"{}\" names no key", written);
  return combo;
}

KeyPair readKeys(const Value& node) {
  return {readCombo(node.record().get("primary")), readCombo(node.record().get("secondary"))};
}

// Hotkeys are stored under their positions, from "1" on, which each also has as its "hotkeyId".

List listOfHotkeys(const Record& nodes) {
  List hotkeys;
  // Stops at the first gap: of "1", "2" and "4" it takes two.
  for (std::string position = "1"; nodes.has(position); position = std::to_string(hotkeys.size() + 1)) {
    Record hotkey = nodes.get(position).record();
    // The number only repeats the position. Left in, it would make a hotkey that merely moved up
    // look like a changed one when lists are merged.
    hotkey.remove("hotkeyId");
    hotkeys.emplace_back(std::move(hotkey));
  }
  return hotkeys;
}

Record numberedHotkeys(const List& hotkeys) {
  Record nodes;
  for (const Value& each : hotkeys) {
    Record hotkey = each.record();
    // The size before the append gives the number, so the first is 1, and the id and the key
    // agree.
    hotkey.set("hotkeyId", nodes.size() + 1);
    nodes.append(std::to_string(nodes.size() + 1), std::move(hotkey));
  }
  return nodes;
}

}  // namespace

void KeyPresets::load() {
  files_.clear();
  // names() adds the current preset to the list, so a former one would pass has() below even if
  // the settings no longer name it.
  current_.clear();
  const std::string last = settings().read<std::string>(kCurrent).value_or("");
  // front() is there in any case, since names() falls back on the five defaults.
  current_ = has(last) ? last : names().front();
  settings().setDefault(kNames, toValue(names()));
  settings().setDefault(kCurrent, current_);
}

std::vector<std::string> KeyPresets::names() const {
  std::vector<std::string> names;
  const auto add = [&names](const std::string& name) {
    // Drops empty, overlong and repeated names, whatever the settings hold.
    if (!name.empty() && name.size() <= kLongestName && !std::ranges::count(names, name)) names.push_back(name);
  };
  for (const std::string& name : settings().read<std::vector<std::string>>(kNames).value_or(std::vector<std::string>()))
    add(name);
  if (names.empty()) names = {"Druid", "Knight", "Paladin", "Sorcerer", "Monk"};
  add(current_);  // another client may have removed it
  return names;
}

// Tells whether the list reached the disk. Callers delete the files of an old preset only then.
bool KeyPresets::keepNames(const std::vector<std::string>& names) {
  settings().set(kNames, toValue(names));
  return settings().save();
}

// Sets the value without saving; in rename and remove the keepNames that follows saves it along
// with the list.
void KeyPresets::makeCurrent(const std::string& name) { settings().set(kCurrent, current_ = name); }

bool KeyPresets::has(const std::string& name) const { return std::ranges::count(names(), name) > 0; }

bool KeyPresets::isFree(const std::string& name) const {
  return !name.empty() && name.size() <= kLongestName && !has(name);
}

std::string KeyPresets::pathOf(Kind kind, const std::string& preset) {
  return (kind == Keys ? "/controls/keybinds/" : "/controls/hotkeys/") + fileNameOf(preset) + ".qnml";
}

Config& KeyPresets::file(Kind kind, const std::string& preset) {
  const std::string path = pathOf(kind, preset);
  // A reference into the map, so the new Config is stored by the assignment. All callers share one
  // object for each path and see each other's changes.
  Ref<Config>& file = files_[path];
  if (!file) {
    file = make<Config>(path);
  }
  return *file;
}

bool KeyPresets::add(const std::string& name) {
  if (!isFree(name)) return false;
  std::vector<std::string> names = this->names();
  names.push_back(name);
  keepNames(names);
  added(name);
  return true;
}

// Writes both files of the new preset before its name is listed. If one fails, neither is left
// behind.
bool KeyPresets::copyFiles(const std::string& from, const std::string& to) {
  for (Kind kind : {Keys, Hotkeys}) {
    Ref<Config> copy = make<Config>(pathOf(kind, to));
    copy->clear();  // a preset of another client may have left a file
    // Through file(), so the copy also has changes that are so far only in memory.
    const Config& original = file(kind, from);
    for (const std::string& key : original.keys()) copy->set(key, original.value(key));
    if (!copy->save()) {
      error("The key preset {} cannot be written to {}.", to, copy->path());
      dropFiles(to);
      return false;
    }
    files_[copy->path()] = copy;
  }
  return true;
}

void KeyPresets::dropFiles(const std::string& preset) {
  for (Kind kind : {Keys, Hotkeys}) {
    const std::string path = pathOf(kind, preset);
    // The cached object goes with the file; otherwise a new preset of this name would start with
    // the old keys.
    files_.erase(path);
    Files::the().removeFile(path);
  }
}

bool KeyPresets::copy(const std::string& from, const std::string& to) {
  if (!has(from) || !isFree(to) || !copyFiles(from, to)) return false;
  std::vector<std::string> names = this->names();
  names.push_back(to);
  keepNames(names);
  copied(from, to);
  return true;
}

bool KeyPresets::rename(const std::string& from, const std::string& to) {
  if (!has(from) || !isFree(to) || !copyFiles(from, to)) return false;
  std::vector<std::string> names = this->names();
  std::ranges::replace(names, from, to);
  // Before the list is next asked for, because names() would put the old name back as the current
  // one.
  if (current_ == from) makeCurrent(to);
  // If the list was not saved, the one on disk still has the old name, and its files must stay.
  if (keepNames(names)) dropFiles(from);
  renamed(from, to);
  return true;
}

bool KeyPresets::remove(const std::string& name) {
  std::vector<std::string> names = this->names();
  // The last preset cannot be removed. An unknown name ends here as well, as nothing was erased.
  if (names.size() == 1 || std::erase(names, name) == 0) return false;
  const bool wasCurrent = current_ == name;
  if (wasCurrent) makeCurrent(names.front());
  if (keepNames(names)) dropFiles(name);
  removed(name);
  // Another preset has taken over, so its keys apply from now on. Removing one that was not
  // current changes no key in use.
  if (wasCurrent) {
    changed();
    selected(current_);
  }
  return true;
}

bool KeyPresets::select(const std::string& name) {
  if (name == current_ || !has(name)) return false;
  makeCurrent(name);
  changed();
  selected(current_);
  return true;
}

std::optional<ActionKeys> KeyPresets::keys(const std::string& preset, const std::string& action) {
  const Config& config = file(Keys, preset);
  // No entry means that the preset says nothing about this action. That differs from an entry with
  // empty pairs, which leaves the action without keys.
  if (!config.has(action)) return std::nullopt;
  const Record& node = config.node(action);
  return ActionKeys{readKeys(node.get(nodeOf(ChatMode::On))), readKeys(node.get(nodeOf(ChatMode::Off)))};
}

void KeyPresets::keepListed(const std::string& preset) {
  // Another client may have changed the list meanwhile; it is read in before this one writes its
  // own.
  settings().mergeFromDisk();
  std::vector<std::string> names = this->names();
  if (!std::ranges::count(names, preset)) names.push_back(preset);
  // In the usual case the preset is listed already and nothing is written.
  if (settings().value(kNames) == toValue(names)) return;
  keepNames(names);
  settings().set(kCurrent, current_);
}

void KeyPresets::keysChanged(const std::string& preset) {
  keepListed(preset);
  if (preset == current_) changed();
}

void KeyPresets::setKeys(const std::string& preset, const std::string& action, const ActionKeys& keys) {
  file(Keys, preset)
      .set(action,
           Record{{nodeOf(ChatMode::On), toValue(keys.chatOn)}, {nodeOf(ChatMode::Off), toValue(keys.chatOff)}});
  keysChanged(preset);
}

void KeyPresets::resetKeys(const std::string& preset, const std::vector<std::string>& actions) {
  // Removes the entries instead of emptying them, so that keys() gives nothing for them again.
  for (const std::string& action : actions) file(Keys, preset).remove(action);
  keysChanged(preset);
}

std::vector<Hotkey> KeyPresets::hotkeys(ChatMode mode, const std::string& preset) {
  std::vector<Hotkey> hotkeys;
  const Record& nodes = file(Hotkeys, preset).node(nodeOf(mode));
  for (int position = 1; nodes.has(std::to_string(position)); ++position) {
    const Value& node = nodes.get(std::to_string(position));
    // One unreadable hotkey costs only itself. If the second of three fails, two are returned, and
    // the third then stands at index 1.
    try {
      hotkeys.push_back({fromValue<HotkeyAction>(node.record().get("action")),
                         fromValue<HotkeyData>(node.record().get("data")), readKeys(node)});
    } catch (const WrongKind& failure) {
      warning("{}: hotkey {}: {}", pathOf(Hotkeys, preset), position, failure.what());
    }
  }
  return hotkeys;
}

void KeyPresets::setHotkeys(ChatMode mode, const std::vector<Hotkey>& hotkeys) {
  List now;
  for (const Hotkey& hotkey : hotkeys)
    now.emplace_back(Record{{"action", toValue(hotkey.action)},
                            {"primary", hotkey.keys.primary},
                            {"secondary", hotkey.keys.secondary},
                            {"data", toValue(hotkey.data)}});
  Config& config = file(Hotkeys, current_);
  // Taken before the merge below changes the config. merged() needs three lists: what this client
  // last knew, what it wants now, and what the disk has by then.
  const List before = listOfHotkeys(config.node(nodeOf(mode)));
  config.mergeFromDisk();
  const Value all = merged(before, now, listOfHotkeys(config.node(nodeOf(mode))));
  // Numbers the result afresh from 1, since reading stops at a gap.
  config.set(nodeOf(mode), numberedHotkeys(all.list()));
  keysChanged(current_);
}

}  // namespace qn
