/*
 * Shows the presets as a list of entries and keeps that list in step with the vector in the
 * settings. An entry's position plus one is both its id and its preset's number, so the two
 * sequences must have the same order. Focusing or clicking an entry makes its preset current and
 * emits chosen, while saving, renaming and deleting emit changed. Deleted presets are remembered
 * with their numbers until bringBack returns them to the settings.
 */
#include "modules/game_outfit/presets_pane.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/text_edit.h"
#include "engine/view/creature_view.h"

namespace qn::game_outfit {
namespace {

void showPreset(Widget& entry, const Preset& preset) {
  entry.find("title").setText(preset.title);
  entry.find<CreatureView>("creature").setOutfit(wearable(lookOf(preset)));
}

// The input is reset to the shown title both ways: renaming starts from the present name, and
// cancelling discards what was typed. Whoever wants the typed text must read it before switching
// this off.
void setRenaming(Widget& entry, bool on) {
  auto& input = entry.find<TextEdit>("input");
  input.setText(entry.find("title").text());
  input.selectAll();
  entry.find("title").setVisible(!on);
  entry.find("rename").setVisible(on);
  if (on) entry.find("input").focus();
}

}  // namespace

Outfit wearable(Outfit look) {
  if (!session().hasFeature(Feature::GamePlayerMounts)) look.mount.value = 0;
  if (!session().hasFeature(Feature::GamePlayerFamiliars)) look.familiar.value = 0;
  if (!session().hasFeature(Feature::GameWingsAurasEffectsShader)) {
    look.wings.value = look.auras.value = look.effects.value = 0;
    look.shader.value = kPlainShader;
  }
  return look;
}

PresetsPane::PresetsPane(Widget& window, OutfitSettings& settings)
    : window_(window), list_(window.find("presetsList")), settings_(settings) {
  Widget& list = list_;
  list.setAutoFocus(AutoFocus::None);  // the focus is the player's choice
  for (const Preset& preset : settings.presets) addEntry(preset);
  // Number 0 has no entry, so then nothing gets the focus. The handler below is connected
  // afterwards, so this first focus does not count as a choice.
  list.focusChild(entryOf(settings.currentPreset), FocusReason::Keyboard);
  showButtons();
  connect(this, list.childFocusChanged, [this](Widget&, Widget* entry, Widget*, FocusReason) {
    showButtons();
    const Preset* preset = entry ? settings_.preset(numberOf(*entry)) : nullptr;
    // Losing the focus leaves the current preset as it is.
    if (!preset) return;
    settings_.currentPreset = numberOf(*entry);
    chosen(*preset);
  });
}

Widget& PresetsPane::addEntry(const Preset& preset) {
  Widget& entry = *Widget::createNeeded("PresetButton", &list_);
  // The new entry is the last child, so its preset must already be the last one in the settings.
  entry.setId(std::to_string(numberOf(entry)));
  showPreset(entry, preset);
  // A click on the one that has the focus takes back what the player has tried since.
  connect(this, entry.clicked, [this, &entry] {
    settings_.currentPreset = numberOf(entry);
    chosen(needed(settings_.preset(settings_.currentPreset)));
  });
  // Its number changes when one before it is deleted.
  const auto finish = [this, &entry] {
    // The number is worked out when the name is confirmed, not when the entry is made.
    saveRename(numberOf(entry));
    return true;
  };
  Widget& input = entry.find("input");
  connect(this, entry.find("save").clicked, finish);
  keyboard().bindKeyPress(this, "Enter", finish, input);
  keyboard().bindEscape(
      this, [&entry] { setRenaming(entry, false); }, input);
  return entry;
}

Widget* PresetsPane::entryOf(int number) const { return list_.childById(std::to_string(number)); }

// The current preset goes before the focused one. A result of 0 matches no entry, which is how
// save, rename and remove come to do nothing.
int PresetsPane::numberAtHand() const {
  if (settings_.currentPreset > 0) return settings_.currentPreset;
  return list_.focusedChild() ? numberOf(*list_.focusedChild()) : 0;
}

void PresetsPane::add(const Outfit& look, bool isMounted) {
  // It must be in the settings before its entry gets the focus, because the focus handler looks it
  // up by number, makes it current and emits chosen.
  Preset& preset = settings_.presets.emplace_back();
  preset.title = tr("New Preset");
  preset.mounted = isMounted;
  storeLook(preset, look);
  list_.focusChild(&addEntry(settings_.presets.back()), FocusReason::Keyboard);
}

void PresetsPane::save(const Outfit& look, bool isMounted) {
  const int number = numberAtHand();
  Widget* entry = entryOf(number);
  if (!entry) return;
  // An entry exists for this number, so a preset does too.
  Preset& preset = *settings_.preset(number);
  storeLook(preset, look);
  preset.mounted = isMounted;
  showPreset(*entry, preset);
  // The number may have come from the focus alone; saving makes that preset current.
  settings_.currentPreset = number;
  changed();
}

void PresetsPane::rename() {
  if (Widget* entry = entryOf(numberAtHand())) setRenaming(*entry, true);
}

void PresetsPane::saveRename(int number) {
  Widget* entry = entryOf(number);
  if (!entry) return;
  Preset& preset = *settings_.preset(number);
  // Read before setRenaming, which overwrites the input. Spaces around the name are cut off, and a
  // name of nothing but spaces counts as empty.
  const std::string title(trim(entry->find("input").text()));
  if (!title.empty()) preset.title = title;
  setRenaming(*entry, false);
  showPreset(*entry, preset);
  changed();
}

void PresetsPane::finishRenaming() {
  for (const Ref<Widget>& entry : list_.children())
    if (entry->find("rename").isShown()) saveRename(numberOf(*entry));
}

void PresetsPane::remove() {
  const int number = numberAtHand();
  Widget* entry = entryOf(number);
  if (!entry) return;
  // With the focus taken away first, the handler gets no entry and chooses no other preset.
  list_.focusChild(nullptr, FocusReason::Other);
  entry->destroy();
  // Copied before the erase, under the number it has at this moment. Deleting B and then C from A,
  // B, C records 2 for both.
  removed_.emplace_back(number, *settings_.preset(number));
  settings_.presets.erase(settings_.presets.begin() + number - 1);
  settings_.currentPreset = 0;
  // After 2 of 3 is deleted, the entry with id 3 becomes 2, so that entryOf finds it again.
  for (const Ref<Widget>& other : list_.children()) other->setId(std::to_string(numberOf(*other)));
  showButtons();
  changed();
}

// Goes from the last deletion to the first, because each number fits the list as it was just
// before that deletion. With B and C both recorded as 2, C goes in after A, then B between them.
// The entries on screen are not rebuilt.
void PresetsPane::bringBack() {
  for (; !removed_.empty(); removed_.pop_back()) {
    const auto& [number, preset] = removed_.back();
    settings_.presets.insert(settings_.presets.begin() + number - 1, preset);
    // A preset inserted at or before the current one moves it up: current 2 becomes 3 when number
    // 2 returns.
    if (settings_.currentPreset >= number) ++settings_.currentPreset;
  }
}

void PresetsPane::showButtons() {
  list_.setText(settings_.presets.empty() ? tr("\"New\" keeps the look that you see.") : "");
  for (const char* id : {"presetSave", "presetRename", "presetDelete"}) window_.find(id).setEnabled(numberAtHand() > 0);
}

}  // namespace qn::game_outfit
