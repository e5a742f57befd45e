/*
 * Keeps the player's hotkeys in two lists and fires them on key presses. load() fills them from
 * the settings, edits go to entries_, and save() copies entries_ over hotkeyList_ and writes it. A
 * key fires only if both lists have it, and does what hotkeyList_ says: a changed or added entry
 * waits for save(), but a removed one is silent at once. The methods that change the lists here
 * finish with showList() and keysChanged(), so that the window and other modules follow.
 */
#include "modules/game_hotkeys/hotkeys.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/radio_group.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/corelib/login_state.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

using namespace game_hotkeys;

namespace {

using Text = std::optional<std::string>;

std::string withoutScheme(const std::string& host) {
  for (const std::string_view scheme : {"http://", "https://"})
    if (host.starts_with(scheme)) return host.substr(scheme.size());
  return host;
}

}  // namespace

Class& Hotkeys::type() {
  static Class c =
      withBlocks(Class::of<Hotkeys>("Hotkeys", Controller::type()))
          .operation("show", &Hotkeys::show)
          .operation("hide", &Hotkeys::hide)
          .operation("toggle", &Hotkeys::toggle)
          .operation("ok", &Hotkeys::ok)
          .operation("cancel", &Hotkeys::cancel)
          .operation("load", &Hotkeys::load)
          .operation("unload", &Hotkeys::unload)
          .operation("reload", [](Hotkeys& self) { self.load(); })
          .operation("reset", [](Hotkeys& self) { self.load(true); })
          .operation("save", &Hotkeys::save)
          .operation("configure",
                     [](Hotkeys& self, bool perServer, bool perCharacter) {
                       // Both flags are set before loading because listPath() reads them. Loading
                       // replaces entries_, so edits that were not saved are gone.
                       self.perServer_ = perServer;
                       self.perCharacter_ = perCharacter;
                       self.load();
                     })
          .operation("setDefaultComboKeys",
                     [](Hotkeys& self, const Value& list) {
                       // None brings back the built-in defaults. The new list is used by the next
                       // load, not at once.
                       self.defaultComboKeys_ = list.isNone() ? std::nullopt : std::optional(hotkeyListOf(list));
                     })
          .operation("addHotkey", &Hotkeys::addHotkey)
          .operation("addKeyCombo", [](Hotkeys& self, Text combo, const HotkeyRecord& record,
                                       bool select) { self.addKeyCombo(combo.value_or(""), record, select); })
          .operation("removeHotkey", &Hotkeys::removeHotkey)
          .operation("clearObject", &Hotkeys::clearObject)
          .operation("startChooseItem", &Hotkeys::startChooseItem)
          .operation("onHotkeyTextChange", &Hotkeys::onHotkeyTextChange)
          .operation("onSendAutomaticallyChange", &Hotkeys::onSendAutomaticallyChange)
          .operation("doKeyCombo", [](Hotkeys& self, const std::string& combo) { self.doKeyCombo(combo, false); })
          .operation(
              "executeHotkeyItem",
              [](Hotkeys&, const Value& useType, int itemId, const Value& subType) {
                // Going through ofValue() gives the script's loose values the same treatment as
                // stored ones: an absent or unknown use type becomes a plain use, and an absent
                // subtype stays absent.
                HotkeyRecord::ofValue(Record{{"useType", useType}, {"itemId", itemId}, {"subType", subType}}).perform();
              })
          .operation("toggleChaseMode", [](Hotkeys&) { toggleChaseMode(); })
          .operation("isHotkeyUsedByManager",
                     [](Hotkeys& self, Text combo) { return self.isHotkeyUsedByManager(combo.value_or("")); })
          .operation("removeHotkeyByCombo",
                     [](Hotkeys& self, Text combo) { return self.removeHotkeyByCombo(combo.value_or("")); });
  return c;
}

MODULE(game_hotkeys, Hotkeys, 1026)

Hotkeys::Hotkeys() = default;
Hotkeys::~Hotkeys() = default;

void Hotkeys::onInit() {
  offerBlockingInfo();
  keybind().add(this, {N_("Windows"), N_("Show/hide Hotkeys"), "Ctrl+K"}, [this] { toggle(); });
  // The holder answers from isHotkeyUsedByManager(), so a listed key without a saved effect is not
  // reported as in use.
  keybind().holders.add(this, "hotkeys", 0,
                        {[this](const std::string& combo, ChatMode) { return isHotkeyUsedByManager(combo); },
                         tr("This key is already in use.")});
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(
        this, {"hotkeysWindowButton", tr("Hotkeys"), "/images/options/hotkeys", [this] { toggle(); }});
}

