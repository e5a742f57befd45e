#include "modules/corelib/keybind/key_presets.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/graphics/keys.h"
#include "engine/system/files.h"

namespace qn {

namespace {

constexpr const char* kNames = "controls-presets";
constexpr const char* kCurrent = "controls-preset-current";
constexpr std::size_t kLongestName = 80;  // so that its file has a name that disks take

/// A preset's name as a file name, with special characters percent-encoded.
std::string fileNameOf(std::string_view preset) {
  constexpr std::string_view kSpecial = "/\\:*?\"<>|%";
  std::string name;
  for (char c : preset) {
    const bool isPlain = static_cast<unsigned char>(c) >= ' ' && kSpecial.find(c) == kSpecial.npos;
    if (isPlain && (c != '.' || !name.empty()))
      name += c;
    else
      name += fmt::format("%{:02X}", static_cast<unsigned char>(c));
  }
  return name;
}

std::string nodeOf(ChatMode mode) { return std::to_string(static_cast<int>(mode)); }

/// Players also write these files by hand.
std::string readCombo(const Value& node) {
  if (node.isNone()) return {};
  const std::string written = node.asText(), combo = canonicalKeyCombo(written);
  if (combo.empty() && !written.empty()) warning("\"{}\" names no key", written);
  return combo;
}

KeyPair readKeys(const Value& node) {
  return {readCombo(node.record().get("primary")), readCombo(node.record().get("secondary"))};
}

}  // namespace

KeyPresets::KeyPresets() {
  for (const std::string& name : settings().read<std::vector<std::string>>(kNames).value_or(std::vector<std::string>()))
    if (isFree(name)) names_.push_back(name);
  if (names_.empty()) names_ = {"Druid", "Knight", "Paladin", "Sorcerer", "Monk"};
  current_ = settings().read<std::string>(kCurrent).value_or("");
  if (!has(current_)) current_ = names_.front();
  settings().setDefault(kNames, toValue(names_));
  settings().setDefault(kCurrent, current_);
}

bool KeyPresets::has(const std::string& name) const { return std::ranges::find(names_, name) != names_.end(); }

bool KeyPresets::isFree(const std::string& name) const {
  return !name.empty() && name.size() <= kLongestName && !has(name);
}

std::string KeyPresets::pathOf(Kind kind, const std::string& preset) {
  return (kind == Keys ? "/controls/keybinds/" : "/controls/hotkeys/") + fileNameOf(preset) + ".qnml";
}

Config& KeyPresets::file(Kind kind, const std::string& preset) {
  const std::string path = pathOf(kind, preset);
  Ref<Config>& file = files_[path];
  if (!file) {
    file = make<Config>(path);
    file->load();
  }
  return *file;
}

void KeyPresets::keepNames() {
  settings().set(kNames, toValue(names_));
  settings().set(kCurrent, current_);
  settings().save();
}

bool KeyPresets::add(const std::string& name) {
  if (!isFree(name)) return false;
  names_.push_back(name);
  keepNames();
  added(name);
  return true;
}

bool KeyPresets::copyFiles(const std::string& from, const std::string& to) {
  for (Kind kind : {Keys, Hotkeys}) {
    Ref<Config> copy = make<Config>(pathOf(kind, to));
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
    files_.erase(path);
    Files::the().removeFile(path);
  }
}

bool KeyPresets::copy(const std::string& from, const std::string& to) {
  if (!has(from) || !isFree(to) || !copyFiles(from, to)) return false;
  names_.push_back(to);
  keepNames();
  copied(from, to);
  return true;
}

bool KeyPresets::rename(const std::string& from, const std::string& to) {
  if (!has(from) || !isFree(to) || !copyFiles(from, to)) return false;
  std::ranges::replace(names_, from, to);
  if (current_ == from) current_ = to;
  keepNames();
  dropFiles(from);  // last, so that a crash at any earlier line loses nothing
  renamed(from, to);
  return true;
}

bool KeyPresets::remove(const std::string& name) {
  if (names_.size() == 1 || !has(name)) return false;
  std::erase(names_, name);
  const bool wasCurrent = current_ == name;
  if (wasCurrent) current_ = names_.front();
  keepNames();
  dropFiles(name);
  removed(name);
  if (wasCurrent) {
    changed();
    selected(current_);
  }
  return true;
}

bool KeyPresets::select(const std::string& name) {
  if (name == current_ || !has(name)) return false;
  current_ = name;
  settings().set(kCurrent, name);
  changed();
  selected(current_);
  return true;
}

std::optional<ActionKeys> KeyPresets::keys(const std::string& preset, const std::string& action) {
  const Config& config = file(Keys, preset);
  if (!config.has(action)) return std::nullopt;
  const Record& node = config.node(action);
  return ActionKeys{readKeys(node.get(nodeOf(ChatMode::On))), readKeys(node.get(nodeOf(ChatMode::Off)))};
}

void KeyPresets::keepKeys(const std::string& preset) {
  file(Keys, preset).save();
  if (preset == current_) changed();
}

void KeyPresets::setKeys(const std::string& preset, const std::string& action, const ActionKeys& keys) {
  file(Keys, preset)
      .set(action,
           Record{{nodeOf(ChatMode::On), toValue(keys.chatOn)}, {nodeOf(ChatMode::Off), toValue(keys.chatOff)}});
  keepKeys(preset);
}

void KeyPresets::resetKeys(const std::string& preset, const std::vector<std::string>& actions) {
  for (const std::string& action : actions) file(Keys, preset).remove(action);
  keepKeys(preset);
}

std::vector<Hotkey> KeyPresets::hotkeys(ChatMode mode, const std::string& preset) {
  std::vector<Hotkey> hotkeys;
  const Record& nodes = file(Hotkeys, preset).node(nodeOf(mode));
  for (int position = 1; nodes.has(std::to_string(position)); ++position) {
    const Value& node = nodes.get(std::to_string(position));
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
  Record nodes;
  for (const Hotkey& hotkey : hotkeys) {
    const std::size_t position = nodes.size() + 1;
    nodes.append(std::to_string(position), Record{{"action", toValue(hotkey.action)},
                                                  {"primary", hotkey.keys.primary},
                                                  {"secondary", hotkey.keys.secondary},
                                                  {"hotkeyId", position},
                                                  {"data", toValue(hotkey.data)}});
  }
  Config& config = file(Hotkeys, current_);
  config.set(nodeOf(mode), nodes);
  config.save();
  changed();
}

}  // namespace qn
