#pragma once

#include "modules/game_cyclopedia/tab.h"

namespace qn {
struct Spell;
}

namespace qn::game_cyclopedia {

/// All spells, by vocation and by name or words. It asks the server nothing.
class MagicalArchivesTab : public Tab {
  OBJECT(MagicalArchivesTab)
 protected:
  void onShow(Widget& page) override;

 private:
  void rebuildList();
  void selectSpell(const Spell& spell);
};

}  // namespace qn::game_cyclopedia
