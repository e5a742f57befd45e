#pragma once

#include "modules/game_imbuing/design.h"

namespace qn::game_imbuing {

/// A panel in which the player chooses an imbuement by its level and picture, sees its price, and applies it: to an
/// item's empty slot, or to a blank scroll.
class ImbuementChoice {
 public:
  struct Panel {
    const char *id, *applyButton;
    const char* title;  // with %s for the imbuement's name
    int defaultLevel;
    bool choosesFirst;
  };

  ImbuementChoice(Design& design, const Panel& panel) : design_(design), about_(panel) {}
  void setUp();

  void setup(std::vector<event::Imbuement> available, OwnedSources owned);
  /// The same, for the next scroll: what he has chosen stays chosen. At first, this button's level is listed.
  void setupAgain(std::vector<event::Imbuement> available, OwnedSources owned, const std::string& buttonId);
  void setSlot(std::uint8_t slot) { slot_ = slot; }
  /// Lists the imbuements of the level that this button stands for.
  void selectBaseType(const std::string& buttonId);
  /// The button of the level that is listed; at first, this one.
  std::string listedLevel(const std::string& first) const;
  /// The chosen one's sources and gold, and whether it can be applied.
  void showRequirements();
  Widget& panel() const { return design_.window().find(about_.id); }

 private:
  const event::Imbuement* chosen() const { return chosen_ < available_.size() ? &available_[chosen_] : nullptr; }
  bool canApply() const;
  /// By its place among all that are available.
  void choose(std::size_t index);
  std::string sourceHint(std::size_t row) const;
  void askToApply();

  static constexpr std::size_t kNone = -1;

  Design& design_;
  Panel about_;
  std::vector<event::Imbuement> available_;
  OwnedSources owned_;
  std::size_t chosen_ = kNone;
  std::uint8_t slot_ = 0;
};

/// In red when it is more than the player has.
void showAmount(Widget& label, const std::string& text, bool isCovered);
/// The text stands in the area while the mouse is over the control or a part of it.
void hintAt(Design& design, Widget& control, Widget& area, std::function<std::string()> text);

}  // namespace qn::game_imbuing
