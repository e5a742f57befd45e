#pragma once

#include <map>

#include "engine/base/class.h"
#include "engine/system/json_file.h"
#include "modules/corelib/keybind/hotkey.h"
#include "modules/game_actionbar/action.h"

namespace qn::game_actionbar {

/// The file of the action bars: named sets of slots and keys, of which one is current. Scripts know it as ApiJson.
///
/// It is read at the first question, and made from the defaults when there is none. Changes are written within seconds;
/// what this client does not understand in it stays. A change begins from what other clients have written meanwhile.
class Store : public Object {
  OBJECT(Store)
 public:
  static constexpr const char* kFile = "/settings/clientoptions.json";

  /// Whether there is a current set.
  bool bootstrap();
  void saveData() { file_.save(); }
  /// Synchronises with the file: writes the changes made here and reads another client's. For when the player switches
  /// between clients.
  void syncWithFile();

  // Slots of the current set. Without one, a change is refused: false.

  SlotContent content(SlotId id) { return SlotContent::ofRecord(settingOf(id)); }
  /// An action of the slot itself takes the place of all that it held. An empty one clears the place.
  bool assign(Place place, const Action& action);
  /// The slot's own text or item becomes its first sub-action.
  bool convertToMulti(SlotId id);
  /// With all that they hold.
  bool swap(SlotId a, SlotId b);

  // Keys of the current set; they belong to a slot's position, whatever it holds.

  /// As they are listed for this mode.
  std::map<SlotId, std::string> slotKeys(ChatMode mode);
  /// While the chat is off, function keys go on doing what they do while it is on, unless they are listed for something
  /// else: a slot may have two keys then, of which the last is its own.
  std::vector<std::pair<SlotId, std::string>> keysInForce(ChatMode mode);
  /// By a slot or by any other entry, in whatever case.
  bool isHotkeyUsed(const std::string& combo, ChatMode mode);
  /// Whoever had it loses it. An empty one leaves the slot without a key. A function key is set for both modes.
  bool setKey(SlotId id, const std::string& combo, ChatMode mode);
  /// In the other mode it goes on doing what it does.
  bool removeKey(const std::string& combo, ChatMode mode);

  // Sets. False, and nothing changed, for a name that is empty, unknown or taken.

  bool setCurrentHotkeySetName(const std::string& name);
  /// A preset without a set gets a copy of the one that was current.
  bool followPreset(const std::string& name);
  bool createHotkeySet(const std::string& name, const std::optional<std::string>& sourceName);
  bool renameHotkeySet(const std::string& oldName, const std::string& newName);
  bool removeHotkeySet(const std::string& name);

  /// For other readers of the file: here the options decide.
  void setBarVisibility(const std::string& optionKey, bool visible);

  Signal<"onSlotChange", SlotId> slotChanged;
  Signal<"onKeysChange"> keysChanged;
  Signal<"onSetChange"> setChanged;  // all slots and keys may be others
  Signal<"onRefusal"> refused;

 private:
  const Record& document();
  const Record& sets() { return document().get("hotkeyOptions").record().get("hotkeySets").record(); }
  const Record& currentSet() { return sets().get(current_).record(); }
  const List& mappings() { return currentSet().get("actionBarOptions").record().get("mappings").list(); }
  const List& keyEntries(ChatMode mode);
  /// The mode in whose list this key stands.
  ChatMode listOf(const std::string& combo, ChatMode mode);
  const Value& mapping(SlotId id);
  const Record& settingOf(SlotId id) { return mapping(id).record().get("actionsetting").record(); }

  void load();
  /// These two put another document in the place of the present one.
  bool loadData(const std::string& path);
  void createDefaultSettings();
  void findCurrentSet();
  void mergeFromDisk();
  /// The start of every change of a slot or key.
  bool mayChange();
  Record& changeDocument();
  Record& changeSets();
  Record& changeCurrentSet();
  void makeCurrent(const std::string& name);
  void addSet(const std::string& name, const Value& set);
  /// None takes the slot's entry away.
  void setSetting(SlotId id, std::optional<Record> setting);

  // On the list of one mode.
  bool changeKeys(ChatMode mode, const std::function<void(List&)>& change);
  static void removeHotkey(List& entries, const std::string& slotId);
  static void clearHotkey(List& entries, const std::string& combo);
  static void updateActionBarHotkey(List& entries, const std::string& action, const std::string& combo);

  JsonFile<Record> file_{kFile, {.indent = 0}};
  bool isLoaded_ = false;
  std::string current_;
  std::optional<std::map<SlotId, std::size_t>> index_;  // into mappings(); made when it is needed
};

/// The field of this name, which is added when it is missing.
Value& fieldOf(Record& record, std::string_view name);
/// Of the list of a chat mode in a set.
inline const char* keyListName(ChatMode mode) { return mode == ChatMode::On ? "chatOn" : "chatOff"; }

}  // namespace qn::game_actionbar
