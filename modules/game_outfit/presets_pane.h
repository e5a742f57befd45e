#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_outfit/outfit_settings.h"

namespace qn::game_outfit {

/// The list of a character's presets, which it keeps in the settings. An entry's id is its preset's number.
class PresetsPane : public Object {
 public:
  /// The current preset's entry begins with the focus. The settings outlive the pane.
  PresetsPane(Widget& window, OutfitSettings& settings);

  /// It is chosen at once.
  void add(const Outfit& look, bool isMounted);
  // These act on the current preset, or else on the focused one. Without either they do nothing.
  void save(const Outfit& look, bool isMounted);
  void rename();
  void remove();
  /// An empty name leaves the old one.
  void saveRename(int number);
  /// Takes a name that is still being typed.
  void finishRenaming();
  /// Takes back what was deleted; for the pane's end.
  void bringBack();

  /// It has become the current one by the player's choice.
  Signal<"onPresetSelect", const Preset&> chosen;
  /// Another preset or none is current, or it has a new title.
  Signal<"onPresetChange"> changed;

 private:
  Widget& addEntry(const Preset& preset);
  Widget* entryOf(int number) const;
  int numberOf(const Widget& entry) const { return static_cast<int>(list_.childPosition(&entry)) + 1; }
  int numberAtHand() const;
  /// Grey without a preset to act on.
  void showButtons();

  Widget &window_, &list_;
  OutfitSettings& settings_;
  std::vector<std::pair<int, Preset>> removed_;  // with their numbers, the last one at the end
};

/// The look without what this game lacks: presets are shared by all versions.
Outfit wearable(Outfit look);

}  // namespace qn::game_outfit
