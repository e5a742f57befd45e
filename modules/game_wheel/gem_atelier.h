#pragma once

#include "engine/toolkit/library/pointer_cursor.h"
#include "modules/game_wheel/mod_texts.h"
#include "modules/game_wheel/page_rows.h"
#include "modules/game_wheel/widgets.h"

namespace qn::game_wheel {

class WheelWindow;

/// The second menu: the character's gems by pages, the chosen one's details, the four vessels, and the gems that are
/// still to be revealed. Only the server changes a gem; what lies in the vessels reaches it with the next apply.
class GemAtelier {
 public:
  static constexpr int kGemsOnPage = 15;

  explicit GemAtelier(WheelWindow& window) : window_(window) {}
  void build(Widget& menu);
  /// The gem that is selected stays so, also when the filters drop it, and none takes the place of one that is gone:
  /// the next click on a button must not change another. Nothing happens while the menu is hidden.
  void redraw();

  // The list

  /// Without filters, from its first gem.
  void reset();
  /// The same, narrowed to this gem's domain and with the gem selected. Nothing happens for an unknown one.
  void redirectToGem(int id);
  /// Selects one that these lack, if there is one: it has just been revealed. A gem that the player has chosen since he
  /// asked for that stays selected.
  void showNewGem(const std::vector<Gem>& before);
  /// Takes them from the widgets. A change of the search keeps the page.
  void readFilters(bool keepPage);
  /// In one of the two boxes. Options count from 0.
  void chooseFilter(const char* boxId, int option);
  void turnPage(bool forward);
  /// Counts from 0 on the page.
  void selectEntry(int position);
  const Gem* selected() const;
  int page() const { return page_; }
  const std::string& search() const { return filter_.search; }
  void clickVessel(int domain);
  /// Draws another gem into an entry, until the next redraw. False when it cannot be shown.
  bool showInEntry(std::size_t position, const Gem& gem) const;
  /// The pointer has entered or left a mod of the selected gem.
  void hoverMod(int slot, bool isHovered);
  /// Shows a mod of the selected gem in the workshop.
  void redirectToMod(int slot);

  // Actions. Those that are not offered do nothing.

  void reveal(int quality);
  void switchDomain();
  void askToDestroy();
  void toggleLock(int id);
  void manageVessel(bool remove);

 private:
  struct Entry {
    Ref<Widget> panel, locker, picture, badge, mods;
    std::vector<ModFrame> frames;
  };

  void buildFilters(Widget& filters);
  void buildDetails(Widget& details);
  void addEntry(Widget& list, int position);
  void setFilters(std::optional<int> domain);
  /// On its page. False when the filters hide it.
  bool selectGem(int id);
  void choose(int id);
  /// After the player has turned to other gems himself.
  void redrawOthers();
  int pageCount() const;
  void drawEntry(const Entry& entry, const Gem& gem) const;
  void drawDetails(Widget& panel, const Gem& gem, const Funds& funds) const;
  void drawVessels(Widget& panel) const;
  void drawRevelation(Widget& panel, const Funds& funds) const;

  WheelWindow& window_;
  Weak<Widget> menu_;
  std::vector<Entry> entries_;
  std::vector<ModFrame> detailFrames_;
  PointerCursor cursor_;

  GemFilter filter_;
  bool isSettingFilters_ = false;
  std::vector<Gem> listed_;
  int page_ = 1;
  int selectedId_ = kNoGem;  // none: the first one that is listed
  bool hasChosen_ = false;   // since he asked for a new one
  PageRows<int> rowIds_{kNoGem};
  std::optional<int> selectedVessel_;
};

}  // namespace qn::game_wheel
