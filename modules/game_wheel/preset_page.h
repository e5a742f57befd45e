#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_wheel/export_code.h"
#include "modules/game_wheel/presets.h"

namespace qn::game_wheel {

class WheelWindow;

/// The page on which the player manages his presets, with its dialogs. While one of those is open, the window is
/// hidden. Nothing here happens while another player's wheel is shown.
class PresetPage {
 public:
  explicit PresetPage(WheelWindow& window) : window_(window) {}
  void build(Widget& page);
  void forget();
  /// The current preset's name, and the list where that is in sight.
  void redraw();

  /// The current preset takes what is planned.
  void updateCurrent();
  /// What follows drops the plan: when it has changes the player is asked first, and may save them or stay.
  void settleChanges(const std::function<void()>& then);
  /// The same when the window closes: it also asks about a preset that was chosen and never applied.
  void settlePlan(const std::function<void()>& then);
  /// Asks first when the plan has changes.
  void choose(std::size_t position);
  /// Only in a protection zone.
  void load(std::size_t position);

  void showNewPreset(bool forImport);
  /// The dialog that is open tells what is wrong with its fields, and offers OK or not.
  void checkDialog();
  void confirmNewPreset();
  void showRename();
  void confirmRename();
  /// None while none is open.
  Widget* dialog() const { return dialog_.get(); }
  void closeDialog();
  void askToDelete();
  void deleteCurrent();

  void askToExport();
  /// The plan as it stands goes to the clipboard, applied or not.
  void copyPlan() const;
  /// A pasted code may hold no more than the character's level has earned.
  std::optional<int> cap() const;

 private:
  bool hasCurrent() const;
  /// False outside a protection zone, where the page closes.
  bool mayManage() const;
  void offerToApply(const std::string& title, const std::string& question, const std::function<void()>& then);
  void activate(const std::shared_ptr<Preset>& preset);
  void addAndActivate(Preset preset);
  void drawList();
  void loadCurrent();
  Widget& openDialog(std::string_view layout, void (PresetPage::*confirm)());

  WheelWindow& window_;
  Weak<Widget> page_, dialog_;
};

}  // namespace qn::game_wheel