void Hotkeys::onGameStart() {
  load();
  // A press that has already been held for some time is a repeat from the keyboard, which
  // doKeyCombo() treats differently from the first one.
  connect(phase(), root().keyPressed,
          [this](int key, int modifiers, int heldMs) { doKeyCombo(keyComboOf(key, modifiers), heldMs > 0); });
}

void Hotkeys::onGameEnd() {
  picker_.cancel();
  // Has to come before hide() and unload(): the first ends the visibility tested here, the second
  // empties entries_. The path is kept too, so the edits stay tied to their server and character.
  if (hasUi() && ui().isVisible()) begun_ = {listPath(), entries_};  // the line may have broken
  hide();
  unload();
}

void Hotkeys::onTerminate() { hotkeyBlocks() = {}; }

// The server comes before the character, so with both flags on a list lies at host, then name.
// With both off the path is empty and one list serves everybody.
ListPath Hotkeys::listPath() const {
  ListPath path;
  if (perServer_) path.push_back(withoutScheme(loginState().host));
  if (perCharacter_) path.push_back(session().characterName());
  return path;
}

void Hotkeys::load(bool forceDefaults) {
  hotkeyList_ = forceDefaults || !session().isOnline() ? HotkeyList() : readHotkeyList(listPath());
  // Defaults go to entries_ only. They are shown, but do nothing and are not written until save()
  // copies them to hotkeyList_.
  entries_ = hotkeyList_.empty() ? defaultComboKeys_.value_or(defaultHotkeyList()) : hotkeyList_;
  selected_.clear();
  showList();
  keysChanged();
}

void Hotkeys::unload() {
  entries_.clear();
  hotkeyList_.clear();
  selected_.clear();
  showList();
  keysChanged();
}

void Hotkeys::save() {
  if (!session().isOnline()) return;
  // Cleaned before copying, so that the window, the list in force and the settings all hold the
  // same records.
  for (auto& [combo, record] : entries_) record.dropUnused();
  hotkeyList_ = entries_;
  writeHotkeyList(listPath(), hotkeyList_);
  showList();
  keysChanged();
}

void Hotkeys::addKeyCombo(const std::string& combo, const HotkeyRecord& record, bool select) {
  if (combo.empty()) return;
  // An entry that already exists keeps its record; adding F1 again at most selects it.
  entries_.try_emplace(combo, record);
  if (select) selected_ = combo;
  showList();
  keysChanged();
}

void Hotkeys::removeHotkey() {
  // The selection is cleared in any case. With nothing selected, erase() gets an empty
  // combination, finds none and nothing is redrawn.
  if (!entries_.erase(std::exchange(selected_, {}))) return;
  showList();
  keysChanged();
}

bool Hotkeys::isHotkeyUsedByManager(const std::string& combo) const {
  const auto inForce = hotkeyList_.find(combo);
  // Asking both lists leaves out a key that was removed but not saved, as well as one that was
  // added but not saved.
  return inForce != hotkeyList_.end() && !inForce->second.isEmpty() && entries_.contains(combo);
}

bool Hotkeys::removeHotkeyByCombo(const std::string& combo) {
  if (!entries_.erase(combo)) return false;
  // Writes hotkeyList_, not entries_, so other pending edits do not slip into the settings. A key
  // that was never saved needs no writing.
  if (hotkeyList_.erase(combo)) writeHotkeyList(listPath(), hotkeyList_);
  selected_.clear();
  showList();
  keysChanged();
  return true;
}

void Hotkeys::doKeyCombo(const std::string& combo, bool isRepeat) {
  const auto found = hotkeyList_.find(combo);
  if (found == hotkeyList_.end() || !entries_.contains(combo)) return;
  if (isRepeat && found->second.action) return;  // it may go on and off
  if (!session().isOnline() || !hotkeyBlocks().canPerformKeyCombo(combo)) return;
  // Two fingers may press different ones at once.
  if (combo == lastHotkey_ && clockMillis() - lastHotkeyTime_ < options().hotkeyDelay) return;
  // Noted only for presses that get through, so a held key fires again once the delay has passed.
  // With a delay of 200, F1 at 1000 and at 1150 fires once, while F2 at 1150 fires as well.
  lastHotkey_ = combo;
  lastHotkeyTime_ = clockMillis();
  HotkeyRecord(found->second).perform();  // what it does may change the list
}

}  // namespace qn
