#pragma once

#include <memory>

#include "modules/game_wheel/perk_panels.h"
#include "modules/game_wheel/wheel_view.h"

namespace qn::game_wheel {

class WheelWindow;

/// The first menu, in which the player places his points. Every change goes into the state, and redraw() shows that.
class Planner {
 public:
  explicit Planner(WheelWindow& window) : window_(window) {}
  void build(Widget& menu);
  void forget();
  void redraw();

  // Points. Without a slice, the one that was clicked last is meant.

  /// As many of them as the slice takes and the character has.
  void addPoints(std::optional<int> slice, int count = kAllPoints);
  void removePoints(std::optional<int> slice, int count = kAllPoints);
  /// Takes out all points and gems.
  void askToReset();
  void reset(bool send);
  void apply(bool close, bool send = true);
  /// Another plan for the same wheel; nothing is sent.
  void load(const Plan& plan, const std::vector<int>& gems);

  // The pointer

  int sliceAt(Point point) const { return views_ ? views_->wheel.sliceAt(point) : 0; }
  void hover(int slice);
  void click(int slice);
  /// Fills the slice, or empties one that takes no more.
  void rightClick(int slice);
  int clickIndex() const { return clickIndex_; }
  int mouseIndex() const { return mouseIndex_; }

  const Selection& selection() const { return selection_; }
  void select(Selection selection);
  /// Opens the atelier on the selected vessel's gem.
  void changeGem();
  void toggleSummary();
  /// Below the selection: "informationButton" or "managePresetsButton".
  void showPage(std::string_view buttonId);

 private:
  static constexpr int kAllPoints = 255;

  struct Views {
    explicit Views(Widget& menu);
    WheelView wheel;
    PerkPanels perks;
    Ref<Widget> selection, info, information;
  };

  void connectWheel(Widget& panel, const WheelView& wheel);
  void connectButtons(Widget& menu);

  WheelWindow& window_;
  std::shared_ptr<Views> views_;  // none without a window; whoever draws holds them, since a handler may end the game
  Selection selection_;
  int clickIndex_ = 0, mouseIndex_ = 0;
  int describedSlice_ = 0;  // on the information page: it stays when the pointer leaves the wheel
  bool showsSummary_ = false;
};

}  // namespace qn::game_wheel
