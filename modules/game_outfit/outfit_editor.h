#pragma once

#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "modules/game_outfit/choices.h"
#include "modules/game_outfit/presets_pane.h"
#include "modules/game_outfit/preview.h"

namespace qn::game_outfit {

/// One opening of the window: the look that is being put together, and the controls that change it.
class OutfitEditor : public Object {
 public:
  OutfitEditor(Widget& window, const Creature& player, const event::OutfitWindow& offer);
  /// Saves the character's settings.
  void destroy() override;

  /// Asks the server for the look.
  void accept();
  /// As a click on the row of this id does.
  void selectRow(std::string_view id) { appearanceGroup_->selectWidget(&row(id).find("check")); }
  Preview& preview() { return *preview_; }
  PresetsPane& presets() { return *presets_; }
  /// What the player has put together so far, for a window that takes this one's place.
  const Outfit& look() const { return look_; }
  bool rides() const { return mountBox().isChecked(); }
  void wear(const Outfit& look, bool isMounted);
  void newPreset() { presets_->add(look_, mountBox().isChecked()); }
  void savePreset() { presets_->save(look_, mountBox().isChecked()); }

 private:
  Widget& row(std::string_view id) const { return window_.find("settings").find(id); }
  Widget& configureBox(std::string_view id) const { return window_.find("configure").find(id).find("check"); }
  Widget& mountBox() const { return configureBox("mount"); }
  const std::vector<Choice>& choices(Aspect aspect) const { return choices_[static_cast<std::size_t>(aspect)]; }
  /// The entry that the look has, or none when the server does not offer it.
  const Choice* worn(Aspect aspect) const;

  void setUpRows();
  void setUpColors();
  void setUpAddons();
  void setUpList();

  bool isWorn(const Preset& preset) const;
  /// On foot his look names no mount; it is the one on which he would ride.
  void nameMount();
  /// On his mount if he will ride, or is choosing one.
  void updatePreview() { preview_->ride(rides() || listed_ == Aspect::Mount); }
  /// Everything shows the look as it is now.
  void update();
  void updateAppearanceTexts();
  std::uint8_t& colorAtHand();
  void configureMount(bool isChecked);
  void applyPreset(const Preset& preset) { wear(wearable(lookOf(preset)), preset.mounted); }

  /// None shows the presets.
  void showPane(std::optional<Aspect> aspect);
  void fillList();
  void choose(const Choice& choice);

  Widget& window_;
  ListView& list_;
  const std::string character_;
  std::array<std::vector<Choice>, kAspects.size()> choices_;
  OutfitSettings settings_;
  const std::uint16_t currentMount_;
  Outfit look_;
  std::optional<Aspect> listed_;
  bool isAccepted_ = false;
  bool isFilling_ = false;  // the list's selections meanwhile are not the player's input

  Ref<Preview> preview_;
  Ref<PresetsPane> presets_;
  Ref<RadioGroup> appearanceGroup_ = make<RadioGroup>(), colorModeGroup_ = make<RadioGroup>(),
                  colorBoxGroup_ = make<RadioGroup>();
};

}  // namespace qn::game_outfit
