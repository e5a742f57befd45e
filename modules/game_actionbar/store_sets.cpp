// The store's hotkey sets, and the two lists of keys that each has.

#include "modules/game_actionbar/store.h"

namespace qn::game_actionbar {
namespace {

constexpr std::string_view kTrigger = "TriggerActionButton_";
constexpr const char* kNoAction = "None";  // while the chat is off, this key does nothing

/// F1 to F12 and the mouse's side buttons, also with modifiers.
bool worksInBothChatModes(std::string_view combo) {
  // An F counts when a digit follows it directly, wherever the pair stands: "Ctrl+F5" passes,
  // "Ctrl+F" does not.
  const auto beginsFunctionKey = [](char first, char second) { return first == 'F' && second >= '0' && second <= '9'; };
  return combo.ends_with("Mouse4") || combo.ends_with("Mouse5") ||
         std::ranges::adjacent_find(combo, beginsFunctionKey) != combo.end();
}

/// Empty for a custom entry.
const std::string& actionOf(const Value& entry) {
  return entry.record().get("actionsetting").record().get("action").text();
}
const std::string& keyOf(const Value& entry) { return entry.record().get("keysequence").text(); }

Value entryOf(const std::string& action, const std::string& combo) {
  return Record{{"actionsetting", Record{{"action", action}}}, {"keysequence", combo}};
}

/// F1 to F12 for the first bar.
List usualKeys() {
  List keys;
  for (int number = 1; number <= 12; ++number)
    keys.push_back(entryOf(std::string(kTrigger) + SlotId{1, number}.text(), "F" + std::to_string(number)));
  return keys;
}

// A custom entry has no "actionsetting" and so does not count, nor does one marked as secondary.
// One with kNoAction does count. Letter case makes no difference.
bool isOf(const Value& entry, const std::string& combo) {
  const Record& fields = entry.record();
  return fields.has("actionsetting") && !fields.get("secondary").isTrue() && equalsIgnoringCase(keyOf(entry), combo);
}

bool isListed(const List& entries, const std::string& combo) {
  return std::ranges::any_of(entries, [&](const Value& entry) { return isOf(entry, combo); });
}

}  // namespace

// Keys

const List& Store::keyEntries(ChatMode mode) { return currentSet().get(keyListName(mode)).list(); }

// Reads one list as it stands, without the keys that the other mode's list adds. A slot that is
// listed twice gets the key of its later entry.
std::map<SlotId, std::string> Store::slotKeys(ChatMode mode) {
  std::map<SlotId, std::string> keys;
  for (const Value& entry : keyEntries(mode)) {
    const std::string_view action = actionOf(entry);
    if (!action.starts_with(kTrigger) || keyOf(entry).empty()) continue;
    if (const auto id = SlotId::ofText(action.substr(kTrigger.size()))) keys[*id] = keyOf(entry);
  }
  return keys;
}

// A slot can come up twice, as "1.1 F1" from the open chat's list and "1.1 1" from the other, so
// the result is pairs and not a map. With the chat off, listOf() drops those keys of the open chat
// that work in its mode alone or that the closed chat's list has taken over.
std::vector<std::pair<SlotId, std::string>> Store::keysInForce(ChatMode mode) {
  std::vector<std::pair<SlotId, std::string>> keys;
  if (mode == ChatMode::Off)
    for (const auto& key : slotKeys(ChatMode::On))
      if (listOf(key.second, mode) == ChatMode::On) keys.push_back(key);
  for (const auto& key : slotKeys(mode)) keys.push_back(key);
  return keys;
}

bool Store::isHotkeyUsed(const std::string& combo, ChatMode mode) {
  return std::ranges::any_of(keyEntries(listOf(combo, mode)),
                             [&](const Value& entry) { return isOf(entry, combo) && actionOf(entry) != kNoAction; });
}

// Tells which list decides for the combination. With the chat off, "F1" belongs to the open chat's
// list until the other has an entry for it, while "Ctrl+D" stays with its own mode.
ChatMode Store::listOf(const std::string& combo, ChatMode mode) {
  return worksInBothChatModes(combo) && !isListed(keyEntries(mode), combo) ? ChatMode::On : mode;
}

bool Store::setKey(SlotId id, const std::string& combo, ChatMode mode) {
  // The open chat's list has it for both modes, unless the other list has something else for it.
  const bool isForBoth = worksInBothChatModes(combo);
  // The closed chat's list has to lose its entry for a shared key, or listOf() would go on
  // preferring that one. The slot's former key of that mode goes too if the chat is off, and stays
  // if it is on.
  const auto letGo = [&](List& entries) {
    clearHotkey(entries, combo);
    if (mode == ChatMode::Off) removeHotkey(entries, id.text());
  };
  if (isForBoth && !changeKeys(ChatMode::Off, letGo)) return false;
  // The key's former entry and the slot's former key have to go before the new entry is added.
  // With an empty combination nothing is added, so this just frees the slot in the list of the
  // given mode.
  return changeKeys(isForBoth ? ChatMode::On : mode, [&](List& entries) {
    clearHotkey(entries, combo);
    removeHotkey(entries, id.text());
    if (!combo.empty()) updateActionBarHotkey(entries, std::string(kTrigger) + id.text(), combo);
  });
}

bool Store::removeKey(const std::string& combo, ChatMode mode) {
  return changeKeys(mode, [&](List& entries) {
    clearHotkey(entries, combo);
    // Without an entry here, that of the other mode would count.
    if (mode == ChatMode::Off && worksInBothChatModes(combo) && isListed(keyEntries(ChatMode::On), combo))
      entries.push_back(entryOf(kNoAction, combo));
  });
}

// setKey() and removeKey() edit through here. keysChanged() runs after the edit, when the list is
// complete; setting a shared key edits both lists and so runs it twice.
bool Store::changeKeys(ChatMode mode, const std::function<void(List&)>& change) {
  if (!mayChange()) return false;
  change(fieldOf(changeCurrentSet(), keyListName(mode)).changeList());
  keysChanged();
  return true;
}

void Store::removeHotkey(List& entries, const std::string& slotId) {
  const std::string action = std::string(kTrigger) + slotId;
  std::erase_if(entries, [&](const Value& entry) { return actionOf(entry) == action; });
}

// Entries with an action go as a whole. Custom ones stay and lose just the matching field: one
// with "F1" and "F2" keeps "F1" when "F2" is cleared. The early return keeps an empty combination
// from erasing entries whose key is empty.
void Store::clearHotkey(List& entries, const std::string& combo) {
  if (combo.empty()) return;
  std::erase_if(entries, [&](const Value& entry) { return !actionOf(entry).empty() && keyOf(entry) == combo; });
  for (Value& entry : entries)
    for (const char* field : {"keysequence", "secondarySequence"})
      if (actionOf(entry).empty() && entry.record().get(field).text() == combo) entry.changeRecord().set(field, "");
}

void Store::updateActionBarHotkey(List& entries, const std::string& action, const std::string& combo) {
  if (const auto found = std::ranges::find(entries, action, actionOf); found != entries.end())
    found->changeRecord().set("keysequence", combo);
  else
    entries.push_back(entryOf(action, combo));
}

// Sets

void Store::makeCurrent(const std::string& name) {
  current_ = name;
  index_.reset();
  // The document has to name the set as well, so that the saved file does. With no set left, the
  // field goes rather than staying empty.
  Record& options = fieldOf(changeDocument(), "hotkeyOptions").changeRecord();
  if (name.empty())
    options.remove("currentHotkeySetName");
  else
    options.set("currentHotkeySetName", name);
}

bool Store::setCurrentHotkeySetName(const std::string& name) {
  mergeFromDisk();
  if (name.empty() || !sets().has(name)) return false;
  makeCurrent(name);
  setChanged();
  return true;
}

// The result of createHotkeySet() does not matter: it refuses a name that exists, and that set is
// then selected with its own content. A preset without a set begins with a copy of the current
// one.
bool Store::followPreset(const std::string& name) {
  if (bootstrap()) createHotkeySet(name, current_);
  return setCurrentHotkeySetName(name);
}

bool Store::createHotkeySet(const std::string& name, const std::optional<std::string>& sourceName) {
  mergeFromDisk();
  if (name.empty() || sets().has(name) || (sourceName && !sets().has(*sourceName))) return false;
  addSet(name, sourceName ? sets().get(*sourceName)
                          : Record{{"actionBarOptions", Record{{"mappings", List()}}},
                                   {"chatOn", usualKeys()},
                                   {"chatOff", List()}});
  return true;
}

void Store::addSet(const std::string& name, const Value& set) {
  changeSets().set(name, set);
  List& names = fieldOf(changeDocument(), "profiles").changeList();
  // "profiles" may already list the name without there being a set for it, and must not get it
  // twice.
  if (std::ranges::count(names, Value(name)) == 0) names.emplace_back(name);
}

bool Store::renameHotkeySet(const std::string& oldName, const std::string& newName) {
  mergeFromDisk();
  if (newName.empty() || !sets().has(oldName) || sets().has(newName)) return false;
  // Changing the name in place keeps the set's content and its position among the others.
  for (auto& [name, set] : changeSets())
    if (name == oldName) name = newName;
  std::ranges::replace(fieldOf(changeDocument(), "profiles").changeList(), Value(oldName), Value(newName));
  if (current_ == oldName) makeCurrent(newName);
  return true;
}

bool Store::removeHotkeySet(const std::string& name) {
  mergeFromDisk();
  if (!sets().has(name)) return false;
  changeSets().remove(name);
  std::erase(fieldOf(changeDocument(), "profiles").changeList(), Value(name));
  if (current_ != name) return true;
  const List& names = document().get("profiles").list();
  // "profiles" can list names without a set, so the first one that has a set takes over. If there
  // is none, the first set does, and without sets the current name becomes empty.
  const auto listed = std::ranges::find_if(names, [this](const Value& each) { return sets().has(each.text()); });
  makeCurrent(std::string(listed != names.end() ? listed->text() : sets().isEmpty() ? "" : sets().begin()->first));
  setChanged();
  return true;
}

}  // namespace qn::game_actionbar
