#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/signal.h"
#include "engine/system/settings.h"
#include "modules/corelib/keybind/hotkey.h"

namespace qn {

/// The keys that a player gave an action.
struct ActionKeys {
  KeyPair chatOn, chatOff;
  KeyPair& in(ChatMode mode) { return mode == ChatMode::On ? chatOn : chatOff; }
  const KeyPair& in(ChatMode mode) const { return mode == ChatMode::On ? chatOn : chatOff; }
};

/// The player's presets: named sets of keys and hotkeys, of which one is in force. Their names are in the settings, and
/// each has a file for either kind, which is read when first asked for.
class KeyPresets {
 public:
  KeyPresets() { load(); }
  /// The one that was in force last is so again; the first start has one for each vocation.
  void load();

  std::vector<std::string> names() const;
  const std::string& current() const { return current_; }
  bool has(const std::string& name) const;

  // False, and nothing changed, for a name that is unknown, taken or no name, when the disk refuses, and for the last
  // preset.

  bool add(const std::string& name);
  bool copy(const std::string& from, const std::string& to);
  bool rename(const std::string& from, const std::string& to);
  bool remove(const std::string& name);
  bool select(const std::string& name);

  /// None where the action has its default keys. The preset is one of those above; actions go by their index.
  std::optional<ActionKeys> keys(const std::string& preset, const std::string& action);
  void setKeys(const std::string& preset, const std::string& action, const ActionKeys& keys);
  /// These actions have their default keys again.
  void resetKeys(const std::string& preset, const std::vector<std::string>& actions);

  /// Of the preset in force, unless another is named.
  std::vector<Hotkey> hotkeys(ChatMode mode) { return hotkeys(mode, current_); }
  std::vector<Hotkey> hotkeys(ChatMode mode, const std::string& preset);
  void setHotkeys(ChatMode mode, const std::vector<Hotkey>& hotkeys);

  /// Other keys or hotkeys may be in force now.
  Signal<"onKeyPresetChange"> changed;

  // For modules that store data of their own under each preset's name. A refused change raises nothing.

  Signal<"onPresetAdd", const std::string&> added;
  Signal<"onPresetCopy", const std::string&, const std::string&> copied;     // from, to
  Signal<"onPresetRename", const std::string&, const std::string&> renamed;  // from, to
  Signal<"onPresetRemove", const std::string&> removed;
  Signal<"onPresetSelect", const std::string&> selected;  // also the one that follows a removed one

 private:
  enum Kind { Keys, Hotkeys };

  static std::string pathOf(Kind kind, const std::string& preset);
  Config& file(Kind kind, const std::string& preset);
  bool isFree(const std::string& name) const;
  bool copyFiles(const std::string& from, const std::string& to);
  void dropFiles(const std::string& preset);
  /// Saved at once: after a crash, no other file may know other presets. False when the disk refuses.
  static bool keepNames(const std::vector<std::string>& names);
  void makeCurrent(const std::string& name);
  void keysChanged(const std::string& preset);
  /// Another client may have removed the one that is changed here.
  void keepListed(const std::string& preset);

  std::string current_;                       // of this client: the settings have what was chosen last in any
  std::map<std::string, Ref<Config>> files_;  // by path
};

}  // namespace qn
