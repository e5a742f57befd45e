#pragma once

#include "modules/game_spelllist/spell_filter.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// A window in which the player looks through the spells. It is made when it is first opened, and ends with the game,
/// so that each game begins without filters.
class SpellList : public Controller {
  OBJECT(SpellList)
 public:
  /// With the spells of the player's vocation. Nothing happens in a game without spell lists.
  void open();
  void close();
  void toggle() { isOpen() ? close() : open(); }
  bool isOpen() const { return hasUi() && ui().isShown(); }
  /// Closes it, and forgets its filters.
  void resetWindow();

  std::string getSpelllistProfile() const { return profile_->name; }
  void setSpelllistProfile(const std::string& name);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override { resetWindow(); }

 private:
  void buildWindow();
  void resizeWindow();
  void selectDefaultVocation();
  game_spelllist::SpellFilter filter() const;
  void updateSpelllist();
  void updateSpellInformation(const Spell* spell);

  const SpellProfile* profile_ = &defaultSpellProfile();
  Weak<Widget> button_;
};

}  // namespace qn
