#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_rewardwall/rewards.h"

namespace qn::game_rewardwall {

/// The window in which the player spreads a quota over a day's items. It ends with this object.
class RewardChoice : public Object {
 public:
  RewardChoice(Widget& window, std::vector<event::SelectableItem> items, int quota);
  void destroy() override;

  Widget* window() const { return window_.get(); }
  /// For the row in which the widget lies: "min", "dec", "inc" or "max".
  void change(const Widget& inRow, std::string_view action);
  void refresh();
  /// Those with a count above 0.
  Ordered<std::uint16_t, std::uint8_t> chosen() const;

  int total() const;
  int quota() const { return quota_; }

 private:
  struct Row {
    event::SelectableItem item;
    Ref<Widget> widget;
    int count = 0;
  };

  Weak<Widget> window_;
  std::vector<Row> rows_;
  int quota_;
};

}  // namespace qn::game_rewardwall
