#pragma once

#include "modules/game_cyclopedia/tab.h"

namespace qn::game_cyclopedia {

struct CharacterPage;

/// The player's own character: a menu, and one page for each of its entries. A page is made when it is first chosen.
class CharacterTab : public Tab {
  OBJECT(CharacterTab)
 protected:
  void onShow(Widget& page) override;

 private:
  void configureCharacterCategories();
  Widget& addEntry(Widget& holder, const char* style, const char* title, const char* icon);
  /// Back to the overview.
  void selectCharacterPage();
  void select(const CharacterPage& chosen);
  void markEntry(std::string_view pageId);
};

}  // namespace qn::game_cyclopedia
