// The document and its slots. Sets and keys are in store_sets.cpp.

#include "modules/game_actionbar/store.h"

#include "engine/base/log.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "modules/corelib/keybind/keybind.h"

namespace qn::game_actionbar {
namespace {

constexpr const char* kDefaults = "/modules/game_actionbar/json/dovrain-default-options-minimal.json";

// The numbers may stand in the file as texts, so "3" counts as 3. An entry in which either is
// missing or unreadable belongs to no slot: mapping passes over it and setSetting leaves it in the
// list.
std::optional<SlotId> slotOf(const Value& entry) {
  const auto number = [&](const char* name) {
    const Value& given = entry.record().get(name);
    return given.isNumber() || toNumber(given.text()) ? std::optional(fromValue<int>(given)) : std::nullopt;
  };
  const auto bar = number("actionBar"), slot = number("actionButton");
  return bar && slot ? std::optional(SlotId{*bar, *slot}) : std::nullopt;
}

/// The hotkeys manager's keys are those of one character.
bool isHotkeyConflicting(const std::string& combo) {
  return keybind().isTaken(combo, ChatMode::On) || keybind().isTaken(combo, ChatMode::Off);
}

// A combination that is taken in either chat mode is dropped from both lists of each set. Each one
// is looked up once and remembered; the empty one is entered beforehand as free, so that entries
// without a key stay.
void removeConflictingDefaultHotkeys(Record& sets) {
  std::map<std::string, bool> conflicts{{"", false}};  // all sets have much the same keys
  for (auto& set : sets)
    for (const char* list : {"chatOff", "chatOn"})
      std::erase_if(fieldOf(set.second.changeRecord(), list).changeList(), [&](const Value& entry) {
        const std::string& combo = entry.record().get("keysequence").text();
        if (!conflicts.contains(combo)) conflicts[combo] = isHotkeyConflicting(combo);
        if (conflicts[combo])
          debug("[ActionBar] Skipping default hotkey '{}' for profile '{}' ({}) - already in use", combo, set.first,
                list);
        return conflicts[combo];
      });
}

}  // namespace

Value& fieldOf(Record& record, std::string_view name) {
  for (auto& [key, value] : record)
    if (key == name) return value;
  record.append(std::string(name), {});
  // Relies on append putting the new field last.
  return std::prev(record.end())->second;
}

// The document

const Record& Store::document() {
  // The flag is set before load runs, because load comes back here through sets() and would
  // otherwise call itself without end.
  if (!std::exchange(isLoaded_, true)) load();
  return *file_;
}

// Asking this is enough to have the file read, since sets() goes through document().
bool Store::bootstrap() { return sets().has(current_); }

void Store::load() {
  if (file_->isEmpty()) createDefaultSettings();
  findCurrentSet();
  // With two clients running, this file and the settings may disagree. The preset in the settings wins; one without a
  // set begins with that of the other.
  const KeyPresets& presets = keybind().presets();
  if (!presets.has(current_)) return;
  // If the settings name preset B and the file is at set A, a missing B is made as a copy of A and
  // then becomes current. The set is looked up again afterwards because creating it may be
  // refused.
  if (!sets().has(presets.current())) createHotkeySet(presets.current(), current_);
  if (sets().has(presets.current())) current_ = presets.current();
}

bool Store::loadData(const std::string& path) {
  try {
    // Decoded in full before file_ is touched, so that a failure leaves the present document as it
    // was.
    Record read = fromValue<Record>(jsonDecode(Files::the().read(path).value_or("")));
    file_.change() = std::move(read);
  } catch (const std::exception&) {
    return false;
  }
  findCurrentSet();
  return true;
}

// Conflicting keys are removed before the save, so that they do not get into the new file. When
// the defaults cannot be read, nothing is saved.
void Store::createDefaultSettings() {
  if (!loadData(kDefaults)) return error("Failed to load clientoptions.json");
  removeConflictingDefaultHotkeys(changeSets());
  if (const std::string& preset = keybind().presets().current(); sets().has(preset)) makeCurrent(preset);
  saveData();
}

// Keeps the current name while it has a set, then tries the name in the file, then the first
// profile. If none of them has a set, bootstrap is false and changes are refused. The index goes
// first, as it holds positions in a document that may have been replaced.
void Store::findCurrentSet() {
  index_.reset();
  if (sets().has(current_)) return;
  current_ = document().get("hotkeyOptions").record().get("currentHotkeySetName").text();
  if (const List& names = document().get("profiles").list(); !sets().has(current_) && !names.empty())
    makeCurrent(std::string(names.front().text()));
}

void Store::mergeFromDisk() {
  // A copy, because the merge may replace the document. It serves to restore a set that was
  // removed elsewhere and to tell whether the player sees a difference.
  const Record shown = document().isEmpty() ? Record() : currentSet();
  if (!file_.mergeFromDisk()) return;
  // A preset that another client has removed stays while this one plays with it.
  if (!sets().has(current_) && keybind().presets().current() == current_ && !shown.isEmpty()) addSet(current_, shown);
  findCurrentSet();
  if (!(currentSet() == shown)) setChanged();
}

void Store::syncWithFile() {
  // Before the first question there is nothing to write, and merging would load the file.
  if (!isLoaded_) return;
  mergeFromDisk();
  file_.save();
}

// Merging may replace the document, so a caller must take settings from it only after this, as
// assign and swap do. It also means that a set removed by another client is noticed before the
// change and not after it.
bool Store::mayChange() {
  mergeFromDisk();
  if (!bootstrap()) refused();
  return bootstrap();
}

// Gives the sections their proper shape: one that is missing or of the wrong kind becomes an empty
// record or list, so that callers can descend without checks. The document is put together anew
// each time, so no reference into it may be kept across a call. A top-level section has to be
// named here to outlast a change.
Record& Store::changeDocument() {
  Record& whole = file_.change();
  Record known;
  for (const std::string_view name : {"hotkeyOptions", "chatOptions", "options"})
    known.set(name, whole.get(name).isRecord() ? whole.get(name) : Record());
  known.set("profiles", whole.get("profiles").isList() ? whole.get("profiles") : List());
  if (const Value& bars = whole.get("actionBarVisibility"); !bars.isNone()) known.set("actionBarVisibility", bars);
  return whole = std::move(known);
}

Record& Store::changeSets() {
  return fieldOf(fieldOf(changeDocument(), "hotkeyOptions").changeRecord(), "hotkeySets").changeRecord();
}

Record& Store::changeCurrentSet() { return fieldOf(changeSets(), current_).changeRecord(); }

void Store::setBarVisibility(const std::string& optionKey, bool visible) {
  mergeFromDisk();
  if (document().isEmpty() || document().get("actionBarVisibility").record().get(optionKey) == Value(visible)) return;
  fieldOf(changeDocument(), "actionBarVisibility").changeRecord().set(optionKey, visible);
}

// Slots

const Value& Store::mapping(SlotId id) {
  static const Value none;
  // Fetched before the index is looked at, because the first call may load the document, which
  // resets the index.
  const List& all = mappings();
  if (!index_) {
    index_.emplace();
    // When two entries name the same slot, at 2 and 5 for example, the later one counts.
    for (std::size_t i = 0; i < all.size(); ++i)
      if (const auto slot = slotOf(all[i])) (*index_)[*slot] = i;
  }
  const auto found = index_->find(id);
  return found == index_->end() ? none : all[found->second];
}

void Store::setSetting(SlotId id, std::optional<Record> setting) {
  // Copied before the list changes, so that other fields of the entry survive when the slot gets a
  // new setting.
  Record entry = mapping(id).record();
  List& all = fieldOf(fieldOf(changeCurrentSet(), "actionBarOptions").changeRecord(), "mappings").changeList();
  std::erase_if(all, [id](const Value& each) { return slotOf(each) == id; });
  if (setting) {
    entry.set("actionBar", id.bar);
    entry.set("actionButton", id.slot);
    entry.set("actionsetting", std::move(*setting));
    all.emplace_back(std::move(entry));
  }
  // Erasing has moved the positions, so the index must go before the signal, whose receivers may
  // read slots.
  index_.reset();
  slotChanged(id);
}

bool Store::assign(Place place, const Action& action) {
  // A place out of range is turned down before mayChange, hence without a merge or the refusal
  // signal.
  if (place.sub < 0 || place.sub > kSubSlots || !mayChange()) return false;
  if (place.sub == 0) {
    setSetting(place.slot, action.isEmpty() ? std::nullopt : std::optional(action.record()));
    return true;
  }
  Record setting = settingOf(place.slot);
  List& subs = fieldOf(setting, "multiActions").changeList();
  // Each sub-position has a fixed place in the list, with empty records in the gaps: position 3 is
  // written at index 2 even if 1 and 2 are empty.
  subs.resize(kSubSlots);
  for (Value& each : subs)
    if (!each.isRecord()) each = Record();
  subs[place.sub - 1] = action.subRecord();
  // Clearing the last sub-action removes the whole field and does not leave a list of empty
  // records.
  if (std::ranges::all_of(subs, [](const Value& each) { return each.record().isEmpty(); }))
    setting.remove("multiActions");
  setSetting(place.slot, std::move(setting));
  return true;
}

bool Store::convertToMulti(SlotId id) {
  const SlotContent before = content(id);
  // The action is first written to position 1 beside the slot's own fields, which are removed
  // afterwards. slotChanged is therefore sent twice, and the first time the setting holds both.
  if (before.isMulti() || !before.own.canBeSubAction() || !assign({id, 1}, before.own)) return false;
  Record setting = settingOf(id);
  for (const char* field :
       {"chatText", "sendAutomatically", "useObject", "useType", "upgradeTier", "useEquipSmartMode"})
    setting.remove(field);
  setSetting(id, std::move(setting));
  return true;
}

bool Store::swap(SlotId a, SlotId b) {
  if (!mayChange()) return false;
  // An empty setting counts as none, so that the other slot loses its entry and does not get an
  // empty one.
  const auto held = [this](SlotId id) { return settingOf(id).isEmpty() ? std::nullopt : std::optional(settingOf(id)); };
  // Both are copied before the first is written, since that write already replaces what b is to
  // receive.
  auto first = held(a), second = held(b);
  setSetting(a, std::move(second));
  setSetting(b, std::move(first));
  return true;
}

}  // namespace qn::game_actionbar
